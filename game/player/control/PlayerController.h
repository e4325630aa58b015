#pragma once

#include "engine/core/Component.h"
#include "game/player/control/ControllerLook.h"
#include "game/player/control/ControllerMove.h"

#include <memory>

// On a player's body: how it moves and where it looks.
class PlayerController final : public engine::Component
{
public:
	// Both are none before the body is switched on.
	::ControllerMove* ControllerMove() const { return m_ControllerMove.get(); }
	::ControllerLook* ControllerLook() const { return m_ControllerLook.get(); }

	float GetYaw() const { return m_ControllerLook != nullptr ? m_ControllerLook->Yaw() : 0.0f; }
	float GetPitch() const { return m_ControllerLook != nullptr ? m_ControllerLook->Pitch() : 0.0f; }
	void SetAngle(float inYaw, float inPitch);

	// Armour changes it.
	::ControllerMove::Moving m_Movement;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	engine::Ref<engine::SceneObject> m_TransformLook;

	std::unique_ptr<::ControllerMove> m_ControllerMove;
	std::unique_ptr<::ControllerLook> m_ControllerLook;
};
