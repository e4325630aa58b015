#pragma once

#include "engine/core/Component.h"

// How long a view of a preview scene runs before its screenshot is taken.
class ScreenshotDelay final : public engine::Component
{
public:
	float Seconds() const { return m_Seconds; }
	void SetSeconds(float inSeconds) { m_Seconds = inSeconds; }

	static void Describe(engine::TypeDescription& outType);

private:
	float m_Seconds = 0.1f;
};
