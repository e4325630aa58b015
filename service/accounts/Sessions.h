#pragma once

#include "service/Clock.h"
#include "service/accounts/PlayerId.h"

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>

namespace service
{

class Database;

// Who is logged in. Only hashes of the tickets are kept.
class Sessions
{
public:
	explicit Sessions(Database& inDatabase) : m_Database(inDatabase) {}

	// The ticket.
	std::string Begin(PlayerId inPlayer, Milliseconds inNow);
	// 0 for an unknown or old ticket.
	PlayerId Find(std::string_view inTicket, Milliseconds inNow);

	// The answer to a session's latest write, in case it got lost on the way.
	std::optional<std::string> FindResponse(std::string_view inTicket, std::string_view inRequestId);
	void CacheResponse(std::string_view inTicket, std::string_view inRequestId, std::string_view inAnswer);

	void Tick(Milliseconds inNow);
	// When a request's changes have been taken back.
	void Forget() { m_Known.clear(); }

private:
	struct Session
	{
		PlayerId Player = 0;
		Milliseconds Ends = 0;
	};

	Database& m_Database;
	std::unordered_map<std::string, Session> m_Known; // by the ticket's hash
};

} // namespace service
