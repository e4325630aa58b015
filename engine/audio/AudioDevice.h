#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <memory>

namespace engine
{

class AudioClip;

// How one voice sounds right now. Distance, mixer and Doppler are worked in already.
struct VoiceSettings
{
	float Gain = 1.0f;
	float Pitch = 1.0f;
	// Where it comes from, seen by the listener: x to the right, y up, z ahead. Of length 1 for a sound in space, 0 for
	// one that is everywhere, and between them for a blend.
	Vector3 Direction;
	// The share of its high tones that the air has left.
	float HighFrequencyGain = 1.0f;
	// How much of it the surroundings give back, 0 to 1.
	float ReverbSend = 0.0f;
	bool IsLooping = false;
};

// What makes sound. A client plugs one in with `AudioOutput::SetDevice`; a server has none.
class AudioDevice
{
public:
	using Voice = std::uint32_t; // 0 is none

	virtual ~AudioDevice() = default;

	// Starts the clip that many seconds from now, from that second of it on. None when no voice is free.
	virtual Voice Start(const AudioClip& inClip, const VoiceSettings& inSettings, float inFromSecond,
	                    float inDelaySeconds) = 0;
	// Called every frame for every voice that was started. False once it has played to its end, which frees it. One
	// that stops looping plays to the end of its pass.
	virtual bool Update(Voice inVoice, const VoiceSettings& inSettings) = 0;
	virtual void Seek(Voice inVoice, float inSecond) = 0;
	virtual void SetPaused(Voice inVoice, bool inIsPaused) = 0;
	// Frees it.
	virtual void Stop(Voice inVoice) = 0;
	// Everything at once, while the program is in the background.
	virtual void SetAllPaused(bool inIsPaused) = 0;
	// Takes its place once nobody can hear it any more, as when the sound server has ended. Asked every frame, and none
	// while all is well.
	virtual std::unique_ptr<AudioDevice> FindReplacement() { return nullptr; }
};

} // namespace engine
