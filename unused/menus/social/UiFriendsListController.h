#pragma once

#include "engine/core/Component.h"

class UiFriendsList;

// Compact list of the friends, newest first, for use on another screen.
class UiFriendsListController final : public engine::Component
{
public:
	void LoadFriendsList();

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<UiFriendsList> List;
	engine::Ref<engine::SceneObject> NoFriends;
};
