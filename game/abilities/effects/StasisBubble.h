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
	using Colors = std::array<engine::Color, 2>;

	engine::Task Flash(Colors inFrom, Colors inTo, float inSeconds);

	engine::Ref<engine::AudioSource> m_AudioSource; // its end
	engine::Ref<ObjectStatus> m_ObjectStatus;

	float m_Duration = 30.0f;
	std::shared_ptr<engine::Material> m_Material; // none where nothing is drawn
	Colors m_OriginalColors{};
	engine::Ref<BasicBrain> m_Target;
	int m_TaskID = 0;
	bool m_WantRun = false;
};
