#pragma once

#include "engine/animation/Animator.h"

class ObjectStatus;

// Turns off animation culling for a few frames after a respawn. Unused, because animation is never culled.
class AnimatorForceUpdate final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleEnabled() override;

private:
	void HandleReset();
	engine::Task ForceUpdate();

	engine::Ref<engine::Animator> m_Animator;
	engine::Ref<ObjectStatus> m_ObjectStatus;
	bool m_IsRunning = false;
	engine::Animator::CullingMode m_AnimatorCullingMode = engine::Animator::CullingMode::CullPose;
};
