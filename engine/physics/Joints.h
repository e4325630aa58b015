#pragma once

#include "engine/core/Component.h"

#include <memory>

class btTypedConstraint;

namespace engine
{

class RigidBody;
class TypeDescription;
struct BodyProxy;

// Connects the rigid body on its object to another one. Keeps their relative pose from when the joint was created or
// the other body was set.
class Joint : public Component
{
public:
	Joint();
	~Joint() override;

	RigidBody* ConnectedBody() const { return m_ConnectedBody.Get(); }
	void SetConnectedBody(RigidBody* inBody);
	// Position of the joint in object space.
	const Vector3& Anchor() const { return m_Anchor; }
	void SetAnchor(const Vector3& inAnchor);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	// The two bodies that the joint connects. Both are nullptr unless they are enabled and the physics moves at least
	// one.
	struct Pair
	{
		BodyProxy* Own;
		BodyProxy* Other;
	};
	Pair Bodies() const;
	virtual std::unique_ptr<btTypedConstraint> MakeConstraint(const Pair& inBodies) const;
	// Called before every step.
	virtual void ApplySpring(const Pair&) {}

	std::unique_ptr<btTypedConstraint> Constraint; // nullptr for springs and inactive joints

protected:
	void HandleChanged();
	// Converts a point of its own object to the connected object's space, as they were at rest. Unscaled.
	Vector3 ToOther(const Vector3& inOwn) const { return m_RestPosition + m_RestRotation * inOwn; }

	Ref<RigidBody> m_ConnectedBody;
	Vector3 m_Anchor;
	Vector3 m_RestPosition;
	Quaternion m_RestRotation;
};

// Ragdoll joint (cone twist): twists about its axis and swings away from it, within limits.
class CharacterJoint final : public Joint
{
public:
	// Joint projection: pulls separated bodies together faster.
	bool IsProjected() const { return m_IsProjected; }
	void SetProjected(bool inIsProjected);

	std::unique_ptr<btTypedConstraint> MakeConstraint(const Pair& inBodies) const override;

	static void Describe(TypeDescription& outType);

private:
	Vector3 m_Axis = Vector3::Right(); // in object space
	Vector3 m_SwingAxis = Vector3::Up();
	float m_TwistLimit = 20.0f;  // degrees
	float m_Swing1Limit = 40.0f; // about the swing axis
	float m_Swing2Limit = 40.0f; // about the axis perpendicular to both
	bool m_IsProjected = false;
};

// Damped spring between the joint's anchors on both bodies. It pulls beyond the maximum distance and pushes below the
// minimum.
class SpringJoint final : public Joint
{
public:
	float Spring() const { return m_Spring; }
	void SetSpring(float inNewtonsPerMetre) { m_Spring = inNewtonsPerMetre; }
	float Damper() const { return m_Damper; }
	void SetDamper(float inDamper) { m_Damper = inDamper; }
	float MinDistance() const { return m_MinDistance; }
	void SetMinDistance(float inDistance) { m_MinDistance = inDistance; }
	float MaxDistance() const { return m_MaxDistance; }
	void SetMaxDistance(float inDistance) { m_MaxDistance = inDistance; }

	void ApplySpring(const Pair& inBodies) override;

	static void Describe(TypeDescription& outType);

private:
	float m_Spring = 10.0f;
	float m_Damper = 0.2f;
	float m_MinDistance = 0.0f;
	float m_MaxDistance = 0.0f;
};

} // namespace engine
