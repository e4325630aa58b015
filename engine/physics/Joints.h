#pragma once

#include "engine/core/Component.h"

#include <memory>

class btTypedConstraint;

namespace engine
{

class RigidBody;
class TypeDescription;
struct BodyProxy;

// Ties the rigid body on its object to another one. It remembers how the two stood to each other when it was created or
// when that body was set.
class Joint : public Component
{
public:
	Joint();
	~Joint() override;

	RigidBody* ConnectedBody() const { return m_ConnectedBody.Get(); }
	void SetConnectedBody(RigidBody* inBody);
	// Where the joint sits, in its own object's space.
	const Vector3& Anchor() const { return m_Anchor; }
	void SetAnchor(const Vector3& inAnchor);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	// For the physics alone. Both bodies, once they are switched on; one of them at least is moved by the physics.
	struct Pair
	{
		BodyProxy* Own;
		BodyProxy* Other;
	};
	Pair Bodies() const;
	virtual std::unique_ptr<btTypedConstraint> MakeConstraint(const Pair& inBodies) const;
	// Before every step.
	virtual void ApplySpring(const Pair&) {}

	std::unique_ptr<btTypedConstraint> Constraint; // while Bullet has one

protected:
	void HandleChanged();
	// A point of its own object as it stood in the connected one's space, unscaled.
	Vector3 ToOther(const Vector3& inOwn) const { return m_RestPosition + m_RestRotation * inOwn; }

	Ref<RigidBody> m_ConnectedBody;
	Vector3 m_Anchor;
	Vector3 m_RestPosition;
	Quaternion m_RestRotation;
};

// A limb's joint: a ball that twists about its axis and swings away from it, within limits to both sides.
class CharacterJoint final : public Joint
{
public:
	// Pulls parts that were torn apart together again faster.
	bool IsProjected() const { return m_IsProjected; }
	void SetProjected(bool inIsProjected);

	std::unique_ptr<btTypedConstraint> MakeConstraint(const Pair& inBodies) const override;

	static void Describe(TypeDescription& outType);

private:
	Vector3 m_Axis = Vector3::Right(); // in the object's space
	Vector3 m_SwingAxis = Vector3::Up();
	float m_TwistLimit = 20.0f;  // degrees
	float m_Swing1Limit = 40.0f; // about the swing axis
	float m_Swing2Limit = 40.0f; // about the one across
	bool m_IsProjected = false;
};

// A spring between the joint's place on either body. It pulls beyond the longest distance and pushes below the
// shortest.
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
