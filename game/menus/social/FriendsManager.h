#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/social/PlayerFriends.h"

#include <map>

// In the menu: lets friends see the player online, hears from them, and shows their invitations wherever the player may
// be disturbed.
class FriendsManager final : public engine::Component
{
public:
	// The latest one waits for its moment; it takes the place of an older one.
	static void AskForIntitation(const InvitationRequest& inRequest);

	// What the player answers to the invitation that he sees.
	static void AcceptInvitation(const InvitationRequest& inRequest);
	static void DontAcceptInvitation(const InvitationRequest&) {}
	// Nothing more from that friend for ten minutes.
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
	static inline std::map<std::string, double> _ignoreList; // when each was ignored

	SpriteLoader::RequestHolder m_RequestHolder;
	bool m_LooksForSender = false; // the latest invitation came from nobody on the list, which is being read anew
};
