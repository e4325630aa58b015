#include "engine/audio/AudioSource.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioOutput.h"
#include "engine/audio/SoundEvent.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

const Registration<AudioSource> AUDIO_SOURCE_REGISTRATION("AudioSource");

} // namespace

void AudioSource::Describe(TypeDescription& outType)
{
	outType.Field("Clip", &AudioSource::m_Clip);
	outType.Field("OutputGroup", &AudioSource::m_OutputGroup);
	outType.Field("Volume", &AudioSource::m_Volume);
	outType.Field("Pitch", &AudioSource::m_Pitch);
	outType.Field("SpatialBlend", &AudioSource::m_SpatialBlend);
	outType.Field("StereoPan", &AudioSource::m_StereoPan);
	outType.Field("MinDistance", &AudioSource::m_MinDistance);
	outType.Field("MaxDistance", &AudioSource::m_MaxDistance);
	outType.Field("DopplerLevel", &AudioSource::m_DopplerLevel);
	outType.Field("Rolloff", &AudioSource::m_Rolloff);
	outType.Field("CustomRolloff", &AudioSource::m_CustomRolloff);
	outType.Field("Loop", &AudioSource::m_IsLooping);
	outType.Field("PlaysOnWake", &AudioSource::m_PlaysOnWake);
	outType.Operation("Play", &AudioSource::Play);
	outType.Operation("Stop", &AudioSource::Stop);
}

double AudioSource::ClockNow()
{
	return Time::UnscaledNow();
}

void AudioSource::PlayAtPoint(const std::shared_ptr<AudioClip>& inClip, const Vector3& inPosition, float inVolume,
                              const std::shared_ptr<AudioMixerGroup>& inGroup)
{
	if (inClip != nullptr)
	{
		AudioOutput::Start(
		    {.Clip = inClip, .IsOneShot = true, .Point = inPosition, .Volume = inVolume, .Group = inGroup});
	}
}

std::optional<double> AudioSource::Position() const
{
	const double since = m_IsPaused ? 0.0 : std::max(ClockNow() - m_BaseTime, 0.0);
	const double position = m_BasePosition + since * m_Pitch;
	const double length = m_Clip->Length();
	if (m_IsLooping)
	{
		return position - std::floor(position / length) * length;
	}
	return position < length ? std::optional(position) : std::nullopt;
}

void AudioSource::Rebase()
{
	if (m_IsStarted)
	{
		const std::optional<double> position = Position();
		m_IsStarted = position.has_value();
		m_BasePosition = position.value_or(0.0);
		m_BaseTime = std::max(m_BaseTime, ClockNow());
	}
}

void AudioSource::SetClip(std::shared_ptr<AudioClip> inClip)
{
	if (inClip != m_Clip)
	{
		AudioOutput::Stop(*this, false, SoundCause::Replaced);
		m_IsStarted = false;
		m_BasePosition = 0.0;
		m_Clip = std::move(inClip);
	}
}

void AudioSource::PlayScheduled(double inClockTime)
{
	AudioOutput::Stop(*this, false, SoundCause::Replaced);
	// Playing a paused source again resumes it.
	if (m_IsStarted && !m_IsPaused)
	{
		m_BasePosition = 0.0;
	}
	m_IsPaused = false;
	m_IsStarted = m_Clip != nullptr && IsRunning();
	m_BaseTime = std::max(inClockTime, ClockNow());
	if (m_IsStarted)
	{
		AudioOutput::Start(
		    {.Clip = m_Clip, .Source = this, .FromSecond = m_BasePosition, .Delay = m_BaseTime - ClockNow()});
	}
}

void AudioSource::PlayOneShot(const std::shared_ptr<AudioClip>& inClip, float inVolume, float inPitch)
{
	if (inClip != nullptr && IsRunning())
	{
		m_OneShotsEnd = std::max(m_OneShotsEnd, ClockNow() + inClip->Length() / (m_Pitch * inPitch));
		AudioOutput::Start({.Clip = inClip, .Source = this, .IsOneShot = true, .Volume = inVolume, .Pitch = inPitch});
	}
}

void AudioSource::Stop()
{
	StopFor(SoundCause::Stopped);
}

void AudioSource::HandleDisabled()
{
	StopFor(SoundCause::SwitchedOff);
}

void AudioSource::HandleDestroyed()
{
	StopFor(SoundCause::SourceGone);
}

void AudioSource::StopFor(SoundCause inCause)
{
	AudioOutput::Stop(*this, true, inCause);
	m_IsStarted = false;
	m_IsPaused = false;
	m_BasePosition = 0.0;
	m_OneShotsEnd = 0.0;
}

void AudioSource::Pause()
{
	Rebase();
	m_IsPaused = m_IsStarted;
	AudioOutput::SetPaused(*this, m_IsPaused);
}

void AudioSource::Resume()
{
	if (m_IsPaused)
	{
		m_IsPaused = false;
		m_BaseTime = ClockNow();
		AudioOutput::SetPaused(*this, false);
	}
}

bool AudioSource::IsPlaying() const
{
	return (m_IsStarted && !m_IsPaused && Position().has_value()) || ClockNow() < m_OneShotsEnd;
}

float AudioSource::PlaybackTime() const
{
	return static_cast<float>(m_IsStarted ? Position().value_or(0.0) : m_BasePosition);
}

void AudioSource::SetPlaybackTime(float inSeconds)
{
	Rebase();
	m_BasePosition = inSeconds;
	AudioOutput::Seek(*this, inSeconds);
}

void AudioSource::SetLooping(bool inIsLooping)
{
	Rebase();
	m_IsLooping = inIsLooping;
}

void AudioSource::SetPitch(float inPitch)
{
	Rebase();
	// Clips cannot play backwards.
	m_Pitch = std::max(inPitch, 0.01f);
}

void AudioSource::HandleEnabled()
{
	if (m_PlaysOnWake && m_Clip != nullptr)
	{
		AudioOutput::WakeLater(*this);
	}
}

} // namespace engine
