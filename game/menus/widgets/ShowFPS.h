#pragma once

#include "engine/core/Component.h"

#include <string>

// Measures the frame rate in real time, averaged over each interval.
class ShowFPS final : public engine::Component
{
public:
	// Returns the frame rate with two decimals.
	std::string GetFPS() const;

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override { m_Timeleft = updateInterval; }
	void HandleUpdate() override;

private:
	float updateInterval = 0.5f; // seconds of game time

	float m_Timeleft = 0.0f;
	float m_Accumulated = 0.0f; // sum of the frames' rates in the interval
	int m_Frames = 0;
	float m_FPS = 0.0f;
};
