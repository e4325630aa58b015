#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Curve.h"
#include "engine/maths/Vector.h"

#include <memory>
#include <optional>

namespace engine
{

class AudioClip;
struct AudioMixerGroup;
enum class SoundCause;

// Distance attenuation.
enum class AudioRolloff
{
	Logarithmic, // half as loud at twice the minimum distance
	Linear,      // down to silence at the maximum distance
	Custom
};

// Positional audio (3D sound): plays sounds from its object's position. What plays, and how far it is, depends on the
// audio clock alone, so it is the same on a server, which has no audio device.
class AudioSource final : public Component
{
public:
	// Unscaled time in seconds, constant within a frame.
	static double ClockNow();
	// Plays a clip once at a point in space, without a source. Ignores nullptr.
	static void PlayAtPoint(const std::shared_ptr<AudioClip>& inClip, const Vector3& inPosition, float inVolume = 1.0f,
	                        const std::shared_ptr<AudioMixerGroup>& inGroup = nullptr);

	const std::shared_ptr<AudioClip>& Clip() const { return m_Clip; }
	// A different clip stops the current one.
	void SetClip(std::shared_ptr<AudioClip> inClip);

	// Plays from the start, or from the position that SetPlaybackTime has set while nothing played.
	void Play() { PlayScheduled(ClockNow()); }
	// Plays the clip at a time of the audio clock.
	void PlayScheduled(double inClockTime);
	// Plays another sound on top of the current ones, until it ends or `Stop` is called. `inPitch` multiplies the
	// source's.
	void PlayOneShot(const std::shared_ptr<AudioClip>& inClip, float inVolume = 1.0f, float inPitch = 1.0f);
	void Stop();
	void Pause();
	void Resume();
	// True during one-shots, which Pause() does not stop, and before a scheduled start. Otherwise false while paused.
	bool IsPlaying() const;

	// Seconds into the clip; 0 once it has ended.
	float PlaybackTime() const;
	void SetPlaybackTime(float inSeconds);

	bool IsLooping() const { return m_IsLooping; }
	// When switched off, the clip plays to its end.
	void SetLooping(bool inIsLooping);
	float Pitch() const { return m_Pitch; }
	void SetPitch(float inPitch);
	float Volume() const { return m_Volume; }
	void SetVolume(float inVolume) { m_Volume = inVolume; }

	// 0: 2D, 1: 3D.
	float SpatialBlend() const { return m_SpatialBlend; }
	void SetSpatialBlend(float inBlend) { m_SpatialBlend = inBlend; }
	// -1 left to 1 right. Fades out with the spatial blend.
	float StereoPan() const { return m_StereoPan; }
	void SetStereoPan(float inPan) { m_StereoPan = inPan; }
	float MinDistance() const { return m_MinDistance; }
	void SetMinDistance(float inDistance) { m_MinDistance = inDistance; }
	float MaxDistance() const { return m_MaxDistance; }
	void SetMaxDistance(float inDistance) { m_MaxDistance = inDistance; }
	AudioRolloff Rolloff() const { return m_Rolloff; }
	void SetRolloff(AudioRolloff inRolloff) { m_Rolloff = inRolloff; }
	// Volume over distance / MaxDistance().
	const Curve& CustomRolloff() const { return m_CustomRolloff; }
	void SetCustomRolloff(Curve inCurve) { m_CustomRolloff = std::move(inCurve); }
	float DopplerLevel() const { return m_DopplerLevel; }
	void SetDopplerLevel(float inLevel) { m_DopplerLevel = inLevel; }
	const std::shared_ptr<AudioMixerGroup>& OutputGroup() const { return m_OutputGroup; }
	void SetOutputGroup(std::shared_ptr<AudioMixerGroup> inGroup) { m_OutputGroup = std::move(inGroup); }
	bool PlaysOnWake() const { return m_PlaysOnWake; }
	// Evaluated at the end of the frame in which the source was enabled.
	void SetPlaysOnWake(bool inPlays) { m_PlaysOnWake = inPlays; }

	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

	static void Describe(TypeDescription& outType);

private:
	friend class AudioOutput;

	// Current position in the clip, or std::nullopt after its end.
	std::optional<double> Position() const;
	void StopFor(SoundCause inCause);
	// Makes the current position the new base, before speed, looping or position change.
	void Rebase();

	std::shared_ptr<AudioClip> m_Clip;
	std::shared_ptr<AudioMixerGroup> m_OutputGroup;
	float m_Volume = 1.0f;
	float m_Pitch = 1.0f;
	float m_SpatialBlend = 0.0f;
	float m_StereoPan = 0.0f;
	float m_MinDistance = 1.0f;
	float m_MaxDistance = 500.0f;
	float m_DopplerLevel = 1.0f;
	AudioRolloff m_Rolloff = AudioRolloff::Logarithmic;
	Curve m_CustomRolloff;
	bool m_IsLooping = false;
	bool m_PlaysOnWake = true;

	bool m_IsStarted = false; // may still be set after the end
	bool m_IsPaused = false;
	// Position in the clip at m_BaseTime. While nothing plays, the next start begins there.
	double m_BasePosition = 0.0;
	double m_BaseTime = 0.0;
	double m_OneShotsEnd = 0.0;
};

} // namespace engine
