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

// The way from the sources to the sound device. Without a device nothing is kept and nothing is worked out.
class AudioOutput
{
public:
	// Before the first scene; none takes it away.
	static void SetDevice(std::unique_ptr<AudioDevice> inDevice);

	// Nothing is heard, and nothing told, without a device.
	static inline Event<const SoundEvent&> OnPlayback;

	// For the frame alone, at its end.
	static void Update();

private:
	friend class AudioSource;

	struct PlayRequest
	{
		std::shared_ptr<AudioClip> Clip = {};
		AudioSource* Source = nullptr; // none for a sound at a point
		bool IsOneShot = false;
		Vector3 Point = {};
		float Volume = 1.0f;
		std::shared_ptr<AudioMixerGroup> Group = {}; // of a sound at a point
		double FromSecond = 0.0;
		double Delay = 0.0;
	};
	static void Start(const PlayRequest& inRequest);
	static void Stop(const AudioSource& inSource, bool inWithOneShots, SoundCause inCause);
	static void Seek(const AudioSource& inSource, double inSecond);
	static void SetPaused(const AudioSource& inSource, bool inIsPaused);
	// What plays goes on there from where it is.
	static void HandOver(std::unique_ptr<AudioDevice> inSuccessor);
	// Starts it at the end of this frame, if it still plays on waking then.
	static void WakeLater(AudioSource& inSource);
};

} // namespace engine
