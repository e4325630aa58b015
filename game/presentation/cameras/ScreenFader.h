#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

namespace engine
{
class Image;
}

// Lays one colour over the whole screen and fades it, as between two levels. Without one in the scene the calls make
// their own. While nothing of it is seen it is switched off.
class ScreenFader final : public engine::Component
{
public:
	// From what is seen to nothing.
	static void FadeIn(float inTime);
	static void FadeToBlack(float inTime) { FadeOutToColor({0.0f, 0.0f, 0.0f, 1.0f}, inTime); }
	static void FadeToWhite(float inTime) { FadeOutToColor({1.0f, 1.0f, 1.0f, 1.0f}, inTime); }
	// A running fade turns to the new colour from where it is.
	static void FadeOutToColor(const engine::Color& inColor, float inTime);
	static engine::Color GetActualColor() { return CheckInstance().m_CurrentScreenOverlayColor; }
	static engine::Color GetTargetColor() { return CheckInstance().m_TargetColor; }
	static ScreenFader& CheckInstance();

	void StartFade(const engine::Color& inTarget, float inTime);
	void StartFadeFrom(const engine::Color& inFrom, const engine::Color& inTarget, float inTime);
	void SetScreenOverlayColor(const engine::Color& inColor);

	void HandleCreated() override;
	void HandleStarted() override;
	void HandleEnabled() override;
	void HandleLateUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task StartLater();

	static inline engine::Ref<ScreenFader> m_THIS;

	int m_FadeGUIDepth = 0; // lower ones lie over higher ones
	engine::Color m_StartingColor{0.0f, 0.0f, 0.0f, 0.0f};
	engine::Color m_TargetColor{0.0f, 0.0f, 0.0f, 1.0f};
	float m_FadeDuration = 2.0f;
	bool m_AutoStart = false;

	engine::Color m_CurrentScreenOverlayColor;
	engine::Color m_DeltaColor{0.0f, 0.0f, 0.0f, 0.0f}; // a second
	float m_SecondsLeft = 0.0f;
	engine::Ref<engine::Image> m_Overlay;
};
