#include "game/player/control/ControllerMove.h"

#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/characters/records/HumanGameData.h"

using engine::Vector3;

void ControllerMove::Moving::Describe(engine::RecordDescription<Moving>& outRecord)
{
	outRecord.Field("m_WalkSpeed", &Moving::m_WalkSpeed);
	outRecord.Field("m_RunSpeed", &Moving::m_RunSpeed);
}

ControllerMove::ControllerMove(HumanGameData& inData, const Moving& inParameters, engine::CharacterController& inBody)
    : m_Data(inData), m_Parameters(inParameters), m_Body(inBody)
{
}

void ControllerMove::UpdateInternal(float inSeconds, const engine::Vector2& inInput, const Vector3& inExtraVelocity)
{
	const Vector3 direction = engine::ClampLength({inInput.X, 0.0f, inInput.Y}, 1.0f);
	const bool isSprinting = m_IsSprintActive && direction != Vector3::Zero() && !m_Data.IsCarryingBag();
	m_Data.SetIsSprinting(isSprinting);
	const float speed = isSprinting ? m_Parameters.m_RunSpeed : m_Parameters.m_WalkSpeed;

	m_FallSpeed += engine::PhysicsWorld::GRAVITY.Y * inSeconds;
	const Vector3 velocity = m_Body.Holder().TransformDirection(direction) * speed + Vector3::Up() * m_FallSpeed;
	if (m_Body.Move((velocity + inExtraVelocity) * inSeconds))
	{
		m_FallSpeed = 0.0f;
	}
}

void ControllerMove::ForceStop()
{
	m_FallSpeed = 0.0f;
	m_Body.Move(Vector3::Zero());
}
