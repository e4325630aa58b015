#include "engine/audio/AudioOutput.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundEvent.h"
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

namespace engine
{

namespace
{

constexpr float SPEED_OF_SOUND = 343.0f;
// Air absorption: the gain of the high frequencies halves over this distance, in metres.
constexpr float AIR_ABSORPTION_DISTANCE = 28.0f;
// Reverb: near sounds are mostly dry, distant ones mostly reverberant.
constexpr float MIN_REVERB = 0.1f;
constexpr float FULL_REVERB_DISTANCE = 60.0f;
// Fade-out of sounds whose source is disabled, in seconds.
constexpr double SECONDS_TO_FADE_OUT = 0.3;

// A voice of the device.
struct Sound
{
	AudioDevice::Voice Voice = 0;
	std::shared_ptr<AudioClip> Clip = {};
	bool HasSource = false;
	Ref<AudioSource> Source = {};
	bool IsOneShot = false;
	Vector3 Point = {};
	float Volume = 1.0f;
	float Pitch = 1.0f;
	std::shared_ptr<AudioMixerGroup> Group = {};
	VoiceSettings Settings = {}; // in the last frame
	float LastDistance = -1.0f;
	bool IsPaused = false;
	double LastHeard = 0.0;
	bool IsVirtual = false; // paused while inaudible
	// Values at its start, for SoundEvent.
	double BeginTime = 0.0;
	double EndTime = 0.0; // unless it is stopped; loops: BeginTime
	float BeginGain = 1.0f;
	float BeginPitch = 1.0f;
	float BeginDistance = -1.0f;
};

// Voice that fades out, because its source was disabled.
struct FadingVoice
{
	AudioDevice::Voice Voice = 0;
	Ref<AudioSource> Source = {};
	VoiceSettings Settings = {};
	double EndTime = 0.0;
};

std::unique_ptr<AudioDevice> g_Device;
std::vector<Sound> g_Sounds;
std::vector<FadingVoice> g_FadingVoices;
std::vector<Ref<AudioSource>> g_Waking;
bool g_IsWaking = false;

void RaisePlayback(const Sound& inSound, SoundCause inCause)
{
	AudioOutput::OnPlayback({.Clip = *inSound.Clip,
	                         .Source = inSound.Source.Get(),
	                         .Cause = inCause,
	                         .Seconds = static_cast<float>(AudioSource::ClockNow() - inSound.BeginTime),
	                         .Left = static_cast<float>(std::max(inSound.EndTime - AudioSource::ClockNow(), 0.0)),
	                         .Gain = inSound.BeginGain,
	                         .Pitch = inSound.BeginPitch,
	                         .Distance = inSound.BeginDistance});
}

float Attenuation(const AudioSource& inSource, float inDistance)
{
	const float nearest = inSource.MinDistance();
	const float farthest = std::max(inSource.MaxDistance(), nearest + 0.001f);
	switch (inSource.Rolloff())
	{
	case AudioRolloff::Logarithmic:
		return nearest / std::clamp(inDistance, nearest, farthest);
	case AudioRolloff::Linear:
		return 1.0f - Clamp01((inDistance - nearest) / (farthest - nearest));
	case AudioRolloff::Custom:
		return inSource.CustomRolloff().At(inDistance / farthest);
	}
	return 0.0f;
}

// Computes the voice settings for the current listener.
VoiceSettings ComputeVoiceSettings(Sound& outSound)
{
	static const AudioSource atPoint;
	const AudioSource& source = outSound.HasSource ? *outSound.Source : atPoint;
	const float blend = outSound.HasSource ? Clamp01(source.SpatialBlend()) : 1.0f;
	VoiceSettings settings;
	settings.Gain = source.Volume() * outSound.Volume;
	const AudioMixerGroup* group = outSound.HasSource ? source.OutputGroup().get() : outSound.Group.get();
	settings.Gain *= group != nullptr ? group->Gain() : 1.0f;
	settings.Pitch = source.Pitch() * outSound.Pitch;
	settings.IsLooping = source.IsLooping() && !outSound.IsOneShot;
	settings.Direction.X = source.StereoPan() * (1.0f - blend);
	if (blend <= 0.0f)
	{
		return settings;
	}
	const AudioListener* listener = AudioListener::Current();
	if (listener == nullptr)
	{
		settings.Gain *= 1.0f - blend;
		return settings;
	}
	const Vector3 place = outSound.HasSource ? source.Holder().Position() : outSound.Point;
	const Vector3 offset = listener->Holder().Rotation().Inverse() * (place - listener->Holder().Position());
	const float distance = offset.Length();
	settings.Gain *= Lerp(1.0f, Attenuation(source, distance), blend);
	settings.Direction += offset.Normalized() * blend;
	settings.HighFrequencyGain = Lerp(1.0f, std::exp2(-distance / AIR_ABSORPTION_DISTANCE), blend);
	settings.ReverbSend = Clamp01(MIN_REVERB + distance / FULL_REVERB_DISTANCE) * blend;
	if (outSound.LastDistance >= 0.0f && Time::Delta() > 0.0f)
	{
		const float recession = (distance - outSound.LastDistance) / Time::Delta() * source.DopplerLevel() * blend;
		// Limits the Doppler effect, since a teleport is no motion.
		settings.Pitch *= std::clamp(SPEED_OF_SOUND / (SPEED_OF_SOUND + std::max(recession, -300.0f)), 0.5f, 2.0f);
	}
	outSound.LastDistance = distance;
	return settings;
}

// Virtual voices: pauses inaudible loops, and resumes them where they would be by then.
void VirtualizeInaudible(Sound& ioSound, const VoiceSettings& inSettings)
{
	constexpr double SECONDS_TO_FADE = 0.5;
	const double now = AudioSource::ClockNow();
	if (inSettings.Gain > 0.0f || !inSettings.IsLooping)
	{
		ioSound.LastHeard = now;
	}
	const bool isResting = now - ioSound.LastHeard > SECONDS_TO_FADE;
	if (ioSound.IsPaused || isResting == ioSound.IsVirtual)
	{
		return;
	}
	ioSound.IsVirtual = isResting;
	if (!isResting)
	{
		g_Device->Seek(ioSound.Voice, ioSound.Source->PlaybackTime());
	}
	g_Device->SetPaused(ioSound.Voice, isResting);
}

// Voice stealing: ends the quietest sound if it is quieter than inGain. Otherwise the player's own shots would be
// missing in a big fight, because of distant footsteps. Never ends a loop, which would not come back.
bool StopQuietest(float inGain)
{
	auto quietest = g_Sounds.end();
	for (auto sound = g_Sounds.begin(); sound != g_Sounds.end(); ++sound)
	{
		const bool isLoop = sound->EndTime <= sound->BeginTime;
		if (!isLoop && sound->Settings.Gain < inGain)
		{
			quietest = sound;
			inGain = sound->Settings.Gain;
		}
	}
	if (quietest == g_Sounds.end())
	{
		return false;
	}
	g_Device->Stop(quietest->Voice);
	RaisePlayback(*quietest, SoundCause::NoVoice);
	g_Sounds.erase(quietest);
	return true;
}

// A gun that is put away right after a shot would otherwise cut off the shot.
void FadeOut(const Sound& inSound)
{
	VoiceSettings settings = inSound.Settings;
	settings.IsLooping = false; // a firing loop must not add shots
	g_FadingVoices.push_back({inSound.Voice, inSound.Source, settings, AudioSource::ClockNow() + SECONDS_TO_FADE_OUT});
}

void UpdateFadingVoices()
{
	std::erase_if(g_FadingVoices, [](const FadingVoice& inVoice) {
		const double left = inVoice.EndTime - AudioSource::ClockNow();
		if (left <= 0.0)
		{
			g_Device->Stop(inVoice.Voice);
			return true;
		}
		VoiceSettings settings = inVoice.Settings;
		settings.Gain *= static_cast<float>(left / SECONDS_TO_FADE_OUT);
		return !g_Device->Update(inVoice.Voice, settings);
	});
}

// Stops the fading voices of a source, or all for nullptr. Returns false if there were none.
bool StopFadingVoices(const AudioSource* inSource)
{
	return std::erase_if(g_FadingVoices, [inSource](const FadingVoice& inVoice) {
		       const bool isMeant = inSource == nullptr || inVoice.Source == inSource;
		       if (isMeant)
		       {
			       g_Device->Stop(inVoice.Voice);
		       }
		       return isMeant;
	       }) > 0;
}

template <class Action>
void ForMainSound(const AudioSource& inSource, Action inAction)
{
	for (Sound& sound : g_Sounds)
	{
		if (sound.Source == &inSource && !sound.IsOneShot)
		{
			inAction(sound);
		}
	}
}

void PauseAll(bool inIsPaused)
{
	if (g_Device != nullptr)
	{
		g_Device->SetAllPaused(inIsPaused);
	}
}

} // namespace

void AudioOutput::SetDevice(std::unique_ptr<AudioDevice> inDevice)
{
	Application::OnPaused.Remove(&PauseAll);
	g_Sounds.clear();
	g_FadingVoices.clear();
	g_Device = std::move(inDevice);
	if (g_Device != nullptr)
	{
		Application::OnPaused.Add(&PauseAll);
	}
}

void AudioOutput::Update()
{
	for (const Ref<AudioSource>& source : std::exchange(g_Waking, {}))
	{
		if (source && source->IsRunning() && source->PlaysOnWake() && !source->IsPlaying())
		{
			g_IsWaking = true;
			source->Play();
			g_IsWaking = false;
		}
	}
	if (g_Device == nullptr)
	{
		return;
	}
	std::erase_if(g_Sounds, [](Sound& ioSound) {
		if (ioSound.HasSource && !ioSound.Source)
		{
			g_Device->Stop(ioSound.Voice);
			RaisePlayback(ioSound, SoundCause::SourceGone);
			return true;
		}
		ioSound.Settings = ComputeVoiceSettings(ioSound);
		VirtualizeInaudible(ioSound, ioSound.Settings);
		const bool hasEnded = !g_Device->Update(ioSound.Voice, ioSound.Settings);
		if (hasEnded)
		{
			RaisePlayback(ioSound, SoundCause::HeardOut);
		}
		return hasEnded;
	});
	UpdateFadingVoices();
	if (std::unique_ptr<AudioDevice> successor = g_Device->FindReplacement())
	{
		HandOver(std::move(successor));
	}
}

void AudioOutput::HandOver(std::unique_ptr<AudioDevice> inSuccessor)
{
	g_FadingVoices.clear();
	g_Device = std::move(inSuccessor);
	std::erase_if(g_Sounds, [](Sound& ioSound) {
		const double since = AudioSource::ClockNow() - ioSound.BeginTime; // negative before it begins
		const AudioSource* main = ioSound.IsOneShot ? nullptr : ioSound.Source.Get();
		std::optional<double> place = std::max(since, 0.0) * ioSound.BeginPitch;
		if (main != nullptr)
		{
			place = main->m_IsStarted ? main->Position() : std::nullopt;
		}
		if (!place || *place >= ioSound.Clip->Length())
		{
			RaisePlayback(ioSound, SoundCause::HeardOut);
			return true;
		}
		ioSound.Voice = g_Device->Start(*ioSound.Clip, ComputeVoiceSettings(ioSound), static_cast<float>(*place),
		                                static_cast<float>(std::max(-since, 0.0)));
		if (ioSound.Voice == 0)
		{
			RaisePlayback(ioSound, SoundCause::NoVoice);
			return true;
		}
		if (ioSound.IsPaused || ioSound.IsVirtual)
		{
			g_Device->SetPaused(ioSound.Voice, true);
		}
		return false;
	});
}

void AudioOutput::Start(const PlayRequest& inRequest)
{
	if (g_Device == nullptr)
	{
		return;
	}
	Sound sound{.Clip = inRequest.Clip,
	            .HasSource = inRequest.Source != nullptr,
	            .Source = inRequest.Source,
	            .IsOneShot = inRequest.IsOneShot,
	            .Point = inRequest.Point,
	            .Volume = inRequest.Volume,
	            .Pitch = inRequest.Pitch,
	            .Group = inRequest.Group};
	const VoiceSettings settings = ComputeVoiceSettings(sound);
	const auto start = [&] {
		return g_Device->Start(*inRequest.Clip, settings, static_cast<float>(inRequest.FromSecond),
		                       static_cast<float>(inRequest.Delay));
	};
	sound.Voice = start();
	// More than one may have to end: loops also take voices that are closed to other sounds.
	while (sound.Voice == 0 && (StopFadingVoices(nullptr) || StopQuietest(settings.Gain)))
	{
		sound.Voice = start();
	}
	sound.Settings = settings;
	sound.BeginTime = AudioSource::ClockNow() + inRequest.Delay;
	sound.LastHeard = sound.BeginTime;
	sound.EndTime = settings.IsLooping
	                    ? sound.BeginTime
	                    : sound.BeginTime + (inRequest.Clip->Length() - inRequest.FromSecond) / settings.Pitch;
	sound.BeginGain = settings.Gain;
	sound.BeginPitch = settings.Pitch;
	sound.BeginDistance = sound.LastDistance;
	if (sound.Voice == 0)
	{
		RaisePlayback(sound, SoundCause::NoVoice);
		return;
	}
	RaisePlayback(sound, g_IsWaking ? SoundCause::Woke : SoundCause::Played);
	g_Sounds.push_back(std::move(sound));
}

void AudioOutput::Stop(const AudioSource& inSource, bool inWithOneShots, SoundCause inCause)
{
	if (inWithOneShots && inCause != SoundCause::SwitchedOff)
	{
		StopFadingVoices(&inSource);
	}
	std::erase_if(g_Sounds, [&](const Sound& inSound) {
		const bool isMeant = inSound.Source == &inSource && (inWithOneShots || !inSound.IsOneShot);
		if (isMeant)
		{
			inCause == SoundCause::SwitchedOff ? FadeOut(inSound) : g_Device->Stop(inSound.Voice);
			RaisePlayback(inSound, inCause);
		}
		return isMeant;
	});
}

void AudioOutput::Seek(const AudioSource& inSource, double inSecond)
{
	ForMainSound(inSource, [&](const Sound& inSound) { g_Device->Seek(inSound.Voice, static_cast<float>(inSecond)); });
}

void AudioOutput::SetPaused(const AudioSource& inSource, bool inIsPaused)
{
	ForMainSound(inSource, [&](Sound& ioSound) {
		ioSound.IsPaused = inIsPaused;
		g_Device->SetPaused(ioSound.Voice, inIsPaused || ioSound.IsVirtual);
	});
}

void AudioOutput::WakeLater(AudioSource& inSource)
{
	g_Waking.emplace_back(inSource);
}

} // namespace engine
