#include "engine/physics/CharacterController.h"

#include "engine/core/ComponentScheduler.h"
#include "engine/core/Fields.h"
#include "engine/core/StepMotion.h"
#include "engine/core/Time.h"
#include "engine/physics/CapsuleMover.h"
#include "engine/physics/ColliderBroadphase.h"
#include "engine/physics/PhysicsLayers.h"
#include "engine/physics/PhysicsWorld.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

const Registration<CharacterController> CHARACTER_CONTROLLER_REGISTRATION("CharacterController");

} // namespace

void CharacterController::SetHeight(float inHeight)
{
	m_Height = inHeight;
	HandleShapeChanged();
}

void CharacterController::SetRadius(float inRadius)
{
	m_Radius = inRadius;
	HandleShapeChanged();
}

std::shared_ptr<const MeshGeometry> CharacterController::BuildShape(CollisionShape& outShape, bool) const
{
	const Vector3 scale = Holder().WorldScale();
	// The capsule stays upright, even if its object is tilted.
	outShape.SetCapsule(Holder().TransformPoint(m_Center), Quaternion::Identity(),
	                    m_Radius * std::max(std::abs(scale.X), std::abs(scale.Z)), m_Height * std::abs(scale.Y));
	return nullptr;
}

bool CharacterController::Move(const Vector3& inDisplacement)
{
	m_Velocity = {};
	if (Proxy() == nullptr || !inDisplacement.IsFinite() || inDisplacement.SquaredLength() == 0.0f)
	{
		return m_IsGrounded;
	}
	const int layer = Holder().Layer();
	ColliderBroadphase::The().Refresh(PhysicsLayers::CollisionMask(layer) | 1u << layer);
	CapsuleMover mover(*Proxy(), {m_SlopeLimit, m_StepOffset, m_IsGrounded});
	const Vector3 moved = mover.Move(inDisplacement);
	m_IsGrounded = mover.IsGrounded();
	const bool isInStep = ComponentScheduler::IsInPhysicsStep();
	if (moved.SquaredLength() > 0.0f)
	{
		if (isInStep)
		{
			StepMotion::Track(Holder());
		}
		Holder().SetPosition(Holder().Position() + moved);
		StepMotion::EndMoves();
	}
	const float seconds = isInStep ? static_cast<float>(Time::PHYSICS_STEP) : Time::Delta();
	m_Velocity = seconds > 0.0f ? moved / seconds : Vector3::Zero();
	return m_IsGrounded;
}

bool CharacterController::SimpleMove(const Vector3& inVelocity)
{
	const float seconds = Time::Delta();
	m_FallSpeed = (m_IsGrounded ? 0.0f : m_FallSpeed) + PhysicsWorld::GRAVITY.Y * seconds;
	return Move(Vector3{inVelocity.X, m_FallSpeed, inVelocity.Z} * seconds);
}

void CharacterController::Describe(TypeDescription& outType)
{
	outType.Field("Center", &CharacterController::m_Center);
	outType.Field("Height", &CharacterController::m_Height);
	outType.Field("Radius", &CharacterController::m_Radius);
	outType.Field("SlopeLimit", &CharacterController::m_SlopeLimit);
	outType.Field("StepOffset", &CharacterController::m_StepOffset);
}

} // namespace engine
