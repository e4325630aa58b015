/*
 * Decides what the dialog lists for an item type or weapon category and turns those IDs into
 * ItemInfo records. ShowList sets the headings and either hands over to a category, for weapons of
 * a loadout, or collects the list itself. Each path ends in ShowItems, which builds the cells. On
 * the way the paths set the grid's layout, and the category paths also set m_ItemType, both of
 * which must be done before the cells are created.
 */
#include "unused/menus/loadouts/panel/LoadoutItemSelection.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Unicode.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiManager.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/items/ArmorDefs.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "unused/menus/widgets/ButtonUtils.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <stdexcept>

using MultiplayerDefs::Side;
using WeaponDefs::WeaponClass;
using WeaponDefs::WeaponID;
using WeaponDefs::WeaponSlot;

namespace
{

// The headings of an item type's list.
struct Headings
{
	const char* Choice;
	const char* Inventory;
	const char* Kind;
};

// Indexed by the numeric value of ItemType, so the rows must keep the order of that enum, and a
// new type needs its row at the matching place.
constexpr Headings HEADINGS[] = {
    {"CHOOSE CHARACTER", "CHARACTERS", "[CHARACTERS]"},
    {"CHOOSE PRIMARY WEAPON", "PRIMARY WEAPONS", "[ASSAULT RIFLES]"},
    {"CHOOSE SECONDARY WEAPON", "SECONDARY WEAPONS", "[GUNS]"},
    {"CHOOSE MASK", "MASKS & HELMETS", "[MASKS]"},
    {"CHOOSE ARMOR", "ARMORS", "[ARMOR]"},
    {"CHOOSE THROWABLE", "THROWABLES", "[THROWABLES]"},
    {"CHOOSE ABILITY", "ABILITIES", "[ABILITIES]"},
};

template <class Id>
bool Contains(const std::vector<Id>& inItems, Id inItem)
{
	return std::find(inItems.begin(), inItems.end(), inItem) != inItems.end();
}

} // namespace

// Used for weapons. It leaves the side members at their defaults.
LoadoutItemSelection::ItemInfo::ItemInfo(std::string inID, std::string inShowName, int inCadency, int inMagazine,
                                         int inMaxAmmo, bool inIsUnlocked, bool inShowsInfo, bool inShowsLevel)
    : m_ItemID(std::move(inID)), m_ItemShowName(std::move(inShowName)), m_Cadency(inCadency),
      m_MagazineCapacity(inMagazine), m_MaxAmmoCapacity(inMaxAmmo), m_IsUnlocked(inIsUnlocked), m_ShowInfo(inShowsInfo),
      m_ShowLevel(inShowsLevel)
{
}

// Used for items without ammunition. The cadency, the two capacities and m_ShowInfo keep their
// defaults.
LoadoutItemSelection::ItemInfo::ItemInfo(std::string inID, std::string inShowName, bool inIsUnlocked, bool inShowsLevel,
                                         bool inShowsSide, Side inSide)
    : m_ItemID(std::move(inID)), m_ItemShowName(std::move(inShowName)), m_IsUnlocked(inIsUnlocked), m_Side(inSide),
      m_ShowLevel(inShowsLevel), m_ShowSide(inShowsSide)
{
}

void LoadoutItemSelection::ShowList()
{
	const auto type = static_cast<std::size_t>(m_ItemType);
	// SelectInventoryByIndex casts a button's index to ItemType unchecked. With seven headings,
	// index 7 or more ends here and the old list stays.
	if (type >= std::size(HEADINGS))
	{
		return;
	}
	m_DialogTypeText->SetText(m_IsLoadout ? HEADINGS[type].Choice : HEADINGS[type].Inventory);
	m_ItemKindText->SetText(HEADINGS[type].Kind);
	const bool isBig = m_ItemType == ItemType::PrimaryWeapon;
	// Weapons of a loadout are shown by category. SelectCategoryByIndex does the layout, the
	// showing and the listing, so nothing below may run as well.
	if (m_IsLoadout && (isBig || m_ItemType == ItemType::SecondaryWeapon))
	{
		ShowFilters({isBig ? m_PrimaryFilter : m_SecondaryFilter, m_SawFilter});
		SelectCategoryByIndex(
		    static_cast<int>(isBig ? FilterButtonCategory::AssaultRifles : FilterButtonCategory::Pistols));
		return;
	}
	// When browsing, OpenLoadoutSelectionDialog has already chosen the filters, and hiding them
	// here would remove the inventory buttons.
	if (m_IsLoadout)
	{
		ShowFilters({});
	}
	isBig ? SetBigLayout() : SetSmallLayout();
	engine::UiManager::Show(Loadoutitemselection);
	// The returned predicate keeps its own copy of the slot, as it is used after this lambda has
	// returned.
	const auto ofSlot = [](WeaponSlot inSlot) {
		return [inSlot](WeaponID inWeapon) { return WeaponDefs::GetWeaponSlot(inWeapon) == inSlot; };
	};
	switch (m_ItemType)
	{
	case ItemType::Character:
		ShowSides(PlayerDefs::CharacterList(), PlayerDefs::CharacterListHeisters(), PlayerDefs::CharacterListCops(),
		          true);
		break;
	case ItemType::Mask:
		ShowSides(MaskDefs::MaskList(), MaskDefs::MaskListHeisters(), MaskDefs::MaskListCops(), false);
		break;
	case ItemType::Ability:
		ShowSides(AbilityDefs::AbilityList(), AbilityDefs::AbilityListHeisters(), AbilityDefs::AbilityListCops(), true);
		break;
	case ItemType::Armor:
		ShowArmors();
		break;
	case ItemType::PrimaryWeapon:
		ShowWeapons(PrimaryWeaponsCount, ofSlot(WeaponSlot::Big));
		break;
	case ItemType::SecondaryWeapon:
		ShowWeapons(SecondaryWeaponsCount, ofSlot(WeaponSlot::Small));
		break;
	// Throwables end up here; they share the column count of the secondary weapons.
	default:
		ShowWeapons(SecondaryWeaponsCount, ofSlot(WeaponSlot::Explosive));
		break;
	}
}

// Also sets m_ItemType in the category paths, because ShowItems passes it to the cells, which load
// their icons by it.
void LoadoutItemSelection::SelectCategoryByIndex(int inIndex)
{
	switch (static_cast<FilterButtonCategory>(inIndex))
	{
	case FilterButtonCategory::Pistols:
		ShowPistols();
		break;
	case FilterButtonCategory::SmallShotguns:
		ShowSmallShotguns();
		break;
	case FilterButtonCategory::SMGs:
		ShowSMGs();
		break;
	case FilterButtonCategory::Saws:
		break;
	case FilterButtonCategory::AssaultRifles:
		SetBigLayout();
		m_ItemType = ItemType::PrimaryWeapon;
		engine::UiManager::Show(Loadoutitemselection);
		// Chosen by slot and not by class, so all weapons of the big slot appear, apart from the
		// one ShowWeapons leaves out.
		ShowWeapons(PrimaryWeaponsCount,
		            [](WeaponID inWeapon) { return WeaponDefs::GetWeaponSlot(inWeapon) == WeaponSlot::Big; });
		break;
	case FilterButtonCategory::SniperRifles:
		ShowSniperRifles();
		break;
	case FilterButtonCategory::DoublePistols:
		ShowDoublePistols();
		break;
	default:
		// Thrown before MarkCategory, so the previous category stays marked.
		throw std::out_of_range("There is no category " + std::to_string(inIndex));
	}
	// Must come last: ShowSmallWeapons and ShowBigWeapons mark -1, which would wipe out a mark
	// made before them.
	MarkCategory(inIndex);
}

void LoadoutItemSelection::MarkCategory(int inIndex)
{
	// OnFilterButtonClicked compares against this to ignore a click on the current category. After
	// -1, which matches no button, each of them responds again.
	m_ActualFilter = inIndex;
	Ui::ButtonUtils::ColorizeButtons(m_CategoryButtons, inIndex, m_ButtonNormalColor, m_ButtonHighlightedColor);
}

// --- Characters, masks, abilities and armour ---

template <class Id>
void LoadoutItemSelection::ShowSides(const std::vector<Id>& inAll, const std::vector<Id>& inHeisters,
                                     const std::vector<Id>& inPolice, bool inShowsLevel)
{
	// Without a filter, the heister and police lists go along to give each item its side icon.
	// With one, only that side's list is shown. A filter other than Heister counts as police.
	if (m_SideFilter == SideFilter::NotSpecified)
	{
		PrepareInfoAndShowItems(inAll, inHeisters, inPolice, inShowsLevel);
	}
	else
	{
		PrepareInfoAndShowItems(m_SideFilter == SideFilter::Heister ? inHeisters : inPolice, inShowsLevel);
	}
}

template <class Id>
void LoadoutItemSelection::PrepareInfoAndShowItems(const std::vector<Id>& inItems, bool inShowsLevel)
{
	// The empty side lists give each item NoSide, so no side icon appears in a list that has a
	// single side anyway.
	PrepareInfoAndShowItems(inItems, {}, {}, inShowsLevel);
}

template <class Id>
void LoadoutItemSelection::PrepareInfoAndShowItems(const std::vector<Id>& inItems, const std::vector<Id>& inHeisters,
                                                   const std::vector<Id>& inPolice, bool inShowsLevel)
{
	std::vector<ItemInfo> infos;
	for (const Id item : inItems)
	{
		const std::string name(engine::EnumName(item));
		// The heisters are searched first, so an item in both lists counts as SideRed. One found
		// only in inPolice gets SideBlue, which makes the cell show m_CopIcon.
		const Side side = Contains(inHeisters, item) ? Side::SideRed
		                  : Contains(inPolice, item) ? Side::SideBlue
		                                             : Side::NoSide;
		// The enum name serves as the ID, and its upper-case form as the text. Each item is passed
		// as unlocked.
		infos.emplace_back(name, engine::ToUpper(name), true, inShowsLevel, true, side);
	}
	ShowItems(MasksCount, infos);
}

void LoadoutItemSelection::ShowArmors()
{
	std::vector<ItemInfo> infos;
	for (const ArmorDefs::ArmorID armor : ArmorDefs::ArmorList())
	{
		// The ID stays the enum name while the text comes from GetName. The side is requested but
		// is NoSide, so both icons stay hidden.
		infos.emplace_back(std::string(engine::EnumName(armor)), engine::ToUpper(ArmorDefs::GetName(armor)), true,
		                   false, true, Side::NoSide);
	}
	ShowItems(MasksCount, infos);
}

// --- Weapons ---

void LoadoutItemSelection::SetSmallLayout()
{
	// m_Spacing was read from the grid at creation, so this also undoes the spacing that
	// SetBigLayout set.
	m_GridLayoutGroup->SetCellSize(m_CellSize);
	m_GridLayoutGroup->SetSpacing(m_Spacing);
}

void LoadoutItemSelection::SetBigLayout()
{
	// Only the width is fixed. The height comes from m_CellSize, which differs between a loadout
	// and browsing, and the vertical spacing is kept as it is.
	m_GridLayoutGroup->SetCellSize({PrimaryWeaponCellSizeX, m_CellSize.Y});
	m_GridLayoutGroup->SetSpacing({PrimaryWeaponCellSpacingX, m_GridLayoutGroup->Spacing().Y});
}

void LoadoutItemSelection::ShowSmallWeapons(WeaponClass inClass)
{
	MarkCategory(-1); // not every class has a button there
	// Set before ShowWeapons, since the cells load their icons by this type.
	m_ItemType = ItemType::SecondaryWeapon;
	SetSmallLayout();
	engine::UiManager::Show(Loadoutitemselection);
	ShowWeapons(SecondaryWeaponsCount,
	            [inClass](WeaponID inWeapon) { return WeaponDefs::GetWeaponClass(inWeapon) == inClass; });
}

// The counterpart of ShowSmallWeapons with wide cells and the primary weapons' column count.
void LoadoutItemSelection::ShowBigWeapons(WeaponClass inClass)
{
	MarkCategory(-1);
	m_ItemType = ItemType::PrimaryWeapon;
	SetBigLayout();
	engine::UiManager::Show(Loadoutitemselection);
	ShowWeapons(PrimaryWeaponsCount,
	            [inClass](WeaponID inWeapon) { return WeaponDefs::GetWeaponClass(inWeapon) == inClass; });
}

void LoadoutItemSelection::ShowWeapons(int inColumns, const std::function<bool(WeaponID)>& inIsShown)
{
	std::vector<WeaponID> weapons;
	for (const auto& [weapon, description] : ItemFactory::Weapons::GetWeaponItemDescriptions())
	{
		// Bulldozer is left out of every weapon list, whatever the predicate says.
		if (weapon != WeaponID::Bulldozer && inIsShown(weapon))
		{
			weapons.push_back(weapon);
		}
	}
	// Sorted by the ID's numeric value, so the order on screen does not depend on how the
	// descriptions are stored.
	std::sort(weapons.begin(), weapons.end());
	std::vector<ItemInfo> infos;
	for (const WeaponID weapon : weapons)
	{
		const auto description = ItemFactory::Weapons::GetWeaponDescription(weapon);
		// The three flags mean unlocked, with info and with level, in this order.
		infos.emplace_back(std::string(engine::EnumName(weapon)), WeaponDefs::GetName(weapon), description->m_RPM,
		                   description->m_MagazineCapacity, description->m_MaxAmmoCapacity, true, true, true);
	}
	ShowItems(inColumns, infos);
}
