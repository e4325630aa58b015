#pragma once

#include "engine/core/Component.h"

// Badge shown while friend requests are waiting, because their list is two presses away.
class FriendRequestBadge final : public engine::Component
{
public:
	void HandleEnabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleRequestsChanged();

	engine::Ref<engine::SceneObject> Dot;
};
