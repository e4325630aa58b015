#pragma once

#include "engine/core/Component.h"

#include <algorithm>
#include <memory>

class btRigidBody;

namespace engine
{

class TypeDescription;
struct BodyProxy;

enum class ForceMode
{
	Force,         // in newtons, for one physics step
	Acceleration,  // like Force, but independent of the mass
	Impulse,       // immediate, in newton seconds
	VelocityChange // immediate, independent of the mass
};

// Lets the physics move its object, with all colliders on and below it as one body. A kinematic body follows its object
// instead and pushes others aside. Values that are set while the object is inactive apply once it is activated. Angular
// velocities are in radians per second about the direction of the vector.
class RigidBody final : public Component, private PoseObserver
{
public:
	RigidBody();
	~RigidBody() override;

	float Mass() const { return std::max(m_Mass, 1e-3f); }
	void SetMass(float inKilograms);
	bool IsKinematic() const { return m_IsKinematic; }
	void SetKinematic(bool inIsKinematic);
	bool UsesGravity() const { return m_UsesGravity; }
	void SetUsesGravity(bool inUsesGravity);
	// Damping: each physics step multiplies the velocity by (1 - drag * PHYSICS_STEP).
	float Drag() const { return m_Drag; }
	void SetDrag(float inDrag);
	float AngularDrag() const { return m_AngularDrag; }
	void SetAngularDrag(float inDrag);
	// Coefficient of restitution: the fraction of its speed with which the body rebounds from the level, 0 to 1.
	float Bounciness() const { return m_Bounciness; }
	float MaxAngularVelocity() const { return m_MaxAngularVelocity; }
	void SetMaxAngularVelocity(float inRadians);

	const Vector3& Velocity() const { return m_Velocity; }
	void SetVelocity(const Vector3& inVelocity);
	const Vector3& AngularVelocity() const { return m_AngularVelocity; }
	void SetAngularVelocity(const Vector3& inVelocity);

	// Forces wake the body. Kinematic bodies ignore them.
	void AddForce(const Vector3& inForce, ForceMode inMode = ForceMode::Force);
	void AddForceAtPosition(const Vector3& inForce, const Vector3& inPoint, ForceMode inMode = ForceMode::Force);
	void AddTorque(const Vector3& inTorque, ForceMode inMode = ForceMode::Force);
	// About the object's own axes.
	void AddRelativeTorque(const Vector3& inTorque, ForceMode inMode = ForceMode::Force);
	// Pushes away from the centre, with a linear falloff to zero at the radius.
	void AddExplosionForce(float inForce, const Vector3& inCenter, float inRadius, ForceMode inMode = ForceMode::Force);

	bool IsSleeping() const;
	void Sleep();
	void Wake();

	void HandleEnabled() override;
	void HandleDisabled() override;

	// For the physics only.
	BodyProxy* Proxy() const { return m_Proxy.get(); }
	void SetSimulatedVelocity(const Vector3& inVelocity, const Vector3& inAngularVelocity);

	static void Describe(TypeDescription& outType);

private:
	void HandlePoseChanged() override;
	void HandleSettingsChanged();
	void Remake();
	// Returns nullptr if the physics does not move the body.
	btRigidBody* CurrentBody();

	float m_Mass = 1.0f;
	bool m_IsKinematic = false;
	bool m_UsesGravity = true;
	float m_Drag = 0.0f;
	float m_AngularDrag = 0.05f;
	float m_Bounciness = 0.0f;
	float m_MaxAngularVelocity = 7.0f;
	Vector3 m_Velocity; // while it cannot move: its initial velocity
	Vector3 m_AngularVelocity;

	std::unique_ptr<BodyProxy> m_Proxy; // while enabled
};

} // namespace engine
