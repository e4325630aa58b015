#pragma once

#include "engine/core/Profiler.h"
#include "game/core/scene/ComponentSingleton.h"

#include <array>
#include <limits>

// Profiling: sends the clients the durations of the server's frame phases every two seconds.
class ServerRuntimeProfiler final : public Singletons::ComponentSingleton<ServerRuntimeProfiler>
{
public:
	void HandleStarted() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	// Milliseconds.
	struct Range
	{
		float Latest = 0.0f;
		float Min = std::numeric_limits<float>::max();
		float Max = std::numeric_limits<float>::lowest();
	};

	engine::Task Report();

	bool m_LogTimes = false;
	bool m_LogMinMax = false;
	bool m_ProfilerEnabled = false;

	std::array<Range, engine::Profiler::PHASE_COUNT> m_Phases; // since the last report
};
