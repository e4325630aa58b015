#pragma once

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"

#include <memory>

namespace engine
{

class AudioClip;
struct AudioMixerGroup;
class AudioDevice;
class AudioSource;
struct SoundEvent;
enum class SoundCause;

// Plays the audio sources on the audio device: virtual voices, voice stealing, distance attenuation, Doppler effect,
// air absorption and reverb. Without a device, as on servers, it tracks no sounds.
class AudioOutput
{
public:
	// Call it before the first scene; nullptr removes the device.
	static void SetDevice(std::unique_ptr<AudioDevice> inDevice);

	// Raised when a sound starts or ends. Never without a device.
	static inline Event<const SoundEvent&> OnPlayback;

	// Called by Frame, at the end of each frame.
	static void Update();

private:
	friend class AudioSource;

	struct PlayRequest
	{
		std::shared_ptr<AudioClip> Clip = {};
		AudioSource* Source = nullptr; // nullptr for PlayAtPoint
		bool IsOneShot = false;
		Vector3 Point = {};
		float Volume = 1.0f;
		float Pitch = 1.0f;
		std::shared_ptr<AudioMixerGroup> Group = {}; // for PlayAtPoint only
		double FromSecond = 0.0;
		double Delay = 0.0;
	};
	static void Start(const PlayRequest& inRequest);
	static void Stop(const AudioSource& inSource, bool inWithOneShots, SoundCause inCause);
	static void Seek(const AudioSource& inSource, double inSecond);
	static void SetPaused(const AudioSource& inSource, bool inIsPaused);
	// Switches to a replacement device. Sounds go on from where they are.
	static void HandOver(std::unique_ptr<AudioDevice> inSuccessor);
	// Plays the source at the end of this frame if it is still enabled and set to play on waking.
	static void WakeLater(AudioSource& inSource);
};

} // namespace engine
