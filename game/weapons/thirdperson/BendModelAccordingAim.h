#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{
class Animator;
}

// Bends the upper bodies of a character's models up and down with his look.
class BendModelAccordingAim final : public engine::Component
{
public:
	float Pitch() const { return m_Pitch; }
	// In degrees.
	void SetPitch(float inPitch) { m_Pitch = inPitch; }

	// Its spine is the first object of that name.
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
