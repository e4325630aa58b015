#pragma once

#include "engine/animation/Animator.h"

class ObjectStatus;

// Lets a character's animator run for a few frames after the character came back to life, though nobody sees it: it
// would stand up only once it is looked at.
class AnimatorForceUpdate final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleEnabled() override;
	void HandleDestroyed() override;

private:
	void HandleReset();
	engine::Task ForceUpdate();

	engine::Ref<engine::Animator> m_Animator;
	engine::Ref<ObjectStatus> m_ObjectStatus;
	bool m_IsRunning = false;
	engine::Animator::CullingMode m_AnimatorCullingMode = engine::Animator::CullingMode::CullPose;
};
