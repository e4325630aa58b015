#pragma once

#include "game/defs/items/Rarity.h"

#include <vector>

namespace WeaponDefs
{
enum class WeaponID : int;
}

// What an item's level does. Rare items stand higher: the tables go by the effective level, which is the item's own and
// an offset for its rarity. They are built from five of the backend's figures; without any of them everything keeps its
// base value.
class LevelStats
{
public:
	static constexpr int MAX_LVL = 20;          // the highest effective level
	static constexpr int COMPETITION_LVL = 14;  // the same in competitions
	static constexpr float WEAPON_MULT = 1.05f; // damage, from one level to the next

	// --- The backend's figures; once all five are there, each one builds the tables anew ---
	static void SetCharData(float inHpIncreasePerLevel, float inBaseHp, int inBaseLevel);
	// The levels at which the rarities start, 1 for the lowest.
	static void SetRarity(int inStandard, int inRare, int inEpic, int inLegendary);
	static void SetArmourData(float inArmourMult);
	static void SetAbilityMultiplier(float inNewMult);
	static void SetPassiveMax(int inPassiveMax);

	// The game can go on: either with tables or without any figures.
	static bool IsValid();
	// The tables are built. To ask while some figures are still on their way is a mistake.
	static bool IsInitialized();

	// --- Look-ups ---
	static int GetLevel(int inLevel, Rarity inRarity);
	static float GetHp(int inLevel, Rarity inRarity);
	static float GetWeaponDmg(int inLevel, int inDamageBase, Rarity inRarity);
	static float GetWeaponDmgFull(int inLevel, int inDamageBase, Rarity inRarity); // to a tenth
	static float GetFlashGrenadeDuration(int inLevel, int inDamageBase, Rarity inRarity)
	{
		return GetWeaponDmgFull(inLevel, inDamageBase, inRarity);
	}
	// What something thrown does where it lands: damage, and of a flash grenade the seconds for which it blinds.
	static float GetThrownEffect(WeaponDefs::WeaponID inThrowable, int inLevel, int inBase, Rarity inRarity);
	static float GetArmour(int inLevel, int inArmourBase, Rarity inRarity);
	// The multiplier is the ability's own factor from one level to the next.
	static float GetAbilityStat(int inLevel, float inStatToCheck, float inMultToCheck, Rarity inRarity);
	// What a passive ability does, of the most that it can.
	static float GetAbilPref(int inLevel, float inAbil, Rarity inRarity);
	static float GetPreferredWeaponDamageMultiplier(float inMaxDamageMultiplier, int inCharacterLevel, Rarity inRarity);
	static float PrefWeaponExtraChar(int inLevel, Rarity inRarity, float inPrefWeaponStatLevelUp);
	// The level, raised by how rare the item is.
	static int GetPowerLevel(int inLevel, Rarity inRarity);
	static float GetDps(float inDamage, int inRPM, int inMagazine, int inPellets);

	// The rarer, the fewer levels; still fewer in competitions.
	static int CheckAndGetMaxLevel(int inLevel, Rarity inRarity);
	static int CheckAndGetCompetitionLevel(int inLevel, Rarity inRarity);
	// What bots may have among players of that level; never nothing.
	static std::vector<Rarity> GetRarityList(int inReferenceLevel);
};
