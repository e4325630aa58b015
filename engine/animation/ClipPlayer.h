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

// One clip of a clip player, with how it is played.
struct ClipState
{
	std::string_view Name() const;
	float Length() const; // of the clip, in seconds, whatever the speed
	float NormalizedTime() const;
	void SetNormalizedTime(float inTime);

	const AnimationClip* Clip = nullptr;
	float Speed = 1.0f; // negative plays backwards
	double Time = 0.0;  // where it is, or where it will begin
	int Layer = 0;      // higher ones go on top
	bool IsPlaying = false;
	bool IsNew = false; // no frame has shown it yet
};

// Moves the objects below its own by plain clips, for doors, lids and drills, on the server as well.
class ClipPlayer final : public Component
{
public:
	ClipPlayer();
	~ClipPlayer() override;

	void SetClips(std::shared_ptr<AnimationClips> inClips);
	// The first one is what plays when no name is given.
	std::vector<ClipState>& States() { return m_States; }
	ClipState* FindState(std::string_view inName);

	// Plays from where the state stands, in place of the other clips of its layer; one played backwards from its
	// start begins at its end. Unknown names do nothing.
	void Play();
	void Play(std::string_view inName);
	// All of them; each will begin at its start again.
	void Stop();
	bool IsPlaying() const;
	// Puts the objects where the clip has them at that moment, without playing anything.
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
	bool m_HasNewClips = false;        // which the rig has not seen
	std::vector<ClipState*> m_Playing; // in this frame, lower layers first
};

} // namespace engine
