/*
 * Builds the record of a player's match that goes to the backend. GetStats fetches the counters by
 * the player's PlayFab ID and works out the wins from the side and the game mode. GetProfileStats
 * turns that into named numbers, and MarkClientsLoose reports them for a player who has left.
 */
#include "game/stats/results/StatsSender.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "game/backend/player/PlayFabServerPlayerData.h"
#include "game/defs/match/GameMode.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "game/stats/results/GameReward.h"

using GameDefs::GameMode;
using MultiplayerDefs::Side;

namespace
{

const engine::Registration<StatsSender> STATS_SENDER("StatsSender");

// Counts each item as used once, by its ID.
template <class Id>
void CountItems(Json& outStats, const std::string& inName, std::initializer_list<Id> inIds)
{
	// Continues with the object already stored under that name, because CountBuild runs once for
	// each side and some names are the same for both. Starting afresh would drop the items of the
	// first side.
	const Json* present = outStats.Find(inName);
	Json counts = present != nullptr ? *present : Json(Json::Object());
	for (const Id id : inIds)
	{
		// Sets 1 instead of adding, so an item used on both sides still counts once.
		counts.Set(std::to_string(static_cast<int>(id)), 1);
	}
	outStats.Set(inName, std::move(counts));
}

void CountBuild(Json& outStats, const std::optional<ClassBuild>& inBuild, bool inIsPolice)
{
	// A player who has no build for that side gets no entries for it.
	if (inBuild)
	{
		const std::string side = inIsPolice ? "Enforcer" : "Heister";
		CountItems(outStats, "FavoriteWeapon" + side, {inBuild->PrimaryID, inBuild->SecondaryID, inBuild->ThrowableID});
		CountItems(outStats, "FavoriteAbility" + side, {inBuild->AbilityType});
		// Armor and character are counted together for both sides, unlike weapons and abilities,
		// whose names end in the side.
		CountItems(outStats, "FavoriteArmor",
		           {inIsPolice ? ArmorDefs::PoliceVestOf(inBuild->ArmorID) : inBuild->ArmorID});
		CountItems(outStats, "FavoriteCharacter", {inBuild->PlayerCharacter});
	}
}

} // namespace

// Not a coroutine itself: the statistics are collected during the call, not when the returned task
// continues.
engine::Task StatsSender::MarkClientsLoose(engine::Ref<ClientHolder> inClient)
{
	engine::Log::Information("MarkClientsLoose");
	const auto result = std::make_shared<PlayFabFinishServerGameResult>();
	return PlayFabServerPlayerData::ReportMatch(result, inClient->m_PlayFabID, false, GetProfileStats(*inClient, true));
}

ClientIndividualStatsHolder StatsSender::GetStats(const ClientHolder& inClient)
{
	const MatchStatsHolder* match = MatchStatsHolder::Instance();
	if (match == nullptr)
	{
		return {};
	}
	ClientIndividualStatsHolder stats = match->GetIndividualStatsOfInvalidClient(inClient.m_PlayFabID);
	// Without player data the side is unknown, so the result fields stay as the match holder
	// returned them.
	if (inClient.m_PlayerData == nullptr)
	{
		return stats;
	}
	// Not the player's current side: the sides are swapped once more at the end of the match, and players may still
	// rejoin after that.
	const Side side = GameReward::LastSideOf(inClient.m_PlayerData->Team);
	stats.m_IsWinner = match->IsWinner(side);
	// A casual match has one winner, so at most one of the two flags becomes true. In modes
	// handled by neither branch, both keep the values from the match holder.
	if (GameMode::IsCasual())
	{
		const Side winner = MatchStatsHolder::QuickMatchWinner();
		stats.m_IsHeisterWinner = side == Side::SideRed && winner == side;
		stats.m_IsEnforcerWinner = side == Side::SideBlue && winner == side;
	}
	else if (GameMode::ModeType() == GameMode::GameModeType::Regular)
	{
		// side is that of the second round. In the first one, all players were on the other side.
		const auto [first, second] = MatchStatsHolder::RegularMatchWinner();
		// Example: Blue wins the first round and Red the second. A player who is Red now was Blue
		// before and gets both flags. A player who is Blue now was Red before, lost both rounds
		// and gets neither.
		const Side winnerAsHeister = side == Side::SideRed ? second : first;
		const Side winnerAsPolice = side == Side::SideRed ? first : second;
		stats.m_IsHeisterWinner = winnerAsHeister == Side::SideRed;
		stats.m_IsEnforcerWinner = winnerAsPolice == Side::SideBlue;
	}
	return stats;
}

Json StatsSender::GetProfileStats(const ClientHolder& inClient, bool inHasLeft)
{
	const ClientIndividualStatsHolder stats = GetStats(inClient);
	// Leaving overrides the result: even if the team wins, the player gets 0 victories and 1
	// defeat. Exactly one of the two is 1 in each record.
	const bool isWinner = stats.m_IsWinner && !inHasLeft;
	const bool isCasual = GameMode::IsCasual();
	Json numbers = Json::Object{
	    {"Victories", isWinner ? 1 : 0},
	    {"Defeats", isWinner ? 0 : 1},
	    {"CopsWin", stats.m_IsEnforcerWinner && !inHasLeft ? 1 : 0},
	    {"HeisterWin", stats.m_IsHeisterWinner && !inHasLeft ? 1 : 0},
	    {"Kills", stats.m_Kills},
	    {"Deaths", stats.m_Deaths},
	    {"Headshots", stats.m_HeadShots},
	    {"Assistances", stats.m_AssistedKills},
	    {"BestKillStreak", stats.m_SuccessiveKills},
	    {isCasual ? "MatchesPlayedCasual" : "MatchesPlayedRanked", 1},
	    {isCasual ? "MatchesUnfinishedCasual" : "MatchesUnfinishedRanked", inHasLeft ? 1 : 0},
	    {"SecondsPlayed", stats.m_MatchDuration},
	    {"DrilledSafes", stats.m_Drills},
	    {"JammedSafes", stats.m_Jamms},
	    {"BulletsHit", stats.m_BulletsHit},
	    {"BulletsMissed", stats.m_BulletsMissed},
	    {"FastestWonRound", stats.m_FastestRound},
	    {"FastestDrill", stats.m_FirstDrill},
	    {"FastestKill", stats.m_FirstKill},
	    {"GrenadesThrown", stats.m_GrenadesThrown},
	};
	// Both builds are added to the same object, one after the other, which is why CountItems must
	// merge.
	CountBuild(numbers, stats.m_Heister, false);
	CountBuild(numbers, stats.m_Enforcer, true);
	return numbers;
}
