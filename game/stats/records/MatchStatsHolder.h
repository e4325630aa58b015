#pragma once

#include "game/core/scene/ComponentSingleton.h"
#include "game/stats/records/ClientIndividualStatsHolder.h"
#include "game/stats/records/GameMatchStatsHolder.h"
#include "game/stats/records/PlayerMatchStatsHolder.h"

#include <array>
#include <string>
#include <vector>

namespace ScoreDefs
{
enum class EventType;
}
struct BotHolder;
struct ClientHolder;

// The server's match statistics (scoreboard): per round, of every player, bot and team. Events are reported with the
// backend ID of the player or the ID of the bot; unknown IDs are ignored. A match may have no instance.
class MatchStatsHolder : public Singletons::ComponentSingleton<MatchStatsHolder>
{
public:
	using PlayerIds = std::vector<std::string>;
	using PlayerList = std::vector<PlayerMatchStatsHolder>;

	// --- Rounds ---
	void StartNewRound();
	// Sends each client its own summary and those of both teams.
	void SendStatisticToClients(float inRoundTime);
	// Sends the summaries to a client that rejoins after the others have received theirs.
	void SendStatisticToClient(const ClientHolder& inClient, float inRoundTime) const;

	// --- Events ---
	virtual void UpdatePlayerCounters(const std::string& inPlayerId, ScoreDefs::EventType inEvent);
	// Counts the event for the player's team.
	void UpdateTeamCounters(const std::string& inPlayerId, ScoreDefs::EventType inEvent);
	static void OnPlayerDeath(const std::string& inPlayerId);
	void AddDamageDone(const std::string& inPlayerId, float inDamage);
	// Counts a drill that is now running or jammed for the players who have worked on it.
	void UpdateStatisticsSafeInteraction(const PlayerIds& inPlayerIds);
	// The heisters have opened a safe, or the police have saved one.
	void UpdateStatisticsSafes(MultiplayerDefs::Side inSide);
	void UpdateScoreSafes(MultiplayerDefs::Side inSide, int inChange, int inSafeIndex);
	// Counts a saved safe for the police who have worked on its drill.
	void UpdateStatisticsSafesIndividual(MultiplayerDefs::Side inSide, const PlayerIds& inPlayerIds);

	// --- Players ---
	void InitializeIfNotPresent(const std::string& inPlayerId, MultiplayerDefs::Team inTeam,
	                            MultiplayerDefs::Side inSide, const std::string& inPlayerName);
	void InvalidateClient(const ClientHolder& inClient);
	void InvalidateAI(const std::string& inPlayerId);
	// Stores the builds that the players use in this round.
	void UpdatePlayerFavourites();
	void UpdatePlayerFavourites(const std::string& inPlayerId, const ClassBuild* inBuild);

	// --- Summaries; all zero for unknown players and those who have left ---
	const GameMatchStatsHolder& GameMatchStats() const { return m_GameMatchStats; }
	ClientIndividualStatsHolder GetIndividualStatsOfClient(const std::string& inPlayerId) const;
	// Also for players who have left.
	ClientIndividualStatsHolder GetIndividualStatsOfInvalidClient(const std::string& inPlayerId) const;
	std::vector<ClientIndividualStatsHolder> GetIndividualStatsOfAllClients() const;
	// In seconds; 0 if the player has not finished a round on that side.
	int GetRoundDuration(const std::string& inPlayerId, MultiplayerDefs::Side inSide) const;
	// `NoTeam` for an unknown ID.
	static MultiplayerDefs::Team TeamOf(const std::string& inPlayerId);

	// --- Winners ---
	// Of this round alone; `NoTeam` for a draw.
	MultiplayerDefs::Team GetRoundWinner(int& outScore1, int& outScore2) const;
	// The side that the winning team plays in the second round, with its points of both rounds.
	MultiplayerDefs::Side GetMatchWinner(int& outScore) const;
	// Winner of a match of one round.
	static MultiplayerDefs::Side QuickMatchWinner();
	// Winners of the two rounds of a match.
	static std::array<MultiplayerDefs::Side, 2> RegularMatchWinner();
	// Whether the team that ends the match on that side has won it. A drawn match has a winner as well.
	bool IsWinner(MultiplayerDefs::Side inSide) const;

	// --- The best values of all current players ---
	static int GetKillsMax();
	static int GetEffectiveKillsMax(); // kills minus deaths
	static int GetDeathsMin();         // the maximum int without players
	static int GetDrillsStartedMax();
	static int GetDrillsJammedMax();
	static int GetDamageDoneMax();
	static int GetSuccessiveKillsMax();

	void HandleStarted() override;

	// --- Not called yet ---
	// The player with the longest kill streak; an empty ID if there were no kills. `MostValuablePlayerLoader` chooses
	// the best players of a match.
	PlayerIds GetMostValuablePlayers(MultiplayerDefs::Team inTeam) const;
	bool IsWinner(MultiplayerDefs::Side inRoundSide, MultiplayerDefs::Side inPlayerSide) const;

private:
	using TeamStatsHolder = GameRoundStatsHolder::TeamStatsHolder;

	void OnClientCreated(ClientHolder& inClient);
	void OnClientLeaved(ClientHolder& inClient) { InvalidateClient(inClient); }
	void OnAICreated(BotHolder& inBot);
	void OnAIDestroyed(BotHolder& inBot);

	PlayerMatchStatsHolder* FindPlayer(const std::string& inPlayerId);
	// Returns nullptr for unknown players, and for those without a round.
	PlayerRoundStatsHolder* FindRound(const std::string& inPlayerId);
	// For counting events: returns nullptr between the rounds.
	PlayerRoundStatsHolder* FindRunningRound(const std::string& inPlayerId);
	TeamStatsHolder* FindTeam(MultiplayerDefs::Team inTeam);
	TeamStatsHolder* FindTeamOfSide(MultiplayerDefs::Side inSide);
	void OnPlayerKill(PlayerRoundStatsHolder& outRound);
	static void OnPlayerSafeDrilled(PlayerRoundStatsHolder& outRound);
	void FillPreviousRounds(PlayerMatchStatsHolder& outPlayer) const;

	GameMatchStatsHolder m_GameMatchStats;
	PlayerList m_PlayerMatchStats; // in the order of joining; never removed
	bool m_IsFirstBlood = false;   // the round has had its first kill
	bool m_IsReported = false;     // clients have the result; later events don't count
};
