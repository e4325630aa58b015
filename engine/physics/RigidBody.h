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
	Force,         // acts for one physics step, as a push in newtons
	Acceleration,  // the same whatever the mass is
	Impulse,       // at once, in newton seconds
	VelocityChange // at once, whatever the mass is
};

// Lets the physics move its object, with all colliders on it and below it as one body. A kinematic body follows its
// object instead and pushes others aside. All values can be set while the object is still inactive and hold from its
// activation on. Angular velocities are in radians a second about the axis that the vector points along.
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
	// The share of its speed that it loses in a second, roughly.
	float Drag() const { return m_Drag; }
	void SetDrag(float inDrag);
	float AngularDrag() const { return m_AngularDrag; }
	void SetAngularDrag(float inDrag);
	float MaxAngularVelocity() const { return m_MaxAngularVelocity; }
	void SetMaxAngularVelocity(float inRadians);

	const Vector3& Velocity() const { return m_Velocity; }
	void SetVelocity(const Vector3& inVelocity);
	const Vector3& AngularVelocity() const { return m_AngularVelocity; }
	void SetAngularVelocity(const Vector3& inVelocity);

	// Pushes wake the body; a kinematic one ignores them.
	void AddForce(const Vector3& inForce, ForceMode inMode = ForceMode::Force);
	void AddForceAtPosition(const Vector3& inForce, const Vector3& inPoint, ForceMode inMode = ForceMode::Force);
	void AddTorque(const Vector3& inTorque, ForceMode inMode = ForceMode::Force);
	// About the object's own axes.
	void AddRelativeTorque(const Vector3& inTorque, ForceMode inMode = ForceMode::Force);
	// Away from the centre, weaker with the distance and nothing beyond the radius.
	void AddExplosionForce(float inForce, const Vector3& inCenter, float inRadius, ForceMode inMode = ForceMode::Force);

	bool IsSleeping() const;
	void Sleep();
	void Wake();

	void HandleEnabled() override;
	void HandleDisabled() override;

	// For the physics alone.
	BodyProxy* Place() const { return m_Proxy.get(); }
	void SetSimulatedVelocity(const Vector3& inVelocity, const Vector3& inAngularVelocity);

	static void Describe(TypeDescription& outType);

private:
	void HandlePoseChanged() override;
	void HandleSettingsChanged();
	void Remake();
	// None for a body that the physics does not move.
	btRigidBody* CurrentBody();

	float m_Mass = 1.0f;
	bool m_IsKinematic = false;
	bool m_UsesGravity = true;
	float m_Drag = 0.0f;
	float m_AngularDrag = 0.05f;
	float m_MaxAngularVelocity = 7.0f;
	Vector3 m_Velocity; // while it cannot move: the one that it will start with
	Vector3 m_AngularVelocity;

	std::unique_ptr<BodyProxy> m_Proxy; // while it is switched on
};

} // namespace engine
