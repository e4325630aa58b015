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

// Where a build keeps a kind of item, and the skin of those that have one.
struct BuildSlot
{
	Category Kind;
	std::string LoadoutBuildData::*Item;
	int LoadoutBuildData::*Skin = nullptr;

	// None for masks, which have no place among what a character carries.
	static const BuildSlot* Find(Category inKind);
};

// Tells of an item, and how it stands against the one that the build has.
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

// What a character takes into a match: a button for each thing, what could be there instead, and the character or the
// thing itself in sight. Whatever the player changes is in his stored builds at once, and sent when he leaves.
class UiLoadoutBuildConfig final : public engine::Component
{
public:
	bool _isNavigating = false; // he only looks at an item, and comes back

	void LoadBuild(const std::string& inCharacterId, bool inIsAvailable);
	static LoadoutBuildData GetDefaultCharacterBuild(const std::string& inCharacterId);
	// The stored one itself, or one that nobody keeps for a character that the player doesn't own.
	LoadoutBuildData& CurrentBuild();
	void FillBuild();
	// Whoever changes it tells so.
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
	engine::Ref<engine::SceneObject> CharacterRenderArea; // where it can be turned
	engine::Ref<engine::SceneObject> ItemRenderArea;
	int _startSelection = 0;

	std::string m_Character;
	LoadoutBuildData m_UnownedBuild;
	int _currentSelection = 0;
	int _totalPower = 0;
	bool _charAvailable = false;
	bool _firstLoad = true; // the character in sight is another one
	bool _isClosing = false;
	SpriteLoader::RequestHolder m_RequestHolder;
};
