/*
 * Switches the whole object on and off with its activation, and returns it after a set time.
 */
#include "game/core/pools/PooledSceneObject.h"

#include "engine/core/Fields.h"

namespace
{
const engine::Registration<PooledSceneObject> POOLED_SCENE_OBJECT_REGISTRATION("PooledSceneObject");
const engine::Registration<PooledSceneObject_Wrapper>
    POOLED_SCENE_OBJECT_WRAPPER_REGISTRATION("PooledSceneObject_Wrapper");
} // namespace

void PooledSceneObject::Activate()
{
	// A second call does not restart the timer.
	if (m_IsActivated)
	{
		return;
	}
	Holder().SetActive(true);
	PooledComponent::Activate();
	if (m_ReturnToPoolAfter > 0.0f)
	{
		StartTask(DeactivateAfter(m_ReturnToPoolAfter));
	}
}

void PooledSceneObject::Deactivate(bool inReturnToPool)
{
	// HandleStarted sets this flag before it calls Deactivate, so that a preloaded object is
	// hidden here.
	if (m_IsActivated)
	{
		Holder().SetActive(false);
	}
	PooledComponent::Deactivate(inReturnToPool);
}

void PooledSceneObject::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ReturnToPoolAfter", &PooledSceneObject::m_ReturnToPoolAfter);
}
