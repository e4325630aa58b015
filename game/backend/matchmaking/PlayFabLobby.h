#pragma once

#include "game/backend/services/ActionResults.h"
#include "game/core/scene/Singleton.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

// Finds the server of a match, and connects to it: a player alone or a party's leader asks the matchmaking service, the
// others are told. A program that was told of a server goes there instead.
class PlayFabLobby final : public Singleton<PlayFabLobby>
{
public:
	using Result = std::shared_ptr<ConnectToGameResult>;

	static constexpr double WAIT_FOR_NEXT_MATCHMAKE = 3.0; // seconds that a party has to follow its leader

	static void SetDirectServer(std::string inAddress, int inPort);
	static bool HasDirectServer() { return !s_DirectAddress.empty(); }

	// --- Searching ---
	static engine::Task QuickJoinMatch2(Result outResult, std::string inGameMode);
	// Only asks for the match: somebody has placed the request already.
	static engine::Task QuickJoinCreateTheOtherPart(std::string inTitleId, bool inIsPartyLeader, Result outResult);
	// Gives up the present search, if there is one, and with it the place in the queue.
	static void StopSearching();
	// The players who want to come along, the leader with them.
	static void SetGroupToMatchmake(std::vector<std::string> inPlayFabIds);
	static bool IsGroupToMatchmakeSet() { return !_groupToMatchmake.empty(); }
	// Whether the present attempt is made for a party, also once its match is found.
	static bool IsPartyLeader() { return s_IsPartyLeader || IsGroupToMatchmakeSet(); }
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
	engine::Task QuickJoinCreate(Result outResult, std::string inGameMode);
	static void JoinDirectServer(ConnectToGameResult& outResult);

	bool m_IsTheOne = false;

	static inline std::string s_DirectAddress;
	static inline int s_DirectPort = 0;
	static inline std::vector<std::string> _groupToMatchmake;
	static inline bool s_IsPartyLeader = false;
	static inline engine::TaskHandle s_Search;
};
