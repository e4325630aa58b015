#pragma once

#include "engine/core/SceneObject.h"
#include "game/ai/controllers/IMoveHandler.h"

namespace engine
{
class CharacterController;
}

class HumanAnimator;
class HumanMemory;

// Base of all move handlers. Owned by the body's controller.
class MoveHandlerBase : public IMoveHandler, public engine::Trackable
{
public:
	// Turns only around the vertical axis. A turning speed of 1 is 200 degrees per second.
	void RotateTowards(const engine::Vector3& inDirection, float inTurningSpeed) const;

protected:
	MoveHandlerBase(HumanAnimator& inAnimator, engine::CharacterController& inCharacterController,
	                HumanMemory& inMemory);

	HumanAnimator& m_Animator;
	engine::CharacterController& m_CharacterController;
	HumanMemory& m_Memory;
	engine::SceneObject& m_Transform;
};
