#pragma once

#include "engine/core/Component.h"
#include "engine/tween/Tween.h"

namespace engine
{
class Graphic;
}

// What a burst of particles is in the world, the picture beside it is on the screen: it appears, grows or shrinks, and
// fades away, once or again and again. Until it is played there is nothing to see of it.
class ScreenEffect final : public engine::Component
{
public:
	// From its beginning, also while it plays.
	void Play();
	// At once.
	void Stop();
	bool IsPlaying() const { return m_Run.IsAlive(); }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDisabled() override { Stop(); }

private:
	void Show(float inPart);

	float m_Seconds = 0.5f;
	float m_StartScale = 1.0f;
	float m_EndScale = 1.3f;
	bool m_IsLooping = false;

	engine::Ref<engine::Graphic> m_Picture;
	float m_Alpha = 1.0f; // of the picture as its file has it
	engine::Tween m_Run;
};
