#pragma once

#include "game/backend/rules/TokenKinds.h"
#include "game/defs/items/Rarity.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class JsonMembers;

// Title data: values that an operator can change for all players, each a JSON text. Clients read them when they load,
// and the backend when it starts.

struct BaseCharData
{
	int Level = 0; // at which `HP` holds
	float HP = 0.0f;
	float HPMult = 0.0f; // factor per level; not in the JSON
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

// A kind of safe. Its ID is its index in the list.
struct SafeData
{
	int DrillTime = 0; // hours
	int Cash = 0;      // per card
	int UniquePrizes = 0;
	// Every Kr-th card is rare, every Ke-th one epic. Kl is unused.
	int Kl = 0;
	int Kr = 0;
	int Ke = 0;
	int RankStart = 0;            // cards at rank 0
	int RankExtra = 0;            // additional cards per 100 ranks
	std::int64_t DrillTimeMs = 0; // not in the JSON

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
	std::string Type; // "Safe" or a currency
	int Id = 0;       // number of victories required
	int SafeId = 0;
	std::string CUR;
	int Amount = 0;

	void Members(JsonMembers& ioMembers);
};

// Match settings.
struct TitleGameSettings
{
	int RoundTimeSecs = 180;
	int LobbyTimeoutSecs = 0; // 0: the lobby's default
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

// Validates a value of the title data: throws an error that names the problem if clients could not use it. Unknown keys
// and members are errors too, because a misspelled one would have no effect.
void Check(std::string_view inKey, std::string_view inText);

} // namespace TitleValues
