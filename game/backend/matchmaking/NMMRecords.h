#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

class JsonMembers;

// Records of the matchmaking service's REST API, and the results of the tasks that call it.

// --- Results of requests: created by the caller, filled from the response ---

struct NMMResultHolder
{
	bool m_Completed = false;
	bool m_Failed = false;
	int m_Status = 0; // HTTP status, if the request sets it

	// Retrying would be pointless.
	bool IsRefused() const { return m_Failed && m_Status >= 400 && m_Status < 500; }
	void Clear() { *this = {}; }
};

struct NMMRegisterServerResultHolder : NMMResultHolder
{
	std::string m_LobbyId;
};

// Result of redeeming a joining player's ticket.
struct NMMRedeemTicketResultHolder : NMMResultHolder
{
	bool m_IsValid = false;
	std::string m_Team;
	std::string m_Map;
	int m_MapRepeatIndex = 0;
	std::string m_GameMode;
	int m_IsNextInLine = 0;
	bool m_ExtraSet = false; // map, repeat index and IsNextInLine are set
};

// --- Responses ---

// The match found for a player. All fields are empty until there is one.
struct NMMLobbyInfoResponseData
{
	std::string LobbyId;
	std::string Build;
	std::string GameMode;
	std::string Region;
	std::string ServerHost;
	std::string ServerIPv4;
	std::string ServerIPv6;
	std::string ServerPort; // digits
	std::vector<std::string> Players;
	std::string Ticket; // never to be logged
	int RunTime = 0;

	const std::string& GetIPv4() const { return !ServerHost.empty() ? ServerHost : ServerIPv4; }
	bool NamesMatch() const;

	void Members(JsonMembers& ioMembers);
};

struct NMMGetMatchmakeStatusResult
{
	NMMLobbyInfoResponseData ResponseData;
	NMMResultHolder ResultHolder;
};

struct NMMLobbyResponseData
{
	std::string LobbyId;

	void Members(JsonMembers& ioMembers);
};

struct NMMMatchmakingReponseData
{
	std::string Status;

	void Members(JsonMembers& ioMembers);
};

struct NMMPlayerResponseData
{
	std::string PlayerId;
	std::string Team;

	void Members(JsonMembers& ioMembers);
};

struct NMMExtraData
{
	int IsNextInLine = 0;
	std::string Map;
	int MapRepeatIndex = 0;

	void Members(JsonMembers& ioMembers);
};

struct NMMLobbyExtraData
{
	std::optional<NMMExtraData> Extra;
	std::string GameMode;

	void Members(JsonMembers& ioMembers);
};

struct NMMRedeemTicketResponseData
{
	bool TicketIsValid = false;
	std::optional<NMMPlayerResponseData> Player;
	std::optional<NMMLobbyExtraData> Lobby;

	void Members(JsonMembers& ioMembers);
};
