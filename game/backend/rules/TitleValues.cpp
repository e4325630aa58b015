#include "game/backend/rules/TitleValues.h"

#include "game/backend/title/TitleRecords.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/text/TextValues.h"
#include "game/defs/abilities/AbilityDefs.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/GlobalStrings.h"
#include "game/defs/match/HostLimits.h"

#include <algorithm>

float BaseCharData::HpLvl(int inLevel, Rarity inRarity)
{
	return LevelStats::GetHp(inLevel, inRarity);
}

float BaseCharData::WeaponStatLvl(int inLevel, Rarity inRarity) const
{
	return LevelStats::PrefWeaponExtraChar(inLevel, inRarity, PrefWeaponStatLevelUp);
}

float PreferredChar::PrefAbilityValueLvl(int inLevel, Rarity inRarity) const
{
	return LevelStats::GetAbilPref(inLevel, PreferredAbilityValue, inRarity);
}

int CashRarity::StartOf(::Rarity inRarity) const
{
	switch (inRarity)
	{
	case ::Rarity::Rare:
		return Rare;
	case ::Rarity::Epic:
		return Epic;
	case ::Rarity::Legendary:
		return Legendary;
	default:
		return Standard;
	}
}

void BaseCharData::Members(JsonMembers& ioMembers)
{
	ioMembers("Level", Level);
	ioMembers("HP", HP);
	ioMembers("HpIncreasePerLevel", HpIncreasePerLevel);
	ioMembers("PrefWeaponStatLevelUp", PrefWeaponStatLevelUp);
}

void PreferredChar::Members(JsonMembers& ioMembers)
{
	ioMembers("Name", Name);
	ioMembers("PreferredWeapon", PreferredWeapon);
	ioMembers("DamageMultiplier", DamageMultiplier);
	ioMembers("PreferredAbility", PreferredAbility);
	ioMembers("PreferredAbilityValue", PreferredAbilityValue);
}

void CashRarity::Members(JsonMembers& ioMembers)
{
	ioMembers("Standard", Standard);
	ioMembers("Rare", Rare);
	ioMembers("Epic", Epic);
	ioMembers("Legendary", Legendary);
}

void SafeData::Members(JsonMembers& ioMembers)
{
	ioMembers("DrillTime", DrillTime);
	ioMembers("Cash", Cash);
	ioMembers("UniquePrizes", UniquePrizes);
	ioMembers("Kl", Kl);
	ioMembers("Kr", Kr);
	ioMembers("Ke", Ke);
	ioMembers("RankStart", RankStart);
	ioMembers("RankExtra", RankExtra);
}

void RankPoint::Members(JsonMembers& ioMembers)
{
	ioMembers("Points", Points);
	ioMembers("RankCat", RankCat);
	ioMembers("Division", Division);
}

void InfamyDailyReward::Members(JsonMembers& ioMembers)
{
	ioMembers("Type", Type);
	ioMembers("Id", Id);
	ioMembers("SafeId", SafeId);
	ioMembers("CUR", CUR);
	ioMembers("Amount", Amount);
}

void TitleGameSettings::Members(JsonMembers& ioMembers)
{
	ioMembers("RoundTimeSecs", RoundTimeSecs);
	ioMembers("LobbyTimeoutSecs", LobbyTimeoutSecs);
	ioMembers("EasyQuickMatchesCount", EasyQuickMatchesCount);
	ioMembers("LoadingTimeout", LoadingTimeout);
	ioMembers("CharacterSelectionSecs", CharacterSelectionSecs);
	ioMembers("InvulnerabilitySecs", InvulnerabilitySecs);
	ioMembers("RookieGameHealthMult", RookieGameHealthMult);
	ioMembers("DamageLess", DamageLess);
	ioMembers("DamageMore", DamageMore);
	ioMembers("BotAimLatencyPenalization", BotAimLatencyPenalization);
	ioMembers("UseBotAimLatency", UseBotAimLatency);
}

void GameScore::Members(JsonMembers& ioMembers)
{
	ioMembers("Kill", Kill);
	ioMembers("SafeStandard", SafeStandard);
	ioMembers("SafePremium", SafePremium);
}

void InitialData::Members(JsonMembers& ioMembers)
{
	ioMembers("Initial", Initial);
}

namespace TitleValues
{

namespace
{

void Require(bool inHolds, const std::string& inProblem)
{
	if (!inHolds)
	{
		throw JsonError(inProblem);
	}
}

// inKnown is the value after reading and writing it, so it has every member that the reader knows.
void RefuseUnknownMembers(const Json& inValue, const Json& inKnown)
{
	if (const auto* members = inValue.As<Json::Object>())
	{
		for (const JsonMember& member : *members)
		{
			const Json* known = inKnown.Find(member.Name);
			if (member.Value.IsNull())
			{
				continue; // unset optional members are not written
			}
			Require(known != nullptr, "unknown key '" + member.Name + "'");
			RefuseUnknownMembers(member.Value, *known);
		}
	}
	const auto* entries = inValue.As<Json::List>();
	const auto* known = inKnown.As<Json::List>();
	for (std::size_t i = 0; entries != nullptr && known != nullptr && i < entries->size(); ++i)
	{
		RefuseUnknownMembers((*entries)[i], (*known)[i]);
	}
}

template <class T>
T ReadAll(const Json& inValue)
{
	T value{};
	JsonRecord::Read(inValue, value);
	RefuseUnknownMembers(inValue, JsonRecord::Write(value));
	return value;
}

template <class T>
void Read(const Json& inValue)
{
	ReadAll<T>(inValue);
}

template <class T, std::size_t Length>
void ReadRows(const Json& inValue)
{
	const auto rows = ReadAll<std::vector<std::vector<T>>>(inValue);
	Require(!rows.empty() && std::all_of(rows.begin(), rows.end(),
	                                     [](const std::vector<T>& inRow) { return inRow.size() == Length; }),
	        "each row must have " + std::to_string(Length) + " numbers");
}

void ReadBaseCharacter(const Json& inValue)
{
	const auto characters = ReadAll<std::vector<BaseCharData>>(inValue);
	Require(!characters.empty() && characters.front().Level > 0 && characters.front().HP > 0.0f,
	        "the first character must have a level and health");
}

bool IsPassiveAbility(const std::string& inName)
{
	const std::string name = DataParsing::ToLower(inName);
	for (int i = 0; !engine::EnumName(static_cast<PassiveAbilityType>(i)).empty(); ++i)
	{
		if (DataParsing::ToLower(engine::EnumName(static_cast<PassiveAbilityType>(i))) == name)
		{
			return true;
		}
	}
	return false;
}

// Items below level 1 would have no effect, and characters no health.
void ReadRarities(const Json& inValue)
{
	const auto starts = ReadAll<CashRarity>(inValue);
	Require(std::min({starts.Standard, starts.Rare, starts.Epic, starts.Legendary}) >= 1,
	        "each rarity must start at level 1 or above");
}

void ReadPreferredCharacters(const Json& inValue)
{
	for (const PreferredChar& character : ReadAll<std::vector<PreferredChar>>(inValue))
	{
		Require(!engine::EnumName(character.PreferredWeapon).empty(), character.Name + ": unknown PreferredWeapon");
		Require(IsPassiveAbility(character.PreferredAbility),
		        character.Name + ": there is no ability '" + character.PreferredAbility + "'");
	}
}

void ReadInactivity(const Json& inValue)
{
	const auto limits = ReadAll<std::vector<float>>(inValue);
	Require(limits.size() == 2 && InactivityLimits::AreValid(static_cast<int>(limits[0]), static_cast<int>(limits[1])),
	        "expected the seconds until inactive players are disconnected, and fewer until the warning, at least 4");
}

void ReadToken(const Json& inValue)
{
	const auto token = ReadAll<TokenData>(inValue);
	Require(!engine::EnumName(token.Group).empty(), "unknown Group");
	Require(!engine::EnumName(token.SubCategory).empty(), "unknown SubCategory");
}

struct Value
{
	const char* Key;
	void (*Read)(const Json&);
};
constexpr Value VALUES[] = {
    {GlobalStrings::PreferredCharWeaponsAndPassiveAbilities, ReadPreferredCharacters},
    {GlobalStrings::BaseCharData, ReadBaseCharacter},
    {GlobalStrings::SafesData, Read<std::vector<SafeData>>},
    {GlobalStrings::CardsCosts, Read<std::vector<int>>},
    {GlobalStrings::CashCosts, Read<std::vector<int>>},
    {GlobalStrings::CashRarity, ReadRarities},
    {GlobalStrings::RankPoints, Read<std::vector<RankPoint>>},
    {GlobalStrings::GameSettings, Read<TitleGameSettings>},
    {GlobalStrings::GameScore, Read<GameScore>},
    {GlobalStrings::SeasonGoldReward, Read<std::vector<int>>},
    {GlobalStrings::RankIdBotsLevel, ReadRows<int, 2>},
    {GlobalStrings::ACVBotsLevel, ReadRows<int, 4>},
    {GlobalStrings::BotsBoost, ReadRows<float, 3>},
    {GlobalStrings::RankStars, Read<std::vector<RankStar>>},
    {GlobalStrings::InfamyDailyReward, Read<std::vector<InfamyDailyReward>>},
    {GlobalStrings::AdvisorKeys, Read<std::vector<std::string>>},
    {GlobalStrings::RankedUnlockVictories, Read<int>},
    {GlobalStrings::InitialData, Read<InitialData>},
    {GlobalStrings::InactivitySettings, ReadInactivity},
    {GlobalStrings::LatestPublishedNewsId, Read<int>},
    {GlobalStrings::CdnLocTextIdKey, Read<std::string>},
    {GlobalStrings::ServerMaintenance, Read<int>},
    {"BuildVersionANDROID", Read<int>},
    {"BuildVersionIOS", Read<int>},
    {GlobalStrings::BasicData, Read<int>},
    {"Cards", Read<Json>},
    {"Cash", Read<Json>},
    // Not part of the title data, but also sent to all players.
    {"Token", ReadToken},
    {"News", Read<NewsContent>},
};

} // namespace

void Check(std::string_view inKey, std::string_view inText)
{
	const auto value =
	    std::find_if(std::begin(VALUES), std::end(VALUES), [&](const Value& inValue) { return inValue.Key == inKey; });
	Require(value != std::end(VALUES), "unknown key '" + std::string(inKey) + "'");
	value->Read(Json::Parse(inText).value_or(Json()));
}

} // namespace TitleValues
