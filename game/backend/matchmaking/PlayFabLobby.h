#pragma once

#include "engine/core/Task.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

// How far a player got on the way into a match.
struct ConnectToGameResult
{
	bool m_IsSuccessful = false;
	std::string m_ErrorMessage; // for the log; may be empty
};

// Finds the server of a match, and connects to it. As long as there is no matchmaking service, the only server is the
// one that the program was told of; without it nothing is found.
class PlayFabLobby
{
public:
	using Result = std::shared_ptr<ConnectToGameResult>;

	static void SetDirectServer(std::string inAddress, int inPort);
	static bool HasDirectServer() { return !s_DirectAddress.empty(); }

	// --- Searching ---
	static engine::Task QuickJoinMatch2(Result outResult, std::string inGameMode);
	// Only waits for the answer: somebody else has asked already.
	static engine::Task QuickJoinCreateTheOtherPart(std::string inTitleId, bool inIsPartyLeader, Result outResult);
	// The players who want to come along.
	static void SetGroupToMatchmake(std::vector<std::string> inPlayFabIds) { s_Group = std::move(inPlayFabIds); }
	static bool IsGroupToMatchmakeSet() { return !s_Group.empty(); }
	static void SetServerSettings(std::string inIPv4, std::string inIPv6, std::optional<int> inPort,
	                              std::string inLobbyId, std::string inTicket);

	// --- Connecting to what was found ---
	static engine::Task ConnectToServer(Result outResult);
	// The attempt has ended.
	static void UpdateMetrics(bool inIsSuccessful);

	static inline std::string CurrentLobbyID;
	static inline std::string CurrentServerHostNameIPv4;
	static inline std::string CurrentServerHostNameIPv6;
	static inline std::optional<int> CurrentServerPort;
	static inline double m_Beg = 0.0; // game time at which the search began

private:
	static inline std::string s_DirectAddress;
	static inline int s_DirectPort = 0;
	static inline std::string s_Ticket; // never to be logged
	static inline std::vector<std::string> s_Group;
};
