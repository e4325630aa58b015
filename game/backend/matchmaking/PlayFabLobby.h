#pragma once

#include "engine/core/Event.h"
#include "game/backend/services/ActionResults.h"
#include "game/core/scene/Singleton.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

struct PartyServer;

// Finds the server of a match, and connects to it: a player alone or a party's leader asks the matchmaking service, the
// others are told. A program that was told of a server goes there instead.
class PlayFabLobby final : public Singleton<PlayFabLobby>
{
public:
	using Result = std::shared_ptr<ConnectToGameResult>;

	static constexpr double WAIT_FOR_NEXT_MATCHMAKE = 3.0; // seconds that a party has to follow its leader

	static void SetDirectServer(std::string inAddress, int inPort);
	static bool HasDirectServer() { return !s_DirectAddress.empty(); }

	// --- Searching: one at a time ---
	static engine::Task QuickJoinMatch2(Result outResult, std::string inGameMode);
	// Only asks for the match: the server of the last one has placed the request.
	static engine::Task FollowRematch(Result outResult);
	// Somebody searches for this player as well: what he finds keeps a place for him.
	static void ComeAlong();
	// Gives up what is under way, and the player's place in the queue or in a match that he has not reached.
	static void StopSearching();
	// When there is no match within a reasonable time.
	static std::string NoMatchText();
	// It came to nothing, and the player is being told.
	static inline engine::Event<> OnSearchFailed;
	// To the leader of a party, who may be alone in it.
	static inline engine::Event<const PartyServer&> OnMatchFound;
	// The players who want to come along, the leader with them.
	static void SetGroupToMatchmake(std::vector<std::string> inPlayFabIds);
	static bool IsGroupToMatchmakeSet();
	// For who was told of a server: whoever leads a party decides what it plays, and may not know either.
	static engine::Task LearnModeOfMatch();
	static void SetServerSettings(std::string inIPv4, std::string inIPv6, std::optional<int> inPort,
	                              std::string inLobbyId, std::string inTicket);

	// --- Connecting to what was found ---
	static engine::Task ConnectToServer(Result outResult);
	// The attempt has ended.
	static void UpdateMetrics(bool inIsSuccessful);
	// Seconds that it took, or takes.
	static double Lifetime();

	// --- The backend's own list of who is in which lobby ---
	static engine::Task RegisterPlayerForLobbyTask(std::string inPlayFabId, std::string inLobbyId);
	void QuickForceDisconnect();

	static inline std::string m_LastSetLobbyId;
	static inline std::string CurrentLobbyID;
	static inline std::string CurrentServerHostNameIPv4;
	static inline std::string CurrentServerHostNameIPv6;
	static inline std::optional<int> CurrentServerPort;
	static inline std::string CurrentMatchTicket; // never to be logged
	static inline double m_Beg = 0.0;             // game time at which the search began
	static inline double m_End = 0.0;             // 0 until one has ended

	void HandleCreated() override;
	void HandleDestroyed() override;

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
	// From the last search. On a bad line it is tried again and again, and would end the next one as well.
	static inline engine::TaskHandle s_Withdrawal;
};
