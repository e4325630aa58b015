#include "service/social/Presence.h"

#include <ctime>

namespace service
{

constexpr Milliseconds MEMORY_OF_PRESENCE = 10 * MINUTE;

int PresenceStamp(Milliseconds inTime)
{
	const std::time_t seconds = inTime / SECOND;
	std::tm date{};
	gmtime_r(&seconds, &date);
	return ((date.tm_mday * 100 + date.tm_hour) * 100 + date.tm_min) * 100 + date.tm_sec;
}

std::optional<Milliseconds> Presence::LastSeen(PlayerId inPlayer) const
{
	const auto found = m_LastSeen.find(inPlayer);
	return found != m_LastSeen.end() ? std::optional(found->second) : std::nullopt;
}

const Presence::Invitation* Presence::InvitationOf(PlayerId inPlayer) const
{
	const auto found = m_Invitations.find(inPlayer);
	return found != m_Invitations.end() ? &found->second : nullptr;
}

void Presence::Tick(Milliseconds inNow)
{
	std::erase_if(m_LastSeen, [&](const auto& inSeen) { return inNow - inSeen.second > MEMORY_OF_PRESENCE; });
	std::erase_if(m_Invitations, [&](const auto& inSent) { return inNow - inSent.second.Sent > MEMORY_OF_PRESENCE; });
}

} // namespace service
