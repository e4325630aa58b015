#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <array>
#include <memory>

namespace engine
{
class AudioSource;
class Material;
} // namespace engine

class BasicBrain;
class ObjectStatus;

// Freezes a character in a bubble. Heavy characters can still move. When the bubble bursts, the frozen character falls
// as a ragdoll.
class StasisBubble final : public engine::Component
{
public:
	void SetTarget(BasicBrain* inTarget) { m_Target = inTarget; }
	// Also restores the bubble's health.
	void SetDuration(float inSeconds);
	void Restart();
	// Bursts the bubble now, with all effects.
	void Stop() { m_WantRun = false; }
	// Like `Stop`, but the target stays frozen.
	void ForceStop();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	void EnvelopTarget();
	engine::Task Burst(float inAfter, int inTaskID);
	engine::Task Unfreeze(engine::Ref<BasicBrain> inTarget, float inAfter, int inTaskID);
	engine::Task WaitFor(float inSeconds, int inTaskID);
	using Colors = std::array<engine::Color, 2>;

	engine::Task Flash(Colors inFrom, Colors inTo, float inSeconds);

	engine::Ref<engine::AudioSource> m_AudioSource; // played when the bubble bursts
	engine::Ref<ObjectStatus> m_ObjectStatus;

	float m_Duration = 30.0f;
	std::shared_ptr<engine::Material> m_Material; // nullptr without rendering
	Colors m_OriginalColors{};
	engine::Ref<BasicBrain> m_Target;
	int m_TaskID = 0;
	bool m_WantRun = false;
};
