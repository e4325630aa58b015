/*
 * Builds the news screen from the title news and records which items the player has read. LoadNews
 * parses the items, makes a button for each and selects the first; a click comes back through the
 * button's callback with its index. Selecting an item marks its button, builds a page from the
 * template for its type and records the item as viewed. The page later reports its height, which
 * decides whether the view scrolls. Buttons and items share their index, so both lists have to be
 * rebuilt together.
 */
#include "game/menus/social/UiNews.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiRect.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/social/UiNewsData.h"

#include <algorithm>

namespace
{

const engine::Registration<UiNewsButton> UI_NEWS_BUTTON("UiNewsButton");
const engine::Registration<UiNewsManager> UI_NEWS_MANAGER("UiNewsManager");

// Works on a stored list of the children, so that destroying them does not disturb the loop.
// Deactivating hides each child at once, whenever the destruction takes effect.
void ClearNewsContainer(const engine::SceneObject& inContainer)
{
	const std::vector<engine::SceneObject*> children = inContainer.Children();
	for (engine::SceneObject* child : children)
	{
		child->SetActive(false);
		child->Destroy();
	}
}

bool IsViewed(const std::string& inNewsId)
{
	const std::vector<std::string>& viewed = PfGameData::AlreadyViewedNews;
	return std::find(viewed.begin(), viewed.end(), inNewsId) != viewed.end();
}

} // namespace

// --- Button ---

void UiNewsButton::Describe(engine::TypeDescription& outType)
{
	outType.Field("Icon", &UiNewsButton::Icon);
	outType.Field("Outline", &UiNewsButton::Outline);
	outType.Field("Notification", &UiNewsButton::Notification);
	outType.Field("Text", &UiNewsButton::Text);
	outType.Operation("OnClick", &UiNewsButton::OnClick);
}

void UiNewsButton::SetInfo(int inId, const std::string& inType, std::function<void(int)> inOnSelected,
                           const std::string& inOverrideImage)
{
	_selectableId = inId;
	_onSelected = std::move(inOnSelected);
	StartTask(NewMenus::Utils::LoadItemInternal(
	    Icon, inOverrideImage.empty() ? GlobalStrings::NewsImage + inType : inOverrideImage, m_RequestHolder));
	Text->SetText(NewMenus::Utils::GetText(GlobalStrings::StrNewsLabel + inType));
}

void UiNewsButton::IsSelected(bool inIsSelected)
{
	_isSelected = inIsSelected;
	Outline->SetActive(inIsSelected);
	// Selecting an item counts as reading it, so the badge goes. Deselecting does not bring it
	// back.
	if (inIsSelected)
	{
		IsAlreadyViewed(true);
	}
}

void UiNewsButton::IsAlreadyViewed(bool inIsViewed)
{
	Notification->SetActive(!inIsViewed);
}

void UiNewsButton::OnClick()
{
	// A click on the selected button is ignored, so that its page isn't built again.
	if (!_isSelected && _onSelected)
	{
		_onSelected(_selectableId);
	}
}

// --- Screen ---

void UiNewsManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("NewsButtonTemplate", &UiNewsManager::NewsButtonTemplate);
	outType.Field("WeaponTemplate", &UiNewsManager::WeaponTemplate);
	outType.Field("CharacterTemplate", &UiNewsManager::CharacterTemplate);
	outType.Field("GenericTemplate", &UiNewsManager::GenericTemplate);
	outType.Field("ButtonsContainer", &UiNewsManager::ButtonsContainer);
	outType.Field("TemplateContainer", &UiNewsManager::TemplateContainer);
	outType.Field("ButtonsScroll", &UiNewsManager::ButtonsScroll);
	outType.Field("NewsScroll", &UiNewsManager::NewsScroll);
	outType.Field("NewsNotification", &UiNewsManager::NewsNotification);
	outType.Operation("LoadNews", &UiNewsManager::LoadNews);
	outType.Operation("CheckNewsNotifications", &UiNewsManager::CheckNewsNotifications);
}

std::vector<UiNewsManager::News> UiNewsManager::ReadNews()
{
	std::vector<News> news;
	for (const TitleNewsItem& item : PfGameData::TitleNews)
	{
		try
		{
			news.push_back({item.NewsId, item.Timestamp, JsonRecord::Parse<NewsContent>(item.Body)});
		}
		catch (const JsonError& error)
		{
			engine::Log::Warning("News {} can't be read: {}", item.NewsId, error.what());
		}
	}
	return news;
}

void UiNewsManager::LoadNews()
{
	ClearNewsContainer(*ButtonsContainer);
	ClearNewsContainer(*TemplateContainer);
	_buttonsList.clear();
	m_News = ReadNews();
	for (const News& news : m_News)
	{
		auto* button = NewsButtonTemplate.Instantiate(ButtonsContainer.Get())->GetComponent<UiNewsButton>();
		// The id is the size of the list before the button is added: the first gets 0, the second
		// 1, which matches the index in m_News.
		button->SetInfo(
		    static_cast<int>(_buttonsList.size()), DataParsing::ToLower(news.Content.Type),
		    [this](int inIndex) { OnButtonClicked(inIndex); }, news.Content.Image);
		button->IsAlreadyViewed(IsViewed(news.Id));
		button->Holder().SetName("News " + news.Id);
		_buttonsList.emplace_back(button);
	}
	// SelectNews reads m_News with at(), which would throw for index 0 if no item could be read.
	if (!m_News.empty())
	{
		SelectNews(0);
	}
	StartTask(SetButtonsScroll());
}

engine::Task UiNewsManager::SetButtonsScroll()
{
	// Gives the layout time to place the new buttons before their total height is read. Scrolling
	// is enabled only if they are taller than their view.
	co_await engine::EndOfFrame();
	ButtonsScroll->SetEnabled(ButtonsScroll->Content()->Size().Y >
	                          engine::UiRect::Get(ButtonsScroll->Holder()).Size().Y);
}

void UiNewsManager::SelectNews(int inIndex)
{
	for (std::size_t i = 0; i < _buttonsList.size(); ++i)
	{
		_buttonsList[i]->IsSelected(static_cast<int>(i) == inIndex);
	}
	LoadNewsData(inIndex);
	PfGameData::SetNewsAsViewed(m_News.at(static_cast<std::size_t>(inIndex)).Id);
}

void UiNewsManager::LoadNewsData(int inIndex)
{
	const News& news = m_News.at(static_cast<std::size_t>(inIndex));
	const engine::Template* page = nullptr;
	// A name that matches no type is treated as Update: the old page is cleared and nothing
	// replaces it.
	switch (engine::EnumFromName<NewsType>(news.Content.Type).value_or(NewsType::Update))
	{
	case NewsType::Weapon:
		page = &WeaponTemplate;
		break;
	case NewsType::Character:
		page = &CharacterTemplate;
		break;
	case NewsType::Generic:
		page = &GenericTemplate;
		break;
	case NewsType::Update:
		break;
	}
	ClearNewsContainer(*TemplateContainer);
	// Stays off until OnTemplateSizeSet learns the height of the new page.
	NewsScroll->SetVertical(false);
	if (page != nullptr)
	{
		page->Instantiate(TemplateContainer.Get())
		    ->GetComponent<UiNewsData>()
		    ->SetData(news.Timestamp, news.Content, [this](float inSize) { OnTemplateSizeSet(inSize); });
	}
}

void UiNewsManager::OnButtonClicked(int inIndex)
{
	SelectNews(inIndex);
	MainMenuManager::PlayButtonSound();
}

void UiNewsManager::OnTemplateSizeSet(float inSize)
{
	// A page of 900 in a view of 700 scrolls, one of 700 does not. The content then returns to its
	// start position, so that a new page doesn't appear at the offset of the last one.
	NewsScroll->SetVertical(engine::UiRect::Get(NewsScroll->Holder()).Size().Y < inSize);
	NewsScroll->Content()->SetAnchoredPosition({});
}

// Reads the items into a local list, which leaves m_News in step with the buttons. Without items
// any_of returns false and the badge is hidden.
void UiNewsManager::CheckNewsNotifications()
{
	const std::vector<News> news = ReadNews();
	NewsNotification->SetActive(
	    std::any_of(news.begin(), news.end(), [](const News& inNews) { return !IsViewed(inNews.Id); }));
}
