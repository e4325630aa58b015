/*
 * Declares a move handler that turns the body in a task of its own and moves it in Update.
 */
#pragma once

#include "game/ai/controllers/MoveHandlerBase.h"

// Makes the body leap at its brain's target.
class JumpingHandler final : public MoveHandlerBase
{
public:
	JumpingHandler(HumanAnimator& inAnimator, engine::CharacterController& inCharacterController, HumanMemory& inMemory)
	    : MoveHandlerBase(inAnimator, inCharacterController, inMemory)
	{
	}

	// Both arguments are ignored; the body's forward direction decides the movement.
	void Update(const engine::Vector3& inVelocity, const engine::Vector3& inDirection) override;
	void Activate() override;
	void Deactivate() override { ++m_TaskID; }

private:
	engine::Task Rotate(engine::Vector3 inDirection, int inTaskID);

	// Rotate stops as soon as this differs from the number it was started with.
	int m_TaskID = 0;
};
