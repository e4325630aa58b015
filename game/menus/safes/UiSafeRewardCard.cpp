#include "game/menus/safes/UiSafeRewardCard.h"

#include "engine/core/Fields.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/GlobalAssets.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/ItemCell.h"
#include "game/menus/shell/MenuAudioManager.h"

#include <stdexcept>

using engine::Tween;

namespace
{

const engine::Registration<UiSafeRewardCard> UI_SAFE_REWARD_CARD("UiSafeRewardCard");

constexpr double SECONDS_BETWEEN_CARDS = 0.2;
constexpr double SECONDS_TO_APPEAR = 0.2;
const engine::Vector3 FLUTTER(0.0f, 25.0f, 45.0f); // in degrees

} // namespace

void UiSafeRewardCard::Describe(engine::TypeDescription& outType)
{
	outType.Field("CardImage", &UiSafeRewardCard::CardImage);
	outType.Field("IconSecondary", &UiSafeRewardCard::IconSecondary);
	outType.Field("IconPrimary", &UiSafeRewardCard::IconPrimary);
	outType.Field("IconGeneric", &UiSafeRewardCard::IconGeneric);
	outType.Field("Quantity", &UiSafeRewardCard::Quantity);
	outType.Field("BaseTranform", &UiSafeRewardCard::BaseTranform);
	outType.Field("BaseCanvas", &UiSafeRewardCard::BaseCanvas);
	outType.Field("ItemName", &UiSafeRewardCard::ItemName);
	outType.Field("ItemCategory", &UiSafeRewardCard::ItemCategory);
	outType.Field("NewCard", &UiSafeRewardCard::NewCard);
}

void UiSafeRewardCard::LoadCard(const std::string& inItemId, int inQuantity, bool inDoAnim, bool inIsNew)
{
	_itemToken = PfGameData::FindToken(inItemId);
	if (_itemToken == nullptr)
	{
		throw std::invalid_argument("There is no card '" + inItemId + "'");
	}
	if (const GlobalAssets* assets = GlobalAssets::Instance())
	{
		CardImage->SetSprite(assets->GetCard(_itemToken->Rarity));
	}
	Quantity->SetText(NewMenus::Utils::GetText(GlobalStrings::StrSafeRewardCardsNum, std::to_string(inQuantity)));
	Quantity->Holder().SetActive(inQuantity > 0);
	for (const engine::Ref<engine::RawImage>& icon : {IconPrimary, IconSecondary, IconGeneric})
	{
		icon->Holder().SetActive(icon == Icon());
	}
	_ImageLoaded = false;
	if (inDoAnim)
	{
		Appear(inIsNew);
	}
	ItemName->SetText(NewMenus::Utils::StrItemName(inItemId));
	ItemCategory->SetText(NewMenus::Utils::GetCategoryShortName(_itemToken->Category) + " | " +
	                      NewMenus::Utils::StrRarityWithColor(_itemToken->Rarity));
}

const engine::Ref<engine::RawImage>& UiSafeRewardCard::Icon() const
{
	return _itemToken->Category == Category::Primary     ? IconPrimary
	       : _itemToken->Category == Category::Secondary ? IconSecondary
	                                                     : IconGeneric;
}

void UiSafeRewardCard::Appear(bool inIsNew)
{
	const int place = Holder().SiblingIndex();
	BaseCanvas->SetAlpha(0.0f);
	Tween::Number(0.0f, 1.0f, SECONDS_TO_APPEAR, [canvas = BaseCanvas](float inAlpha) { canvas->SetAlpha(inAlpha); })
	    .SetDelay((place - 1) * SECONDS_BETWEEN_CARDS)
	    .SetTarget(*BaseCanvas);
	// Plays the sound when the card begins to move.
	Tween::Number(0.0f, 1.0f, 0.0, [](float) {})
	    .SetDelay(place * SECONDS_BETWEEN_CARDS)
	    .SetTarget(*this)
	    .OnCompleted([] { MenuAudioManager::Instance()->PlaySoundEffect(GlobalStrings::SoundCountLoop); });
	Tween::PunchRotation(*BaseTranform, FLUTTER, SECONDS_TO_APPEAR, 4, 0.5f)
	    .SetDelay(place * SECONDS_BETWEEN_CARDS)
	    .OnCompleted([badge = NewCard, inIsNew] { badge->SetActive(inIsNew); });
}

void UiSafeRewardCard::HandleUpdate()
{
	if (!_ImageLoaded)
	{
		LoadImages();
	}
}

void UiSafeRewardCard::LoadImages()
{
	_ImageLoaded = true;
	const engine::Ref<engine::RawImage> icon = Icon();
	icon->SetColor(GlobalStrings::ColorTransparent);
	const engine::Vector2 room = icon->Area().Size();
	StartTask(
	    NewMenus::Utils::LoadItemInternal(icon, _itemToken->Token->ItemImageUrl, m_RequestHolder, true, [icon, room] {
		    if (icon)
		    {
			    ItemCell::FitInto(*icon, room);
			    icon->SetColor(GlobalStrings::WhiteFull);
		    }
	    }));
}
