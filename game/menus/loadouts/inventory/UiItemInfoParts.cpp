#include "game/menus/loadouts/inventory/UiItemInfoParts.h"

#include "engine/core/Fields.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/text/NumberText.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/CharacterSkills.h"
#include "game/menus/format/GlobalAssets.h"
#include "game/menus/format/MenuColors.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuPrices.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/ItemCell.h"
#include "game/menus/shell/MenuAudioManager.h"

using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiItemInfoButtons> ITEM_INFO_BUTTONS("UiItemInfoButtons");
const engine::Registration<UiItemInfoDescription> ITEM_INFO_DESCRIPTION("UiItemInfoDescription");
const engine::Registration<UiItemInfoCharIcons> ITEM_INFO_CHAR_ICONS("UiItemInfoCharIcons");
const engine::Registration<UiUpgradeBar> UPGRADE_BAR("UiUpgradeBar");

std::string OutOf(int inPresent, int inWhole)
{
	return std::to_string(inPresent) + GlobalStrings::Slash + std::to_string(inWhole);
}

} // namespace

std::optional<UpgradePrice> UpgradePrice::Of(const TokenData& inToken, int inPresentLevel)
{
	const std::optional<int> cards = PfGameData::CostOfLevel(PfGameData::CardsCost, inPresentLevel + 1, inToken.Rarity);
	const std::optional<int> cash = PfGameData::CostOfLevel(PfGameData::CashCosts, inPresentLevel + 1, inToken.Rarity);
	return cards && cash ? std::optional(UpgradePrice{*cards, *cash}) : std::nullopt;
}

// --- The upgrade ---

void UiItemInfoButtons::Describe(engine::TypeDescription& outType)
{
	outType.Field("UpgradeArea", &UiItemInfoButtons::UpgradeArea);
	outType.Field("CardsFill", &UiItemInfoButtons::CardsFill);
	outType.Field("CardsFull", &UiItemInfoButtons::CardsFull);
	outType.Field("CardMaxLvl", &UiItemInfoButtons::CardMaxLvl);
	outType.Field("CardsNum", &UiItemInfoButtons::CardsNum);
	outType.Field("CashCostActive", &UiItemInfoButtons::CashCostActive);
	outType.Field("CashCostDisabled", &UiItemInfoButtons::CashCostDisabled);
	outType.Field("UpgradeEnabled", &UiItemInfoButtons::UpgradeEnabled);
	outType.Field("UpgradeDisabled", &UiItemInfoButtons::UpgradeDisabled);
	outType.Field("MaxLevel", &UiItemInfoButtons::MaxLevel);
	outType.Field("m_InventoryUpgrade", &UiItemInfoButtons::m_InventoryUpgrade);
}

void UiItemInfoButtons::LoadItemInfoButtons(const TokenData& inToken, const InventoryItem* inOwned)
{
	const std::optional<UpgradePrice> price =
	    inOwned != nullptr ? UpgradePrice::Of(inToken, inOwned->Level) : std::nullopt;
	const bool isAtTop = inOwned != nullptr && !price;
	const bool isForSale = price && inToken.Category != Category::Mask;
	UpgradeArea->SetActive(isAtTop || isForSale);
	CardMaxLvl->SetActive(isAtTop);
	MaxLevel->SetActive(isAtTop);
	if (!isForSale)
	{
		if (isAtTop)
		{
			CardsNum->SetText(OutOf(inOwned->NumTokens, inOwned->NumTokens));
			CardsFill->Holder().SetActive(false);
			CardsFull->SetActive(false);
			UpgradeEnabled->SetActive(false);
			UpgradeDisabled->SetActive(false);
		}
		return;
	}
	const UpgradePrice cost = price.value_or(UpgradePrice());
	const int cards = inOwned->NumTokens;
	const bool isEnough = cards >= cost.Cards;
	CardsNum->SetText(OutOf(cards, cost.Cards));
	CardsFill->SetFillAmount(static_cast<float>(cards) / static_cast<float>(cost.Cards));
	CardsFill->Holder().SetActive(!isEnough);
	CardsFull->SetActive(isEnough);
	CashCostActive->SetText(NewMenus::Utils::StrGetCashInColor(cost.Cash, true));
	CashCostDisabled->SetText(FormatNumber(static_cast<double>(cost.Cash), 0) + NewMenus::Utils::GetStrCashIcon());
	UpgradeEnabled->SetActive(isEnough);
	UpgradeDisabled->SetActive(!isEnough);
	_upgradeSound = inToken.UpgradeSound;
	_isCharacter = inToken.Category == Category::Character;
}

void UiItemInfoButtons::PlayUpgradeFX()
{
	if (m_InventoryUpgrade)
	{
		m_InventoryUpgrade->Holder().SetActive(true);
		m_InventoryUpgrade->Stop(); // otherwise a second upgrade within a second would have no sparks
		m_InventoryUpgrade->Play();
	}
	MenuAudioManager* audio = MenuAudioManager::Instance();
	if (audio == nullptr || _upgradeSound.empty())
	{
		return;
	}
	_isCharacter ? audio->PlaySoundSpeech(_upgradeSound) : audio->PlaySoundEffect(_upgradeSound);
}

void UiItemInfoButtons::StopUpgradeFX()
{
	if (m_InventoryUpgrade)
	{
		m_InventoryUpgrade->Stop();
		m_InventoryUpgrade->Holder().SetActive(false);
	}
}

// --- Texts and images ---

void UiItemInfoDescription::Describe(engine::TypeDescription& outType)
{
	outType.Field("Name", &UiItemInfoDescription::Name);
	outType.Field("Level", &UiItemInfoDescription::Level);
	outType.Field("Rarity", &UiItemInfoDescription::Rarity);
	outType.Field("Line1", &UiItemInfoDescription::Line1);
	outType.Field("CardImage", &UiItemInfoDescription::CardImage);
	outType.Field("IconSecondary", &UiItemInfoDescription::IconSecondary);
	outType.Field("IconPrimary", &UiItemInfoDescription::IconPrimary);
	outType.Field("IconGeneric", &UiItemInfoDescription::IconGeneric);
	outType.Field("IconBig", &UiItemInfoDescription::IconBig);
	outType.Field("IconBigInfo", &UiItemInfoDescription::IconBigInfo);
	outType.Field("ItemCardName", &UiItemInfoDescription::ItemCardName);
	outType.Field("ItemCardCategory", &UiItemInfoDescription::ItemCardCategory);
}

void UiItemInfoDescription::LoadDescription(const TokenDataPtr& inToken, const InventoryItem* inOwned)
{
	const std::string& id = inToken->Token->ItemId;
	const std::string name = NewMenus::Utils::StrItemName(id);
	Name->SetText(name);
	ItemCardName->SetText(name);
	Line1->SetText(NewMenus::Utils::StrItemDescription(id));
	Rarity->SetText(GlobalAssets::GetRarityName(inToken->Rarity));
	Rarity->SetColor(NewMenus::Utils::GetRarityTextColor(inToken->Rarity));
	if (const GlobalAssets* assets = GlobalAssets::Instance())
	{
		CardImage->SetSprite(assets->GetCard(inToken->Rarity));
	}
	const bool hasLevel =
	    inOwned != nullptr && inToken->Rarity != ::Rarity::None && inToken->Category != Category::Mask;
	Level->SetText(hasLevel ? GetText(GlobalStrings::StrLevel, std::to_string(inOwned->Level)) : std::string());
	ItemCardCategory->SetText(NewMenus::Utils::GetCategoryShortName(inToken->Category) + " | " +
	                          NewMenus::Utils::StrRarityWithColor(inToken->Rarity));
	_itemToken = inToken;
}

void UiItemInfoDescription::HandleEnabled()
{
	if (_itemToken == nullptr)
	{
		return;
	}
	const engine::Ref<engine::RawImage>& icon = _itemToken->Category == Category::Primary     ? IconPrimary
	                                            : _itemToken->Category == Category::Secondary ? IconSecondary
	                                                                                          : IconGeneric;
	for (const engine::Ref<engine::RawImage>& one : {IconPrimary, IconSecondary, IconGeneric})
	{
		one->Holder().SetActive(one == icon);
	}
	const std::string& path = _itemToken->Token->ItemImageUrl;
	StartTask(ShowPicture(icon, path, m_RequestHolders[0]));
	// Not every screen has the large images.
	StartTask(ShowPicture(IconBig, path + "B", m_RequestHolders[1]));
	StartTask(ShowPicture(IconBigInfo, path + "B", m_RequestHolders[2]));
}

engine::Task UiItemInfoDescription::ShowPicture(engine::Ref<engine::RawImage> outImage, std::string inPath,
                                                SpriteLoader::RequestHolder outHolder)
{
	if (!outImage)
	{
		co_return;
	}
	const engine::Vector2 room = m_MaxImageSizes.try_emplace(outImage.Get(), outImage->Area().Size()).first->second;
	co_await NewMenus::Utils::LoadItemInternal(outImage, std::move(inPath), std::move(outHolder), true);
	if (outImage)
	{
		ItemCell::FitInto(*outImage, room);
	}
}

void UiItemInfoDescription::HandleDestroyed()
{
	for (SpriteLoader::RequestHolder& holder : m_RequestHolders)
	{
		holder.CleanUpAndAssign(nullptr);
	}
}

// --- A character's ability ---

void UiItemInfoCharIcons::Describe(engine::TypeDescription& outType)
{
	outType.Field("Icons", &UiItemInfoCharIcons::Icons);
	outType.Field("IconSkill", &UiItemInfoCharIcons::IconSkill);
	outType.Field("SkillText", &UiItemInfoCharIcons::SkillText);
}

void UiItemInfoCharIcons::SetIcons(const TokenDataPtr& inToken)
{
	const bool isCharacter = inToken->Category == Category::Character;
	Icons->SetActive(isCharacter);
	_itemToken = isCharacter ? inToken : nullptr;
	IconSkill->SetTexture(nullptr); // until that of the new character is loaded
	if (Holder().IsActive())
	{
		LoadIcons();
	}
}

void UiItemInfoCharIcons::LoadIcons()
{
	if (_itemToken == nullptr)
	{
		return;
	}
	const std::string& id = _itemToken->Token->ItemId;
	StartTask(NewMenus::Utils::LoadItemInternal(IconSkill, NewMenus::Utils::StrSkillIconLocation(id), m_RequestHolder));
	SkillText->SetText(NewMenus::Utils::StrCharAbilityDesc(id));
}

// --- The bar ---

void UiUpgradeBar::Describe(engine::TypeDescription& outType)
{
	outType.Field("FillBar", &UiUpgradeBar::FillBar);
	outType.Field("FillRect", &UiUpgradeBar::FillRect);
	outType.Field("Amount", &UiUpgradeBar::Amount);
}

void UiUpgradeBar::SetAmount(int inCurrent, int inMax)
{
	_current = inCurrent;
	_max = inMax;
	Amount->SetText(OutOf(inCurrent, inMax));
	const bool isFull = inCurrent >= inMax;
	if (!isFull && inCurrent <= 0)
	{
		FillBar->SetColor(GlobalStrings::ColorTransparent);
		return;
	}
	FillBar->SetColor(isFull ? GlobalStrings::InfamyCompletedCircle : GlobalStrings::DefaultBlueHighlight);
	const engine::UiAnchors& anchors = FillRect->Anchors();
	FillRect->SetAnchors(
	    anchors.Min, isFull
	                     ? engine::Vector2{1.0f, 1.0f}
	                     : engine::Vector2{static_cast<float>(inCurrent) / static_cast<float>(inMax), anchors.Max.Y});
}

void UiUpgradeBar::SetWithId(const std::string& inItemId)
{
	const InventoryItem* owned = PfPlayerData::TokensInventory.Find(inItemId);
	const TokenDataPtr token = PfGameData::FindToken(inItemId);
	const int level = owned != nullptr ? owned->Level + 1 : 1;
	const int cards = owned != nullptr ? owned->NumTokens : 0;
	const std::optional<int> needed =
	    token != nullptr ? PfGameData::CostOfLevel(PfGameData::CardsCost, level, token->Rarity) : std::nullopt;
	SetAmount(cards, needed.value_or(cards));
	m_IsAtTop = owned != nullptr && !needed;
	if (m_IsAtTop)
	{
		Amount->SetText(GetText("ItemInfo_MaxLevel"));
	}
}

void UiUpgradeBar::CountUp(const std::string& inItemId, int inAdded)
{
	SetWithId(inItemId); // sets the maximum of the present level
	if (!m_IsAtTop)
	{
		SetAmount(_current - inAdded, _max);
		AddAmount(inAdded);
	}
}

void UiUpgradeBar::AddAmount(int inAdded)
{
	constexpr double SECONDS = 0.5;
	constexpr double DELAY = 0.05;
	m_Adding.Stop(engine::TweenEnd::Complete);
	m_Adding =
	    engine::Tween::Whole(_current, _current + inAdded, SECONDS, [this](int inNow) { SetAmount(inNow, _max); });
	m_Adding.SetDelay(DELAY).SetTarget(*this);
}
