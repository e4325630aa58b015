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

// The server's book of the match: what every player, bot and team did in each round. Whoever sees something worth
// counting reports it here by the player's id at the backend, or the bot's; ids that nobody has are passed over. A
// match may be without the book.
class MatchStatsHolder : public Singletons::ComponentSingleton<MatchStatsHolder>
{
public:
	using PlayerIds = std::vector<std::string>;
	using PlayerList = std::vector<PlayerMatchStatsHolder>;

	// --- Rounds ---
	void StartNewRound();
	// Each client gets its own summary and both teams'.
	void SendStatisticToClients(float inRoundTime);
	// For one who comes back when the others have theirs.
	void SendStatisticToClient(const ClientHolder& inClient, float inRoundTime) const;

	// --- What happens ---
	virtual void UpdatePlayerCounters(const std::string& inPlayerId, ScoreDefs::EventType inEvent);
	// The same event, for the player's team.
	void UpdateTeamCounters(const std::string& inPlayerId, ScoreDefs::EventType inEvent);
	static void OnPlayerDeath(const std::string& inPlayerId);
	void AddDamageDone(const std::string& inPlayerId, float inDamage);
	// These have worked on a drill that runs or is jammed now.
	void UpdateStatisticsSafeInteraction(const PlayerIds& inPlayerIds);
	// The heisters have opened a safe, or the police have saved one.
	void UpdateStatisticsSafes(MultiplayerDefs::Side inSide);
	void UpdateScoreSafes(MultiplayerDefs::Side inSide, int inChange, int inSafeIndex);
	// Police who have worked on the drill of a saved safe.
	void UpdateStatisticsSafesIndividual(MultiplayerDefs::Side inSide, const PlayerIds& inPlayerIds);

	// --- Who is here ---
	void InitializeIfNotPresent(const std::string& inPlayerId, MultiplayerDefs::Team inTeam,
	                            MultiplayerDefs::Side inSide, const std::string& inPlayerName);
	void InvalidateClient(const ClientHolder& inClient);
	void InvalidateAI(const std::string& inPlayerId);
	// The builds that players go into the round with.
	void UpdatePlayerFavourites();
	void UpdatePlayerFavourites(const std::string& inPlayerId, const ClassBuild* inBuild);

	// --- Summaries; all zero for those who are not there ---
	const GameMatchStatsHolder& GameMatchStats() const { return m_GameMatchStats; }
	ClientIndividualStatsHolder GetIndividualStatsOfClient(const std::string& inPlayerId) const;
	// Also of those who have left.
	ClientIndividualStatsHolder GetIndividualStatsOfInvalidClient(const std::string& inPlayerId) const;
	std::vector<ClientIndividualStatsHolder> GetIndividualStatsOfAllClients() const;
	// `NoTeam` for an id that nobody has.
	static MultiplayerDefs::Team TeamOf(const std::string& inPlayerId);
	// The one with the longest row of kills; an empty id when nobody has killed anybody.
	PlayerIds GetMostValuablePlayers(MultiplayerDefs::Team inTeam) const;

	// --- Who has won ---
	// By this round alone; `NoTeam` when they are level.
	MultiplayerDefs::Team GetRoundWinner(int& outScore1, int& outScore2) const;
	// The side that the better team plays in the second round, with its points of both rounds.
	MultiplayerDefs::Side GetMatchWinner(int& outScore) const;
	// In a match of one round.
	static MultiplayerDefs::Side QuickMatchWinner();
	// In each of the two rounds.
	static std::array<MultiplayerDefs::Side, 2> RegularMatchWinner();
	// Whether those who end the match on that side have won it. A drawn match has a winner as well.
	bool IsWinner(MultiplayerDefs::Side inSide) const;
	bool IsWinner(MultiplayerDefs::Side inRoundSide, MultiplayerDefs::Side inPlayerSide) const;

	// --- The best values among all who are here ---
	static int GetKillsMax();
	static int GetEffectiveKillsMax(); // less the deaths
	static int GetDeathsMin();         // the greatest number there is when nobody is here
	static int GetDrillsStartedMax();
	static int GetDrillsJammedMax();
	static int GetDamageDoneMax();
	static int GetSuccessiveKillsMax();

	void HandleStarted() override;
	void HandleDestroyed() override;

private:
	using TeamStatsHolder = GameRoundStatsHolder::TeamStatsHolder;

	void OnClientCreated(ClientHolder& inClient);
	void OnClientLeaved(ClientHolder& inClient) { InvalidateClient(inClient); }
	void OnAICreated(BotHolder& inBot);
	void OnAIDestroyed(BotHolder& inBot);

	PlayerMatchStatsHolder* FindPlayer(const std::string& inPlayerId);
	// None also for those who have played no round.
	PlayerRoundStatsHolder* FindRound(const std::string& inPlayerId);
	// To be counted into: none between the rounds.
	PlayerRoundStatsHolder* FindRunningRound(const std::string& inPlayerId);
	TeamStatsHolder* FindTeam(MultiplayerDefs::Team inTeam);
	TeamStatsHolder* FindTeamOfSide(MultiplayerDefs::Side inSide);
	void OnPlayerKill(PlayerRoundStatsHolder& outRound);
	static void OnPlayerSafeDrilled(PlayerRoundStatsHolder& outRound);
	void FillPreviousRounds(PlayerMatchStatsHolder& outPlayer) const;

	GameMatchStatsHolder m_GameMatchStats;
	PlayerList m_PlayerMatchStats; // in the order of their coming; nobody is taken out
	bool m_IsFirstBlood = false;   // somebody has killed in this round
	bool m_IsReported = false;     // the clients know how the round ended: what happens now belongs to none
};
