#include "game/defs/weapons/WeaponDefs.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/core/text/TextBase.h"
#include "game/defs/weapons/WeaponID.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <map>

namespace WeaponDefs
{

namespace
{

constexpr WeaponClass NO_CLASS = {};

struct CatalogueRow
{
	WeaponID Id;
	WeaponSlot Slot;
	WeaponTypeCategory Type;
	WeaponClass Class = NO_CLASS;
	const char* NameKey = nullptr;
};

// Everything but `Error`. `GetAllWeaponsBySlot` keeps this order.
constexpr CatalogueRow CATALOGUE[] = {
    {WeaponID::Hands, WeaponSlot::None, WeaponTypeCategory::None},
    {WeaponID::Paralyzer, WeaponSlot::Special, WeaponTypeCategory::Special},
    {WeaponID::Glock, WeaponSlot::Small, WeaponTypeCategory::Pistol, WeaponClass::Pistol, "Item_Name_Tessaro17"},
    {WeaponID::Beretta, WeaponSlot::Small, WeaponTypeCategory::Pistol, WeaponClass::Pistol, "Item_Name_Corvina92"},
    {WeaponID::PaleComet, WeaponSlot::Small, WeaponTypeCategory::Pistol, WeaponClass::Pistol, "Item_Name_PaleComet"},
    {WeaponID::Sentinel44, WeaponSlot::Small, WeaponTypeCategory::Pistol, WeaponClass::Pistol, "Item_Name_Sentinel44"},
    {WeaponID::Emblem38, WeaponSlot::Small, WeaponTypeCategory::Pistol, WeaponClass::Pistol, "Item_Name_Emblem38"},
    {WeaponID::Rage, WeaponSlot::Small, WeaponTypeCategory::Pistol, WeaponClass::Pistol, "Item_Name_Halden41"},
    {WeaponID::Vesper11, WeaponSlot::Small, WeaponTypeCategory::Pistol, WeaponClass::SMG, "Item_Name_Vesper11"},
    {WeaponID::Drummond60, WeaponSlot::Big, WeaponTypeCategory::Rifle, WeaponClass::Rifle, "Item_Name_Drummond60"},
    {WeaponID::M16, WeaponSlot::Big, WeaponTypeCategory::Rifle, WeaponClass::Rifle, "Item_Name_Tarvik"},
    {WeaponID::G36, WeaponSlot::Big, WeaponTypeCategory::Rifle, WeaponClass::Rifle, "Item_Name_Brannock31"},
    {WeaponID::AK5, WeaponSlot::Big, WeaponTypeCategory::Rifle, WeaponClass::Rifle, "Item_Name_AK5"},
    {WeaponID::AK74, WeaponSlot::Big, WeaponTypeCategory::Rifle, WeaponClass::Rifle, "Item_Name_AK74"},
    {WeaponID::Selenko, WeaponSlot::Big, WeaponTypeCategory::Rifle, WeaponClass::SMG, "Item_Name_Selenko"},
    {WeaponID::SPAS12, WeaponSlot::Big, WeaponTypeCategory::Shotgun, WeaponClass::Shotgun, "Item_Name_Tamberg14G"},
    {WeaponID::Valverde10, WeaponSlot::Big, WeaponTypeCategory::Shotgun, WeaponClass::Shotgun, "Item_Name_Valverde10G"},
    {WeaponID::Volkov10G, WeaponSlot::Big, WeaponTypeCategory::Shotgun, WeaponClass::Shotgun, "Item_Name_Volkov10G"},
    {WeaponID::Bulldozer, WeaponSlot::Big, WeaponTypeCategory::Shotgun, WeaponClass::Ability, "Item_Name_Bulldozer"},
    {WeaponID::Gravebreaker, WeaponSlot::Big, WeaponTypeCategory::Rifle, WeaponClass::Ability,
     "Item_Name_Gravebreaker"},
    {WeaponID::Kestrel77, WeaponSlot::Big, WeaponTypeCategory::Rifle, WeaponClass::SniperRifle, "Item_Name_Kestrel77"},
    {WeaponID::Morrow55, WeaponSlot::Big, WeaponTypeCategory::Rifle, WeaponClass::SniperRifle, "Item_Name_Morrow55"},
    {WeaponID::FragGrenade, WeaponSlot::Explosive, WeaponTypeCategory::None, WeaponClass::Explosive,
     "Item_Name_FragGrenade"},
    {WeaponID::FlashGrenade, WeaponSlot::Explosive, WeaponTypeCategory::None, WeaponClass::Explosive,
     "Item_Name_FlashGrenade"},
    {WeaponID::ThrowingKnife, WeaponSlot::Explosive, WeaponTypeCategory::None, WeaponClass::Explosive,
     "Item_Name_ThrowingKnife"},
    {WeaponID::Mask, WeaponSlot::Mask, WeaponTypeCategory::None},
    {WeaponID::CopsWin, WeaponSlot::HandAnimation, WeaponTypeCategory::HandAnimation},
    {WeaponID::CopsLose, WeaponSlot::HandAnimation, WeaponTypeCategory::HandAnimation},
    {WeaponID::HeistersWin, WeaponSlot::HandAnimation, WeaponTypeCategory::HandAnimation},
    {WeaponID::HeistersLose, WeaponSlot::HandAnimation, WeaponTypeCategory::HandAnimation},
    {WeaponID::BulldozerWin, WeaponSlot::HandAnimation, WeaponTypeCategory::HandAnimation},
    {WeaponID::BulldozerLose, WeaponSlot::HandAnimation, WeaponTypeCategory::HandAnimation},
    {WeaponID::Tripmine, WeaponSlot::HandAnimation, WeaponTypeCategory::Ability, WeaponClass::Ability,
     "Item_Name_TripMine"},
    {WeaponID::MediShot, WeaponSlot::HandAnimation, WeaponTypeCategory::Ability, WeaponClass::Ability},
    {WeaponID::SentryGun, WeaponSlot::HandAnimation, WeaponTypeCategory::Ability, WeaponClass::Ability,
     "Item_Name_SentryGun"},
};

// Returns nullptr for an unknown ID.
const CatalogueRow* FindRow(WeaponID inWeapon)
{
	const auto* const found = std::find_if(std::begin(CATALOGUE), std::end(CATALOGUE),
	                                       [inWeapon](const CatalogueRow& inRow) { return inRow.Id == inWeapon; });
	return found != std::end(CATALOGUE) ? found : nullptr;
}

constexpr std::size_t COUNT = [] {
	std::size_t count = 0;
	engine::ForEachEnumerator<WeaponID>([&](WeaponID, std::string_view) { ++count; });
	return count;
}();

// Number of a weapon without a row or with several; 0 if there is none. The compiler prints it.
constexpr int MISCOUNTED = [] {
	int miscounted = 0;
	engine::ForEachEnumerator<WeaponID>([&](WeaponID inWeapon, std::string_view) {
		const auto rows = std::count_if(std::begin(CATALOGUE), std::end(CATALOGUE),
		                                [inWeapon](const CatalogueRow& inRow) { return inRow.Id == inWeapon; });
		if (inWeapon != WeaponID::Error && rows != 1)
		{
			miscounted = static_cast<int>(inWeapon);
		}
	});
	return miscounted;
}();
static_assert(MISCOUNTED == 0, "each WeaponID but Error needs one row in CATALOGUE");

constexpr auto IDS = [] {
	std::array<WeaponID, COUNT> ids{};
	std::size_t count = 0;
	engine::ForEachEnumerator<WeaponID>([&](WeaponID inWeapon, std::string_view) { ids[count++] = inWeapon; });
	return ids;
}();

using Names = std::map<WeaponID, std::string>;

Names ReadNames()
{
	Names names;
	for (const CatalogueRow& row : CATALOGUE)
	{
		if (row.NameKey != nullptr)
		{
			names[row.Id] = TextLocalization::TextBase::GetRaw(row.NameKey).value_or("");
		}
	}
	return names;
}

Names& NameTable()
{
	static Names names = ReadNames();
	return names;
}

using PreferredWeapons = std::map<PlayerDefs::PlayerCharacter, std::shared_ptr<PreferredWeaponInfo>>;

PreferredWeapons& PreferredWeaponTable()
{
	static PreferredWeapons table = [] {
		using PlayerDefs::PlayerCharacter;
		constexpr float MULTIPLIER = 1.2f;
		PreferredWeapons weapons;
		for (const auto& [character, weaponClass] : std::initializer_list<std::pair<PlayerCharacter, WeaponClass>>{
		         {PlayerCharacter::Marlow, WeaponClass::Rifle},
		         {PlayerCharacter::Rigby, WeaponClass::Shotgun},
		         {PlayerCharacter::Kessel, WeaponClass::Rifle},
		         {PlayerCharacter::Penrose, WeaponClass::Shotgun},
		         {PlayerCharacter::NoraVance, WeaponClass::SniperRifle},
		         {PlayerCharacter::OwenTrask, WeaponClass::Shotgun},
		         {PlayerCharacter::LuciaMarr, WeaponClass::Rifle},
		         {PlayerCharacter::VictorHale, WeaponClass::Rifle}})
		{
			weapons[character] = std::make_shared<PreferredWeaponInfo>(PreferredWeaponInfo{weaponClass, MULTIPLIER});
		}
		return weapons;
	}();
	return table;
}

} // namespace

WeaponSlot GetWeaponSlot(WeaponID inWeapon)
{
	const CatalogueRow* row = FindRow(inWeapon);
	return row != nullptr ? row->Slot : WeaponSlot::None;
}

WeaponTypeCategory GetWeaponTypeCategory(WeaponID inWeapon)
{
	return FindWeaponTypeCategory(inWeapon).value_or(WeaponTypeCategory::None);
}

std::optional<WeaponTypeCategory> FindWeaponTypeCategory(WeaponID inWeapon)
{
	const CatalogueRow* row = FindRow(inWeapon);
	return row != nullptr ? std::optional(row->Type) : std::nullopt;
}

WeaponClass GetWeaponClass(WeaponID inWeapon)
{
	const CatalogueRow* row = FindRow(inWeapon);
	return row != nullptr ? row->Class : NO_CLASS;
}

std::vector<WeaponID> GetAllWeaponsBySlot(WeaponSlot inSlot)
{
	std::vector<WeaponID> weapons;
	for (const CatalogueRow& row : CATALOGUE)
	{
		if (row.Slot == inSlot)
		{
			weapons.push_back(row.Id);
		}
	}
	return weapons;
}

std::string GetName(WeaponID inWeapon)
{
	const auto found = NameTable().find(inWeapon);
	return found != NameTable().end() ? found->second : std::string(engine::EnumName(inWeapon));
}

void UpdateNames()
{
	NameTable() = ReadNames();
}

std::shared_ptr<PreferredWeaponInfo> GetPreferredWeaponInfo(PlayerDefs::PlayerCharacter inCharacter)
{
	const PreferredWeapons& table = PreferredWeaponTable();
	const auto found = table.find(inCharacter);
	return found != table.end() ? found->second : nullptr;
}

void AddPreferredWeaponInfo(PlayerDefs::PlayerCharacter inCharacter, std::shared_ptr<PreferredWeaponInfo> inInfo)
{
	PreferredWeaponTable().emplace(inCharacter, std::move(inInfo));
}

void ClearPreferredWeapons()
{
	PreferredWeaponTable().clear();
}

int GetWeaponIndex(WeaponID inWeapon)
{
	const auto found = std::lower_bound(IDS.begin(), IDS.end(), inWeapon);
	return found != IDS.end() && *found == inWeapon ? static_cast<int>(found - IDS.begin()) : -1;
}

WeaponID GetWeaponIDFromIndex(int inIndex)
{
	return inIndex >= 0 && inIndex < static_cast<int>(IDS.size()) ? IDS[static_cast<std::size_t>(inIndex)]
	                                                              : WeaponID::Error;
}

bool CanWeaponAim(WeaponID inWeapon)
{
	return GetWeaponClass(inWeapon) == WeaponClass::SniperRifle;
}

bool IsHeavyUnitsWeapon(WeaponID inWeapon)
{
	return inWeapon == WeaponID::Bulldozer || inWeapon == WeaponID::Gravebreaker;
}

bool HasWeaponSecondaryFire(WeaponID)
{
	return false;
}

bool WeaponHasSpecialFire(WeaponID)
{
	return false;
}

bool IsWeaponLefthanded(WeaponID)
{
	return false;
}

void DoSanityCheck()
{
	engine::ForEachEnumerator<WeaponID>([](WeaponID inWeapon, std::string_view inName) {
		if (inWeapon != WeaponID::Error && FindRow(inWeapon) == nullptr)
		{
			engine::Log::Error("Undefined Weapon Size for weapon: " + std::string(inName));
			engine::Log::Error("Undefined Weapon Type for weapon: " + std::string(inName));
		}
	});
}

} // namespace WeaponDefs
