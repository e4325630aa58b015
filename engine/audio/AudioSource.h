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

// How the volume of a sound in space falls with the distance.
enum class AudioRolloff
{
	Logarithmic, // half as loud at twice the minimum distance
	Linear,      // from the minimum distance down to nothing at the maximum distance
	Custom
};

// Plays sounds from its object's place. What plays and how far it has come follows the audio clock alone, so it is
// the same on a server, where nothing sounds.
class AudioSource final : public Component
{
public:
	// In seconds; goes on unscaled, frame by frame.
	static double ClockNow();
	// Plays a clip in space once, without a source; no clip is fine.
	static void PlayAtPoint(const std::shared_ptr<AudioClip>& inClip, const Vector3& inPosition, float inVolume = 1.0f,
	                        const std::shared_ptr<AudioMixerGroup>& inGroup = nullptr);

	const std::shared_ptr<AudioClip>& Clip() const { return m_Clip; }
	// Another clip ends what is playing.
	void SetClip(std::shared_ptr<AudioClip> inClip);

	// From the start, or from where SetPlaybackTime has put it while nothing played.
	void Play() { PlayScheduled(ClockNow()); }
	// The same at a moment of the audio clock.
	void PlayScheduled(double inClockTime);
	// One more sound over whatever plays; ends by itself or with `Stop`.
	void PlayOneShot(const std::shared_ptr<AudioClip>& inClip, float inVolume = 1.0f);
	void Stop();
	void Pause();
	void Resume();
	// Also while a one-shot sounds or a scheduled start is awaited, but not in a pause.
	bool IsPlaying() const;

	// Seconds into the clip; 0 once it has ended.
	float PlaybackTime() const;
	void SetPlaybackTime(float inSeconds);

	bool IsLooping() const { return m_IsLooping; }
	// One that stops looping plays to the end of its pass.
	void SetLooping(bool inIsLooping);
	float Pitch() const { return m_Pitch; }
	void SetPitch(float inPitch);
	float Volume() const { return m_Volume; }
	void SetVolume(float inVolume) { m_Volume = inVolume; }

	// 0: the same everywhere, 1: in space.
	float SpatialBlend() const { return m_SpatialBlend; }
	void SetSpatialBlend(float inBlend) { m_SpatialBlend = inBlend; }
	// -1 left to 1 right, as far as the sound is not in space.
	float StereoPan() const { return m_StereoPan; }
	void SetStereoPan(float inPan) { m_StereoPan = inPan; }
	float MinDistance() const { return m_MinDistance; }
	void SetMinDistance(float inDistance) { m_MinDistance = inDistance; }
	float MaxDistance() const { return m_MaxDistance; }
	void SetMaxDistance(float inDistance) { m_MaxDistance = inDistance; }
	AudioRolloff Rolloff() const { return m_Rolloff; }
	void SetRolloff(AudioRolloff inRolloff) { m_Rolloff = inRolloff; }
	// Volume over distance / maximum distance.
	const Curve& CustomRolloff() const { return m_CustomRolloff; }
	void SetCustomRolloff(Curve inCurve) { m_CustomRolloff = std::move(inCurve); }
	float DopplerLevel() const { return m_DopplerLevel; }
	void SetDopplerLevel(float inLevel) { m_DopplerLevel = inLevel; }
	const std::shared_ptr<AudioMixerGroup>& OutputGroup() const { return m_OutputGroup; }
	void SetOutputGroup(std::shared_ptr<AudioMixerGroup> inGroup) { m_OutputGroup = std::move(inGroup); }
	bool PlaysOnWake() const { return m_PlaysOnWake; }
	// Asked at the end of the frame in which the source was switched on.
	void SetPlaysOnWake(bool inPlays) { m_PlaysOnWake = inPlays; }

	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(TypeDescription& outType);

private:
	friend class AudioOutput;

	// Where the clip stands at this moment, or none once it has ended.
	std::optional<double> Position() const;
	void StopFor(SoundCause inCause);
	// Lets the position run on from here, under new conditions.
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

	bool m_IsStarted = false; // also after its end, as long as nobody has asked
	bool m_IsPaused = false;
	// The clip stood, or will stand, there at that moment of the clock; while nothing plays, the next start begins
	// there.
	double m_BasePosition = 0.0;
	double m_BaseTime = 0.0;
	double m_OneShotsEnd = 0.0;
};

} // namespace engine
