#pragma once

#include "game/defs/items/Rarity.h"

#include <vector>

namespace WeaponDefs
{
enum class WeaponID : int;
}

// Item stats by level. Rare items count as higher levels: the tables are indexed by the effective level, which is the
// item's own plus an offset for its rarity. They are built from five values of the backend; until all have arrived,
// stats keep their base values.
class LevelStats
{
public:
	static constexpr int MAX_LVL = 20;          // the highest effective level
	static constexpr int COMPETITION_LVL = 14;  // highest effective level in competitions
	static constexpr float WEAPON_MULT = 1.05f; // damage factor from one level to the next

	// --- The backend's values. Once all five are set, each call rebuilds the tables ---
	static void SetCharData(float inHpIncreasePerLevel, float inBaseHp, int inBaseLevel);
	// The levels at which the rarities start; 1 is the lowest.
	static void SetRarity(int inStandard, int inRare, int inEpic, int inLegendary);
	static void SetArmourData(float inArmourMult);
	static void SetAbilityMultiplier(float inNewMult);
	static void SetPassiveMax(int inPassiveMax);

	// Returns false while only some of the values have arrived.
	static bool IsValid();
	// Whether the tables have been built. Logs an error while only some of the values have arrived.
	static bool IsInitialized();

	// --- Look-ups ---
	static int GetLevel(int inLevel, Rarity inRarity);
	static float GetHp(int inLevel, Rarity inRarity);
	static float GetWeaponDmg(int inLevel, int inDamageBase, Rarity inRarity);
	static float GetWeaponDmgFull(int inLevel, int inDamageBase, Rarity inRarity); // rounded to a tenth
	static float GetFlashGrenadeDuration(int inLevel, int inDamageBase, Rarity inRarity)
	{
		return GetWeaponDmgFull(inLevel, inDamageBase, inRarity);
	}
	// The effect of a throwable at its target: damage or, for flash grenades, the seconds for which it blinds.
	static float GetThrownEffect(WeaponDefs::WeaponID inThrowable, int inLevel, int inBase, Rarity inRarity);
	static float GetArmour(int inLevel, int inArmourBase, Rarity inRarity);
	// `inMultToCheck` is the ability's own factor from one level to the next.
	static float GetAbilityStat(int inLevel, float inStatToCheck, float inMultToCheck, Rarity inRarity);
	// Returns the value of a passive ability whose maximum is `inAbil`.
	static float GetAbilPref(int inLevel, float inAbil, Rarity inRarity);
	static float GetPreferredWeaponDamageMultiplier(float inMaxDamageMultiplier, int inCharacterLevel, Rarity inRarity);
	static float PrefWeaponExtraChar(int inLevel, Rarity inRarity, float inPrefWeaponStatLevelUp);
	// The level, plus an offset for the item's rarity.
	static int GetPowerLevel(int inLevel, Rarity inRarity);
	static float GetDps(float inDamage, int inRPM, int inMagazine, int inPellets);

	// Clamp the level: rarer items have fewer levels, and all have fewer in competitions.
	static int CheckAndGetMaxLevel(int inLevel, Rarity inRarity);
	static int CheckAndGetCompetitionLevel(int inLevel, Rarity inRarity);
	// Returns the rarities that bots may have among players of that level. Never empty.
	static std::vector<Rarity> GetRarityList(int inReferenceLevel);
};
