/*
 * Holds a body's settings and velocities and passes them to the physics through a BodyProxy, which
 * exists while the component is enabled. Setters store their value first; then
 * HandleSettingsChanged applies it to the proxy, or Remake marks the body, its joints and its
 * parts for rebuilding. Forces and torques are not stored: they are turned into a velocity change
 * at once and go through SetVelocity and SetAngularVelocity. Code that needs Bullet's own data
 * gets it from CurrentBody, which gives nullptr for a disabled or kinematic body.
 */
#include "engine/physics/RigidBody.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/physics/BodyWorld.h"
#include "engine/physics/BulletMaths.h"
#include "engine/physics/Collider.h"

#include <limits>

namespace engine
{

namespace
{

const Registration<RigidBody> RIGID_BODY_REGISTRATION("RigidBody");

constexpr float STEP = static_cast<float>(Time::PHYSICS_STEP);

bool IsLasting(ForceMode inMode)
{
	return inMode == ForceMode::Force || inMode == ForceMode::Acceleration;
}

bool DependsOnMass(ForceMode inMode)
{
	return inMode == ForceMode::Force || inMode == ForceMode::Impulse;
}

} // namespace

RigidBody::RigidBody() = default;
RigidBody::~RigidBody() = default;

void RigidBody::HandleEnabled()
{
	// The proxy must exist before the observer is added, because HandlePoseChanged dereferences it
	// without a test.
	m_Proxy = std::make_unique<BodyProxy>(*this);
	Holder().AddPoseObserver(*this);
	BodyWorld::The().Add(*m_Proxy);
	for (Collider* collider : Holder().GetComponentsInChildren<Collider>())
	{
		if (ColliderProxy* part = collider->Proxy())
		{
			ColliderBroadphase::The().MarkDirty(*part);
		}
	}
}

void RigidBody::HandleDisabled()
{
	// Undoes HandleEnabled with the proxy last: the observer and BodyWorld both still need it
	// until they have let go.
	Holder().RemovePoseObserver(*this);
	BodyWorld::The().Remove(*m_Proxy);
	m_Proxy.reset();
	m_Velocity = {};
	m_AngularVelocity = {};
}

void RigidBody::HandlePoseChanged()
{
	BodyWorld::The().HandleMoved(*m_Proxy);
}

void RigidBody::SetMass(float inKilograms)
{
	m_Mass = inKilograms;
	Remake();
}

void RigidBody::SetKinematic(bool inIsKinematic)
{
	// Setting the same value again must not clear the velocities or cause a rebuild.
	if (m_IsKinematic == inIsKinematic)
	{
		return;
	}
	m_IsKinematic = inIsKinematic;
	if (inIsKinematic)
	{
		m_Velocity = {};
		m_AngularVelocity = {};
	}
	Remake();
}

void RigidBody::Remake()
{
	if (m_Proxy != nullptr)
	{
		m_Proxy->IsReshaped = true;
		BodyWorld::The().MarkDirty(*m_Proxy);
		BodyWorld::The().MarkJointsDirty();
		for (ColliderProxy* part : m_Proxy->Parts)
		{
			// A mesh collider becomes convex when the physics moves it.
			ColliderBroadphase::The().MarkDirty(*part);
		}
	}
}

void RigidBody::SetUsesGravity(bool inUsesGravity)
{
	m_UsesGravity = inUsesGravity;
	HandleSettingsChanged();
}

void RigidBody::SetDrag(float inDrag)
{
	m_Drag = inDrag;
	HandleSettingsChanged();
}

void RigidBody::SetAngularDrag(float inDrag)
{
	m_AngularDrag = inDrag;
	HandleSettingsChanged();
}

void RigidBody::SetMaxAngularVelocity(float inRadians)
{
	m_MaxAngularVelocity = inRadians;
}

void RigidBody::SetVelocity(const Vector3& inVelocity)
{
	m_Velocity = inVelocity;
	HandleSettingsChanged();
}

void RigidBody::SetAngularVelocity(const Vector3& inVelocity)
{
	// The limit shortens the vector and keeps the axis: with a limit of 7, a spin of 14 about y
	// becomes 7 about y.
	m_AngularVelocity = ClampLength(inVelocity, m_MaxAngularVelocity);
	HandleSettingsChanged();
}

void RigidBody::HandleSettingsChanged()
{
	if (m_Proxy != nullptr)
	{
		BodyWorld::The().ApplySettings(*m_Proxy);
	}
}

void RigidBody::SetSimulatedVelocity(const Vector3& inVelocity, const Vector3& inAngularVelocity)
{
	// Stores the result of the simulation without HandleSettingsChanged, so it is not sent back to
	// where it came from.
	m_Velocity = inVelocity;
	m_AngularVelocity = inAngularVelocity;
}

btRigidBody* RigidBody::CurrentBody()
{
	if (m_Proxy == nullptr || m_IsKinematic)
	{
		return nullptr;
	}
	// Changes may still be pending from MarkDirty, so the body is refreshed before its transform
	// or inertia is read.
	BodyWorld::The().Refresh(*m_Proxy);
	return m_Proxy->Solid.Body();
}

// A force over one step changes the velocity like an impulse of force * STEP.

void RigidBody::AddForce(const Vector3& inForce, ForceMode inMode)
{
	if (!m_IsKinematic)
	{
		// An Impulse of 10 on a mass of 2 adds 5 to the velocity, a VelocityChange of 10 adds 10;
		// the lasting modes are also multiplied by STEP.
		SetVelocity(m_Velocity +
		            inForce * ((IsLasting(inMode) ? STEP : 1.0f) / (DependsOnMass(inMode) ? Mass() : 1.0f)));
	}
}

void RigidBody::AddForceAtPosition(const Vector3& inForce, const Vector3& inPoint, ForceMode inMode)
{
	if (const btRigidBody* body = CurrentBody())
	{
		const Vector3 arm = inPoint - FromBullet(body->getWorldTransform().getOrigin());
		// The torque below is passed as an Impulse, so modes that are independent of the mass are
		// multiplied by it here: a VelocityChange of 3 on a mass of 2 gives 6.
		const Vector3 impulse = inForce * ((IsLasting(inMode) ? STEP : 1.0f) * (DependsOnMass(inMode) ? 1.0f : Mass()));
		AddTorque(Cross(arm, impulse), ForceMode::Impulse);
	}
	AddForce(inForce, inMode);
}

void RigidBody::AddTorque(const Vector3& inTorque, ForceMode inMode)
{
	const Vector3 change = inTorque * (IsLasting(inMode) ? STEP : 1.0f);
	// These modes need no inertia and so work without a Bullet body; the others need the inverse
	// inertia tensor in world space.
	if (!DependsOnMass(inMode) && !m_IsKinematic)
	{
		SetAngularVelocity(m_AngularVelocity + change);
	}
	else if (const btRigidBody* body = CurrentBody())
	{
		SetAngularVelocity(m_AngularVelocity + FromBullet(body->getInvInertiaTensorWorld() * ToBullet(change)));
	}
}

void RigidBody::AddRelativeTorque(const Vector3& inTorque, ForceMode inMode)
{
	AddTorque(Holder().TransformDirection(inTorque), inMode);
}

void RigidBody::AddExplosionForce(float inForce, const Vector3& inCenter, float inRadius, ForceMode inMode)
{
	const btRigidBody* body = CurrentBody();
	if (body == nullptr)
	{
		return;
	}
	// Acts on the closest point of the body, which makes it spin.
	const Vector3 middle = FromBullet(body->getWorldTransform().getOrigin());
	// The middle of the body is the fallback, for example when no part is solid; triangle meshes
	// are passed over.
	ShapeHit nearest{Distance(middle, inCenter), middle, {}};
	for (const ColliderProxy* part : m_Proxy->Parts)
	{
		const ShapeHit hit = part->IsSolidPart && part->Shape.Form != CollisionShape::Kind::TriangleMesh
		                         ? FindClosestPoint(part->Shape, {inCenter, inCenter})
		                         : nearest;
		nearest = hit.Distance < nearest.Distance ? hit : nearest;
	}
	if (nearest.Distance < inRadius)
	{
		// Inside a part the distance is not positive, so the push goes toward the middle of the
		// body instead, at full strength. Outside, a distance of 1 with a radius of 4 gives a
		// share of 0.75.
		const Vector3 way = (nearest.Distance > 0.0f ? nearest.Point : middle) - inCenter;
		const float share = 1.0f - std::max(nearest.Distance, 0.0f) / inRadius;
		AddForceAtPosition(way.Normalized() * (inForce * share), nearest.Point, inMode);
	}
}

bool RigidBody::IsSleeping() const
{
	// Reads the body without CurrentBody, so that asking does not refresh anything.
	const btRigidBody* body = m_Proxy != nullptr ? m_Proxy->Solid.Body() : nullptr;
	return body != nullptr && !m_IsKinematic && !body->isActive();
}

void RigidBody::Sleep()
{
	// The velocities are cleared first, since changing them can wake the body; the sleeping state
	// must come last.
	SetVelocity({});
	SetAngularVelocity({});
	if (btRigidBody* body = CurrentBody())
	{
		body->forceActivationState(ISLAND_SLEEPING);
	}
}

void RigidBody::Wake()
{
	if (btRigidBody* body = CurrentBody())
	{
		body->activate(true);
	}
}

void RigidBody::Describe(TypeDescription& outType)
{
	outType.Field("Mass", &RigidBody::m_Mass);
	outType.Field("IsKinematic", &RigidBody::m_IsKinematic);
	outType.Field("UsesGravity", &RigidBody::m_UsesGravity);
	outType.Field("Drag", &RigidBody::m_Drag);
	outType.Field("AngularDrag", &RigidBody::m_AngularDrag);
	outType.Field("Bounciness", &RigidBody::m_Bounciness);
	outType.Field("MaxAngularVelocity", &RigidBody::m_MaxAngularVelocity);
}

} // namespace engine
