#pragma once

#include "engine/core/Component.h"

#include <string>

// Measures how many frames are drawn in a real second, anew in each interval.
class ShowFPS final : public engine::Component
{
public:
	// With two decimals.
	std::string GetFPS() const;

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override { m_Timeleft = updateInterval; }
	void HandleUpdate() override;

private:
	float updateInterval = 0.5f; // seconds of game time

	float m_Timeleft = 0.0f;
	float m_Accumulated = 0.0f; // the rates of the interval's frames
	int m_Frames = 0;
	float m_FPS = 0.0f;
};
