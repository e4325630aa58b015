#pragma once

namespace engine
{

class AudioClip;
class AudioSource;

// Why a sound begins or ends.
enum class SoundCause
{
	Played,
	Woke, // its source plays on waking
	// --- The end ---
	HeardOut,
	// --- Cut off ---
	Replaced, // by another clip, or by the same one from its beginning
	Stopped,
	SwitchedOff, // its source was
	SourceGone,
	NoVoice // never heard: too much sounds already
};

// What changes of all that is heard, for who writes it down.
struct SoundEvent
{
	const AudioClip& Clip;
	const AudioSource* Source = nullptr; // none for a sound at a point, and for one whose source is gone
	SoundCause Cause = SoundCause::Played;
	float Seconds = 0.0f;   // since it began
	float Left = 0.0f;      // that it would have gone on; none of a loop, which has no end
	float Gain = 1.0f;      // when it began, for the listener
	float Pitch = 1.0f;     // likewise
	float Distance = -1.0f; // from the listener, likewise; below 0 for what is everywhere

	bool IsBeginning() const { return Cause == SoundCause::Played || Cause == SoundCause::Woke; }
	// Nobody misses its very end.
	bool IsCutOff() const { return !IsBeginning() && Cause != SoundCause::HeardOut && Left > 0.05f; }
};

} // namespace engine
