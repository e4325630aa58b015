#pragma once

#include "game/core/scene/Singleton.h"

#include <functional>
#include <string>

class JsonMembers;

// Settings received from the tuning service.
struct TunableSettings
{
	int VideoQuality = 1;

	void Members(JsonMembers& ioMembers);
};

// Remote configuration: lets a service choose the video quality. Disabled in this build, so that the settings choose it
// themselves.
class RemoteTuningManager final : public Singleton<RemoteTuningManager>
{
public:
	using OnInit = std::function<void(int inVideoQuality)>;

	static constexpr bool _remoteTuningEnabled = false;

	static bool IsRemoteTuningOn();
	static void SetIsRemoteTuningOn(bool inIsOn);

	// One request at a time: a new callback replaces the previous one.
	void InitRemoteTuning(OnInit inInitCallback);
	// Records frame times, for at most two minutes.
	static void StartTimedSnapshot(std::int64_t inSeconds);
	// Records the first round.
	void GameModePropertyChanged(const std::string& inPropertyName);

private:
	void TakeSettings(const std::string& inSettings, bool inIsBaseline);
	void ReportQuality();

	int VideoQuality = 1;
	OnInit _onInit;
	bool m_HasSeenRound = false;

	static inline bool _isInitialized = false;
};
