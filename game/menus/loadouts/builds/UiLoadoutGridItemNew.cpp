#include "game/menus/loadouts/builds/UiLoadoutGridItemNew.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/GlobalAssets.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/builds/UiGridLoadoutItemSelection.h"

using engine::UiManager;

namespace
{

const engine::Registration<UiLoadoutGridItemNew> GRID_ITEM("UiLoadoutGridItemNew");

constexpr float ITEM_SCALE = 1.2f;
constexpr float POSE_SCALE = 1.1f;

} // namespace

void UiLoadoutGridItemNew::Describe(engine::TypeDescription& outType)
{
	DescribeBase(outType);
	outType.Field("EquippedText", &UiLoadoutGridItemNew::EquippedText);
	outType.Field("EquippedBorder", &UiLoadoutGridItemNew::EquippedBorder);
	outType.Operation("IsClicked", &UiLoadoutGridItemNew::IsClicked);
}

void UiLoadoutGridItemNew::Begin(const TokenData& inToken, const std::string& inId, const std::string& inName,
                                 OnClick inOnClick, bool inIsBig, float inScale)
{
	ItemId = inId;
	Category = inToken.Category;
	Name->SetText(inName);
	_onClick = std::move(inOnClick);
	ChoosePicture(inToken, inIsBig);
	_icon->Holder().SetLocalScale({inScale, inScale, inScale});
}

void UiLoadoutGridItemNew::SetItem(const TokenDataPtr& inToken, bool inIsEquipped, OnClick inOnClick)
{
	const std::string& id = inToken->Token->ItemId;
	IsNotOwned = !PfPlayerData::TokensInventory.Contains(id);
	Begin(*inToken, id, NewMenus::Utils::StrItemName(id), std::move(inOnClick),
	      inToken->Category == ::Category::Primary, ITEM_SCALE);
	ShowRarity(inToken->Rarity);
	RarityName->SetText(GlobalAssets::GetRarityName(inToken->Rarity));
	AppearWithItem();
	SetEquiped(inIsEquipped);
	FillInventoryData(*inToken);
}

void UiLoadoutGridItemNew::ShowPlain(const TokenData& inToken, bool inIsEquipped)
{
	_icon->SetColor(GlobalStrings::ColorTransparent);
	StripeImage->SetColor(GlobalStrings::ColorTransparent);
	const bool isSkin = inToken.Category != ::Category::Character;
	const auto onLoaded = [self = engine::Ref(this), isSkin] {
		if (self)
		{
			self->FitPicture();
			self->_icon->SetColor(GlobalStrings::WhiteFull);
			if (isSkin)
			{
				self->StripeImage->SetColor(GlobalStrings::WhiteFull);
			}
		}
	};
	if (!_loadIcon)
	{
		StartTask(isSkin ? NewMenus::Utils::LoadSkinIcon(_icon, _iconImageUrl, m_RequestHolder, true, onLoaded)
		                 : NewMenus::Utils::LoadItemInternal(_icon, _iconImageUrl, m_RequestHolder, true, onLoaded));
	}
	SetEquiped(inIsEquipped);
	Level->SetText({});
	RarityName->SetText({});
}

void UiLoadoutGridItemNew::SetSkin(const TokenDataPtr& inToken, bool inIsEquipped, OnClick inOnClick)
{
	const std::string& item = inToken->Token->ItemId;
	const int skin = std::stoi(inToken->ItemID.substr(item.size()));
	Begin(*inToken, inToken->ItemID, NewMenus::Utils::GetSkinName(item, skin), std::move(inOnClick), false, ITEM_SCALE);
	ShowRarity(inToken->Rarity);
	ShowPlain(*inToken, inIsEquipped);
}

void UiLoadoutGridItemNew::SetPose(const TokenDataPtr& inToken, bool inIsEquipped, OnClick inOnClick)
{
	Begin(*inToken, inToken->ItemID, NewMenus::Utils::StrPoseName(inToken->ItemID), std::move(inOnClick), false,
	      POSE_SCALE);
	StripeImage->SetSprite(nullptr);
	IconRarityImage->Holder().SetActive(false);
	ShowPlain(*inToken, inIsEquipped);
}

void UiLoadoutGridItemNew::SetEquiped(bool inIsEquipped)
{
	IsEquipped = inIsEquipped;
	Background->SetColor(inIsEquipped ? GlobalStrings::LoadoutGridItemSelected
	                     : IsNotOwned ? GlobalStrings::LoadoutGridItemDisabled
	                                  : GlobalStrings::LoadoutGridItemNormal);
	EquippedText->SetActive(inIsEquipped);
	EquippedBorder->SetActive(inIsEquipped);
}

void UiLoadoutGridItemNew::FillInventoryData(const TokenData& inToken)
{
	const InventoryItem* owned = PfPlayerData::TokensInventory.Find(inToken.Token->ItemId);
	const bool hasLevel = owned != nullptr && inToken.Category != ::Category::Mask;
	Level->SetText(hasLevel ? std::to_string(owned->Level) : std::string());
	ShowOwned(inToken, owned != nullptr);
}

void UiLoadoutGridItemNew::IsClicked()
{
	if (UiManager::AreClicksDisabled())
	{
		return;
	}
	UiManager::PlaySound(GlobalStrings::SoundSelectionNext);
	const UiLoadoutGridItemNew* selected = UiGridLoadoutItemSelection::SelectedItem();
	if (selected != nullptr && selected->ItemId == ItemId)
	{
		UiGridLoadoutItemSelection::SetSelectedItem(nullptr);
		return;
	}
	if (_onClick)
	{
		_onClick(ItemId);
	}
	UiGridLoadoutItemSelection::SetSelectedItem(this);
}
