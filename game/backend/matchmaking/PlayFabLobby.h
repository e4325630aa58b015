#pragma once

#include "engine/core/Event.h"
#include "game/backend/services/ActionResults.h"
#include "game/core/scene/Singleton.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

struct PartyServer;

// Matchmaking client: finds the server of a match and connects to it. Single players and party leaders search; other
// party members are told the server. After `SetDirectServer` it connects to that server instead.
class PlayFabLobby final : public Singleton<PlayFabLobby>
{
public:
	using Result = std::shared_ptr<ConnectToGameResult>;

	static constexpr double WAIT_FOR_NEXT_MATCHMAKE = 3.0; // seconds for the party to follow its leader

	static void SetDirectServer(std::string inAddress, int inPort);
	static bool HasDirectServer() { return !s_DirectAddress.empty(); }

	// --- Searching: one at a time ---
	static engine::Task QuickJoinMatch2(Result outResult, std::string inGameMode);
	// Only polls for the match: the last match's server has already requested it.
	static engine::Task FollowRematch(Result outResult);
	// The party leader's search includes this player and may reserve a slot for them. So `StopSearching` must cancel
	// that as well.
	static void ComeAlong();
	// Cancels the search, and gives up the player's place in the queue or their slot in a match not yet joined.
	static void StopSearching();
	// Error text for a search that found no match in time.
	static std::string NoMatchText();
	// The search or the connection failed. The player is shown a message.
	static inline engine::Event<> OnSearchFailed;
	// For the party leader, including single players.
	static inline engine::Event<const PartyServer&> OnMatchFound;
	// The players to search for, including the leader.
	static void SetGroupToMatchmake(std::vector<std::string> inPlayFabIds);
	static bool IsGroupToMatchmakeSet();
	// For party members who were told a server: reads the match's game mode, which their leader may not know either.
	static engine::Task LearnModeOfMatch();
	static void SetServerSettings(std::string inIPv4, std::string inIPv6, std::optional<int> inPort,
	                              std::string inLobbyId, std::string inTicket);

	// --- Connecting to the match found ---
	static engine::Task ConnectToServer(Result outResult);
	// Reports the end of an attempt to analytics.
	static void UpdateMetrics(bool inIsSuccessful);
	// Duration of the search in seconds, so far or in all.
	static double Lifetime();

	// --- The backend's list of players by lobby ---
	void QuickForceDisconnect();

	static inline std::string m_LastSetLobbyId;
	static inline std::string CurrentLobbyID;
	static inline std::string CurrentServerHostNameIPv4;
	static inline std::string CurrentServerHostNameIPv6;
	static inline std::optional<int> CurrentServerPort;
	static inline std::string CurrentMatchTicket; // never to be logged
	static inline double m_Beg = 0.0;             // game time at which the search began
	static inline double m_End = 0.0;             // 0 until a search has ended

	void HandleCreated() override;
	void HandleDestroyed() override;

	// --- Not called yet ---
	static engine::Task RegisterPlayerForLobbyTask(std::string inPlayFabId, std::string inLobbyId);

private:
	struct Search;

	static engine::Task Follow(Result outResult, engine::Task inSearch);
	engine::Task QuickJoinCreate(Result outResult, std::string inGameMode);
	engine::Task QuickJoinCreateTheOtherPart(std::string inTitleId, bool inIsPartyLeader, Result outResult);
	static void JoinDirectServer(ConnectToGameResult& outResult);

	bool m_IsTheOne = false;

	static inline std::string s_DirectAddress;
	static inline int s_DirectPort = 0;
	static Search s_Search;
	// Cancellation of the last search. It is retried on a bad connection, and could then cancel the next search as
	// well.
	static inline engine::TaskHandle s_Withdrawal;
};
