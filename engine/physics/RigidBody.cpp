#include "engine/physics/RigidBody.h"

#include "engine/core/Fields.h"

namespace engine
{

namespace
{

const Registration<RigidBody> REGISTRATION("RigidBody");

} // namespace

struct BodyPlace
{
};

RigidBody::RigidBody() = default;
RigidBody::~RigidBody() = default;

void RigidBody::HandleEnabled()
{
}

void RigidBody::HandleDisabled()
{
}

void RigidBody::HandlePoseChanged()
{
}

void RigidBody::SetMass(float inKilograms)
{
	m_Mass = inKilograms;
}

void RigidBody::SetKinematic(bool inIsKinematic)
{
	m_IsKinematic = inIsKinematic;
}

void RigidBody::SetUsesGravity(bool inUsesGravity)
{
	m_UsesGravity = inUsesGravity;
}

void RigidBody::SetDrag(float inDrag)
{
	m_Drag = inDrag;
}

void RigidBody::SetAngularDrag(float inDrag)
{
	m_AngularDrag = inDrag;
}

void RigidBody::SetMaxAngularVelocity(float inRadians)
{
	m_MaxAngularVelocity = inRadians;
}

Vector3 RigidBody::Velocity() const
{
	return m_Velocity;
}

void RigidBody::SetVelocity(const Vector3& inVelocity)
{
	m_Velocity = inVelocity;
}

Vector3 RigidBody::AngularVelocity() const
{
	return m_AngularVelocity;
}

void RigidBody::SetAngularVelocity(const Vector3& inVelocity)
{
	m_AngularVelocity = inVelocity;
}

void RigidBody::AddForce(const Vector3&, ForceMode)
{
}

void RigidBody::AddForceAtPosition(const Vector3&, const Vector3&, ForceMode)
{
}

void RigidBody::AddTorque(const Vector3&, ForceMode)
{
}

void RigidBody::AddRelativeTorque(const Vector3& inTorque, ForceMode inMode)
{
	AddTorque(Holder().TransformDirection(inTorque), inMode);
}

void RigidBody::AddExplosionForce(float, const Vector3&, float, ForceMode)
{
}

bool RigidBody::IsSleeping() const
{
	return false;
}

void RigidBody::Sleep()
{
}

void RigidBody::Wake()
{
}

void RigidBody::Describe(TypeDescription& outType)
{
	outType.Field("Mass", &RigidBody::m_Mass);
	outType.Field("IsKinematic", &RigidBody::m_IsKinematic);
	outType.Field("UsesGravity", &RigidBody::m_UsesGravity);
	outType.Field("Drag", &RigidBody::m_Drag);
	outType.Field("AngularDrag", &RigidBody::m_AngularDrag);
	outType.Field("MaxAngularVelocity", &RigidBody::m_MaxAngularVelocity);
}

} // namespace engine
