#pragma once

#include "engine/core/Component.h"
#include "game/backend/player/PlayerRecords.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace engine
{
class Label;
class UiElement;
} // namespace engine

class Menu3DItemsManager;
class UiItemInfoButtons;
class UiItemInfoCharIcons;
class UiItemInfoDescription;
class UiItemInfoStats;
class UiSkinSelectionList;
class UiToggleGroup;

// Item details on three tabs: description, stats and 3D preview. Also upgrades the item, for cards and cash; gold can
// replace missing cash. On the object of the MainMenuManager.
class UiItemInfo final : public engine::Component
{
public:
	// inLoadoutItem is the item of the loadout from which the player came, or nullptr. Without inOnClose, closing leads
	// to the main menu.
	void LoadItemInfo(const std::string& inItemId, const SelectedLoadoutItem* inLoadoutItem,
	                  std::function<void()> inOnClose);
	void CloseItemInfo();
	void ItemInfoClosed() { EndClear(); }
	void TabSelected(int inTab);
	void ItemInfoUpgrade();
	void ItemInfoUpgradeWithGold();
	void UseSelectedLoadoutItem();
	static void ReturnToInventory();

	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<class UiToggle>> Tabs() const;
	void ShowPage(const std::string& inName);
	void ShowLevel(const TokenDataPtr& inToken);
	void EndClear();
	void LeavePreview(bool inIsClosing);
	void Upgrade(std::int64_t inGold, std::int64_t inCashPaidByGold);
	void ShowSkinsGrid();
	engine::Task ShowPaletteGrid(std::string inSelected, std::vector<TokenDataPtr> inEntries);
	void OnSkinPaletteSelected(const std::string& inItemId, int inSkinId);

	engine::Ref<UiToggleGroup> ToggleGroup;
	engine::Ref<UiItemInfoDescription> Description;
	engine::Ref<UiItemInfoStats> Stats;
	engine::Ref<engine::UiElement> UIInfo;
	engine::Ref<UiItemInfoCharIcons> CharInfo;
	engine::Ref<UiItemInfoButtons> ButtonsInfo;
	engine::Ref<engine::Label> Title;
	engine::Ref<engine::Label> Subtitle;
	engine::Ref<engine::Label> ItemInfo;
	engine::Ref<engine::SceneObject> MainScreen;
	engine::Ref<engine::SceneObject> InfoScreen;
	engine::Ref<engine::SceneObject> ObjectScreen;
	engine::Ref<Menu3DItemsManager> m_Menu3DItemsManager;
	engine::Ref<UiSkinSelectionList> SkinSelectionGrid;

	std::optional<SelectedLoadoutItem> _loadoutActive;
	std::function<void()> _onCloseInfo;
	std::string _itemId;
	bool _itemPreviewLoaded = false;
	bool _itemShown = false;
	std::int64_t _cashUpgrade = 0; // missing cash
	std::int64_t _goldUpgrade = 0; // gold that replaces it
	bool _noCashAvailable = false; // the player was offered to pay gold
	double m_UpgradedAt = -1.0;    // time of the last upgrade
};
