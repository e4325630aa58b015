#pragma once

#include "game/core/scene/ComponentSingleton.h"

#include <limits>

// Measures the server's frame pacing: real time between frames, and physics steps before each. Sends the values to the
// clients every two seconds, and logs them if enabled.
class ServerRuntimeDiagnostics final : public Singletons::ComponentSingleton<ServerRuntimeDiagnostics>
{
public:
	static constexpr double NormalUpdateDeltaTimeMS = 33.3;
	static constexpr double NormalFixedUpdateDeltaTimeMS = 16.66;
	static constexpr double AbnormalDeltaTimeMultiplier = 1.2;
	static constexpr double AbnormalUpdateDeltaTimeMS = NormalUpdateDeltaTimeMS * AbnormalDeltaTimeMultiplier;
	static constexpr double AbnormalFixedUpdateDeltaTimeMS = NormalFixedUpdateDeltaTimeMS * AbnormalDeltaTimeMultiplier;
	static constexpr int LoggingModulo = 60;

	void HandleStarted() override;
	void HandlePhysicsStep() override;
	void HandleUpdate() override;
	void HandleLateUpdate() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Not needed, because every physics step has the same length.
	void CheckFixedUpdateDt(double inSeconds);

private:
	// Seconds since the last report.
	struct Window
	{
		double Sum = 0.0;
		int Count = 0;
		float Min = std::numeric_limits<float>::max();
		float Max = std::numeric_limits<float>::lowest();

		void Add(double inSeconds);
		double Average() const { return Sum / Count; }
	};

	engine::Task Report();
	void AddFixedSteps(double inFrameSeconds);
	void LogAbnormalStepCount();
	void LogAbnormalDt(const char* inWhat, double inSeconds, double inLimitMS, double& outLastLogging) const;
	void LogTimes(const char* inWhat, double inSince) const;

	bool m_EnableLogging = false;
	bool m_LogAbnormalities = false;
	bool m_EnableTimeLogging = false;
	float m_AbnormalDtLoggingInterval = 10.0f;
	float m_AbnormalCounterLoggingInterval = 10.0f;

	int m_FixedUpdateCounter = 0;
	int m_UpdateCounter = 0;
	int m_FixedBeforeUpdateCounter = 0;
	int m_LastFixedBeforeUpdateCounter = 0;
	Window m_FixedUpdates;
	Window m_Updates;

	// Real seconds.
	double m_StartTimestamp = 0.0;
	double m_FixedUpdateTimestamp = 0.0;
	double m_UpdateTimestamp = 0.0;
	// Game time; 0: not yet.
	double m_LastUpdateAbnormalLogging = 0.0;
	double m_LastFixedUpdateAbnormalLogging = 0.0;
	double m_LastCounterAbnormalLogging = 0.0;
};
