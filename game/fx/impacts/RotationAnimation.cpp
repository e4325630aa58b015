#include "game/fx/impacts/RotationAnimation.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"

namespace
{
const engine::Registration<RotationAnimation> ROTATION_ANIMATION_REGISTRATION("RotationAnimation");
} // namespace

void RotationAnimation::HandleUpdate()
{
	const engine::Quaternion step =
	    engine::Quaternion::FromAxis(m_RotationSpeed * engine::Time::Delta(), m_RotationAxis);
	Holder().SetLocalRotation(Holder().LocalRotation() * step);
}

void RotationAnimation::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RotationSpeed", &RotationAnimation::m_RotationSpeed);
	outType.Field("m_RotationAxis", &RotationAnimation::m_RotationAxis);
}
