#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/social/PlayerFriends.h"

#include <map>

// In the menu: reports regularly that the player is online, refreshes friends and friend requests, and shows friends'
// invitations when the open screen allows it.
class FriendsManager final : public engine::Component
{
public:
	// The invitation is shown as soon as the open screen allows it. A newer one replaces it.
	static void AskForIntitation(const InvitationRequest& inRequest);

	// The player's responses to an invitation.
	static void AcceptInvitation(const InvitationRequest& inRequest);
	static void DontAcceptInvitation(const InvitationRequest&) {}
	// Ignores that friend's invitations for ten minutes.
	static void IgnoreInvitation(const InvitationRequest& inRequest);

	void HandleCreated() override;
	void HandleStarted() override;
	void HandleUpdate() override;
	void HandleDestroyed() override;

private:
	static engine::Task AutoSend();
	static engine::Task AutoGetFriendsRequest();
	void FriendsListRefreshed();
	static bool IsIgnored(const std::string& inUserName);
	engine::Task ShowNotification(FriendItemInfo inFriend, InvitationRequest inRequest);

	static inline InvitationRequest _nextUserInvitation;
	static inline bool _invitationWaiting = false;
	static inline std::map<std::string, double> _ignoreList; // user name to the time of ignoring

	SpriteLoader::RequestHolder m_RequestHolder;
	bool m_LooksForSender = false; // the sender isn't listed; the list is being reloaded
};
