#include "engine/physics/Joints.h"

#include "engine/core/Fields.h"
#include "engine/physics/RigidBody.h"

namespace engine
{

namespace
{

const Registration<CharacterJoint> CHARACTER_JOINT("CharacterJoint");
const Registration<SpringJoint> SPRING_JOINT("SpringJoint");

} // namespace

struct JointPlace
{
};

Joint::Joint() = default;
Joint::~Joint() = default;

void Joint::HandleEnabled()
{
}

void Joint::HandleDisabled()
{
}

void Joint::SetConnectedBody(RigidBody* inBody)
{
	m_ConnectedBody = inBody;
}

void Joint::SetAnchor(const Vector3& inAnchor)
{
	m_Anchor = inAnchor;
}

void CharacterJoint::SetProjected(bool inIsProjected)
{
	m_IsProjected = inIsProjected;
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

void SpringJoint::Describe(TypeDescription& outType)
{
	outType.Field("ConnectedBody", &SpringJoint::m_ConnectedBody);
	outType.Field("Anchor", &SpringJoint::m_Anchor);
	outType.Field("Spring", &SpringJoint::m_Spring);
	outType.Field("Damper", &SpringJoint::m_Damper);
	outType.Field("MinDistance", &SpringJoint::m_MinDistance);
	outType.Field("MaxDistance", &SpringJoint::m_MaxDistance);
}

} // namespace engine
