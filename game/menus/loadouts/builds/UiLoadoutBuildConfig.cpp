#include "game/menus/loadouts/builds/UiLoadoutBuildConfig.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/menus/format/CharacterSkills.h"
#include "game/menus/format/MenuPictures.h"
#include "game/menus/format/MenuTexts.h"
#include "game/menus/loadouts/builds/UiGridLoadoutItemSelection.h"
#include "game/menus/loadouts/builds/UiLoadoutGridItemNew.h"
#include "game/menus/loadouts/builds/UiLoadoutItemsGrid.h"
#include "game/menus/loadouts/builds/UiLoadoutWidgets.h"
#include "game/menus/loadouts/inventory/UiItemInfoStats.h"
#include "game/menus/loadouts/turntable/Menu3DItemsManager.h"
#include "game/menus/loadouts/turntable/Menu3DObjectsManager.h"

#include <algorithm>

using engine::UiManager;
using NewMenus::Utils::GetText;

namespace
{

const engine::Registration<UiLoadoutItemInfo> LOADOUT_ITEM_INFO("UiLoadoutItemInfo");
const engine::Registration<UiLoadoutBuildConfig> LOADOUT_BUILD_CONFIG("UiLoadoutBuildConfig");

constexpr BuildSlot SLOTS[] = {{Category::Primary, &LoadoutBuildData::Primary, &LoadoutBuildData::PrimarySkin},
                               {Category::Armor, &LoadoutBuildData::Armor, &LoadoutBuildData::ArmorSkin},
                               {Category::Secondary, &LoadoutBuildData::Secondary, &LoadoutBuildData::SecondarySkin},
                               {Category::Character, &LoadoutBuildData::Character},
                               {Category::Ability, &LoadoutBuildData::Ability},
                               {Category::Throw, &LoadoutBuildData::Throw}};

int PowerOf(const std::string& inId)
{
	const InventoryItem* owned = PfPlayerData::TokensInventory.Find(inId);
	const TokenDataPtr token = PfGameData::FindToken(inId);
	return LevelStats::GetPowerLevel(owned != nullptr ? owned->Level : 1,
	                                 token != nullptr ? token->Rarity : Rarity::Standard);
}

bool Holds(const std::vector<std::string>& inIds, const std::string& inId)
{
	return std::find(inIds.begin(), inIds.end(), inId) != inIds.end();
}

} // namespace

const BuildSlot* BuildSlot::Find(Category inKind)
{
	const auto found = std::find_if(std::begin(SLOTS), std::end(SLOTS),
	                                [inKind](const BuildSlot& inSlot) { return inSlot.Kind == inKind; });
	return found != std::end(SLOTS) ? found : nullptr;
}

// --- Stats ---

void UiLoadoutItemInfo::Describe(engine::TypeDescription& outType)
{
	outType.Field("InfoStats", &UiLoadoutItemInfo::InfoStats);
	outType.Field("ItemName", &UiLoadoutItemInfo::ItemName);
}

void UiLoadoutItemInfo::SetItemInfo(const std::string& inSelectedId, const std::string& inEquippedId)
{
	_itemId = inSelectedId;
	const TokenDataPtr token = PfGameData::FindToken(inSelectedId);
	if (token == nullptr)
	{
		engine::Log::Error("PfGameData.TokensData does NOT contain {}", inSelectedId);
		return;
	}
	if (token->Category == Category::Mask)
	{
		InfoStats->ClearGrid();
		ShowStats(false);
		return;
	}
	ItemName->SetText(NewMenus::Utils::StrItemName(inSelectedId));
	UiItemInfoStats::Subject other;
	if (inSelectedId != inEquippedId)
	{
		other = {PfGameData::FindToken(inEquippedId), PfPlayerData::TokensInventory.Find(inEquippedId)};
		if (other.Token == nullptr)
		{
			engine::Log::Error("PfGameData.TokensData does NOT contain for comparison: {}", inEquippedId);
		}
	}
	InfoStats->LoadItemInfoStats({token, PfPlayerData::TokensInventory.Find(inSelectedId)}, other);
}

void UiLoadoutItemInfo::ShowStats(bool inIsShown)
{
	InfoStats->Holder().SetActive(inIsShown);
}

// --- The build ---

void UiLoadoutBuildConfig::Describe(engine::TypeDescription& outType)
{
	outType.Field("ItemGrid", &UiLoadoutBuildConfig::ItemGrid);
	outType.Field("ItemStats", &UiLoadoutBuildConfig::ItemStats);
	outType.Field("BuildItems", &UiLoadoutBuildConfig::BuildItems);
	outType.Field("CharacterName", &UiLoadoutBuildConfig::CharacterName);
	outType.Field("CharacterRole", &UiLoadoutBuildConfig::CharacterRole);
	outType.Field("Power", &UiLoadoutBuildConfig::Power);
	outType.Field("PassiveSKill", &UiLoadoutBuildConfig::PassiveSKill);
	outType.Field("ObjectsManager", &UiLoadoutBuildConfig::ObjectsManager);
	outType.Field("ItemsManager", &UiLoadoutBuildConfig::ItemsManager);
	outType.Field("CharacterRenderArea", &UiLoadoutBuildConfig::CharacterRenderArea);
	outType.Field("ItemRenderArea", &UiLoadoutBuildConfig::ItemRenderArea);
	outType.Field("_startSelection", &UiLoadoutBuildConfig::_startSelection);
	outType.Operation("BuildUpdate", &UiLoadoutBuildConfig::BuildUpdate);
	outType.Operation("SetBestEquip", &UiLoadoutBuildConfig::SetBestEquip);
	outType.Operation("SaveLoadout", &UiLoadoutBuildConfig::SaveLoadout);
	outType.Operation("ItemInfoSelected", &UiLoadoutBuildConfig::ItemInfoSelected);
	outType.Operation("OnInitTransitionEnded", &UiLoadoutBuildConfig::OnInitTransitionEnded);
}

void UiLoadoutBuildConfig::HandleEnabled()
{
	_isNavigating = false;
	_isClosing = false;
}

void UiLoadoutBuildConfig::HandleDisabled()
{
	if (!_isNavigating)
	{
		_currentSelection = _startSelection;
	}
	_isClosing = false;
}

LoadoutBuildData UiLoadoutBuildConfig::GetDefaultCharacterBuild(const std::string& inCharacterId)
{
	const TokenDataPtr character = PfGameData::FindToken(inCharacterId);
	const auto first = [](const std::vector<std::string>& inItems) {
		return inItems.empty() ? std::string() : inItems.front();
	};
	LoadoutBuildData build;
	build.Character = inCharacterId;
	build.Primary = first(character->Primary);
	build.Secondary = first(character->Secondary);
	build.Mask = character->Mask;
	build.Ability = character->Ability;
	build.Throw = "FragGrenade";
	build.Armor = "Suit";
	return build;
}

LoadoutBuildData& UiLoadoutBuildConfig::CurrentBuild()
{
	LoadoutBuildData* stored = _charAvailable ? PfPlayerData::EditBuild(m_Character) : nullptr;
	return stored != nullptr ? *stored : m_UnownedBuild;
}

void UiLoadoutBuildConfig::LoadBuild(const std::string& inCharacterId, bool inIsAvailable)
{
	if (inCharacterId != m_Character)
	{
		_firstLoad = true;
		PassiveSKill->SetTexture(nullptr); // until that of the new character is loaded
	}
	// A reload of the player's data may have removed the build since the screen opened.
	_charAvailable = inIsAvailable && PfPlayerData::LoadoutBuilds.Contains(inCharacterId);
	m_Character = inCharacterId;
	m_UnownedBuild = GetDefaultCharacterBuild(inCharacterId);
	FillBuild();
}

void UiLoadoutBuildConfig::FillBuild()
{
	const LoadoutBuildData& build = CurrentBuild();
	CharacterName->SetText(NewMenus::Utils::StrItemName(build.Character));
	CharacterRole->SetText(GetText(GlobalStrings::StrCharacterClass + build.Character));
	for (int i = 0; i < static_cast<int>(BuildItems.size()); ++i)
	{
		UiLoadoutBuildItem& item = *BuildItems[static_cast<std::size_t>(i)];
		if (const BuildSlot* slot = BuildSlot::Find(item.ItemCategory))
		{
			item.SetupItem(PfGameData::FindToken(build.*slot->Item), i,
			               [this](int inToggle) { OnBuildItemSelected(inToggle); });
		}
	}
	_totalPower = PfPlayerData::GetTotalPowerFromBuild(build);
	ShowPower();
	const TokenDataPtr character = PfGameData::FindToken(build.Character);
	StartTask(NewMenus::Utils::LoadItemInternal(PassiveSKill, NewMenus::Utils::StrSkillIconLocation(character->ItemID),
	                                            m_RequestHolder));
	// The slot itself is selected only once the page has faded in.
	const std::string selected = BuildItems[static_cast<std::size_t>(_currentSelection)]->ItemId();
	ItemStats->SetItemInfo(selected, selected);
}

void UiLoadoutBuildConfig::ShowPower()
{
	Power->SetText(GetText(GlobalStrings::StrPowerTotal) + " " + std::to_string(_totalPower));
}

void UiLoadoutBuildConfig::OnBuildItemSelected(int inToggleId)
{
	for (int i = 0; i < static_cast<int>(BuildItems.size()); ++i)
	{
		BuildItems[static_cast<std::size_t>(i)]->SetSelected(i == inToggleId);
	}
	_currentSelection = inToggleId;
	const UiLoadoutBuildItem& slot = *BuildItems[static_cast<std::size_t>(inToggleId)];
	if (slot.ItemCategory == Category::Character || slot.ItemCategory == Category::Ability)
	{
		ItemStats->SetItemInfo(slot.ItemId(), slot.ItemId());
		Show3DItem(PfGameData::FindToken(slot.ItemId()), {slot.ItemId(), slot.Group != Group::Cop});
		UiManager::Show("BuildConfigInfoButton");
		return;
	}
	UiManager::Show("LoadoutGrid");
	UiManager::Hide("BuildConfigInfoButton");
	FillBuildGrid(slot.ItemCategory, slot.ItemId());
}

void UiLoadoutBuildConfig::FillBuildGrid(Category inCategory, const std::string& inEquippedId)
{
	const TokenDataPtr character = PfGameData::FindToken(CurrentBuild().Character);
	const auto fits = [&](const std::string& inId, const TokenData& inToken) {
		const bool canCarry = inCategory == Category::Primary     ? Holds(character->Primary, inId)
		                      : inCategory == Category::Secondary ? Holds(character->Secondary, inId)
		                                                          : true;
		// The character's side decides, not that of the equipped item.
		return inToken.Category == inCategory && inToken.IsSameGroup(character->Group == Group::Heister) && canCarry;
	};
	LoadoutGridBase::TokenList owned;
	LoadoutGridBase::TokenList notOwned;
	for (const auto& [id, token] : PfGameData::TokensData)
	{
		if (fits(id, *token))
		{
			(PfPlayerData::TokensInventory.Contains(id) ? owned : notOwned).push_back(token);
		}
	}
	HideRenderers(0.0f, false);
	ItemStats->ShowStats(true);
	ItemStats->SetItemInfo(inEquippedId, inEquippedId);
	ItemGrid->LoadItemList(inEquippedId, std::move(owned), std::move(notOwned),
	                       [this](const std::string& inId) { OnListItemSelected(inId); });
}

void UiLoadoutBuildConfig::OnListItemSelected(const std::string& inItemId)
{
	ItemStats->SetItemInfo(inItemId, BuildItems[static_cast<std::size_t>(_currentSelection)]->ItemId());
}

// --- 3D preview ---

void UiLoadoutBuildConfig::ShowCharacter()
{
	const engine::Vector3 place = ObjectsManager->LoaodutBuildShow->LocalPosition();
	if (!ObjectsManager->LoaodutBuildRoot->IsActive() || _firstLoad)
	{
		LoadoutData loadout;
		PfPlayerData::ConvertBuildDataIntoLoadoutData(CurrentBuild(), loadout);
		ObjectsManager->CharacterShow(loadout, place, 0.3f, true, -1);
		_firstLoad = false;
	}
	else
	{
		ObjectsManager->SetDefaultPose();
		ObjectsManager->CharacterMove(0.25f, place);
	}
	CharacterRenderArea->SetActive(true);
	ItemsManager->ItemPreviewExit(0.0f, true, true);
	ItemRenderArea->SetActive(false);
}

void UiLoadoutBuildConfig::Show3DItem(const TokenDataPtr& inToken, const SelectedLoadoutItem& inSelected)
{
	UiManager::Hide("LoadoutGrid");
	if (inToken->Category == Category::Character)
	{
		ShowCharacter();
		return;
	}
	ItemsManager->SetPreviewItem(inToken, &inSelected, GetCurrentSkin(*inToken), false);
	ItemsManager->ItemPreviewEnter(ItemsManager->BuildItemHide->LocalPosition(),
	                               ItemsManager->BuildItemShow->LocalPosition(), 0.5f);
	ItemRenderArea->SetActive(true);
	ObjectsManager->CharacterHide(0.0f, ObjectsManager->LoaodutBuildHide->LocalPosition());
	CharacterRenderArea->SetActive(false);
}

void UiLoadoutBuildConfig::HideRenderers(float inTime, bool inIsTabChange)
{
	if (CharacterRenderArea->IsActive())
	{
		if (!inIsTabChange)
		{
			ObjectsManager->CharacterHide(inTime, ObjectsManager->LoaodutBuildHide->LocalPosition());
		}
		CharacterRenderArea->SetActive(false);
	}
	if (ItemRenderArea->IsActive())
	{
		ItemsManager->ItemPreviewExit(0.0f, true, true);
		ItemRenderArea->SetActive(false);
	}
}

void UiLoadoutBuildConfig::TabChange(bool inIsOn)
{
	inIsOn ? OnBuildItemSelected(_currentSelection) : HideRenderers(0.15f, true);
}

int UiLoadoutBuildConfig::GetCurrentSkin(const TokenData& inToken)
{
	const BuildSlot* slot = BuildSlot::Find(inToken.Category);
	return slot != nullptr && slot->Skin != nullptr ? CurrentBuild().*slot->Skin : 0;
}

std::string UiLoadoutBuildConfig::GetCurrentSelected() const
{
	const UiLoadoutBuildItem& slot = *BuildItems[static_cast<std::size_t>(_currentSelection)];
	const UiLoadoutGridItemNew* cell = UiGridLoadoutItemSelection::SelectedItem();
	const bool isSingle = slot.ItemCategory == Category::Character || slot.ItemCategory == Category::Ability;
	return isSingle || cell == nullptr ? slot.ItemId() : cell->ItemId;
}

void UiLoadoutBuildConfig::ItemInfoSelected()
{
	_isNavigating = true;
	HideRenderers(0.0f, false);
}

// --- Changes ---

void UiLoadoutBuildConfig::BuildUpdate()
{
	const UiLoadoutGridItemNew* cell = UiGridLoadoutItemSelection::SelectedItem();
	if (cell == nullptr || cell->IsDisabled())
	{
		return;
	}
	const Category category = cell->Category;
	const std::string id = cell->ItemId;
	int delta = 0;
	for (const engine::Ref<UiLoadoutBuildItem>& slot : BuildItems)
	{
		if (slot->ItemCategory == category)
		{
			delta = PowerOf(id) - PowerOf(slot->ItemId());
			slot->UpdateItem(*PfGameData::FindToken(id));
		}
	}
	_totalPower += delta;
	ShowPower();
	ItemStats->SetItemInfo(id, id);
	ItemGrid->UpdateEquippedItem(id);
	if (const BuildSlot* slot = BuildSlot::Find(category))
	{
		CurrentBuild().*slot->Item = id;
		// All armours share one set of skins, so the skin can stay.
		if (slot->Skin != nullptr && category != Category::Armor)
		{
			CurrentBuild().*slot->Skin = 0;
		}
	}
	UiGridLoadoutItemSelection::SetSelectedItem(nullptr);
	OnBuildChanged();
}

void UiLoadoutBuildConfig::SetBestEquip()
{
	const LoadoutBuildData best = PfPlayerData::GetBestEquipForLoadout(CurrentBuild());
	const bool isBetter = !best.Equals(&CurrentBuild());
	if (isBetter)
	{
		_firstLoad = true;
		CurrentBuild() = best;
		FillBuild();
		SaveLoadoutLocalOnly();
		OnBuildItemSelected(_currentSelection);
		UiGridLoadoutItemSelection::SetSelectedItem(nullptr);
		OnBuildChanged();
	}
	UiManager::ShowNotice(
	    {.Template = "MainMenu_Notification",
	     .Seconds = 1.5f,
	     .Title = GetText(isBetter ? GlobalStrings::BestEquipUsed : GlobalStrings::BestEquipAlready)});
	UiManager::PlaySound(GlobalStrings::SoundSelectionNext);
}

void UiLoadoutBuildConfig::SaveLoadoutLocalOnly()
{
	if (_charAvailable)
	{
		PfPlayerData::SetBuild(m_Character, CurrentBuild());
	}
}

void UiLoadoutBuildConfig::SaveLoadout()
{
	if (_charAvailable)
	{
		SaveLoadoutLocalOnly();
		PfPlayerData::SaveLoadouts();
	}
}

void UiLoadoutBuildConfig::Close()
{
	if (_isClosing)
	{
		return;
	}
	_isClosing = true;
	UiManager::PlaySound(GlobalStrings::SoundMenuExit);
	HideRenderers(0.0f, false);
	UiManager::Hide("LoadoutGrid");
	BuildItems[static_cast<std::size_t>(_currentSelection)]->SetSelected(false);
	_firstLoad = true;
}
