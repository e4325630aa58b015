#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <memory>

namespace engine
{

class AudioClip;

// How a voice sounds in this frame. Includes distance attenuation, mixer volume and Doppler effect.
struct VoiceSettings
{
	float Gain = 1.0f;
	float Pitch = 1.0f;
	// Direction to the source in listener space: x right, y up, z ahead. Has length 1 for a 3D sound; a 2D sound has
	// only its stereo pan in x. Between them for a blend.
	Vector3 Direction;
	// Low-pass filter: gain of the high frequencies after air absorption, 0 to 1.
	float HighFrequencyGain = 1.0f;
	// Reverb level, 0 to 1.
	float ReverbSend = 0.0f;
	bool IsLooping = false;
};

// Plays voices. A client sets one with `AudioOutput::SetDevice`; a server has none.
class AudioDevice
{
public:
	using Voice = std::uint32_t; // 0 is invalid

	virtual ~AudioDevice() = default;

	// Starts the clip at inFromSecond, after a delay. Returns 0 if no voice is free.
	virtual Voice Start(const AudioClip& inClip, const VoiceSettings& inSettings, float inFromSecond,
	                    float inDelaySeconds) = 0;
	// Called every frame for every voice. Returns false once the voice has ended, which frees it. A voice that stops
	// looping plays to the end of the clip.
	virtual bool Update(Voice inVoice, const VoiceSettings& inSettings) = 0;
	virtual void Seek(Voice inVoice, float inSecond) = 0;
	virtual void SetPaused(Voice inVoice, bool inIsPaused) = 0;
	// Also frees the voice.
	virtual void Stop(Voice inVoice) = 0;
	// For all voices, while the program is in the background.
	virtual void SetAllPaused(bool inIsPaused) = 0;
	// Polled every frame. Returns a replacement once the output device is lost, as when the sound server has ended;
	// otherwise nullptr.
	virtual std::unique_ptr<AudioDevice> FindReplacement() { return nullptr; }
};

} // namespace engine
