#pragma once

#include "engine/maths/Vector.h"

namespace engine
{
class CharacterController;
class SceneObject;
} // namespace engine

class ControllerMove;

// Moves a simulated player with the movement code that client and server share. No game time passes meanwhile, which
// allows some thousand attempts per second.
class SimulatedPlayer
{
public:
	static constexpr float STEP = 1.0f / 30.0f; // seconds

	// The start must be on level ground.
	explicit SimulatedPlayer(const engine::Vector3& inStart);

	// Puts the player there, standing still. The player must have stood there before.
	void StandAt(const engine::Vector3& inPlace, bool inRuns = false);
	// x to the east, y to the north.
	void Step(const engine::Vector2& inWay, bool inJumps = false);

	// Runs a frame, which ends the effects of sprints. Call it now and then.
	void Rest();

	engine::Vector3 Place() const;
	engine::Vector3 Eye() const { return EyeAt(Place()); }
	static engine::Vector3 EyeAt(const engine::Vector3& inPlace);
	bool IsGrounded() const;
	bool WasBlocked() const;

private:
	engine::SceneObject& m_Body;
	ControllerMove* m_Move;
	engine::Vector3 m_Start;
};
