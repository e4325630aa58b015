#pragma once

#include "service/Clock.h"
#include "service/accounts/PlayerId.h"

#include <optional>
#include <string>
#include <unordered_map>

namespace service
{

// Returns day, hour, minute and second as one number, with two digits each. Clients compare times in this form.
int PresenceStamp(Milliseconds inTime);

// Presence: which players were online recently, and their latest invitations. Kept in memory, because it is worthless
// after some minutes.
class Presence
{
public:
	struct Invitation
	{
		std::string Party;
		std::string Sender;
		int Stamp = 0;
		Milliseconds Sent = 0;
	};

	void Save(PlayerId inPlayer, Milliseconds inNow) { m_LastSeen[inPlayer] = inNow; }
	std::optional<Milliseconds> LastSeen(PlayerId inPlayer) const;
	std::size_t Count() const { return m_LastSeen.size(); }

	void Invite(PlayerId inPlayer, Invitation inInvitation) { m_Invitations[inPlayer] = std::move(inInvitation); }
	const Invitation* InvitationOf(PlayerId inPlayer) const;

	void Tick(Milliseconds inNow);

private:
	std::unordered_map<PlayerId, Milliseconds> m_LastSeen;
	std::unordered_map<PlayerId, Invitation> m_Invitations; // the latest one
};

} // namespace service
