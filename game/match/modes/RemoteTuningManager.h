#pragma once

#include "game/core/scene/Singleton.h"

#include <functional>
#include <string>

class JsonMembers;

// What the tuning service says.
struct TunableSettings
{
	int VideoQuality = 1;

	void Members(JsonMembers& ioMembers);
};

// Lets a service choose the video quality. Switched off for this build, so that the settings stay with their own
// choice.
class RemoteTuningManager final : public Singleton<RemoteTuningManager>
{
public:
	using OnInit = std::function<void(int inVideoQuality)>;

	static constexpr bool _remoteTuningEnabled = false;

	static bool IsRemoteTuningOn();
	static void SetIsRemoteTuningOn(bool inIsOn);

	// One at a time: a second request takes the place of the first.
	void InitRemoteTuning(OnInit inInitCallback);
	// Of the frames' times; at most two minutes.
	static void StartTimedSnapshot(std::int64_t inSeconds);
	// The first round is the one that is looked at.
	void GameModePropertyChanged(const std::string& inPropertyName);

private:
	void TakeSettings(const std::string& inSettings, bool inIsBaseline);
	void TellQuality();

	int VideoQuality = 1;
	OnInit _onInit;
	bool m_HasSeenRound = false;

	static inline bool _isInitialized = false;
};
