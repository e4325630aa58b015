/*
 * At creation, passes the described radius on to a sphere collider on the same object, if there is
 * one; later changes of the field don't reach it.
 */
#include "unused/ai/paths/LocalAvoidance.h"

#include "engine/core/Fields.h"
#include "engine/physics/Collider.h"

namespace
{

const engine::Registration<LocalAvoidance> LOCAL_AVOIDANCE("LocalAvoidance");

} // namespace

void LocalAvoidance::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Radius", &LocalAvoidance::m_Radius);
	outType.Field("m_ForceMultiplier", &LocalAvoidance::m_ForceMultiplier);
}

void LocalAvoidance::HandleCreated()
{
	if (auto* room = GetComponent<engine::SphereCollider>())
	{
		room->SetRadius(m_Radius);
	}
}
