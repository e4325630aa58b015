/*
 * Forces an animator to animate regardless of culling for three frames, starting 0.2 seconds after
 * its ObjectStatus is reset. The culling mode read at creation is put back afterwards.
 */
#include "unused/characters/animation/AnimatorForceUpdate.h"

#include "engine/core/ComponentType.h"
#include "game/characters/health/ObjectStatus.h"

namespace
{
const engine::Registration<AnimatorForceUpdate> ANIMATOR_FORCE_UPDATE_REGISTRATION("AnimatorForceUpdate");
} // namespace

void AnimatorForceUpdate::HandleCreated()
{
	m_Animator = GetComponent<engine::Animator>();
	m_AnimatorCullingMode = m_Animator->Culling();
}

void AnimatorForceUpdate::HandleStarted()
{
	m_ObjectStatus = GetComponentInParents<ObjectStatus>();
	if (m_ObjectStatus)
	{
		m_ObjectStatus->OnReset.Add(this, &AnimatorForceUpdate::HandleReset);
	}
}

void AnimatorForceUpdate::HandleEnabled()
{
	// Restores the mode if the object was disabled during a forced update.
	m_Animator->SetCulling(m_AnimatorCullingMode);
	// An update that was cut short would otherwise leave the flag set and block all later ones.
	m_IsRunning = false;
}

void AnimatorForceUpdate::HandleReset()
{
	if (Holder().IsActive())
	{
		StartTask(ForceUpdate());
	}
}

engine::Task AnimatorForceUpdate::ForceUpdate()
{
	// Another reset during the delay or the three frames starts no second update.
	if (m_IsRunning)
	{
		co_return;
	}
	m_IsRunning = true;
	co_await engine::Seconds(0.2);
	m_Animator->SetCulling(engine::Animator::CullingMode::AlwaysAnimate);
	for (int i = 0; i < 3; ++i)
	{
		co_await engine::NextFrame();
	}
	m_Animator->SetCulling(m_AnimatorCullingMode);
	m_IsRunning = false;
}
