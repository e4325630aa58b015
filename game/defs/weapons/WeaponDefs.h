#pragma once

#include "game/defs/characters/PlayerCharacter.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

// The catalogue of everything that a character can hold in its hands: firearms, throwables, the guns of the heavy
// units, deployables, and the poses at the end of a round.
namespace WeaponDefs
{

// Names are catalogue item ids and parts of asset names, numbers travel between peers and steer the characters'
// animation: neither may change.
enum class WeaponID : int
{
	Error = 0,
	Hands = 1,
	Paralyzer = 2,
	Glock = 3,
	Drummond60 = 4,
	M16 = 5,
	FragGrenade = 6,
	G36 = 7,
	SPAS12 = 8,
	Rage = 9,
	AK5 = 10,
	AK74 = 11,
	Beretta = 12,
	Vesper11 = 13,
	Valverde10 = 14,
	Kestrel77 = 15,
	PaleComet = 16,
	Sentinel44 = 17,
	Volkov10G = 18,
	Selenko = 19,
	Morrow55 = 20,
	Emblem38 = 21,
	FlashGrenade = 22,
	ThrowingKnife = 23,
	Mask = 100,
	Bulldozer = 101,
	Tripmine = 102,
	MediShot = 103,
	SentryGun = 104,
	Gravebreaker = 105,
	CopsWin = 120,
	CopsLose = 121,
	HeistersWin = 122,
	HeistersLose = 123,
	BulldozerWin = 124,
	BulldozerLose = 125
};

// Where a weapon sits in a character's inventory.
enum class WeaponSlot : int
{
	None = 0,
	Small = 1,
	Big = 2,
	Melee = 3,
	Special = 4,
	Explosive = 5,
	Mask = 6,
	HandAnimation = 7
};

// How a weapon is held; the animations choose by it.
enum class WeaponTypeCategory : int
{
	None = 0,
	Pistol = 1,
	Rifle = 2,
	Melee = 3,
	Revolver = 4,
	Shotgun = 5,
	SniperRifle = 6,
	CrossBow = 10,
	Bow = 11,
	Special = 99,
	Mask = 0,
	HandAnimation = 101,
	Ability = 102
};

// The kind of weapon that a character may be best with. An id without a class has the number 0.
enum class WeaponClass : int
{
	Pistol = 1,
	Rifle = 2,
	SMG = 3,
	Shotgun = 5,
	SniperRifle = 6,
	Explosive = 7,
	DoublePistols = 8,
	SmallShotgun = 9,
	Unknown = 10,
	Ability = 11
};

inline constexpr float SMALL_EXPLOSION_DAMAGE_MULTIPLIER = 0.9f; // these six change nothing: Weapons.json does
inline constexpr float BIG_EXPLOSION_DAMAGE_MULTIPLIER = 1.1f;
inline constexpr float SMALL_EXPLOSION_FORCE_MULTIPLIER = 30.0f;
inline constexpr float GRENADE_EXPLOSION_FORCE_MULTIPLIER = 0.0f;
inline constexpr float BIG_EXPLOSION_FORCE_MULTIPLIER = 50.0f;
inline constexpr float FORCE_TO_SWITCH_RAGDOLL = 0.0f;
// A weapon's models are named by one of these and the id's name.
inline constexpr const char* FPV_WEAPON_PREFIX = "FPV_Weapon_";
inline constexpr const char* T3PV_WEAPON_PREFIX = "3PV_Weapon_";
inline constexpr const char* MENU_WEAPON_PREFIX = "Menu_";

// With weapons of this class a character does more damage.
struct PreferredWeaponInfo
{
	WeaponClass m_WeaponClass = {};
	float m_WeaponDamageMultiplier = 0.0f;
};

WeaponSlot GetWeaponSlot(WeaponID inWeapon);
WeaponTypeCategory GetWeaponTypeCategory(WeaponID inWeapon);
// Tells a weapon of the category `None` from an id that the catalogue does not know.
std::optional<WeaponTypeCategory> FindWeaponTypeCategory(WeaponID inWeapon);
WeaponClass GetWeaponClass(WeaponID inWeapon);
std::vector<WeaponID> GetAllWeaponsBySlot(WeaponSlot inSlot);

// In the language of the last `UpdateNames`, or of the first use. The id's own name when it has no text key.
std::string GetName(WeaponID inWeapon);
void UpdateNames();

// None for a character without one.
std::shared_ptr<PreferredWeaponInfo> GetPreferredWeaponInfo(PlayerDefs::PlayerCharacter inCharacter);
// A character's first entry stays.
void AddPreferredWeaponInfo(PlayerDefs::PlayerCharacter inCharacter, std::shared_ptr<PreferredWeaponInfo> inInfo);
void ClearPreferredWeapons();

// The place among all ids in the order of their numbers; -1 for a number that is no id.
int GetWeaponIndex(WeaponID inWeapon);
// `Error` outside the range.
WeaponID GetWeaponIDFromIndex(int inIndex);

// Only the scoped rifles.
bool CanWeaponAim(WeaponID inWeapon);
// What only heavy units carry: whoever holds one is such a unit.
bool IsHeavyUnitsWeapon(WeaponID inWeapon);
bool HasWeaponSecondaryFire(WeaponID inWeapon);
bool WeaponHasSpecialFire(WeaponID inWeapon);
bool IsWeaponLefthanded(WeaponID inWeapon);

// Logs every id that the catalogue lacks.
void DoSanityCheck();

} // namespace WeaponDefs
