#pragma once

#include "engine/core/SceneObject.h"
#include "game/ai/controllers/IMoveHandler.h"

namespace engine
{
class CharacterController;
}

class HumanAnimator;
class HumanMemory;

// Lives as long as the body's controller, which owns it.
class MoveHandlerBase : public IMoveHandler, public engine::Trackable
{
public:
	// Only round its upright axis. A turning speed of 1 is 200 degrees a second.
	void RotateTowards(const engine::Vector3& inDirection, float inTurningSpeed) const;

protected:
	MoveHandlerBase(HumanAnimator& inAnimator, engine::CharacterController& inCharacterController,
	                HumanMemory& inMemory);

	HumanAnimator& m_Animator;
	engine::CharacterController& m_CharacterController;
	HumanMemory& m_Memory;
	engine::SceneObject& m_Transform;
};
