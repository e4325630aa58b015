#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

namespace engine
{
class AudioSource;
class MeshRenderer;
} // namespace engine

class BasicBrain;
class ObjectStatus;

// Holds somebody in a bubble. Nobody moves in it unless he is very heavy; when it bursts he falls.
class StasisBubble final : public engine::Component
{
public:
	void SetTarget(BasicBrain* inTarget) { m_Target = inTarget; }
	// It is as strong as new again.
	void SetDuration(float inSeconds);
	void Restart();
	// Ends now, with everything that belongs to its end.
	void Stop() { m_WantRun = false; }
	// The same, but whoever is in it stays as he is.
	void ForceStop();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	void EnvelopTarget();
	engine::Task Burst(float inAfter, int inTaskID);
	engine::Task Unfreeze(engine::Ref<BasicBrain> inTarget, float inAfter, int inTaskID);
	engine::Task WaitFor(float inSeconds, int inTaskID);
	engine::Task Flash(engine::Color inFrom, engine::Color inTo, float inSeconds);

	engine::Ref<engine::AudioSource> m_AudioSource; // its end
	engine::Ref<ObjectStatus> m_ObjectStatus;

	float m_Duration = 30.0f;
	engine::Ref<engine::MeshRenderer> m_Renderer;
	engine::Color m_OriginalColor;
	engine::Ref<BasicBrain> m_Target;
	int m_TaskID = 0;
	bool m_WantRun = false;
};
