/*
 * Runs one voice line at a time, from start to finish, on an audio source that it adds to its own
 * object. PlaySpeech starts the clip, the lip sync and a polling task. That task, a newer line or
 * the disabling of the component ends the line through StopSpeech, which informs the manager,
 * silences the source and then calls the line's callback.
 */
#include "game/characters/voice/SpeechSoundSource.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "game/characters/appearance/FaceAnimator.h"

namespace
{

const engine::Registration<SpeechSoundSource> SPEECH_SOUND_SOURCE_REGISTRATION("SpeechSoundSource");

constexpr float NEAREST = 3.0f;
constexpr float FARTHEST = 50.0f;
constexpr double SECONDS_BETWEEN_CHECKS = 0.1;

} // namespace

void SpeechSoundSource::HandleCreated()
{
	m_Audio = Holder().AddComponent<engine::AudioSource>();
	m_Audio->SetDopplerLevel(0.0f);
	m_Audio->SetRolloff(engine::AudioRolloff::Logarithmic);
	m_Audio->SetMinDistance(NEAREST);
	m_Audio->SetMaxDistance(FARTHEST);
	m_Audio->SetSpatialBlend(1.0f);
	m_Audio->SetPlaysOnWake(false);
}

void SpeechSoundSource::HandleDisabled()
{
	// The task that ends the line has stopped.
	if (m_IsSpeaking)
	{
		StopSpeech();
	}
}

void SpeechSoundSource::SetAudioGroup(AudioMixerController::AudioGroup inGroup)
{
	m_AudioGroup = inGroup;
	m_Audio->SetOutputGroup(AudioMixerController::GetGroup(inGroup));
}

bool SpeechSoundSource::IsPlaying() const
{
	return m_Audio && m_Audio->IsPlaying();
}

void SpeechSoundSource::PlaySpeech(std::shared_ptr<engine::AudioClip> inClip, std::string inSpeechId,
                                   OnSpeechFinishedDelegate inCallback, bool inIs2D)
{
	if (inClip == nullptr)
	{
		engine::Log::Information("Null clip");
		return;
	}
	// Also if the last line is over but its callback hasn't been called.
	if (m_IsSpeaking || IsPlaying())
	{
		StopSpeech();
	}
	if (!Holder().IsActive())
	{
		engine::Log::Error("Disabled sound source! " + Holder().Name());
		// The caller still gets its callback, at once, because nothing will play that could
		// trigger it later.
		inCallback(inSpeechId, SpeechManager::SpeechBlocked());
		return;
	}
	m_Audio->SetSpatialBlend(inIs2D ? 0.0f : 1.0f);
	m_Audio->SetClip(std::move(inClip));
	m_Audio->Play();
	m_Callback = std::move(inCallback);
	m_SpeechId = std::move(inSpeechId);
	m_IsSpeaking = true;
	StartTask(Watch(++m_SpeechCallbackId));
	// The body below may have been replaced since the last line.
	if (!m_Lipsyncer)
	{
		m_Lipsyncer = GetComponentInChildren<MouthAnimator>();
	}
	if (m_Lipsyncer)
	{
		m_Lipsyncer->PlayLipSync(*m_Audio, SpeechManager::LipSyncPath(m_SpeechId));
	}
}

engine::Task SpeechSoundSource::Watch(int inSpeechNumber)
{
	const double end = engine::Time::Now() + SPEECH_TIMEOUT;
	while (true)
	{
		co_await engine::Seconds(SECONDS_BETWEEN_CHECKS);
		// Example: the first line is watched as number 1, stopping it makes the counter 2, and the
		// next line is watched as 3. The first task then finds a mismatch and ends without
		// stopping the newer line.
		if (m_SpeechCallbackId != inSpeechNumber)
		{
			co_return;
		}
		if (engine::Time::Now() > end)
		{
			engine::Log::Error("Speech callback time out! " + std::to_string(m_SpeechCallbackId));
			StopSpeech();
			co_return;
		}
		const SpeechManager* manager = SpeechManager::Instance();
		// While the manager reports a pause, a silent source doesn't count as finished.
		if (!IsPlaying() && (manager == nullptr || !manager->IsGamePaused()))
		{
			StopSpeech();
			co_return;
		}
	}
}

void SpeechSoundSource::StopSpeech()
{
	// Calls made from here may lead back to this method; the flag makes them return.
	if (m_IsStopping)
	{
		return;
	}
	m_IsStopping = true;
	m_IsSpeaking = false;
	++m_SpeechCallbackId;
	if (m_Lipsyncer)
	{
		m_Lipsyncer->StopLipSync();
	}
	if (SpeechManager* manager = SpeechManager::Instance())
	{
		manager->HandleSourceStopped(*this);
	}
	if (m_Audio)
	{
		m_Audio->Stop();
		m_Audio->SetClip(nullptr);
	}
	// Emptied before the call, so that the callback runs once and a line started from inside it
	// keeps its own.
	const OnSpeechFinishedDelegate callback = std::exchange(m_Callback, {});
	callback(m_SpeechId, SpeechManager::SpeechBlocked());
	if (m_DestroyAfterPlay)
	{
		Holder().Destroy();
	}
	m_IsStopping = false;
}
