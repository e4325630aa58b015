#pragma once

#include "game/backend/rules/TokenKinds.h"
#include "game/defs/items/Rarity.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class JsonMembers;

// What a host can change of the whole title: the values of its title data, each a JSON text. Clients read them when
// they load, and the backend in the same way when it starts.

struct BaseCharData
{
	int Level = 0; // at which `HP` holds
	float HP = 0.0f;
	float HPMult = 0.0f; // from one level to the next; not in the text
	float HpIncreasePerLevel = 0.0f;
	float PrefWeaponStatLevelUp = 0.0f;

	static float HpLvl(int inLevel, Rarity inRarity);
	float WeaponStatLvl(int inLevel, Rarity inRarity) const;

	void Members(JsonMembers& ioMembers);
};

struct PreferredChar
{
	std::string Name;
	SubCategory PreferredWeapon = SubCategory::SniperRifle;
	float DamageMultiplier = 0.0f;
	std::string PreferredAbility;
	float PreferredAbilityValue = 0.0f;

	float PrefAbilityValueLvl(int inLevel, Rarity inRarity) const;

	void Members(JsonMembers& ioMembers);
};

// The level at which each rarity starts.
struct CashRarity
{
	int Standard = 0;
	int Rare = 0;
	int Epic = 0;
	int Legendary = 0;

	int StartOf(::Rarity inRarity) const;

	void Members(JsonMembers& ioMembers);
};

// A kind of safe; the place in its list is its id.
struct SafeData
{
	int DrillTime = 0; // hours
	int Cash = 0;      // a card
	int UniquePrizes = 0;
	// Every so many cards one of them is rare, epic.
	int Kl = 0;
	int Kr = 0;
	int Ke = 0;
	int RankStart = 0;            // cards at rank 0
	int RankExtra = 0;            // more of them in a hundred ranks
	std::int64_t DrillTimeMs = 0; // not in the text

	void Members(JsonMembers& ioMembers);
};

struct RankPoint
{
	int Points = 0;
	int RankCat = 0; // 4 is the elite
	int Division = 0;

	void Members(JsonMembers& ioMembers);
};
using RankStar = RankPoint;

struct InfamyDailyReward
{
	std::string Type; // "Safe", or a currency
	int Id = 0;       // the victories that it takes
	int SafeId = 0;
	std::string CUR;
	int Amount = 0;

	void Members(JsonMembers& ioMembers);
};

// The title's settings of matches.
struct TitleGameSettings
{
	int RoundTimeSecs = 180;
	int LobbyTimeoutSecs = 0; // 0 leaves it to the lobby
	int EasyQuickMatchesCount = 10;
	int LoadingTimeout = 40; // seconds
	int CharacterSelectionSecs = 15;
	int InvulnerabilitySecs = 5;
	float RookieGameHealthMult = 0.6f;
	float DamageLess = 30.0f;
	float DamageMore = 40.0f;
	float BotAimLatencyPenalization = 0.4f;
	bool UseBotAimLatency = true;

	void Members(JsonMembers& ioMembers);
};

struct GameScore
{
	int Kill = 10;
	int SafeStandard = 200;
	int SafePremium = 400;

	void Members(JsonMembers& ioMembers);
};

struct InitialData
{
	std::vector<std::string> Initial;

	void Members(JsonMembers& ioMembers);
};

namespace TitleValues
{

// Throws, with what is wrong, when clients could not use that value. A key or member that they do not know is wrong as
// well: whoever misspells one has changed nothing.
void Check(std::string_view inKey, std::string_view inText);

} // namespace TitleValues
