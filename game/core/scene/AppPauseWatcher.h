#pragma once

#include "engine/core/Component.h"

#include <cstdint>

// Knows how long the program was in the background: after too long there, a match has gone on without its player. One
// lives for the whole process.
class AppPauseWatcher final : public engine::Component
{
public:
	// Milliseconds of the latest pause. Whoever has dealt with it sets it back to 0.
	static std::int64_t PassedTime;

	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

private:
	void HandlePaused(bool inIsPaused);

	double m_PausedTime = 0.0; // 0 until the first pause
};
