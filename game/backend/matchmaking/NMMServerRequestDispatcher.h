#pragma once

#include "engine/core/Task.h"

#include <memory>
#include <string>

// What became of a joining player's ticket.
struct NMMRedeemTicketResultHolder
{
	bool m_Failed = false; // there was no answer
	bool m_IsValid = false;
	std::string m_Team;
	std::string m_Map;
	int m_MapRepeatIndex = 0;
	std::string m_GameMode;
	int m_IsNextInLine = 0;
	bool m_ExtraSet = false; // the three numbers of the map's rotation came along
};

// The server's requests to the matchmaking service. As long as there is none, they fail.
class NMMServerRequestDispatcher
{
public:
	static engine::Task SendRedeemTicketRequest(std::string inTitleId, std::string inLobbyId, std::string inTicket,
	                                            std::string inPlayerId,
	                                            std::shared_ptr<NMMRedeemTicketResultHolder> outResult);
};
