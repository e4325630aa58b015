#pragma once

#include "engine/maths/Vector.h"

namespace engine
{
class CharacterController;
class SceneObject;
} // namespace engine

class ControllerMove;

// A player who goes wherever he is told, with the movement that client and server share. The game's time stands still
// meanwhile, so he tries some thousand ways in a second.
class Legs
{
public:
	static constexpr float STEP = 1.0f / 30.0f; // seconds

	// Somewhere on level ground.
	explicit Legs(const engine::Vector3& inStart);

	// Standing still there. The place must be one where he has stood.
	void StandAt(const engine::Vector3& inPlace, bool inRuns = false);
	// x to the east, y to the north.
	void Step(const engine::Vector2& inWay, bool inJumps = false);

	// Lets a frame pass now and then, which ends what sprints have begun.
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
