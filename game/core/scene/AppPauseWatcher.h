#pragma once

#include "engine/core/Component.h"

#include <cstdint>

// Measures how long the program was in the background: after too long a pause, a match has gone on without its player.
// Also shuts the network down when it is enabled or destroyed. Exists once, for the whole process.
class AppPauseWatcher final : public engine::Component
{
public:
	// Length of the latest pause in milliseconds. Reset it to 0 once it is handled.
	static std::int64_t PassedTime;

	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleDestroyed() override;

private:
	void HandlePaused(bool inIsPaused);

	double m_PausedTime = 0.0; // 0 until the first pause
};
