/*
 * Shifts an object 500 units up in world space, then takes back that shift as measured in local
 * space, so movement made in between is kept.
 */
#include "game/menus/loadouts/turntable/ScopedHide.h"

#include "engine/animation/Animator.h"

ScopedHide::ScopedHide(engine::Ref<engine::SceneObject> outObject) : m_Object(std::move(outObject))
{
	constexpr engine::Vector3 OUT_OF_VIEW{0.0f, 500.0f, 0.0f};
	if (m_Object)
	{
		const engine::Vector3 place = m_Object->LocalPosition();
		m_Object->SetPosition(m_Object->Position() + OUT_OF_VIEW);
		m_Offset = m_Object->LocalPosition() - place;
	}
}

ScopedHide::~ScopedHide()
{
	if (!m_Object)
	{
		return;
	}
	m_Object->SetLocalPosition(m_Object->LocalPosition() - m_Offset);
	for (engine::Animator* animator : m_Object->GetComponentsInChildren<engine::Animator>())
	{
		// Zero counts as no transition, and that animator is left alone.
		if (const int pose = animator->NextState(0).FullPathHash; pose != 0)
		{
			animator->Play(pose);
		}
	}
}
