#pragma once

#include "engine/core/Component.h"
#include "game/backend/social/PlayerFriends.h"
#include "game/menus/social/RowPortrait.h"

#include <string>

namespace engine
{
class Button;
class Image;
class Label;
} // namespace engine

// Friend in a list. A click invites them to the player's party if they are online.
class UiFriendItem final : public engine::Component
{
public:
	void SetData(const FriendItemInfo& inData);
	void SetInvite(const FriendItemInfo& inData);
	void OnClicked();
	// Removes the friend.
	void OnClickedUnlink();

	void HandleUpdate() override;
	void HandleDestroyed() override { m_Portrait.Release(); }

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	const std::string& NameString() const { return _friendData.PlayerName; }

private:
	engine::Ref<engine::Label> Name;
	engine::Ref<engine::Image> ProfileImage;
	// Small rows lack some of these.
	engine::Ref<engine::Label> RankName;
	engine::Ref<engine::Label> InvitationStage;
	engine::Ref<engine::Image> IsOnlineImage;
	engine::Ref<engine::Image> InviteImage;

	engine::Ref<engine::Button> _button;
	bool _canBeInvited = false;
	std::string m_Stage; // text key of the displayed status
	FriendItemInfo _friendData;
	bool _unlinkClicked = false;
	RowPortrait m_Portrait;
};

// Incoming friend request in a list.
class UiFriendRequestItem final : public engine::Component
{
public:
	void SetData(const FriendRequestInfo& inData);
	void AnswerRequest(bool inIsAccepted);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::Label> Name;
	bool _isUsable = false;
	FriendRequestInfo _friendData;
};
