/*
 * Sums each frame's rate and publishes the mean when the countdown of updateInterval runs out.
 */
#include "game/menus/widgets/ShowFPS.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"

#include <cstdio>

namespace
{
const engine::Registration<ShowFPS> SHOW_FPS_REGISTRATION("ShowFPS");
} // namespace

void ShowFPS::Describe(engine::TypeDescription& outType)
{
	outType.Field("updateInterval", &ShowFPS::updateInterval);
}

std::string ShowFPS::GetFPS() const
{
	char text[32];
	std::snprintf(text, sizeof(text), "%.2f", static_cast<double>(m_FPS));
	return text;
}

void ShowFPS::HandleUpdate()
{
	const float delta = engine::Time::Delta();
	if (delta <= 0.0f)
	{
		return; // game time is paused
	}
	m_Timeleft -= delta;
	// Delta is scaled game time, so multiplying by the scale gives the real rate: at scale 0.5 and
	// delta 1/120, 0.5 * 120 = 60.
	m_Accumulated += engine::Time::Scale() / delta;
	++m_Frames;
	if (m_Timeleft <= 0.0f)
	{
		m_FPS = m_Accumulated / static_cast<float>(m_Frames);
		m_Timeleft = updateInterval;
		m_Accumulated = 0.0f;
		m_Frames = 0;
	}
}
