#pragma once

namespace engine
{

class AudioClip;
class AudioSource;

// Why a sound begins or ends.
enum class SoundCause
{
	Played,
	Woke, // started by PlaysOnWake
	// --- Played to the end ---
	HeardOut,
	// --- Cut off ---
	Replaced, // by another clip, or restarted
	Stopped,
	SwitchedOff, // its source was disabled
	SourceGone,
	NoVoice // the device has no free voice, or a louder sound has taken it
};

// Start or end of a sound, for logs and tests.
struct SoundEvent
{
	const AudioClip& Clip;
	const AudioSource* Source = nullptr; // nullptr for PlayAtPoint and destroyed sources
	SoundCause Cause = SoundCause::Played;
	float Seconds = 0.0f;   // since it began
	float Left = 0.0f;      // remaining seconds; 0 for loops
	float Gain = 1.0f;      // at its start, as the listener hears it
	float Pitch = 1.0f;     // at its start
	float Distance = -1.0f; // from the listener at its start; negative: 2D

	bool IsBeginning() const { return Cause == SoundCause::Played || Cause == SoundCause::Woke; }
	// Missing the last moments of a sound does not count.
	bool IsCutOff() const { return !IsBeginning() && Cause != SoundCause::HeardOut && Left > 0.05f; }
};

} // namespace engine
