#pragma once

#include "service/Clock.h"
#include "service/accounts/PlayerId.h"

#include <optional>
#include <string>
#include <unordered_map>

namespace service
{

// "day, hour, minute, second" as one number, two digits each: how clients compare moments.
int PresenceStamp(Milliseconds inTime);

// Who was there lately, and who asked whom along. Kept in memory: it is worth nothing after a minute or two.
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

	void Invite(PlayerId inPlayer, Invitation inInvitation) { m_Invitations[inPlayer] = std::move(inInvitation); }
	const Invitation* InvitationOf(PlayerId inPlayer) const;

	void Tick(Milliseconds inNow);

private:
	std::unordered_map<PlayerId, Milliseconds> m_LastSeen;
	std::unordered_map<PlayerId, Invitation> m_Invitations; // the latest one
};

} // namespace service
