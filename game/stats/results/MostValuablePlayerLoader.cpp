/*
 * Ranks the players of a match, gives them achievements and sends the podium to the clients.
 * `CompileBestPlayerDataList` gathers the candidates, computes scores and awards, and sorts the
 * best to the front; `GameReward` uses the same list to break ties. Achievements are appended in
 * ascending order of value, so the last one in a player's list is the one that counts for display.
 * Before sending, `AssignFakeAchievements` thins out duplicates and gives players without an
 * achievement an unused one. The sent token is kept for clients who join later.
 */
#include "game/stats/results/MostValuablePlayerLoader.h"

#include "engine/core/EnumNames.h"
#include "engine/net/Network.h"
#include "game/defs/characters/LoadoutBuildTables.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/net/schema/ResultEvents.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/Participant.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/stats/results/GameReward.h"

#include <algorithm>
#include <array>
#include <limits>

using MultiplayerDefs::Side;
using MultiplayerDefs::Team;

using AchievementType = MostValuablePlayerLoader::AchievementType;
using BestPlayerData = MostValuablePlayerLoader::BestPlayerData;

namespace
{

// An award for the best value of one statistic. The best value of the whole match counts, even if that player is not a
// candidate.
struct Award
{
	AchievementType Type;
	int (*ValueOf)(const ClientIndividualStatsHolder&);
	// Returns the best value of the match. Each candidate whose `ValueOf` equals it gets the
	// award, so several can share one.
	int (*Extreme)();
};

// Turns a counter into a plain function, so that the table can hold it next to computed values
// such as `EffectiveKills`.
template <int ClientIndividualStatsHolder::*Counter>
int ValueOf(const ClientIndividualStatsHolder& inStats)
{
	return inStats.*Counter;
}

int EffectiveKills(const ClientIndividualStatsHolder& inStats)
{
	return inStats.m_Kills - inStats.m_Deaths;
}

using Stats = ClientIndividualStatsHolder;

// In ascending order of value.
constexpr Award AWARDS[] = {
    {AchievementType::MostDrillsJammed, ValueOf<&Stats::m_Jamms>, MatchStatsHolder::GetDrillsJammedMax},
    {AchievementType::MostDrillsStarted, ValueOf<&Stats::m_Drills>, MatchStatsHolder::GetDrillsStartedMax},
    {AchievementType::LeastDeaths, ValueOf<&Stats::m_Deaths>, MatchStatsHolder::GetDeathsMin},
    {AchievementType::BestSuccessiveKills, ValueOf<&Stats::m_SuccessiveKills>, MatchStatsHolder::GetSuccessiveKillsMax},
    {AchievementType::MostEffectiveKiller, EffectiveKills, MatchStatsHolder::GetEffectiveKillsMax},
    {AchievementType::MostDamageDone, ValueOf<&Stats::m_DamageDoneAllRounds>, MatchStatsHolder::GetDamageDoneMax},
    {AchievementType::MostKills, ValueOf<&Stats::m_Kills>, MatchStatsHolder::GetKillsMax},
};

// Without statistics nothing is awarded.
bool IsGiven(const Award& inAward, int inExtreme)
{
	// For most awards 0 means that nobody has achieved anything. For deaths 0 is the best possible
	// value, so there the largest int marks the lack of statistics instead.
	return inAward.Type == AchievementType::LeastDeaths ? inExtreme != std::numeric_limits<int>::max() : inExtreme != 0;
}

void AddCandidates(Side inSide, std::vector<BestPlayerData>& outList)
{
	for (const Participant& player : Participant::All())
	{
		// `NoSide` as the argument selects both sides, but players who have no side themselves are
		// left out in either case.
		if (player.Side != Side::NoSide && (inSide == Side::NoSide || player.Side == inSide))
		{
			// A participant without a build gets a default one, so that the podium has something
			// to read.
			const ClassBuild build = player.Build != nullptr ? *player.Build : ClassBuild();
			outList.push_back({player.Id, player.Name, player.IconId, build, 0, {}, {}});
		}
	}
}

void GiveAwards(std::vector<BestPlayerData>& outList)
{
	// The awards form the outer loop, so each player's list grows in the order of the table, with
	// the most valuable award last.
	for (const Award& award : AWARDS)
	{
		const int extreme = award.Extreme();
		for (BestPlayerData& player : outList)
		{
			if (IsGiven(award, extreme) && award.ValueOf(player.m_ClientStats) == extreme)
			{
				player.m_AchievementList.push_back(award.Type);
			}
		}
	}
}

// `TopScore` goes to the players with the highest score, and `BestPlayer` to those of them who have the most awards.
void GiveTopAwards(int inHighest, std::vector<BestPlayerData>& outList)
{
	// Two passes are needed, as the highest number of awards is known only after every top player
	// has been given `TopScore`. If two players share the top score with 3 and 2 awards by then,
	// only the first becomes `BestPlayer`; with 3 each, both do.
	std::size_t most = 0;
	const auto isTop = [&](const BestPlayerData& inPlayer) { return inHighest != 0 && inPlayer.m_Score == inHighest; };
	for (BestPlayerData& player : outList)
	{
		if (isTop(player))
		{
			player.m_AchievementList.push_back(AchievementType::TopScore);
			most = std::max(most, player.m_AchievementList.size());
		}
	}
	for (BestPlayerData& player : outList)
	{
		if (isTop(player) && player.m_AchievementList.size() == most)
		{
			player.m_AchievementList.push_back(AchievementType::BestPlayer);
		}
	}
}

void MarshalPlayersStats(std::vector<BestPlayerData>& outList)
{
	// Starts at 0, so if no score is positive it stays 0 and `GiveTopAwards` gives nothing.
	int highest = 0;
	for (BestPlayerData& player : outList)
	{
		// Without a match the statistics keep their defaults.
		if (const MatchStatsHolder* stats = MatchStatsHolder::Instance())
		{
			player.m_ClientStats = stats->GetIndividualStatsOfClient(player.m_ID);
		}
		const Stats& stats = player.m_ClientStats;
		const int safes = stats.m_SafesSavedAllRounds + stats.m_SafesStartedAllRounds;
		// With 5 kills, 3 deaths, and 2 safes saved or started, the score is 2 + 2 *
		// `SafeMultiplier`. More deaths than kills can make it negative.
		player.m_Score = stats.m_Kills + MostValuablePlayerLoader::SafeMultiplier * safes - stats.m_Deaths;
		highest = std::max(highest, player.m_Score);
		if (stats.m_IsFirstBlood)
		{
			// Added before all other awards, so it ranks lowest and is the last in the list only
			// if the player gets nothing else.
			player.m_AchievementList.push_back(AchievementType::FirstBlood);
		}
	}
	// Has to come before the top awards, which count the entries in the lists and belong at their
	// end.
	GiveAwards(outList);
	GiveTopAwards(highest, outList);
}

} // namespace

std::vector<BestPlayerData> MostValuablePlayerLoader::CompileBestPlayerDataList(Side inSide)
{
	std::vector<BestPlayerData> list;
	// The empty list also means that a tied match has no winner, as `HandleDraw` then finds no
	// player.
	if (ClientManager::Instance() == nullptr || GameModeAIManager::Instance() == nullptr)
	{
		return list;
	}
	AddCandidates(inSide, list);
	MarshalPlayersStats(list);
	// Stable, so that the order is the same each time.
	std::stable_sort(list.begin(), list.end(), [](const BestPlayerData& inLeft, const BestPlayerData& inRight) {
		// The higher score comes first; for equal scores, the longer list of achievements does.
		return inLeft.m_Score != inRight.m_Score ? inLeft.m_Score > inRight.m_Score
		                                         : inLeft.m_AchievementList.size() > inRight.m_AchievementList.size();
	});
	return list;
}

// --- The award ---

namespace
{

// The items of a build that the podium shows; the others stay empty.
std::array<std::string, ClassBuild::SLOT_COUNT> GetClientBuild(const ClassBuild& inBuild)
{
	const auto name = [](auto inId) { return std::string(engine::EnumName(inId)); };
	return {name(inBuild.PlayerCharacter),
	        name(inBuild.MaskID),
	        {},
	        name(inBuild.ArmorID),
	        name(inBuild.PrimaryID),
	        {},
	        {}};
}

// If several players would be shown for the same achievement, only the one with the most achievements keeps it.
void FilterUsedAchievements(std::vector<BestPlayerData>& outList, std::vector<AchievementType>& outUsed)
{
	engine::ForEachEnumerator<AchievementType>([&](AchievementType inType, std::string_view) {
		BestPlayerData* keeper = nullptr;
		for (BestPlayerData& player : outList)
		{
			std::vector<AchievementType>& own = player.m_AchievementList;
			// Only the last achievement is compared, as that is the one shown. Earlier ones in the
			// list may be shared.
			if (own.empty() || own.back() != inType)
			{
				continue;
			}
			if (keeper == nullptr)
			{
				keeper = &player;
				continue;
			}
			BestPlayerData* loser = &player;
			// Needs strictly more achievements, so on equal numbers the player nearer the front of
			// the list keeps it. The swap exchanges only the pointers, not the players.
			if (own.size() > keeper->m_AchievementList.size())
			{
				std::swap(keeper, loser);
			}
			std::vector<AchievementType>& lost = loser->m_AchievementList;
			// The type is known to be in the list, because both players had it as their last
			// entry. Removing it makes the loser's next lower achievement the last one, or leaves
			// the list empty.
			lost.erase(std::find(lost.begin(), lost.end(), inType));
		}
		if (keeper != nullptr)
		{
			outUsed.push_back(inType);
		}
	});
}

} // namespace

void MostValuablePlayerLoader::AssignFakeAchievements(std::vector<BestPlayerData>& outList)
{
	// `None` counts as used from the start, so that it is never handed out.
	std::vector<AchievementType> used{AchievementType::None};
	FilterUsedAchievements(outList, used);
	for (BestPlayerData& player : outList)
	{
		if (!player.m_AchievementList.empty())
		{
			continue;
		}
		bool isFound = false;
		engine::ForEachEnumerator<AchievementType>([&](AchievementType inType, std::string_view) {
			// The enumeration runs on to its end, so the flag limits each player to the first
			// unused type. Once all types are used, a player's list stays empty.
			if (!isFound && std::find(used.begin(), used.end(), inType) == used.end())
			{
				isFound = true;
				player.m_AchievementList.push_back(inType);
				// Marked at once, so that the next player without an achievement gets a different
				// one.
				used.push_back(inType);
			}
		});
	}
}

void MostValuablePlayerLoader::SendMostValuablePlayerMessage()
{
	const MatchStatsHolder* stats = MatchStatsHolder::Instance();
	const Team winner =
	    GameReward::GetWinners(stats != nullptr ? stats->GameMatchStats().GetTeamStats() : GameReward::TeamStats(2))
	        .Team;
	// The sides have been swapped since the first round.
	const Side side = winner == Team::Team1 ? Side::SideRed : winner == Team::Team2 ? Side::SideBlue : Side::NoSide;
	// Without a winner the side is `NoSide`, and the podium takes players of both sides.
	std::vector<BestPlayerData> list = CompileBestPlayerDataList(side);
	AssignFakeAchievements(list);
	std::vector<Player> players;
	for (const BestPlayerData& player : list)
	{
		players.push_back({player.m_Name, player.m_AchievementList, player.m_SpriteIndex,
		                   GetClientBuild(player.m_Build), player.m_Build.SkinIDs});
	}
	// Kept so that late clients get the same podium as the others, rather than a new ranking from
	// statistics that may have changed.
	s_SentAward = std::make_shared<MostValuablePlayerToken>(std::move(players));
	const auto event = G_MostValuablePlayers::Create(engine::EventTargets::AllClients);
	event->SetData(s_SentAward);
	engine::Network::Send(event);
}

void MostValuablePlayerLoader::SendAwardToLateClient(engine::Connection& inClient)
{
	// Null until the podium has been sent, and then there is nothing to repeat.
	if (s_SentAward != nullptr)
	{
		const auto event = G_MostValuablePlayers::Create(&inClient);
		event->SetData(s_SentAward);
		engine::Network::Send(event);
	}
}

ClassBuild MostValuablePlayerLoader::CreateBuildForAI(PlayerDefs::PlayerCharacter inCharacter, MaskDefs::MaskID inMask,
                                                      const std::vector<WeaponDefs::WeaponID>& inWeapons,
                                                      ArmorDefs::ArmorID inArmor)
{
	ClassBuild build;
	build.PlayerCharacter = inCharacter;
	build.MaskID = inMask;
	build.ArmorID = inArmor;
	for (const WeaponDefs::WeaponID weapon : inWeapons)
	{
		// The slot of the weapon decides where it goes, not its position in the list. If two
		// weapons share a slot, the later one replaces the earlier, and weapons of other slots are
		// ignored.
		const WeaponDefs::WeaponSlot slot = WeaponDefs::GetWeaponSlot(weapon);
		if (slot == WeaponDefs::WeaponSlot::Big)
		{
			build.PrimaryID = weapon;
		}
		else if (slot == WeaponDefs::WeaponSlot::Small)
		{
			build.SecondaryID = weapon;
		}
	}
	return build;
}

std::vector<MostValuablePlayerLoader::Player> MostValuablePlayerLoader::GetFakeData()
{
	using Builds = LoadoutBuildTables;
	// Four fixed players with one achievement each and no skins; nothing is read from the match.
	return {{"Player TOP", {AchievementType::BestPlayer}, 1, Builds::HEISTER_BUILDS[0], {}},
	        {"Player XXX", {AchievementType::MostKills}, 2, Builds::HEISTER_BUILDS[1], {}},
	        {"Player YYY", {AchievementType::MostEffectiveKiller}, 3, Builds::ENFORCER_BUILDS[0], {}},
	        {"Player ZZZ", {AchievementType::TopScore}, 0, Builds::ENFORCER_BUILDS[1], {}}};
}
