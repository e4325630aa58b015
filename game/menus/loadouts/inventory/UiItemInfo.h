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

// The screen that tells all of one item, on three tabs: what it is, what it can do, and the thing itself. Here it is
// upgraded as well: with cards and cash, and gold for cash that is missing. Beside the MainMenuManager.
class UiItemInfo final : public engine::Component
{
public:
	// The loadout's item is what the player came from, if he did; without a way back he comes to the main menu.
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
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<class UiToggle>> Tabs() const;
	void ShowPage(const std::string& inName);
	void ShowLevel(const TokenDataPtr& inToken);
	void EndClear();
	void LeavePreview();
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
	std::int64_t _cashUpgrade = 0; // the cash that is missing
	std::int64_t _goldUpgrade = 0; // what it costs
	bool _noCashAvailable = false; // the player may pay it with gold
	double m_UpgradedAt = -1.0;    // the last time
};
