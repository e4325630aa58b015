/*
 * Turns a base stat, a level and a rarity into the final stat, using tables with one entry per
 * effective level. The setters put their values into one shared static object and then call
 * BuildTables, which returns early until all five kinds have arrived, so their order doesn't
 * matter. Look-ups that read a table ask IsInitialized first and otherwise return the base value,
 * or a fixed one for health. Rarity offsets also work without the tables, from the offline set.
 */
#include "game/defs/items/LevelStats.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/core/text/TextValues.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <optional>
#include <set>
#include <string>

namespace
{

// Indexed by the effective level; level 0 is unused.
using LevelTable = std::array<float, LevelStats::MAX_LVL + 1>;
using RarityOffsets = std::map<Rarity, int>;

constexpr float HP_WITHOUT_TABLES = 200.0f;
// Lifts even a level 1 item to the top: 1 + 19 = MAX_LVL.
constexpr int NONE_OFFSET = 19;

const RarityOffsets OFFLINE_OFFSETS = {
    {Rarity::Standard, 0}, {Rarity::Rare, 2}, {Rarity::Epic, 7}, {Rarity::Legendary, 13}, {Rarity::None, NONE_OFFSET}};

struct CharacterFigures
{
	int BaseLevel = 0;
	float BaseHp = 0.0f;
	// The factor from one level to the next, with the 1 already added: an increase of 0.05 is
	// stored as 1.05.
	float HpMult = 0.0f;
};

// The backend's values that have arrived, and the tables built from them.
struct LevelFigures
{
	// Optional, so that a received 0 differs from a value that hasn't arrived.
	std::optional<CharacterFigures> Character;
	RarityOffsets Offsets;
	std::optional<float> ArmourMult;
	// The key is the factor itself and is compared exactly, so a look-up must pass the same float
	// that SetAbilityMultiplier received.
	std::map<float, LevelTable> AbilityMults;
	std::set<int> PassiveMaxima;

	bool IsProcessed = false;
	LevelTable Hp{};
	LevelTable ArmourMults{};
	LevelTable WeaponMults{};
};

LevelFigures& Figures()
{
	static LevelFigures figures;
	return figures;
}

// Each level is the one below it times the factor. Computed step by step, not with a power, so that all processes round
// in the same way.
LevelTable BuildGeometricTable(int inAnchorLevel, float inAnchor, float inFactor)
{
	LevelTable table{};
	const auto anchor = static_cast<std::size_t>(std::clamp(inAnchorLevel, 1, LevelStats::MAX_LVL));
	table[anchor] = inAnchor;
	// With anchor level 2, value 100 and factor 1.25, level 1 gets 80 and level 3 gets 125. The
	// loop ends at 1, which leaves entry 0 at 0 and keeps the unsigned index from wrapping round.
	for (std::size_t level = anchor - 1; level >= 1; --level)
	{
		table[level] = table[level + 1] / inFactor;
	}
	for (std::size_t level = anchor + 1; level < table.size(); ++level)
	{
		table[level] = table[level - 1] * inFactor;
	}
	return table;
}

void BuildTables()
{
	LevelFigures& figures = Figures();
	if (!figures.Character || figures.Offsets.empty() || !figures.ArmourMult || figures.AbilityMults.empty() ||
	    figures.PassiveMaxima.empty())
	{
		return;
	}
	const int base = figures.Character->BaseLevel;
	figures.Hp = BuildGeometricTable(base, figures.Character->BaseHp, figures.Character->HpMult);
	// Armour is anchored at the top, unlike the other tables: its base is the value at MAX_LVL,
	// and lower levels divide it. With a factor of 1.25, level 19 has 0.8 of it.
	figures.ArmourMults = BuildGeometricTable(LevelStats::MAX_LVL, 1.0f, *figures.ArmourMult);
	figures.WeaponMults = BuildGeometricTable(base, 1.0f, LevelStats::WEAPON_MULT);
	// A factor that arrives after the first build has an empty table until this loop fills it.
	for (auto& [factor, table] : figures.AbilityMults)
	{
		table = BuildGeometricTable(base, 1.0f, factor);
	}
	figures.IsProcessed = true;
}

// Uses the offline table until the backend's values have arrived.
int OffsetOf(Rarity inRarity)
{
	const RarityOffsets& offsets = Figures().Offsets.empty() ? OFFLINE_OFFSETS : Figures().Offsets;
	const auto found = offsets.find(inRarity);
	return found != offsets.end() ? found->second : 0;
}

float At(const LevelTable& inTable, int inLevel, Rarity inRarity)
{
	// GetLevel caps the index at the top and max() at the bottom. Levels below 0 read entry 0,
	// which is 0 in all tables.
	return inTable[static_cast<std::size_t>(std::max(LevelStats::GetLevel(inLevel, inRarity), 0))];
}

float ToTenth(float inValue)
{
	// 12.34 becomes 123.4, then 123, then 12.3. In the default rounding mode, exact halves go to
	// the even digit: 0.25 gives 0.2.
	return std::nearbyint(inValue * 10.0f) / 10.0f;
}

} // namespace

// --- The backend's values ---

void LevelStats::SetCharData(float inHpIncreasePerLevel, float inBaseHp, int inBaseLevel)
{
	Figures().Character = CharacterFigures{inBaseLevel, inBaseHp, inHpIncreasePerLevel + 1.0f};
	BuildTables();
}

void LevelStats::SetRarity(int inStandard, int inRare, int inEpic, int inLegendary)
{
	// Start levels become offsets: a rarity that starts at level 3 adds 2, so its level 1 counts
	// as 3.
	Figures().Offsets = {{Rarity::Standard, inStandard - 1},
	                     {Rarity::Rare, inRare - 1},
	                     {Rarity::Epic, inEpic - 1},
	                     {Rarity::Legendary, inLegendary - 1},
	                     {Rarity::None, NONE_OFFSET}};
	BuildTables();
}

void LevelStats::SetArmourData(float inArmourMult)
{
	Figures().ArmourMult = inArmourMult;
	BuildTables();
}

void LevelStats::SetAbilityMultiplier(float inNewMult)
{
	// A factor that is known already keeps its entry, so sending it twice does no harm.
	Figures().AbilityMults.try_emplace(inNewMult);
	BuildTables();
}

void LevelStats::SetPassiveMax(int inPassiveMax)
{
	Figures().PassiveMaxima.insert(inPassiveMax);
	BuildTables();
}

bool LevelStats::IsValid()
{
	const LevelFigures& figures = Figures();
	// Having received nothing counts as valid, so that a process without the backend uses base
	// values and logs no errors.
	const bool isUntouched = !figures.Character && figures.Offsets.empty() && !figures.ArmourMult &&
	                         figures.AbilityMults.empty() && figures.PassiveMaxima.empty();
	return isUntouched || figures.IsProcessed;
}

bool LevelStats::IsInitialized()
{
	if (!IsValid())
	{
		engine::Log::Error("PLAYFAB Accessing LevelStats before initialization");
	}
	return Figures().IsProcessed;
}

// --- Look-ups ---

int LevelStats::GetLevel(int inLevel, Rarity inRarity)
{
	return std::min(MAX_LVL, inLevel + OffsetOf(inRarity));
}

float LevelStats::GetHp(int inLevel, Rarity inRarity)
{
	return IsInitialized() ? std::floor(At(Figures().Hp, inLevel, inRarity)) : HP_WITHOUT_TABLES;
}

float LevelStats::GetWeaponDmg(int inLevel, int inDamageBase, Rarity inRarity)
{
	const auto base = static_cast<float>(inDamageBase);
	return IsInitialized() ? std::floor(base * At(Figures().WeaponMults, inLevel, inRarity)) : base;
}

float LevelStats::GetWeaponDmgFull(int inLevel, int inDamageBase, Rarity inRarity)
{
	const auto base = static_cast<float>(inDamageBase);
	return IsInitialized() ? ToTenth(base * At(Figures().WeaponMults, inLevel, inRarity)) : base;
}

float LevelStats::GetThrownEffect(WeaponDefs::WeaponID inThrowable, int inLevel, int inBase, Rarity inRarity)
{
	return inThrowable == WeaponDefs::WeaponID::FlashGrenade ? GetFlashGrenadeDuration(inLevel, inBase, inRarity)
	                                                         : GetWeaponDmg(inLevel, inBase, inRarity);
}

float LevelStats::GetArmour(int inLevel, int inArmourBase, Rarity inRarity)
{
	const auto base = static_cast<float>(inArmourBase);
	return IsInitialized() ? ToTenth(base * At(Figures().ArmourMults, inLevel, inRarity)) : base;
}

float LevelStats::GetAbilityStat(int inLevel, float inStatToCheck, float inMultToCheck, Rarity inRarity)
{
	if (!IsInitialized())
	{
		return inStatToCheck;
	}
	// Checked here because OffsetOf would quietly treat a missing rarity as offset 0.
	if (!Figures().Offsets.contains(inRarity))
	{
		engine::Log::Error("PLAYFAB GetAbilityStat failed because of inRarity of value " +
		                   std::string(engine::EnumName(inRarity)));
		return inStatToCheck;
	}
	const auto table = Figures().AbilityMults.find(inMultToCheck);
	if (table == Figures().AbilityMults.end())
	{
		engine::Log::Error("PLAYFAB GetAbilityStat failed because of inMultToCheck of value " +
		                   DataParsing::FloatToText(inMultToCheck));
		return inStatToCheck;
	}
	return ToTenth(At(table->second, inLevel, inRarity) * inStatToCheck);
}

float LevelStats::GetAbilPref(int inLevel, float inAbil, Rarity inRarity)
{
	// Grows linearly: a maximum of 10 gives 5 at effective level 10 of 20.
	return IsInitialized() ? std::floor(inAbil / MAX_LVL * static_cast<float>(GetLevel(inLevel, inRarity))) : inAbil;
}

float LevelStats::GetPreferredWeaponDamageMultiplier(float inMaxDamageMultiplier, int inCharacterLevel, Rarity inRarity)
{
	if (!IsInitialized())
	{
		return inMaxDamageMultiplier;
	}
	const float share = static_cast<float>(GetLevel(inCharacterLevel, inRarity)) / MAX_LVL;
	// Only the part above 1 is scaled: a maximum of 1.5 at effective level 10 gives 1.25.
	return (inMaxDamageMultiplier - 1.0f) * share + 1.0f;
}

float LevelStats::PrefWeaponExtraChar(int inLevel, Rarity inRarity, float inPrefWeaponStatLevelUp)
{
	return static_cast<float>(GetLevel(inLevel, inRarity)) * inPrefWeaponStatLevelUp;
}

int LevelStats::GetPowerLevel(int inLevel, Rarity inRarity)
{
	// Not capped, unlike GetLevel: level 15 with an offset of 13 gives 28, not 20.
	return IsInitialized() ? inLevel + OffsetOf(inRarity) : inLevel;
}

float LevelStats::GetDps(float inDamage, int inRPM, int inMagazine, int inPellets)
{
	// Counts the shots of one second without reloading: 600 RPM makes 10 shots, but a magazine of
	// 6 limits them to 6.
	const float shots = std::min(static_cast<float>(inRPM) / 60.0f, static_cast<float>(inMagazine));
	return shots * inDamage * static_cast<float>(std::max(inPellets, 1));
}

int LevelStats::CheckAndGetMaxLevel(int inLevel, Rarity inRarity)
{
	// An offset of 13 leaves 7 as the highest level of the item's own.
	return IsInitialized() ? std::min(inLevel, MAX_LVL - OffsetOf(inRarity)) : inLevel;
}

int LevelStats::CheckAndGetCompetitionLevel(int inLevel, Rarity inRarity)
{
	return IsInitialized() ? std::min(inLevel, COMPETITION_LVL - OffsetOf(inRarity)) : inLevel;
}

std::vector<Rarity> LevelStats::GetRarityList(int inReferenceLevel)
{
	if (Figures().Offsets.empty())
	{
		engine::Log::Warning("Using Offline LevelStats for GetRarityList");
	}
	std::vector<Rarity> rarities;
	for (const auto& [rarity, offset] : Figures().Offsets.empty() ? OFFLINE_OFFSETS : Figures().Offsets)
	{
		// An offset equal to the level is excluded, as that rarity starts one level higher. With
		// the offline offsets, level 8 allows Standard, Rare and Epic, level 7 only the first two.
		if (rarity != Rarity::None && offset < inReferenceLevel)
		{
			rarities.push_back(rarity);
		}
	}
	if (rarities.empty())
	{
		engine::Log::Error("Unable to compile valid Rarity list for reference level == " +
		                   std::to_string(inReferenceLevel));
		rarities.push_back(Rarity::Standard);
	}
	return rarities;
}
