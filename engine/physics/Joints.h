#pragma once

#include "engine/core/Component.h"

#include <memory>

namespace engine
{

class RigidBody;
class TypeDescription;
struct JointPlace;

// Ties the rigid body on its object to another one, or to the world when none is set.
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

	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	friend class PhysicsWorld;

	Ref<RigidBody> m_ConnectedBody;
	Vector3 m_Anchor;

	std::unique_ptr<JointPlace> m_Place; // while it is switched on
};

// A limb's joint: a ball that turns about its axis and swings away from it within limits. The pose in which it is
// switched on is its middle.
class CharacterJoint final : public Joint
{
public:
	// Pulls parts that were torn apart together again at once.
	bool IsProjected() const { return m_IsProjected; }
	void SetProjected(bool inIsProjected);

	static void Describe(TypeDescription& outType);

private:
	friend class PhysicsWorld;

	Vector3 m_Axis = Vector3::Right(); // of the twist, in the object's space
	Vector3 m_SwingAxis = Vector3::Up();
	float m_TwistLimit = 20.0f; // degrees to both sides
	float m_Swing1Limit = 40.0f;
	float m_Swing2Limit = 40.0f;
	bool m_IsProjected = false;
};

// A spring between the two anchors that pulls beyond the longest and pushes below the shortest length.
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

	static void Describe(TypeDescription& outType);

private:
	float m_Spring = 10.0f;
	float m_Damper = 0.2f;
	float m_MinDistance = 0.0f;
	float m_MaxDistance = 0.0f;
};

} // namespace engine
