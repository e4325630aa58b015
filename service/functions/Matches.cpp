#include "service/functions/Matches.h"

#include "game/backend/rules/AccountRules.h"
#include "service/Backend.h"
#include "service/Secrets.h"
#include "service/calls/Errors.h"
#include "service/functions/Function.h"
#include "service/functions/Progress.h"
#include "service/functions/Safes.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <span>

namespace service
{

namespace
{

constexpr int NO_SAFE = -1;

int DrawWonSafe(const Content& inGoods)
{
	int all = 0;
	for (const Content::Won& safe : inGoods.WonSafes)
	{
		all += safe.Weight;
	}
	int left = static_cast<int>(Secrets::Random(static_cast<std::uint32_t>(all)));
	for (const Content::Won& safe : inGoods.WonSafes)
	{
		left -= safe.Weight;
		if (left < 0)
		{
			return safe.SafeId;
		}
	}
	return inGoods.WonSafes.front().SafeId;
}

void Raise(Account& inPlayer, const char* inStatistic, int inBy = 1)
{
	inPlayer.SetStatistic(inStatistic, std::max(inPlayer.Statistic(inStatistic) + inBy, 0));
}

void CountCasualMatch(Account& inPlayer, bool inIsWon)
{
	Raise(inPlayer, "TotalCasualVictories", inIsWon ? 1 : -1);
	if (inIsWon)
	{
		Raise(inPlayer, "WeekCasualVictories");
		Raise(inPlayer, "CasualVictoriesCounter");
	}
}

// --- Ranks ---

constexpr int LOWEST_SAFE_RANK = 3; // at its minimum and below, defeats cost nothing

int StarsFor(const Content& inGoods, Account& inPlayer, bool inIsWon)
{
	const std::int64_t stars = inPlayer.Number("RankPoints");
	if (!inIsWon)
	{
		return stars > inGoods.Rank(LOWEST_SAFE_RANK).Points ? -1 : 0;
	}
	return AccountRules::IsInWinStreak(inPlayer.Number("WinStreak"), inPlayer.Number("RankID")) ? 2 : 1;
}

// Promotion takes more stars than the next rank's minimum, demotion fewer than the current one's.
int RankFor(const Content& inGoods, std::int64_t inStars, int inRank)
{
	int rank = inRank;
	while (rank + 1 < inGoods.RankCount() && inStars > inGoods.Rank(rank + 1).Points)
	{
		++rank;
	}
	while (rank > 0 && inStars < inGoods.Rank(rank).Points)
	{
		--rank;
	}
	return rank;
}

int CountRankedMatch(const RequestContext& inContext, Account& inPlayer, bool inIsWon)
{
	const Content& goods = inContext.GameContent;
	const auto oldRank = static_cast<int>(inPlayer.Number("RankID"));
	const std::int64_t stars = inPlayer.Number("RankPoints") + StarsFor(goods, inPlayer, inIsWon);
	const int rank = RankFor(goods, stars, oldRank);
	inPlayer.SetNumber("RankPoints", stars);
	inPlayer.SetNumber("RankID", rank);
	inPlayer.SetNumber("RankMaxID", std::max<std::int64_t>(inPlayer.Number("RankMaxID"), rank));
	inPlayer.SetNumber("RankGames", inPlayer.Number("RankGames") + 1);
	inPlayer.SetNumber("RankWins", inPlayer.Number("RankWins") + (inIsWon ? 1 : 0));
	inPlayer.SetNumber("WinStreak", inIsWon ? inPlayer.Number("WinStreak") + 1 : 0);
	inPlayer.SetStatistic("RankPoints", rank);

	const int elite = goods.RankCount() - 1;
	if (rank == elite || inPlayer.HasStatistic("ElitePoints"))
	{
		inPlayer.SetStatistic("ElitePoints",
		                      static_cast<int>(std::max<std::int64_t>(stars - goods.Rank(elite).Points, 0)));
	}
	if (oldRank == elite && inIsWon)
	{
		Raise(inPlayer, "EliteWins");
	}
	return rank - oldRank;
}

// --- Profile statistics ---

enum class Adding
{
	Sum,
	Most,
	Least
};

constexpr std::pair<const char*, Adding> PLAYER_STATS[] = {
    {"Victories", Adding::Sum},
    {"Defeats", Adding::Sum},
    {"BestWinStreak", Adding::Most},
    {"Kills", Adding::Sum},
    {"Deaths", Adding::Sum},
    {"CopsWin", Adding::Sum},
    {"HeisterWin", Adding::Sum},
    {"Headshots", Adding::Sum},
    {"Assistances", Adding::Sum},
    {"BestKillStreak", Adding::Most},
    {"MatchesPlayedRanked", Adding::Sum},
    {"MatchesPlayedCasual", Adding::Sum},
    {"MatchesUnfinishedRanked", Adding::Sum},
    {"MatchesUnfinishedCasual", Adding::Sum},
    {"SecondsPlayed", Adding::Sum},
    {"EarnedSafes", Adding::Sum},
    {"DrilledSafes", Adding::Sum},
    {"JammedSafes", Adding::Sum},
    {"BulletsHit", Adding::Sum},
    {"BulletsMissed", Adding::Sum},
    {"FastestWonRound", Adding::Least},
    {"FastestDrill", Adding::Least},
    {"FastestKill", Adding::Least},
    {"GrenadesThrown", Adding::Sum},
};
constexpr const char* FAVOURITES[] = {"FavoriteWeaponHeister",  "FavoriteWeaponEnforcer",  "FavoriteArmor",
                                      "FavoriteAbilityHeister", "FavoriteAbilityEnforcer", "FavoriteCharacter"};
constexpr std::int64_t MAX_COUNTED = 1'000'000'000;

std::int64_t Added(std::int64_t inOld, std::int64_t inNew, Adding inHow)
{
	switch (inHow)
	{
	case Adding::Sum:
		return std::clamp<std::int64_t>(inOld + inNew, 0, MAX_COUNTED);
	case Adding::Most:
		return std::max(inOld, inNew);
	case Adding::Least:
		return inOld == 0 || (inNew > 0 && inNew < inOld) ? inNew : inOld; // 0 means never
	}
	return inOld;
}

std::int64_t WholeNumber(const Document& inObject, const std::string& inKey)
{
	const auto found = inObject.find(inKey);
	const bool isNumber = found != inObject.end() && found->is_number();
	const double value = isNumber ? found->get<double>() : 0.0;
	return value > -MAX_COUNTED && value < MAX_COUNTED ? static_cast<std::int64_t>(value) : 0;
}

// Writes all members, because clients accept all or none.
void AddStats(Account& inPlayer, const Document& inStats)
{
	Document stats = inPlayer.Value("PlayerStats");
	stats = stats.is_object() ? stats : Document::object();
	for (const auto& [key, how] : PLAYER_STATS)
	{
		stats[key] = Added(WholeNumber(stats, key), WholeNumber(inStats, key), how);
	}
	for (const char* key : FAVOURITES)
	{
		Document& counts = stats[key];
		counts = counts.is_object() ? counts : Document::object();
		const auto added = inStats.find(key);
		if (added == inStats.end() || !added->is_object())
		{
			continue;
		}
		for (const auto& [id, count] : added->items())
		{
			const bool isId = !id.empty() && id.size() <= 4 && id.find_first_not_of("0123456789") == std::string::npos;
			if (isId)
			{
				counts[id] = Added(WholeNumber(counts, id), WholeNumber(*added, id), Adding::Sum);
			}
		}
	}
	inPlayer.SetOwnValue("PlayerStats", stats.dump()); // clients read their statistics there
}

// --- Match results ---

// Gives the rewards that every victory brings. Returns the kind of safe, or NO_SAFE if no slot was free.
int RewardVictory(const RequestContext& inContext, Account& inPlayer, int inRank)
{
	const std::int64_t points = inPlayer.Number("NumLockedPoints");
	// The player keeps the points of an earlier, longer track.
	const bool isTrackOver = points >= static_cast<std::int64_t>(inContext.GameContent.InfamyTrack.size() * 3);
	inPlayer.SetNumber("NumLockedPoints", isTrackOver ? points : points + 1);
	Raise(inPlayer, "DailyVictories");
	Raise(inPlayer, "VictoriesGlobalCounter");
	SafeSlots slots(inContext, inPlayer);
	const int safe = DrawWonSafe(inContext.GameContent);
	if (!slots.Give(safe, inRank))
	{
		return NO_SAFE;
	}
	slots.Store();
	return safe;
}

int RewardTutorial(const RequestContext& inContext, Account& inPlayer)
{
	if (inPlayer.Number("_TutorialRewarded") != 0)
	{
		return NO_SAFE;
	}
	inPlayer.SetNumber("_TutorialRewarded", 1);
	inPlayer.SetOwnValue("TutorialPlayed", "1");
	constexpr int TUTORIAL_SAFE = 1;
	SafeSlots slots(inContext, inPlayer);
	const bool isGiven = slots.Give(TUTORIAL_SAFE, 0).has_value();
	slots.Store();
	return isGiven ? TUTORIAL_SAFE : NO_SAFE;
}

// Returns the player's state after the match, for servers and result screens.
Document Standing(Account& inPlayer, int inSafe, int inOldRank, int inMoved)
{
	return {{"SafeId", inSafe},
	        {"SafeRank", inOldRank},
	        {"Rank", inPlayer.Number("RankID")},
	        {"RankPoints", inPlayer.Number("RankPoints")},
	        {"DivisionMoved", inMoved}};
}

Document Reward(const RequestContext& inContext, Account& inPlayer, const MatchMode& inMode, bool inIsWon)
{
	ReconcileWithContent(inContext, inPlayer); // the content may have changed during the match
	const auto oldRank = static_cast<int>(inPlayer.Number("RankID"));
	int safe = NO_SAFE;
	int moved = 0;
	if (inMode.Kind == MatchKind::Tutorial)
	{
		safe = RewardTutorial(inContext, inPlayer);
	}
	else
	{
		safe = inIsWon ? RewardVictory(inContext, inPlayer, oldRank) : NO_SAFE;
		if (inMode.Kind == MatchKind::Casual)
		{
			CountCasualMatch(inPlayer, inIsWon);
		}
		else
		{
			moved = CountRankedMatch(inContext, inPlayer, inIsWon);
		}
		if (inMode.IsEasy)
		{
			inPlayer.SetNumber("EasyQuickMatchesCount", inPlayer.Number("EasyQuickMatchesCount") + 1);
		}
	}
	return Standing(inPlayer, safe, oldRank, moved);
}

// Idempotent: only the first final report of a match counts, and the server gets the same response if it repeats the
// request.
Document Book(const RequestContext& inContext, Account& inPlayer, const std::string& inLobby, const MatchMode& inMode,
              bool inIsWon, Document inStats)
{
	std::string earlier;
	{
		Rows rows = inContext.Data.Query("SELECT report FROM seats WHERE lobby=? AND player=?", inLobby, inPlayer.Id());
		earlier = rows.Next() ? rows.Text(0) : "";
	}
	if (!earlier.empty())
	{
		return Document::parse(earlier);
	}
	const Document answer = Reward(inContext, inPlayer, inMode, inIsWon);
	// In the profile, the tutorial would count as a ranked match.
	if (inMode.Kind == MatchKind::Tutorial)
	{
		inStats = Document::object();
	}
	else
	{
		const std::int64_t streak = inIsWon ? inPlayer.Number("_Victories") + 1 : 0;
		inPlayer.SetNumber("_Victories", streak);
		inStats["BestWinStreak"] = streak;
	}
	inStats["EarnedSafes"] = answer.at("SafeId") != NO_SAFE ? 1 : 0;
	AddStats(inPlayer, inStats);
	inContext.Data.ExecuteUpdate("UPDATE seats SET report=? WHERE lobby=? AND player=?", answer.dump(), inLobby,
	                             inPlayer.Id());
	return answer;
}

// Servers report players as soon as they leave, but these may return and still win.
bool HasLeft(const Document& inStats)
{
	return WholeNumber(inStats, "MatchesUnfinishedCasual") > 0 || WholeNumber(inStats, "MatchesUnfinishedRanked") > 0;
}

Document FinishMatch(FunctionCall& inCall, MatchKind inKind)
{
	const std::string lobbyId = inCall.Params.Text("LobbyId");
	const bool isWon = inCall.Params.Flag("Won");
	Lobby* lobby = inCall.Service.Matches.Find(lobbyId);
	Seat* seat = lobby != nullptr ? lobby->FindSeat(inCall.Player.Id()) : nullptr;
	const MatchMode* mode = lobby != nullptr ? inCall.Context.GameContent.FindMode(lobby->GameMode) : nullptr;
	Enforce(seat != nullptr && seat->IsRedeemed && mode != nullptr && mode->Kind == inKind);
	const auto given = inCall.Params.Whole().find("Stats");
	const Document stats = given != inCall.Params.Whole().end() && given->is_object() ? *given : Document::object();
	const bool isFinal = isWon || lobby->HasQuit || !HasLeft(stats);
	inCall.Service.Matches.SetDefeat(*lobby, *seat, isFinal ? "" : stats.dump());
	return isFinal ? Book(inCall.Context, inCall.Player, lobbyId, *mode, isWon, stats)
	               : Standing(inCall.Player, NO_SAFE, static_cast<int>(inCall.Player.Number("RankID")), 0);
}

Document FinishServerGame(FunctionCall& inCall)
{
	return FinishMatch(inCall, MatchKind::Ranked);
}

Document FinishServerGameCasual(FunctionCall& inCall)
{
	return FinishMatch(inCall, MatchKind::Casual);
}

Document FinishServerGameTutorial(FunctionCall& inCall)
{
	return FinishMatch(inCall, MatchKind::Tutorial);
}

constexpr Function MATCH_FUNCTIONS[] = {
    {"FinishServerGame", FunctionCaller::Server, FinishServerGame, "PlayerId"},
    {"FinishServerGameCasual", FunctionCaller::Server, FinishServerGameCasual, "PlayerId"},
    {"FinishServerGameTutorial", FunctionCaller::Server, FinishServerGameTutorial, "PlayerId"},
};

} // namespace

void RecordDefeat(Backend& inBackend, const Matchmaker::Defeat& inDefeat)
{
	const RequestContext context = inBackend.CreateContext();
	Account player(context, inDefeat.Player);
	const MatchMode* mode = context.GameContent.FindMode(inDefeat.GameMode);
	if (player.Exists() && mode != nullptr)
	{
		CatchUpWithSeason(context, player);
		Book(context, player, inDefeat.Lobby, *mode, false, Document::parse(inDefeat.Report));
		player.Save();
	}
	inBackend.Matches.ForgetDefeat(inDefeat);
}

std::span<const Function> MatchFunctions()
{
	return MATCH_FUNCTIONS;
}

} // namespace service
