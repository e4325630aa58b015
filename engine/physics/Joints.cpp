#include "engine/physics/Joints.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/BodyWorld.h"
#include "engine/physics/BulletMaths.h"
#include "engine/physics/RigidBody.h"

#include <BulletDynamics/ConstraintSolver/btConeTwistConstraint.h>

#include <algorithm>
#include <cmath>
#include <tuple>

namespace engine
{

namespace
{

const Registration<CharacterJoint> CHARACTER_JOINT("CharacterJoint");
const Registration<SpringJoint> SPRING_JOINT("SpringJoint");

// In Bullet's joints, x is the twist axis; y and z are the swing axes.
btMatrix3x3 MakeFrame(const Vector3& inAxis, const Vector3& inSwingAxis)
{
	const Vector3 x = inAxis.Normalized();
	Vector3 z = Cross(x, inSwingAxis).Normalized();
	if (z == Vector3::Zero())
	{
		z = Cross(x, std::abs(x.Y) < 0.9f ? Vector3::Up() : Vector3::Right()).Normalized();
	}
	const Vector3 y = Cross(z, x);
	return {x.X, y.X, z.X, x.Y, y.Y, z.Y, x.Z, y.Z, z.Z};
}

} // namespace

Joint::Joint() = default;
Joint::~Joint() = default;

void Joint::HandleCreated()
{
	if (const RigidBody* other = m_ConnectedBody.Get())
	{
		const Quaternion inverse = other->Holder().Rotation().Inverse();
		m_RestPosition = inverse * (Holder().Position() - other->Holder().Position());
		m_RestRotation = inverse * Holder().Rotation();
	}
}

void Joint::HandleEnabled()
{
	BodyWorld::The().Add(*this);
}

void Joint::HandleDisabled()
{
	BodyWorld::The().Remove(*this);
}

void Joint::HandleChanged()
{
	if (IsRunning())
	{
		BodyWorld::The().Remove(*this);
		BodyWorld::The().Add(*this);
	}
}

void Joint::SetConnectedBody(RigidBody* inBody)
{
	m_ConnectedBody = inBody;
	Joint::HandleCreated();
	HandleChanged();
}

void Joint::SetAnchor(const Vector3& inAnchor)
{
	m_Anchor = inAnchor;
	HandleChanged();
}

Joint::Pair Joint::Bodies() const
{
	const RigidBody* own = Holder().GetComponent<RigidBody>();
	const RigidBody* other = m_ConnectedBody.Get();
	const bool isHeld = own != nullptr && other != nullptr && own->Proxy() != nullptr && other->Proxy() != nullptr &&
	                    !(own->IsKinematic() && other->IsKinematic());
	return isHeld ? Pair{own->Proxy(), other->Proxy()} : Pair{nullptr, nullptr};
}

std::unique_ptr<btTypedConstraint> Joint::MakeConstraint(const Pair&) const
{
	return nullptr;
}

void CharacterJoint::SetProjected(bool inIsProjected)
{
	m_IsProjected = inIsProjected;
	HandleChanged();
}

std::unique_ptr<btTypedConstraint> CharacterJoint::MakeConstraint(const Pair& inBodies) const
{
	const Vector3 anchor = Scale(m_Anchor, Holder().WorldScale());
	const btMatrix3x3 frame = MakeFrame(m_Axis, m_SwingAxis);
	const btTransform own(frame, ToBullet(anchor - inBodies.Own->MassCenter));
	const btTransform other(btMatrix3x3(ToBullet(m_RestRotation)) * frame,
	                        ToBullet(ToOther(anchor) - inBodies.Other->MassCenter));
	auto joint =
	    std::make_unique<btConeTwistConstraint>(*inBodies.Own->Solid.Body(), *inBodies.Other->Solid.Body(), own, other);
	joint->setLimit(m_Swing2Limit * DEGREES_TO_RADIANS, m_Swing1Limit * DEGREES_TO_RADIANS,
	                m_TwistLimit * DEGREES_TO_RADIANS);
	if (m_IsProjected)
	{
		for (int axis = 0; axis < 3; ++axis)
		{
			joint->setParam(BT_CONSTRAINT_ERP, 0.8f, axis);
		}
	}
	return joint;
}

void CharacterJoint::Describe(TypeDescription& outType)
{
	outType.Field("ConnectedBody", &CharacterJoint::m_ConnectedBody);
	outType.Field("Anchor", &CharacterJoint::m_Anchor);
	outType.Field("Axis", &CharacterJoint::m_Axis);
	outType.Field("SwingAxis", &CharacterJoint::m_SwingAxis);
	outType.Field("TwistLimit", &CharacterJoint::m_TwistLimit);
	outType.Field("Swing1Limit", &CharacterJoint::m_Swing1Limit);
	outType.Field("Swing2Limit", &CharacterJoint::m_Swing2Limit);
	outType.Field("IsProjected", &CharacterJoint::m_IsProjected);
}

void SpringJoint::ApplySpring(const Pair& inBodies)
{
	constexpr float STEP = static_cast<float>(Time::PHYSICS_STEP);
	btRigidBody& own = *inBodies.Own->Solid.Body();
	btRigidBody& other = *inBodies.Other->Solid.Body();
	const btVector3 ownPoint =
	    own.getWorldTransform() * ToBullet(Scale(m_Anchor, Holder().WorldScale()) - inBodies.Own->MassCenter);
	const btVector3 otherPoint = other.getWorldTransform() *
	                             ToBullet(ToOther(Scale(m_Anchor, Holder().WorldScale())) - inBodies.Other->MassCenter);
	const btVector3 way = otherPoint - ownPoint;
	const float length = way.length();
	const float stretch = length - std::clamp(length, m_MinDistance, std::max(m_MinDistance, m_MaxDistance));
	if (std::abs(stretch) < 1e-4f || length < 1e-4f)
	{
		return;
	}
	// Implicit integration, so that stiff springs on light bodies stay stable.
	const btVector3 normal = way / length;
	const btVector3 ownArm = ownPoint - own.getCenterOfMassPosition();
	const btVector3 otherArm = otherPoint - other.getCenterOfMassPosition();
	const float speed = normal.dot(other.getVelocityInLocalPoint(otherArm) - own.getVelocityInLocalPoint(ownArm));
	const float softness = 1.0f / (STEP * (m_Damper + STEP * m_Spring));
	const float resistance =
	    own.computeImpulseDenominator(ownPoint, normal) + other.computeImpulseDenominator(otherPoint, normal);
	const float impulse = -(speed + stretch * STEP * m_Spring * softness) / (resistance + softness);
	for (const auto& [body, arm, sign] : {std::tuple(&own, ownArm, -1.0f), std::tuple(&other, otherArm, 1.0f)})
	{
		if (!body->isKinematicObject())
		{
			body->activate(true);
			body->applyImpulse(normal * (sign * impulse), arm);
		}
	}
}

void SpringJoint::Describe(TypeDescription& outType)
{
	outType.Field("ConnectedBody", &SpringJoint::m_ConnectedBody);
	outType.Field("Anchor", &SpringJoint::m_Anchor);
	outType.Field("Spring", &SpringJoint::m_Spring);
	outType.Field("Damper", &SpringJoint::m_Damper);
	outType.Field("MinDistance", &SpringJoint::m_MinDistance);
	outType.Field("MaxDistance", &SpringJoint::m_MaxDistance);
}

// --- Joints in BodyWorld ---

void BodyWorld::Add(Joint& inJoint)
{
	m_Joints.push_back(&inJoint);
	m_AreJointsDirty = true;
}

void BodyWorld::Remove(Joint& inJoint)
{
	std::erase(m_Joints, &inJoint);
	std::erase(m_Springs, &inJoint);
	Disconnect(inJoint);
	m_AreJointsDirty = true;
}

void BodyWorld::Disconnect(Joint& ioJoint)
{
	if (ioJoint.Constraint != nullptr)
	{
		m_World.removeConstraint(ioJoint.Constraint.get());
		ioJoint.Constraint.reset();
		m_AreJointsDirty = true;
	}
}

void BodyWorld::RemoveJointsOf(const btRigidBody& inBody)
{
	for (Joint* joint : m_Joints)
	{
		const btTypedConstraint* constraint = joint->Constraint.get();
		if (constraint != nullptr &&
		    (&constraint->getRigidBodyA() == &inBody || &constraint->getRigidBodyB() == &inBody))
		{
			Disconnect(*joint);
		}
	}
}

void BodyWorld::MarkJointed()
{
	if (!m_AreJointsDirty)
	{
		return;
	}
	for (BodyProxy* body : m_Bodies)
	{
		if (std::exchange(body->IsJointed, false))
		{
			MarkDirty(*body);
		}
	}
	for (const Joint* joint : m_Joints)
	{
		const Joint::Pair bodies = joint->Bodies();
		for (BodyProxy* body : {bodies.Own, bodies.Other})
		{
			if (body != nullptr)
			{
				body->IsJointed = true;
				MarkDirty(*body);
			}
		}
	}
}

void BodyWorld::UpdateJoints()
{
	if (std::exchange(m_AreJointsDirty, false))
	{
		m_Springs.clear();
		for (Joint* joint : m_Joints)
		{
			const Joint::Pair bodies = joint->Bodies();
			if (bodies.Own == nullptr)
			{
				Disconnect(*joint);
			}
			else if (joint->Constraint == nullptr)
			{
				joint->Constraint = joint->MakeConstraint(bodies);
				joint->Constraint != nullptr ? m_World.addConstraint(joint->Constraint.get(), true)
				                             : m_Springs.push_back(joint);
			}
		}
		m_AreJointsDirty = false;
	}
	for (Joint* spring : m_Springs)
	{
		spring->ApplySpring(spring->Bodies());
	}
}

} // namespace engine
