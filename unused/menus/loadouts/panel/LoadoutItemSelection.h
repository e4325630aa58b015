/*
 * Declares a dialog that shows items in a grid of cells and reports one result through a callback.
 * A caller waits for LoadScene, opens the dialog with an item type and a side, and gets back
 * either an item ID or a cancellation. The loaded flag is static, so it can be read before an
 * instance exists; a small watcher component raises and lowers it with the scene. The weapon
 * buttons' methods each pass a weapon class to one of two paths, for small or for big weapons.
 */
#pragma once

#include "engine/core/Event.h"
#include "engine/core/Template.h"
#include "engine/maths/Shapes.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <functional>
#include <string>
#include <vector>

namespace engine
{
class Button;
class GridLayout;
class Label;
class ScrollView;
class UiElement;
} // namespace engine

namespace MultiplayerDefs
{
// The fixed underlying type makes the enum complete here, so ItemInfo can hold a Side by value
// without the header that lists its values.
enum class Side : int;
}

namespace Ui
{
class ConfigItem;
}

// Item selection dialog of the older loadout screen; can also browse all items. It has its own scene,
// "LoadoutItemSelection", which the caller loads with LoadScene and unloads after the result.
class LoadoutItemSelection final : public Singletons::ComponentSingleton<LoadoutItemSelection>
{
public:
	enum class Result : int
	{
		Selected = 0,
		Canceled = 1
	};
	// The values are positions in m_CategoryButtons, so a new or moved entry needs the same change
	// in that list: index 2 has to stay the SMGs button.
	enum class FilterButtonCategory : int
	{
		Pistols = 0,
		SmallShotguns = 1,
		SMGs = 2,
		Saws = 3,
		AssaultRifles = 4,
		SniperRifles = 5,
		DoublePistols = 6
	};
	// What a cell shows.
	struct ItemInfo
	{
		// For items with stats. It takes no side, while the other constructor takes a side and no
		// stats.
		ItemInfo(std::string inID, std::string inShowName, int inCadency, int inMagazine, int inMaxAmmo,
		         bool inIsUnlocked, bool inShowsInfo, bool inShowsLevel);
		ItemInfo(std::string inID, std::string inShowName, bool inIsUnlocked, bool inShowsLevel, bool inShowsSide,
		         MultiplayerDefs::Side inSide);

		std::string m_ItemID; // the result when it is picked
		std::string m_ItemShowName;
		int m_Cadency = 0; // shots per minute
		int m_MagazineCapacity = 0;
		int m_MaxAmmoCapacity = 0;
		bool m_IsUnlocked = true;
		// Value-initialized to 0, as the enumerators are not known in this header. Read it
		// together with m_ShowSide, since 0 alone does not tell whether a side was given.
		MultiplayerDefs::Side m_Side{};
		bool m_ShowInfo = false; // the weapon's stats
		bool m_ShowLevel = false;
		bool m_ShowSide = false;
	};
	using ItemType = SpriteLoader::ItemType;
	using SideFilter = SpriteLoader::SideFilter;
	using ResultCallback = std::function<void(Result, const std::string&)>;

	static constexpr int PrimaryWeaponsCount = 2; // columns
	static constexpr int SecondaryWeaponsCount = 4;
	static constexpr int MasksCount = 4;
	static constexpr const char* Loadoutitemselection = "LoadoutItemSelection";
	static constexpr const char* LoadoutItemSelectionClose = "LoadoutItemSelectionClose";
	// With two columns, a row is 2 * 740 + 60 = 1540 units wide. Changing the size, the spacing or
	// PrimaryWeaponsCount changes that sum.
	static constexpr float PrimaryWeaponCellSizeX = 740.0f;
	static constexpr float PrimaryWeaponCellSpacingX = 60.0f;
	static constexpr float InventoryItemHeight = 313.5f;

	// Whether its scene is loaded or loading.
	static bool IsLoaded() { return s_IsLoaded; }
	// Public because LoadoutSelectionWatcher sets the flag from outside the class.
	static void SetIsLoaded(bool inIsLoaded) { s_IsLoaded = inIsLoaded; }
	// Completes when the dialog can be opened.
	static engine::Task LoadScene();

	// With inIsLoadout, the player picks an item of that type for a build; otherwise they browse all types. inCallback
	// may be empty.
	void OpenLoadoutSelectionDialog(ItemType inType, SideFilter inSideFilter, const std::string& inEquipped,
	                                bool inIsLoadout, ResultCallback inCallback);
	// The ID is empty here, so a callback must look at the Result before it uses the string.
	void CloseConfig() { Close(Result::Canceled, ""); }

	void OnVoidClicked();
	void OnFilterButtonClicked(int inIndex);
	void OnInventoryButtonClicked(int inIndex);
	void ShowPistols() { ShowSmallWeapons(WeaponDefs::WeaponClass::Pistol); }
	void ShowDoublePistols() { ShowSmallWeapons(WeaponDefs::WeaponClass::DoublePistols); }
	void ShowSmallShotguns() { ShowSmallWeapons(WeaponDefs::WeaponClass::SmallShotgun); }
	void ShowSMGs() { ShowSmallWeapons(WeaponDefs::WeaponClass::SMG); }
	void ShowAssaultRifles() { ShowBigWeapons(WeaponDefs::WeaponClass::Rifle); }
	void ShowShotguns() { ShowBigWeapons(WeaponDefs::WeaponClass::Shotgun); }
	void ShowSniperRifles() { ShowBigWeapons(WeaponDefs::WeaponClass::SniperRifle); }

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	static void Describe(engine::TypeDescription& outType);

private:
	void OnItemClicked(Ui::ConfigItem& inCell);
	// Deliberately does nothing; a click on a cell's info part has no effect in this dialog.
	void OnInfoClicked(Ui::ConfigItem&) {}
	void OnUseClicked(Ui::ConfigItem& inCell);
	void Close(Result inResult, const std::string& inItem);
	// Takes the ID by value, unlike Close: a task can resume after the caller's string is gone,
	// and a reference would then dangle.
	engine::Task DeliverResult(Result inResult, std::string inItem);
	engine::Task ScrollTo(float inPosition);

	void SelectInventoryByIndex(int inIndex);
	void SelectCategoryByIndex(int inIndex);
	void MarkCategory(int inIndex);
	void ShowFilters(const std::vector<engine::Ref<engine::SceneObject>>& inShown) const;

	void ShowList();
	// The member templates are only declared here, so they can be instantiated only where their
	// definitions are visible. Being private, they are not offered to other classes.
	template <class Id>
	void ShowSides(const std::vector<Id>& inAll, const std::vector<Id>& inHeisters, const std::vector<Id>& inPolice,
	               bool inShowsLevel);
	template <class Id>
	void PrepareInfoAndShowItems(const std::vector<Id>& inItems, bool inShowsLevel);
	template <class Id>
	void PrepareInfoAndShowItems(const std::vector<Id>& inItems, const std::vector<Id>& inHeisters,
	                             const std::vector<Id>& inPolice, bool inShowsLevel);
	void ShowArmors();
	void ShowSmallWeapons(WeaponDefs::WeaponClass inClass);
	void ShowBigWeapons(WeaponDefs::WeaponClass inClass);
	// The predicate decides by weapon ID, so one method can serve a whole weapon class as well as
	// a single weapon.
	void ShowWeapons(int inColumns, const std::function<bool(WeaponDefs::WeaponID)>& inIsShown);
	void SetSmallLayout();
	void SetBigLayout();
	void ShowItems(int inColumns, const std::vector<ItemInfo>& inInfos);
	Ui::ConfigItem& AddCell();

	// Inline, so that all source files including this header share one flag.
	static inline bool s_IsLoaded = false;

	engine::Ref<engine::ScrollView> m_ScrollRect;
	float m_AutoScrollTime = 0.5f; // seconds
	engine::Ref<engine::GridLayout> m_GridLayoutGroup;
	engine::Template m_ItemLoadoutTemplate;
	engine::Template m_ItemInventoryTemplate;
	engine::Ref<engine::UiElement> m_UiElement;
	engine::Ref<engine::SceneObject> m_PrimaryFilter;
	engine::Ref<engine::SceneObject> m_SecondaryFilter;
	engine::Ref<engine::SceneObject> m_SawFilter;
	engine::Ref<engine::SceneObject> m_InventoryFilter;
	engine::Ref<engine::Label> m_SceneTypeText;
	engine::Ref<engine::Label> m_DialogTypeText;
	engine::Ref<engine::Label> m_ItemKindText;
	std::vector<engine::Ref<engine::Button>> m_CategoryButtons;  // indexed by FilterButtonCategory
	std::vector<engine::Ref<engine::Button>> m_InventoryButtons; // indexed by item type
	engine::Color m_ButtonNormalColor;
	engine::Color m_ButtonHighlightedColor;

	// Calling an empty std::function throws std::bad_function_call, so it has to be tested before
	// the call.
	ResultCallback m_ResultCallback;
	engine::Vector2 m_CellSizeOrg; // as set in the scene
	engine::Vector2 m_CellSize;
	engine::Vector2 m_Spacing;
	std::vector<engine::Ref<Ui::ConfigItem>> m_ConfigItems; // in grid order, from the lower right corner
	ItemType m_ItemType{};
	SideFilter m_SideFilter = SideFilter::NotSpecified;
	int m_ColumnItemCount = 1;
	std::string m_Equiped; // ID of the build's item; may be empty
	bool m_IsLoadout = false;
	// -1 is no valid index, so neither an inventory nor a filter counts as selected at first, and
	// index 0 still differs from the current value.
	int m_ActualInventory = -1;
	int m_ActualFilter = -1;
	engine::TaskHandle m_Scrolling;
};

// Sets IsLoaded while the dialog's scene exists.
class LoadoutSelectionWatcher final : public engine::Component
{
public:
	// The component's lifetime stands for that of the scene, so the flag also falls when the scene
	// goes away without the dialog closing first.
	void HandleCreated() override { LoadoutItemSelection::SetIsLoaded(true); }
	void HandleDestroyed() override { LoadoutItemSelection::SetIsLoaded(false); }
};
