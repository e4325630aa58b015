#include "game/menus/infamy/UiInfamyUnlockInfo.h"

#include "engine/core/Fields.h"
#include "engine/render/Material.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/infamy/InfamyTrack.h"
#include "game/menus/shell/MainMenuManager.h"
#include "game/menus/widgets/UiTools.h"

#include <algorithm>

namespace
{

const engine::Registration<UiInfamyItem> UI_INFAMY_ITEM("UiInfamyItem");
const engine::Registration<UiInfamyUnlockInfo> UI_INFAMY_UNLOCK_INFO("UiInfamyUnlockInfo");

} // namespace

// --- One item ---

void UiInfamyItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("itemImage", &UiInfamyItem::itemImage);
	outType.Field("itemName", &UiInfamyItem::itemName);
	outType.Field("backgroundImage", &UiInfamyItem::backgroundImage);
	outType.Field("unlockPath", &UiInfamyItem::unlockPath);
	outType.Field("completedObject", &UiInfamyItem::completedObject);
	outType.Field("unlockLights", &UiInfamyItem::unlockLights);
	outType.Field("greyscaleMaterial", &UiInfamyItem::greyscaleMaterial);
}

void UiInfamyItem::HandleCreated()
{
	backgroundImage->SetColor(GlobalStrings::InfamyItemBlack);
	completedObject->SetActive(false);
	DisableAllUnlockLights();
}

void UiInfamyItem::DisableAllUnlockLights()
{
	for (const engine::Ref<engine::Graphic>& light : unlockLights)
	{
		light->SetEnabled(false);
	}
}

void UiInfamyItem::HideUnlockPath()
{
	unlockPath->SetActive(false);
}

void UiInfamyItem::SetInfo(const std::string& inItemId, const std::string& inImageUrl, EInfamyItemState inItemState)
{
	itemName->SetText(NewMenus::Utils::StrItemName(inItemId));
	// Only characters have a portrait for the track. Other items, which a host may have configured, use the image of
	// their card.
	const TokenDataPtr token = PfGameData::FindToken(inItemId);
	const bool hasPortrait = token != nullptr && token->Category == Category::Character;
	StartTask(NewMenus::Utils::LoadItemInternal(itemImage, inImageUrl + (hasPortrait ? "Infamy" : ""), m_RequestHolder,
	                                            true));
	state = inItemState;
	switch (state)
	{
	case EInfamyItemState::UNLOCKED:
		completedObject->SetActive(true);
		HideUnlockPath();
		break;
	case EInfamyItemState::UNLOCKING:
		backgroundImage->SetColor(GlobalStrings::InfamyItemBlue);
		for (int i = 0; i < InfamyTrack::Progress() % InfamyTrack::POINTS_OF_ITEM; ++i)
		{
			unlockLights.at(static_cast<std::size_t>(i))->SetEnabled(true);
		}
		break;
	case EInfamyItemState::NEXT:
		DisableAllUnlockLights();
		break;
	case EInfamyItemState::PREVIEW:
		itemImage->SetMaterial(greyscaleMaterial);
		HideUnlockPath();
		break;
	}
}

// --- The track ---

void UiInfamyUnlockInfo::Describe(engine::TypeDescription& outType)
{
	outType.Field("itemTemplate", &UiInfamyUnlockInfo::itemTemplate);
	outType.Field("arrowTemplate", &UiInfamyUnlockInfo::arrowTemplate);
	outType.Field("itemContainer", &UiInfamyUnlockInfo::itemContainer);
	outType.Field("scrollRect", &UiInfamyUnlockInfo::scrollRect);
	outType.Field("contentCanvas", &UiInfamyUnlockInfo::contentCanvas);
	outType.Operation("CloseInfamyUnlockInfo", &UiInfamyUnlockInfo::CloseInfamyUnlockInfo);
}

void UiInfamyUnlockInfo::HandleEnabled()
{
	SetInfamyItems();
	StartTask(RelocateScrollPosition());
	contentCanvas->SetAlpha(0.0f);
}

void UiInfamyUnlockInfo::SetInfamyItems()
{
	using State = UiInfamyItem::EInfamyItemState;
	const std::vector<std::string>& track = PfPlayerData::LockedItems;
	const int next = PfPlayerData::NextLockedItem;
	for (std::size_t i = 0; i < track.size(); ++i)
	{
		const CatalogItemPtr* item = PfGameData::TokensCatalogItems.Find(track[i]);
		if (item == nullptr)
		{
			continue;
		}
		if (!itemContainer->Holder().Children().empty())
		{
			engine::SceneObject* arrow = arrowTemplate.Instantiate(&itemContainer->Holder());
			m_ArrowWidth = engine::UiRect::Get(*arrow).Size().X;
		}
		const int place = static_cast<int>(i);
		engine::SceneObject* made = itemTemplate.Instantiate(&itemContainer->Holder());
		m_ItemWidth = engine::UiRect::Get(*made).Size().X;
		made->GetComponent<UiInfamyItem>()->SetInfo((*item)->ItemId, (*item)->ItemImageUrl,
		                                            place < next        ? State::UNLOCKED
		                                            : place == next     ? State::UNLOCKING
		                                            : place == next + 1 ? State::NEXT
		                                                                : State::PREVIEW);
	}
}

engine::Task UiInfamyUnlockInfo::RelocateScrollPosition()
{
	constexpr double SECONDS_OF_LAYOUT = 0.2;
	constexpr float SPACING = 40.0f;
	constexpr float FIRST_MARGIN = 20.0f;
	constexpr float MARGIN = 55.0f;
	constexpr int ITEMS_IN_VIEW = 3;
	co_await engine::Seconds(SECONDS_OF_LAYOUT);
	const int last = std::max(static_cast<int>(PfPlayerData::LockedItems.size()) - ITEMS_IN_VIEW, 0);
	const int itemToShow = std::min(PfPlayerData::NextLockedItem, last);
	const float position = itemToShow == 0
	                           ? FIRST_MARGIN
	                           : (m_ItemWidth + m_ArrowWidth + SPACING) * static_cast<float>(itemToShow) + MARGIN;
	scrollRect->Content()->SetAnchoredPosition({-position, 0.0f});
	scrollRect->Scroll(0.0f); // back to the end of the row, if that is nearer
	contentCanvas->SetAlpha(1.0f);
}

void UiInfamyUnlockInfo::ClearList()
{
	Ui::Common::UiTools::EmptyList(itemContainer->Holder());
}

void UiInfamyUnlockInfo::CloseInfamyUnlockInfo()
{
	if (!engine::UiManager::AreClicksDisabled())
	{
		engine::UiManager::SendGameEvent("OpenMainMenu");
		MainMenuManager::PlayBackSound();
	}
}
