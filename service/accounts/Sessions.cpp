#include "service/accounts/Sessions.h"

#include "service/Secrets.h"
#include "service/storage/Database.h"

#include <vector>

namespace service
{

constexpr Milliseconds SESSION_LENGTH = WEEK; // since its last use
constexpr int MAX_SESSIONS_OF_PLAYER = 20;
constexpr std::size_t MAX_CACHED_SESSIONS = 100'000;

std::string Sessions::Begin(PlayerId inPlayer, Milliseconds inNow)
{
	const std::string ticket = Secrets::NewToken();
	// Otherwise repeated logins could fill the disk.
	std::vector<std::string> oldest;
	Rows rows = m_Database.Query("SELECT hash FROM sessions WHERE player=? ORDER BY ends DESC LIMIT -1 OFFSET ?",
	                             inPlayer, MAX_SESSIONS_OF_PLAYER - 1);
	while (rows.Next())
	{
		oldest.push_back(rows.Text(0));
	}
	for (const std::string& hash : oldest)
	{
		m_Database.ExecuteUpdate("DELETE FROM sessions WHERE hash=?", Blob{hash});
		// A cached session without its row could not store responses, so a retried purchase would be paid twice.
		m_Known.erase(hash);
	}
	// Stored last, because it may end before the others if the clock was ahead.
	m_Database.ExecuteUpdate("INSERT INTO sessions (hash, player, ends) VALUES (?,?,?)", Blob{Secrets::Hash(ticket)},
	                         inPlayer, inNow + SESSION_LENGTH);
	return ticket;
}

PlayerId Sessions::Find(std::string_view inTicket, Milliseconds inNow)
{
	const std::string hash = Secrets::Hash(inTicket);
	auto known = m_Known.find(hash);
	if (known == m_Known.end())
	{
		Rows rows = m_Database.Query("SELECT player, ends FROM sessions WHERE hash=?", Blob{hash});
		if (!rows.Next())
		{
			return 0;
		}
		if (m_Known.size() >= MAX_CACHED_SESSIONS)
		{
			m_Known.clear();
		}
		known = m_Known.emplace(hash, Session{.Player = rows.Number(0), .Ends = rows.Number(1)}).first;
	}
	Session& session = known->second;
	if (session.Ends <= inNow)
	{
		return 0;
	}
	session.LastUse = inNow;
	return session.Player;
}

std::optional<std::string> Sessions::FindResponse(std::string_view inTicket, std::string_view inRequestId)
{
	Rows rows = m_Database.Query("SELECT last_answer FROM sessions WHERE hash=? AND last_request=?",
	                             Blob{Secrets::Hash(inTicket)}, inRequestId);
	return rows.Next() ? std::optional(rows.Text(0)) : std::nullopt;
}

void Sessions::CacheResponse(std::string_view inTicket, std::string_view inRequestId, std::string_view inAnswer)
{
	m_Database.ExecuteUpdate("UPDATE sessions SET last_request=?, last_answer=? WHERE hash=?", inRequestId, inAnswer,
	                         Blob{Secrets::Hash(inTicket)});
}

void Sessions::Tick(Milliseconds inNow)
{
	for (auto& [hash, session] : m_Known)
	{
		// Stored only once a day, and not by the request: on a full disk, players can still read.
		if (session.LastUse + SESSION_LENGTH > session.Ends + DAY)
		{
			session.Ends = session.LastUse + SESSION_LENGTH;
			m_Database.ExecuteUpdate("UPDATE sessions SET ends=? WHERE hash=?", session.Ends, Blob{hash});
		}
	}
	std::erase_if(m_Known, [&](const auto& inSession) { return inSession.second.Ends <= inNow; });
	m_Database.ExecuteUpdate("DELETE FROM sessions WHERE ends<=?", inNow);
}

} // namespace service
