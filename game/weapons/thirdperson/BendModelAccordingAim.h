#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class Animator;
}

// Aim offset: bends the upper bodies of a character's models up and down with the view direction.
class BendModelAccordingAim final : public engine::Component
{
public:
	float Pitch() const { return m_Pitch; }
	// In degrees.
	void SetPitch(float inPitch) { m_Pitch = inPitch; }

	// The first object named "Spine" in the model is bent.
	void AddTarget(engine::SceneObject& inModel);
	void RemoveTarget(const engine::SceneObject& inModel);

	void HandleLateUpdate() override;

private:
	struct TransformHolder
	{
		engine::Ref<engine::SceneObject> m_PlayerTransform;
		engine::Ref<engine::SceneObject> m_3PVSpine;
		engine::Ref<engine::SceneObject> m_3PVSpine2; // the next bone
		engine::Ref<engine::Animator> m_Animator;
	};

	std::vector<TransformHolder> m_Transforms;
	float m_Pitch = 0.0f;
};
