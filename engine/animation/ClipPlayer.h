#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <string_view>
#include <vector>

namespace engine
{

struct AnimationClip;
struct AnimationClips;
class Rig;

// A clip of a clip player and its playback state.
struct ClipState
{
	std::string_view Name() const;
	float Length() const; // in seconds, at normal speed
	float NormalizedTime() const;
	void SetNormalizedTime(float inTime);

	const AnimationClip* Clip = nullptr;
	float Speed = 1.0f; // negative plays backwards
	double Time = 0.0;  // current position or next start, in seconds
	int Layer = 0;      // higher layers override lower ones
	bool IsPlaying = false;
	bool IsNew = false; // started, but not shown yet
};

// Plays animation clips on the objects below its own, without a state machine: for doors, lids and drills. Runs on the
// server as well.
class ClipPlayer final : public Component
{
public:
	ClipPlayer();
	~ClipPlayer() override;

	void SetClips(std::shared_ptr<AnimationClips> inClips);
	// `Play()` and `Sample()` use the first one.
	std::vector<ClipState>& States() { return m_States; }
	ClipState* FindState(std::string_view inName);

	// Plays from the state's current time and stops the other clips of its layer. A clip at its start with a negative
	// speed begins at its end. Unknown names are ignored.
	void Play();
	void Play(std::string_view inName);
	// Stops and rewinds all clips.
	void Stop();
	bool IsPlaying() const;
	// Applies the clip's pose at that time, without playing it.
	void Sample(float inSeconds);
	void Sample(std::string_view inName, float inSeconds);

	bool PlaysOnWake() const { return m_PlaysOnWake; }
	void SetPlaysOnWake(bool inPlays) { m_PlaysOnWake = inPlays; }

	void HandleEnabled() override;
	void HandleAnimation() override;

	static void Describe(TypeDescription& outType);

private:
	Rig& GetRig();
	void Play(ClipState& outState);
	void Step();

	std::shared_ptr<AnimationClips> m_Clips;
	std::vector<ClipState> m_States;
	bool m_PlaysOnWake = true;
	bool m_WaitsForWake = false;
	std::unique_ptr<Rig> m_Rig;
	bool m_HasNewClips = false;        // not passed to the rig yet
	std::vector<ClipState*> m_Playing; // in this frame, lowest layer first
};

} // namespace engine
