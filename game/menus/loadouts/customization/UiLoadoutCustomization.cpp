#include "game/menus/loadouts/customization/UiLoadoutCustomization.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/builds/UiGridLoadoutItemSelection.h"
#include "game/menus/loadouts/builds/UiLoadoutBuildConfig.h"
#include "game/menus/loadouts/builds/UiLoadoutGridItemNew.h"
#include "game/menus/loadouts/builds/UiLoadoutItemsGrid.h"
#include "game/menus/loadouts/builds/UiLoadoutWidgets.h"
#include "game/menus/loadouts/customization/UiSkinSelection.h"
#include "game/menus/loadouts/turntable/Menu3DItemsManager.h"
#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"

#include <algorithm>
#include <iterator>

using engine::UiManager;
using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiLoadoutCustomization> LOADOUT_CUSTOMIZATION("UiLoadoutCustomization");

bool IsForHeisters(Group inGroup)
{
	return inGroup != Group::Cop;
}

} // namespace

void UiLoadoutCustomization::Describe(engine::TypeDescription& outType)
{
	outType.Field("ItemGrid", &UiLoadoutCustomization::ItemGrid);
	outType.Field("CustomItems", &UiLoadoutCustomization::CustomItems);
	outType.Field("PrimarySkinImage", &UiLoadoutCustomization::PrimarySkinImage);
	outType.Field("SecondarySkinImage", &UiLoadoutCustomization::SecondarySkinImage);
	outType.Field("ArmorSkinImage", &UiLoadoutCustomization::ArmorSkinImage);
	outType.Field("PoseImage", &UiLoadoutCustomization::PoseImage);
	outType.Field("ObjectsManager", &UiLoadoutCustomization::ObjectsManager);
	outType.Field("ItemsManager", &UiLoadoutCustomization::ItemsManager);
	outType.Field("CharacterRenderArea", &UiLoadoutCustomization::CharacterRenderArea);
	outType.Field("ItemRenderArea", &UiLoadoutCustomization::ItemRenderArea);
	outType.Field("PaletteGrid", &UiLoadoutCustomization::PaletteGrid);
	outType.Field("SkinName", &UiLoadoutCustomization::SkinName);
	outType.Field("ItemType", &UiLoadoutCustomization::ItemType);
	outType.Field("ItemName", &UiLoadoutCustomization::ItemName);
	outType.Field("ConfigPanel", &UiLoadoutCustomization::ConfigPanel);
	outType.Field("InfoPanel", &UiLoadoutCustomization::InfoPanel);
	outType.Field("TabsPanel", &UiLoadoutCustomization::TabsPanel);
	outType.Operation("BuildUpdate", &UiLoadoutCustomization::BuildUpdate);
	outType.Operation("OnInfoButtonSelected", &UiLoadoutCustomization::OnInfoButtonSelected);
	outType.Operation("ApplySkinAndClose", &UiLoadoutCustomization::ApplySkinAndClose);
}

void UiLoadoutCustomization::HandleCreated()
{
	_configStartPos = ConfigPanel->AnchoredPosition().X;
	m_InfoStartPos = InfoPanel->AnchoredPosition().X;
	_tabsStartPos = TabsPanel->AnchoredPosition().X;
	PaletteGrid->Holder().SetActive(false);
}

void UiLoadoutCustomization::HandleDestroyed()
{
	for (SpriteLoader::RequestHolder& holder : m_RequestHolders)
	{
		holder.CleanUpAndAssign(nullptr);
	}
}

LoadoutBuildData& UiLoadoutCustomization::Build()
{
	return m_BuildConfig->CurrentBuild();
}

void UiLoadoutCustomization::LoadBuildCustom(UiLoadoutBuildConfig& inBuild)
{
	m_BuildConfig = inBuild;
	FillBuild();
	OnCustomItemSelected(_currentSelection);
}

std::string* UiLoadoutCustomization::SkinnedItem(Category inCategory)
{
	const BuildSlot* slot = BuildSlot::Find(inCategory);
	return slot != nullptr && slot->Skin != nullptr ? &(Build().*slot->Item) : nullptr;
}

int* UiLoadoutCustomization::SkinOf(Category inCategory)
{
	const BuildSlot* slot = BuildSlot::Find(inCategory);
	return slot != nullptr && slot->Skin != nullptr ? &(Build().*slot->Skin) : nullptr;
}

int UiLoadoutCustomization::GetCurrentSkin(Category inCategory)
{
	const int* skin = SkinOf(inCategory);
	return skin != nullptr ? *skin : 0;
}

void UiLoadoutCustomization::ShowSkinIcon(Category inCategory)
{
	const struct
	{
		Category Kind;
		engine::Ref<engine::RawImage> Image;
	} places[] = {{Category::Primary, PrimarySkinImage},
	              {Category::Secondary, SecondarySkinImage},
	              {Category::Armor, ArmorSkinImage}};
	for (std::size_t i = 0; i < std::size(places); ++i)
	{
		if (places[i].Kind == inCategory && places[i].Image)
		{
			StartTask(NewMenus::Utils::LoadSkinIcon(
			    places[i].Image,
			    NewMenus::Utils::GetSkinPalettePath(*SkinnedItem(inCategory), GetCurrentSkin(inCategory)),
			    m_RequestHolders[i]));
		}
	}
}

void UiLoadoutCustomization::ShowSkinName(Category inCategory)
{
	const std::string* item = SkinnedItem(inCategory);
	SkinName->SetText(inCategory == Category::Character ? NewMenus::Utils::StrPoseName(std::to_string(Build().PoseId))
	                  : item != nullptr ? NewMenus::Utils::GetSkinName(*item, GetCurrentSkin(inCategory))
	                                    : std::string());
}

void UiLoadoutCustomization::FillBuild()
{
	LoadoutBuildData& build = Build();
	for (int i = 0; i < static_cast<int>(CustomItems.size()); ++i)
	{
		UiLoadoutBuildItem& slot = *CustomItems[static_cast<std::size_t>(i)];
		const auto onClick = [this](int inToggle) { OnCustomItemSelected(inToggle); };
		if (const std::string* item = SkinnedItem(slot.ItemCategory))
		{
			slot.SetupItem(PfGameData::FindToken(*item), i, onClick);
			ShowSkinIcon(slot.ItemCategory);
		}
		else if (slot.ItemCategory == Category::Character)
		{
			slot.SetupItemAsPose(build.PoseId, i, onClick);
		}
		else if (slot.ItemCategory != Category::Throw)
		{
			slot.SetupItem(PfGameData::FindToken(slot.ItemCategory == Category::Mask ? build.Mask : build.Ability), i,
			               onClick);
		}
	}
}

UiLoadoutBuildItem& UiLoadoutCustomization::SelectedSlot() const
{
	return *CustomItems[static_cast<std::size_t>(_currentSelection)];
}

void UiLoadoutCustomization::MarkSelected(int inToggleId)
{
	for (int i = 0; i < static_cast<int>(CustomItems.size()); ++i)
	{
		CustomItems[static_cast<std::size_t>(i)]->SetSelected(i == inToggleId);
	}
}

void UiLoadoutCustomization::OnCustomItemSelected(int inToggleId)
{
	MarkSelected(inToggleId);
	const bool isOther = inToggleId != _currentSelection;
	_currentSelection = inToggleId;
	const UiLoadoutBuildItem& slot = SelectedSlot();
	const Category category = slot.ItemCategory;
	const SelectedLoadoutItem selected{slot.ItemId(), IsForHeisters(slot.Group)};
	m_Shown = LookOfBuild(category);
	FillCustomizationGrid(category, slot.ItemId());
	ShowSkinName(category);
	if (category == Category::Character)
	{
		ItemName->SetText(GetText(GlobalStrings::StrPoseTitle));
		ItemType->SetText(GetText(GlobalStrings::StrPoseSubTitle));
		Show3DItem(PfGameData::FindToken(Build().Character), selected, isOther);
		ObjectsManager->ChangeCurrentPose(Build().PoseId);
		return;
	}
	ItemType->SetText(GetText(category == Category::Mask ? GlobalStrings::CatShortMask : GlobalStrings::StrSkinTitle));
	ItemName->SetText(NewMenus::Utils::StrItemName(slot.ItemId()));
	Show3DItem(PfGameData::FindToken(slot.ItemId()), selected, isOther);
}

UiLoadoutCustomization::TokenList UiLoadoutCustomization::ListMasks(const std::string& inPresent)
{
	const TokenDataPtr present = PfGameData::FindToken(inPresent);
	TokenList masks;
	for (const auto& [id, token] : PfGameData::TokensData)
	{
		if (token->Category == Category::Mask && PfPlayerData::TokensInventory.Contains(id) &&
		    token->Group == present->Group)
		{
			masks.push_back(token);
		}
	}
	return masks;
}

void UiLoadoutCustomization::FillCustomizationGrid(Category inCategory, const std::string& inItemId)
{
	TokenList entries;
	std::string equipped = inItemId;
	const auto addSkins = [&](const std::vector<int>& inSkins) {
		for (const int skin : inSkins)
		{
			entries.push_back(
			    std::make_shared<TokenData>(NewMenus::Utils::CreateFakeTokenForSkin(inItemId, skin, inCategory)));
			equipped += skin == GetCurrentSkin(inCategory) ? std::to_string(skin) : std::string();
		}
	};
	switch (inCategory)
	{
	case Category::Primary:
	case Category::Secondary:
		addSkins(PfPlayerData::PlayerSkins.ContainsWeapon(inItemId) ? PfPlayerData::PlayerSkins.GetWeaponSkins(inItemId)
		                                                            : std::vector<int>{0});
		break;
	case Category::Armor:
		addSkins(PfPlayerData::PlayerSkins.GetArmorSkinList(PfGameData::FindToken(Build().Character)->Group));
		break;
	case Category::Character:
		for (const int pose : PfPlayerData::PlayerPoseIds)
		{
			entries.push_back(
			    std::make_shared<TokenData>(NewMenus::Utils::CreateFakeTokenForPose(pose, Build().Character)));
		}
		break;
	case Category::Mask:
		entries = ListMasks(inItemId);
		break;
	default:
		break;
	}
	ItemGrid->LoadItemList(equipped, std::move(entries));
}

// --- 3D preview ---

UiLoadoutCustomization::Look UiLoadoutCustomization::LookOfBuild(Category inCategory)
{
	if (inCategory == Category::Character)
	{
		return {inCategory, Build().Character, Build().PoseId};
	}
	const std::string* item = SkinnedItem(inCategory);
	return {inCategory, item != nullptr ? *item : Build().Mask, GetCurrentSkin(inCategory)};
}

// Changes the preview only, not the build.
void UiLoadoutCustomization::Show(const Look& inLook)
{
	m_Shown = inLook;
	const TokenDataPtr token = PfGameData::FindToken(inLook.Item);
	switch (inLook.Kind)
	{
	case Category::Primary:
	case Category::Secondary:
		ItemsManager->SetSkin(*token, inLook.Variant);
		break;
	case Category::Armor:
		if (inLook.Item != NO_ARMOUR)
		{
			ObjectsManager->ChangeArmorSkin(Build().Character, inLook.Variant);
		}
		break;
	case Category::Character:
		ObjectsManager->ChangeCurrentPose(inLook.Variant);
		break;
	case Category::Mask:
	{
		const SelectedLoadoutItem selected{inLook.Item, IsForHeisters(token->Group)};
		ItemsManager->SetPreviewItem(token, &selected, 0, false);
		break;
	}
	default:
		break;
	}
}

void UiLoadoutCustomization::Show3DItem(const TokenDataPtr& inToken, const SelectedLoadoutItem& inSelected,
                                        bool inReloads)
{
	const bool isWorn = inToken->Category == Category::Armor || inToken->Category == Category::Character;
	if (isWorn)
	{
		const engine::Vector3 place = ObjectsManager->ConfigShow->LocalPosition();
		if (ObjectsManager->LoaodutBuildRoot->IsActive())
		{
			ObjectsManager->SetDefaultPose();
			ObjectsManager->CharacterMove(0.25f, place);
		}
		else
		{
			LoadoutData loadout;
			PfPlayerData::ConvertBuildDataIntoLoadoutData(Build(), loadout);
			ObjectsManager->CharacterShow(loadout, place, 0.0f, true,
			                              inToken->Category == Category::Character ? Build().PoseId : -1);
		}
		ItemsManager->ItemPreviewExit(0.0f, true, true);
	}
	else
	{
		engine::Vector3 start = ItemsManager->m_ItemRoot->LocalPosition();
		if (inReloads || !ItemRenderArea->IsActive())
		{
			ItemsManager->SetPreviewItem(inToken, &inSelected, GetCurrentSkin(inToken->Category), false);
			start = ItemsManager->BuildItemHide->LocalPosition();
		}
		ItemsManager->ItemPreviewEnter(start, ItemsManager->ConfigShow->LocalPosition(), 0.5f);
		ObjectsManager->CharacterHide(0.0f, ObjectsManager->LoaodutBuildHide->LocalPosition());
	}
	CharacterRenderArea->SetActive(isWorn);
	ItemRenderArea->SetActive(!isWorn);
}

// --- Changing the build ---

void UiLoadoutCustomization::ApplyLook(const Look& inLook)
{
	LoadoutBuildData& build = Build();
	if (int* skin = SkinOf(inLook.Kind))
	{
		*skin = inLook.Variant;
		ShowSkinIcon(inLook.Kind);
	}
	else if (inLook.Kind == Category::Character)
	{
		build.PoseId = inLook.Variant;
		SelectedSlot().UpdatePose(build.PoseId);
	}
	else if (inLook.Kind == Category::Mask)
	{
		build.Mask = inLook.Item;
		SelectedSlot().UpdateItem(*PfGameData::FindToken(build.Mask));
		ItemName->SetText(NewMenus::Utils::StrItemName(build.Mask));
	}
	ShowSkinName(inLook.Kind);
	m_BuildConfig->OnBuildChanged();
}

void UiLoadoutCustomization::BuildUpdate()
{
	const UiLoadoutGridItemNew* cell = UiGridLoadoutItemSelection::SelectedItem();
	if (cell == nullptr)
	{
		return;
	}
	// See UiLoadoutGridItemNew for the format of the IDs.
	const std::string id = cell->ItemId;
	Look look = LookOfBuild(cell->Category);
	if (cell->Category == Category::Mask)
	{
		look.Item = id;
	}
	else
	{
		look.Variant = std::stoi(cell->Category == Category::Character ? id : id.substr(look.Item.size()));
	}
	ItemGrid->UpdateEquippedItem(id);
	Show(look);
	ApplyLook(look);
	UiGridLoadoutItemSelection::SetSelectedItem(nullptr);
}

// --- Closing ---

void UiLoadoutCustomization::TabChange(bool inIsOn)
{
	if (!inIsOn)
	{
		Exit();
	}
}

bool UiLoadoutCustomization::TryClose()
{
	UiManager::PlaySound(GlobalStrings::SoundMenuExit);
	if (_screen == CustomScreen::Zoomed)
	{
		ZoomObjects(false);
		PaletteGrid->Close();
		OnReturnFromSkinSelection(_currentSelection);
		_screen = CustomScreen::Main;
		return false;
	}
	Exit();
	return true;
}

void UiLoadoutCustomization::Exit()
{
	_currentSelection = 0;
	m_BuildConfig = nullptr;
	ItemGrid->Close();
	UiManager::Hide("BuildCustomInventory");
	Holder().SetActive(false);
}

void UiLoadoutCustomization::ForceFullClose()
{
	if (std::exchange(_isClosing, true))
	{
		return;
	}
	_currentSelection = 0;
	m_BuildConfig = nullptr;
	const engine::Vector3 hidden = ObjectsManager->LoaodutBuildHide->LocalPosition();
	if (_screen == CustomScreen::Zoomed)
	{
		m_Shown.IsWorn() ? ObjectsManager->CharacterHide(0.15f, hidden)
		                 : ItemsManager->ItemPreviewExit(0.15f, true, true);
		SlidePanels(false, 0.1);
		PaletteGrid->Close();
		_screen = CustomScreen::Main;
		return;
	}
	ItemGrid->Close();
	if (CharacterRenderArea->IsActive())
	{
		ObjectsManager->CharacterHide(0.3f, hidden);
		CharacterRenderArea->SetActive(false);
	}
	if (ItemRenderArea->IsActive())
	{
		ItemsManager->ItemPreviewExit(0.0f, true, true);
		ItemRenderArea->SetActive(false);
	}
}
