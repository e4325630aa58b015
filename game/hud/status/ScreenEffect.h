#pragma once

#include "engine/core/Component.h"
#include "engine/tween/Tween.h"

namespace engine
{
class Graphic;
}

// HUD counterpart of a particle burst: the image on the same object appears, grows or shrinks, and fades out, once or
// in a loop. Invisible until it is played.
class ScreenEffect final : public engine::Component
{
public:
	// Starts again if it is already playing.
	void Play();
	// Hides the effect immediately.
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
	float m_Alpha = 1.0f; // original alpha of the image
	engine::Tween m_Run;
};
