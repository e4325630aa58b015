#include "game/menus/loadouts/turntable/ScopedHide.h"

#include "engine/animation/Animator.h"

ScopedHide::~ScopedHide()
{
	Move(-HEIGHT);
	if (!m_Object)
	{
		return;
	}
	for (engine::Animator* animator : m_Object->GetComponentsInChildren<engine::Animator>())
	{
		if (const int pose = animator->NextState(0).FullPathHash; pose != 0)
		{
			animator->Play(pose);
		}
	}
}
