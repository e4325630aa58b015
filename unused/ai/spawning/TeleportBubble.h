#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"
#include "engine/tween/Tween.h"

#include <array>

namespace engine
{
class AudioSource;
class Material;
class ParticleSystem;
} // namespace engine

class ElectricEffectArea;

// Effect for arriving enemies: a glowing bubble that grows, hums and throws sparks while enabled. Bursts if only the
// component is disabled.
class TeleportBubble final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void StopEverything();
	void SetColors(const std::array<engine::Color, 3>& inColors);
	void Fade(float inShare);
	engine::Task ShowArcs(int inTaskID);
	engine::Task HideBubble(int inTaskID);

	engine::Ref<engine::SceneObject> m_BubbleTransform;
	engine::Ref<engine::ParticleSystem> m_ParticleSystem;
	engine::Ref<engine::AudioSource> m_AudioSourceLoop;
	engine::Ref<engine::AudioSource> m_AudioSourceShot;
	engine::Ref<ElectricEffectArea> m_ElectricEffectArea;

	engine::Vector3 m_OriginalScale;
	std::shared_ptr<engine::Material> m_BubbleMaterial; // null without rendering
	std::array<engine::Color, 3> m_OriginalColors{};
	engine::Tween m_ScaleTween;
	engine::Tween m_AudioTween;
	engine::Tween m_ColorTween;
	int m_TaskID = 0;
};
