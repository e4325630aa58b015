#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class Label;
}

class NetServerProfilerEventListener;
class NetServerStatusEventListener;
class ShowFPS;

// Debug overlay for developers: frame rate, ping, traffic and the server's frame times.
class MetricsHUD final : public engine::Component
{
public:
	static constexpr float NoUpdateTimeout = 3.0f; // seconds until the server's statistics are outdated

	static inline float CommandDiff = 0.0f; // age in seconds of the last confirmed command

	// Shows the server's statistics. Values out of range are red.
	void SetServerStatus();
	bool HasServerStatusBeenUpdatedLately() const;
	bool HasServerProfileStatusBeenUpdatedLately() const;

	static void ColorForMax(engine::Label* outText, int inValue, int inMax, const std::string& inPrefix,
	                        const std::string& inSuffix, int inMin);
	static void ColorForMax(engine::Label* outText, float inValue, float inMax, const std::string& inPrefix,
	                        const std::string& inSuffix, float inMin);
	static void HideLabel(engine::Label* outText);
	void HideServerStatusLabels();
	void HideServerProfilerLabels();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override { StartTask(ShowRows()); }
	void HandlePhysicsStep() override;

private:
	engine::Task ShowRows();
	void ShowConnection(const std::string& inFps);

	engine::Ref<engine::Label> m_Row1Text;
	engine::Ref<engine::Label> m_Row2Text;
	// All are optional.
	engine::Ref<engine::Label> m_FixedMin;
	engine::Ref<engine::Label> m_FixedMax;
	engine::Ref<engine::Label> m_FixedBeforeUpdate;
	engine::Ref<engine::Label> m_UpdateMin;
	engine::Ref<engine::Label> m_UpdateMax;
	engine::Ref<engine::Label> m_UpdateAverage;
	engine::Ref<engine::Label> m_UpdateProfilerMin;
	engine::Ref<engine::Label> m_UpdateProfilerMax;
	engine::Ref<engine::Label> m_FixedUpdateProfilerMin;
	engine::Ref<engine::Label> m_FixedUpdateProfilerMax;
	engine::Ref<engine::Label> m_LateUpdateProfilerMin;
	engine::Ref<engine::Label> m_LateUpdateProfilerMax;
	engine::Ref<engine::Label> m_CameraUpdateProfilerMin;
	engine::Ref<engine::Label> m_CameraUpdateProfilerMax;

	engine::Ref<ShowFPS> m_FPS;
	engine::Ref<NetServerStatusEventListener> m_ServerStatus;
	engine::Ref<NetServerProfilerEventListener> m_ServerProfiler;
	float m_ServerPingNetwork = 0.0f; // maximum since the row was last updated
	float m_CommandPing = 0.0f;       // maximum so far
};
