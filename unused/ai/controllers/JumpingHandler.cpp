/*
 * Turns the body towards the target for half a second after activation, while each update moves it
 * along its own forward direction at the speed given by the animator's jump part. The resulting
 * velocity goes back to the animator. Activate and Deactivate both change m_TaskID, which ends a
 * running turn.
 */
#include "unused/ai/controllers/JumpingHandler.h"

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/HumanMemory.h"
#include "game/ai/memory/BodyRecords.h"
#include "game/characters/moves/SoldierAnimator.h"
#include "game/characters/records/BasicBrain.h"

#include <algorithm>

using engine::Vector3;

void JumpingHandler::Activate()
{
	++m_TaskID;
	const BasicBrain* const target = m_Memory.Targets.RecommendedTarget.Get();
	const engine::SceneObject* const root = target != nullptr ? target->Memory().RootTransform.Get() : nullptr;
	if (root != nullptr)
	{
		// The direction is computed once, so the turn doesn't follow a target that moves
		// afterwards.
		m_Animator.StartTask(Rotate((root->Position() - m_Transform.Position()).Normalized(), m_TaskID));
	}
}

engine::Task JumpingHandler::Rotate(Vector3 inDirection, int inTaskID)
{
	const double end = engine::Time::Now() + 0.5;
	while (engine::Time::Now() < end && inTaskID == m_TaskID)
	{
		RotateTowards(inDirection, 3.0f);
		co_await engine::NextFrame();
	}
}

void JumpingHandler::Update(const Vector3&, const Vector3&)
{
	const auto& distance = m_Memory.Targets.RecommendedMovePositionDistance;
	if (distance != nullptr && distance->IsValid())
	{
		// Distances above 2.1 are capped: 5 becomes 2.1, while 1.4 stays 1.4.
		m_Animator.PartAttackMelee()->SetTargetDistance(std::min(distance->DistanceValue(), 2.1f));
	}
	m_CharacterController.SimpleMove(m_Transform.Forward() * m_Animator.PartJump()->JumpingSpeed());
	Vector3 velocity = m_CharacterController.Velocity();
	// Rising and falling must not count as walking speed.
	velocity.Y = 0.0f;
	m_Animator.PartMovement()->SetSpeed(engine::Dot(m_Transform.Forward(), velocity));
	m_Animator.PartMovement()->SetDirection(engine::Dot(m_Transform.Right(), velocity));
}
