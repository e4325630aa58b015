#pragma once

#include "engine/core/Component.h"
#include "game/characters/voice/SpeechManager.h"

class MouthAnimator;

namespace engine
{
class AudioSource;
}

// Plays voice lines on a character, one at a time, with lip sync for the face below its object.
class SpeechSoundSource final : public engine::Component
{
public:
	static constexpr double SPEECH_TIMEOUT = 30.0;

	// Interrupts the current line.
	void PlaySpeech(std::shared_ptr<engine::AudioClip> inClip, std::string inSpeechId,
	                OnSpeechFinishedDelegate inCallback, bool inIs2D);
	void StopSpeech();

	bool IsPlaying() const;
	const std::string& SpeechId() const { return m_SpeechId; }
	AudioMixerController::AudioGroup AudioGroup() const { return m_AudioGroup; }
	void SetAudioGroup(AudioMixerController::AudioGroup inGroup);
	// For objects created for a single line.
	bool IsDestroyedAfterPlay() const { return m_DestroyAfterPlay; }
	void SetDestroyAfterPlay(bool inIsDestroyed) { m_DestroyAfterPlay = inIsDestroyed; }

	void HandleCreated() override;
	void HandleDisabled() override;

private:
	engine::Task Watch(int inSpeechNumber);

	engine::Ref<engine::AudioSource> m_Audio;
	engine::Ref<MouthAnimator> m_Lipsyncer;
	AudioMixerController::AudioGroup m_AudioGroup = AudioMixerController::AudioGroup::Speech;
	std::string m_SpeechId;
	OnSpeechFinishedDelegate m_Callback;
	bool m_DestroyAfterPlay = false;
	bool m_IsSpeaking = false;
	bool m_IsStopping = false;
	int m_SpeechCallbackId = 0; // lets the tasks of older lines end
};
