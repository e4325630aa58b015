#pragma once

#include "game/assets/loading/SpriteLoader.h"
#include "game/core/scene/Singleton.h"
#include "game/fx/audio/AudioMixerController.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class AudioClip;
class AudioSource;
} // namespace engine

// Plays the menu's sounds: effects from the game's data, and voice lines that are loaded on demand. Uses a fixed pool
// of audio sources, and drops a sound if none is free.
class MenuAudioManager final : public Singleton<MenuAudioManager>
{
public:
	void PlaySoundEffect(const std::string& inSoundName);
	void PlaySound(const std::string& inSoundName, AudioMixerController::AudioGroup inGroup);
	void PlaySoundSpeech(const std::string& inSoundName);
	void PlayClipAt(const std::shared_ptr<engine::AudioClip>& inClip, AudioMixerController::AudioGroup inGroup);

	// Returns the asset path of a voice line.
	static std::string AudioPath(std::string inSpeechId);

	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task LoadItemInternal(SpriteLoader::RequestHolder outHolder, std::string inSpeechId);

	std::vector<engine::Ref<engine::AudioSource>> EffectsSources;
	std::vector<engine::Ref<engine::AudioSource>> SpeechSources;
	SpriteLoader::RequestHolder m_RequestHolder; // latest voice line
};
