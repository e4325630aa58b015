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

// `WeaponID.h` has the IDs. Include it only where they are named, so that a new weapon recompiles less.
enum class WeaponID : int;
inline constexpr WeaponID BARE_HANDS{1}; // `WeaponID::Hands`, for headers

// Inventory slot of a weapon.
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

// How a weapon is held. Selects the animations.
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

// Class of a weapon, for characters' preferred weapons. The value is 0 for IDs without a class.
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

inline constexpr float SMALL_EXPLOSION_DAMAGE_MULTIPLIER = 0.9f; // these six are unused
inline constexpr float BIG_EXPLOSION_DAMAGE_MULTIPLIER = 1.1f;
inline constexpr float SMALL_EXPLOSION_FORCE_MULTIPLIER = 30.0f;
inline constexpr float GRENADE_EXPLOSION_FORCE_MULTIPLIER = 0.0f;
inline constexpr float BIG_EXPLOSION_FORCE_MULTIPLIER = 50.0f;
inline constexpr float FORCE_TO_SWITCH_RAGDOLL = 0.0f;
// Prefixes of a weapon's model names. The name of its ID follows.
inline constexpr const char* FPV_WEAPON_PREFIX = "FPV_Weapon_";
inline constexpr const char* T3PV_WEAPON_PREFIX = "3PV_Weapon_";
inline constexpr const char* MENU_WEAPON_PREFIX = "Menu_";

// A character does more damage with weapons of this class.
struct PreferredWeaponInfo
{
	WeaponClass m_WeaponClass = {};
	float m_WeaponDamageMultiplier = 0.0f;
};

WeaponSlot GetWeaponSlot(WeaponID inWeapon);
WeaponTypeCategory GetWeaponTypeCategory(WeaponID inWeapon);
// Returns `std::nullopt` for an unknown ID, where `GetWeaponTypeCategory` returns `None`.
std::optional<WeaponTypeCategory> FindWeaponTypeCategory(WeaponID inWeapon);
WeaponClass GetWeaponClass(WeaponID inWeapon);
std::vector<WeaponID> GetAllWeaponsBySlot(WeaponSlot inSlot);

// Returns the name in the language of the last `UpdateNames` or of the first call, or the name of the ID if it has no
// text key.
std::string GetName(WeaponID inWeapon);
void UpdateNames();

// Returns nullptr for a character without one.
std::shared_ptr<PreferredWeaponInfo> GetPreferredWeaponInfo(PlayerDefs::PlayerCharacter inCharacter);
// Does nothing if the character has one already.
void AddPreferredWeaponInfo(PlayerDefs::PlayerCharacter inCharacter, std::shared_ptr<PreferredWeaponInfo> inInfo);
void ClearPreferredWeapons();

// Returns the index among all IDs in the order of their numbers, or -1 for an unknown number.
int GetWeaponIndex(WeaponID inWeapon);
// Returns `Error` if the index is out of range.
WeaponID GetWeaponIDFromIndex(int inIndex);

// Only the scoped rifles.
bool CanWeaponAim(WeaponID inWeapon);
// Whether only heavy units carry the weapon: a character that holds it is one.
bool IsHeavyUnitsWeapon(WeaponID inWeapon);
bool HasWeaponSecondaryFire(WeaponID inWeapon);
bool WeaponHasSpecialFire(WeaponID inWeapon);
bool IsWeaponLefthanded(WeaponID inWeapon);

// Logs errors for each weapon ID without a row in the weapon table.
void DoSanityCheck();

} // namespace WeaponDefs
