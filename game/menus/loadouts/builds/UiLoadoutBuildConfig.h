#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/player/PlayerRecords.h"

#include <string>
#include <vector>

namespace engine
{
class Label;
class RawImage;
} // namespace engine

class Menu3DItemsManager;
class Menu3DObjectsManager;
class UiItemInfoStats;
class UiLoadoutBuildItem;
class UiLoadoutItemsGrid;

// Maps an item category to its fields in a build: the item, and its skin if it can have one.
struct BuildSlot
{
	Category Kind;
	std::string LoadoutBuildData::*Item;
	int LoadoutBuildData::*Skin = nullptr;

	// Returns nullptr for masks, which aren't equipment.
	static const BuildSlot* Find(Category inKind);
};

// Stats of an item, compared with those of the equipped one.
class UiLoadoutItemInfo final : public engine::Component
{
public:
	void SetItemInfo(const std::string& inSelectedId, const std::string& inEquippedId);
	void ShowStats(bool inIsShown);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<UiItemInfoStats> InfoStats;
	engine::Ref<engine::Label> ItemName;
	std::string _itemId;
};

// Loadout of a character: a button per slot, a grid of items for the selected slot, and a 3D preview of the character
// or the item. Changes apply to the local copy of the build immediately; UiLoadoutBuildManager sends them soon after.
class UiLoadoutBuildConfig final : public engine::Component
{
public:
	bool _isNavigating = false; // item details are open; keep the selection

	void LoadBuild(const std::string& inCharacterId, bool inIsAvailable);
	static LoadoutBuildData GetDefaultCharacterBuild(const std::string& inCharacterId);
	// Returns the stored build, or a temporary one for a character that the player doesn't own.
	LoadoutBuildData& CurrentBuild();
	void FillBuild();
	// Raise it after changing the build.
	engine::Event<> OnBuildChanged;

	void OnBuildItemSelected(int inToggleId);
	void OnListItemSelected(const std::string& inItemId);
	void BuildUpdate();
	void SetBestEquip();
	void SaveLoadout();
	void SaveLoadoutLocalOnly();

	int GetCurrentSkin(const TokenData& inToken);
	std::string GetCurrentSelected() const;
	int CurrentSelection() const { return _currentSelection; }
	void ItemInfoSelected();
	void OnInitTransitionEnded() { OnBuildItemSelected(_currentSelection); }
	void TabChange(bool inIsOn);
	void HideRenderers(float inTime, bool inIsTabChange);
	void ForceHide3D() { HideRenderers(0.0f, false); }
	void Close();

	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	void FillBuildGrid(Category inCategory, const std::string& inEquippedId);
	void Show3DItem(const TokenDataPtr& inToken, const SelectedLoadoutItem& inSelected);
	void ShowCharacter();
	void ShowPower();

	engine::Ref<UiLoadoutItemsGrid> ItemGrid;
	engine::Ref<UiLoadoutItemInfo> ItemStats;
	std::vector<engine::Ref<UiLoadoutBuildItem>> BuildItems;
	engine::Ref<engine::Label> CharacterName;
	engine::Ref<engine::Label> CharacterRole;
	engine::Ref<engine::Label> Power;
	engine::Ref<engine::RawImage> PassiveSKill;
	engine::Ref<Menu3DObjectsManager> ObjectsManager;
	engine::Ref<Menu3DItemsManager> ItemsManager;
	engine::Ref<engine::SceneObject> CharacterRenderArea; // touch area to rotate the character
	engine::Ref<engine::SceneObject> ItemRenderArea;
	int _startSelection = 0;

	std::string m_Character;
	LoadoutBuildData m_UnownedBuild;
	int _currentSelection = 0;
	int _totalPower = 0;
	bool _charAvailable = false;
	bool _firstLoad = true; // the character preview must be reloaded
	bool _isClosing = false;
	SpriteLoader::RequestHolder m_RequestHolder;
};
