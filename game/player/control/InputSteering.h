#pragma once

#include "engine/core/Component.h"
#include "game/net/entities/player/BodySteering.h"

// Steers the local player's body by keys, mouse, gamepad or the controls on the screen.
class InputSteering final : public engine::Component, public BodySteering
{
public:
	void HandleUpdate() override;
	BodyWish Steer(const engine::SceneObject& inBody) override;

private:
	float m_Turn = 0.0f; // degrees since the last step
	float m_Pitch = 0.0f;
};
