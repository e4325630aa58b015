#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

namespace engine
{
class Image;
}

// Full-screen colour overlay for fades, for example between two levels. The static functions create one if the scene
// has none. It is disabled while it is fully transparent.
class ScreenFader final : public engine::Component
{
public:
	// Fades from the current colour to transparent.
	static void FadeIn(float inTime);
	static void FadeToBlack(float inTime) { FadeOutToColor({0.0f, 0.0f, 0.0f, 1.0f}, inTime); }
	// Replaces a running fade, and starts from its current colour.
	static void FadeOutToColor(const engine::Color& inColor, float inTime);
	static ScreenFader& CheckInstance();

	void StartFade(const engine::Color& inTarget, float inTime);
	void SetScreenOverlayColor(const engine::Color& inColor);

	void HandleCreated() override;
	void HandleStarted() override;
	void HandleEnabled() override;
	void HandleLateUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	static void FadeToWhite(float inTime) { FadeOutToColor({1.0f, 1.0f, 1.0f, 1.0f}, inTime); }
	static engine::Color GetActualColor() { return CheckInstance().m_CurrentScreenOverlayColor; }
	static engine::Color GetTargetColor() { return CheckInstance().m_TargetColor; }
	void StartFadeFrom(const engine::Color& inFrom, const engine::Color& inTarget, float inTime);

private:
	engine::Task StartLater();

	static inline engine::Ref<ScreenFader> m_THIS;

	int m_FadeGUIDepth = 0; // lower values are in front
	engine::Color m_StartingColor{0.0f, 0.0f, 0.0f, 0.0f};
	engine::Color m_TargetColor{0.0f, 0.0f, 0.0f, 1.0f};
	float m_FadeDuration = 2.0f;
	bool m_AutoStart = false;

	engine::Color m_CurrentScreenOverlayColor;
	engine::Color m_DeltaColor{0.0f, 0.0f, 0.0f, 0.0f}; // change per second
	float m_SecondsLeft = 0.0f;
	engine::Ref<engine::Image> m_Overlay;
};
