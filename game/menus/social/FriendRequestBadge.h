#pragma once

#include "engine/core/Component.h"

// A dot that is to be seen while somebody waits for the player's answer, as the list of requests lies two presses away.
class FriendRequestBadge final : public engine::Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleRequestsChanged();

	engine::Ref<engine::SceneObject> Dot;
};
