/*
 * Fills the pages of news items and reports their height once the layout has settled. SetData puts
 * in the content of the particular page and then calls Begin, which sets date and description,
 * makes the page transparent and starts the wait. After that the height is measured, the page
 * appears and the callback passes the height on. Weapon and character pages share a SetData that
 * looks up the item and leaves the rest to ShowItem. The content has to be in place before Begin,
 * because the layout is rebuilt from there.
 */
#include "game/menus/social/UiNewsData.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/Dates.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/CharacterSkills.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/customization/UiSkinSelection.h"
#include "game/menus/loadouts/inventory/UiItemInfo.h"
#include "game/menus/loadouts/inventory/UiItemInfoStats.h"
#include "game/menus/shell/MainMenuManager.h"

#include <algorithm>

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiNewsDataWeapon> UI_NEWS_DATA_WEAPON("UiNewsDataWeapon");
const engine::Registration<UiNewsDataCharacter> UI_NEWS_DATA_CHARACTER("UiNewsDataCharacter");
const engine::Registration<UiNewsDataGeneric> UI_NEWS_DATA_GENERIC("UiNewsDataGeneric");

// At 60 frames per second this is a third of a second.
constexpr int FRAMES_TO_SETTLE = 20;

// Loads the image synchronously. Dashes separate the folders of the path.
void ShowNewsPicture(engine::RawImage& outImage, std::string inPath)
{
	// Turns news-guns-rifle into news/guns/rifle, so the name of a folder or file can't contain a
	// dash itself.
	std::replace(inPath.begin(), inPath.end(), '-', '/');
	std::shared_ptr<engine::Texture> texture = engine::Resources::Load<engine::Texture>(inPath);
	if (texture == nullptr)
	{
		// The image keeps the texture it had.
		engine::Log::Error("Failed to load Sprite: {}", inPath);
		return;
	}
	outImage.SetTexture(std::move(texture));
}

// Uses the system's date format, or a plain one if the font lacks some of its characters.
void ShowDate(engine::Label& outLabel, std::int64_t inDate)
{
	const std::string date = Dates::ShortDate(inDate);
	outLabel.SetText(outLabel.FindMissing(date).empty() ? date : Dates::PlainDate(inDate));
}

// Returns for example "Rare pistol", with the word order and separator of the player's language.
std::string WithRarity(Rarity inRarity, const std::string& inTextKey)
{
	using namespace NewMenus::Utils;
	// Rarity::None uses the plain text, the other values the coloured one.
	return GetText("News_RarityAndKind", inRarity == Rarity::None ? StrRarity(inRarity) : StrRarityWithColor(inRarity),
	               GetText(inTextKey));
}

} // namespace

// --- Base class ---

void UiNewsData::DescribeBase(engine::TypeDescription& outType)
{
	outType.Field("Date", &UiNewsData::Date);
	outType.Field("Description", &UiNewsData::Description);
}

void UiNewsData::Begin(const std::string& inTimestamp, const NewsContent& inContent, OnSize inOnSizeSet)
{
	const std::optional<std::int64_t> date = Dates::Parse(inTimestamp);
	_onSizeSet = std::move(inOnSizeSet);
	// A timestamp that can't be parsed gives an empty date, and the page still appears.
	date ? ShowDate(*Date, *date) : Date->SetText("");
	Description->SetText(GetText(inContent.Description));
	_canvas = GetComponent<engine::CanvasGroup>();
	// Transparent rather than inactive, so that the layout can work on the page while the player
	// doesn't see it.
	_canvas->SetAlpha(0.0f);
	// Comes last, because the task uses the callback and the canvas set above.
	StartTask(GetRecSize());
}

// The height is read while the page is still invisible, so a size change made by SettledHeight
// isn't seen. The callback must not be empty, since calling an empty std::function throws.
engine::Task UiNewsData::GetRecSize()
{
	engine::Layout::Rebuild(Holder());
	for (int i = 0; i < FRAMES_TO_SETTLE; ++i)
	{
		co_await engine::NextFrame();
	}
	const float height = SettledHeight();
	_canvas->SetAlpha(1.0f);
	_onSizeSet(height);
}

float UiNewsData::SettledHeight()
{
	return engine::UiRect::Get(Holder()).Size().Y;
}

// --- Items ---

void UiNewsDataItem::DescribeItem(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Operation("LoadItemInfo", &UiNewsDataItem::LoadItemInfo);
}

void UiNewsDataItem::SetData(const std::string& inTimestamp, const NewsContent& inContent, OnSize inOnSizeSet)
{
	_itemId = inContent.ItemId;
	// An empty id skips the lookup and is handled like an id without a token.
	const TokenDataPtr token = _itemId.empty() ? nullptr : PfGameData::FindToken(_itemId);
	if (token == nullptr)
	{
		engine::Log::Warning("ItemId is null! Failed to load");
		return;
	}
	ShowItem(token, inContent);
	Begin(inTimestamp, inContent, std::move(inOnSizeSet));
}

// Does nothing without a menu or its item info. The lambda captures nothing, so it stays valid
// after this page has been destroyed.
void UiNewsDataItem::LoadItemInfo()
{
	const MainMenuManager* menu = MainMenuManager::Instance();
	if (auto* info = menu != nullptr ? menu->GetComponent<UiItemInfo>() : nullptr)
	{
		info->LoadItemInfo(_itemId, nullptr, [] { engine::UiManager::SendGameEvent("ShowNews"); });
	}
}

void UiNewsDataWeapon::Describe(engine::TypeDescription& outType)
{
	DescribeItem(outType);
	outType.Field("TypeAndRarity", &UiNewsDataWeapon::TypeAndRarity);
	outType.Field("InfoStats", &UiNewsDataWeapon::InfoStats);
	outType.Field("CharacterList", &UiNewsDataWeapon::CharacterList);
	outType.Field("WeaponImage", &UiNewsDataWeapon::WeaponImage);
	outType.Field("Specs", &UiNewsDataWeapon::Specs);
	outType.Field("CharactersRect", &UiNewsDataWeapon::CharactersRect);
	outType.Field("WeaponRect", &UiNewsDataWeapon::WeaponRect);
}

void UiNewsDataWeapon::ShowItem(const TokenDataPtr& inToken, const NewsContent& inContent)
{
	const bool isPrimary = inToken->Category == Category::Primary;
	const auto setWidth = [](engine::UiRect& outRect, float inWidth) { outRect.SetSize({inWidth, outRect.Size().Y}); };
	InfoStats->LoadItemInfoStats({inToken, PfPlayerData::TokensInventory.Find(inContent.ItemId)});
	CharacterList->LoadCharacters(PfGameData::GetCharactersThatUseThisItem(inContent.ItemId, inToken->Category));
	ShowNewsPicture(*WeaponImage, inToken->Token->ItemImageUrl);
	// Long guns need more width than one-handed weapons.
	setWidth(*WeaponRect, isPrimary ? 440.0f : 280.0f);
	// The two parts share about the same total width: 440 + 216 = 656 for primary weapons, 280 +
	// 370 = 650 for the others.
	setWidth(*CharactersRect, isPrimary ? 216.0f : 370.0f);
	if (!isPrimary)
	{
		WeaponImage->SetNativeSize();
	}
	TypeAndRarity->SetText(WithRarity(inToken->Rarity, "Cat" + std::string(engine::EnumName(inToken->Category))));
}

// Specs and characters count as side by side, so only the taller of them adds to the height of the
// texts. With texts of 60, 20 and 30, specs of 200 and a character list of 150, the result is 110
// + max(200, 150 + 90) = 350.
float UiNewsDataWeapon::SettledHeight()
{
	constexpr float ABOVE_CHARACTERS = 90.0f;
	const auto heightOf = [](const engine::Component& inPart) { return engine::UiRect::Get(inPart.Holder()).Size().Y; };
	const float height = heightOf(*Description) + heightOf(*Date) + heightOf(*TypeAndRarity) +
	                     std::max(Specs->Size().Y, CharacterList->ContainerHeight() + ABOVE_CHARACTERS);
	engine::UiRect& area = engine::UiRect::Get(Holder());
	// The sum is also written to the page, so that its rectangle agrees with the height that is
	// reported. The width is kept.
	area.SetSize({area.Size().X, height});
	return height;
}

void UiNewsDataCharacter::Describe(engine::TypeDescription& outType)
{
	DescribeItem(outType);
	outType.Field("TypeAndRole", &UiNewsDataCharacter::TypeAndRole);
	outType.Field("SkillDescriptionText", &UiNewsDataCharacter::SkillDescriptionText);
	outType.Field("PassiveSkillText", &UiNewsDataCharacter::PassiveSkillText);
	outType.Field("CharacterImage", &UiNewsDataCharacter::CharacterImage);
	outType.Field("AbilityImage", &UiNewsDataCharacter::AbilityImage);
	outType.Field("PassiveImage", &UiNewsDataCharacter::PassiveImage);
}

void UiNewsDataCharacter::ShowItem(const TokenDataPtr& inToken, const NewsContent& inContent)
{
	ShowNewsPicture(*PassiveImage, NewMenus::Utils::StrSkillIconLocation(inContent.ItemId));
	ShowNewsPicture(*CharacterImage, inToken->Token->ItemImageUrl);
	// The ability has a token of its own. If it isn't found, AbilityImage is left as it is.
	if (const TokenDataPtr ability = PfGameData::FindToken(inToken->Ability))
	{
		ShowNewsPicture(*AbilityImage, ability->Token->ItemImageUrl);
	}
	PassiveSkillText->SetText(NewMenus::Utils::StrCharAbilityDesc(inContent.ItemId));
	SkillDescriptionText->SetText(GetText(inContent.Intro));
	TypeAndRole->SetText(WithRarity(inToken->Rarity, GlobalStrings::StrCharacterClass + inContent.ItemId));
}

// --- All other news ---

void UiNewsDataGeneric::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("Intro", &UiNewsDataGeneric::Intro);
	outType.Field("Picture", &UiNewsDataGeneric::Picture);
	outType.Field("RewardObject", &UiNewsDataGeneric::RewardObject);
	outType.Operation("ClaimReward", &UiNewsDataGeneric::ClaimReward);
}

void UiNewsDataGeneric::SetData(const std::string& inTimestamp, const NewsContent& inContent, OnSize inOnSizeSet)
{
	RewardObject->SetActive(inContent.Reward.has_value());
	// Without an image the name is the prefix followed by generic, the same one that the button
	// uses for an item of type Generic.
	ShowNewsPicture(*Picture,
	                inContent.Image.empty() ? std::string(GlobalStrings::NewsImage) + "generic" : inContent.Image);
	Intro->SetText(GetText(inContent.Intro));
	// Labels without text are switched off before Begin, so that they are already gone when the
	// height is measured.
	Intro->Holder().SetActive(!inContent.Intro.empty());
	Description->Holder().SetActive(!inContent.Description.empty());
	Begin(inTimestamp, inContent, std::move(inOnSizeSet));
}
