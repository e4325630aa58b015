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

// Login sessions. Only hashes of the session tickets (session tokens) are stored. Makes repeated writes idempotent.
class Sessions
{
public:
	explicit Sessions(Database& inDatabase) : m_Database(inDatabase) {}

	// Returns the session ticket.
	std::string Begin(PlayerId inPlayer, Milliseconds inNow);
	// Returns 0 if the ticket is unknown or expired.
	PlayerId Find(std::string_view inTicket, Milliseconds inNow);

	// Idempotency: returns the response to the session's latest write, in case the client repeats that request.
	std::optional<std::string> FindResponse(std::string_view inTicket, std::string_view inRequestId);
	void CacheResponse(std::string_view inTicket, std::string_view inRequestId, std::string_view inAnswer);

	// Extends the sessions in use, and deletes expired ones.
	void Tick(Milliseconds inNow);
	// Clears the cache. Call it after a rollback.
	void Forget() { m_Known.clear(); }

private:
	struct Session
	{
		PlayerId Player = 0;
		Milliseconds Ends = 0;
		Milliseconds LastUse = 0; // since it was cached
	};

	Database& m_Database;
	std::unordered_map<std::string, Session> m_Known; // by the ticket's hash
};

} // namespace service
