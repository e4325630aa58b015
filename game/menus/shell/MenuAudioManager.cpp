#include "game/menus/shell/MenuAudioManager.h"

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/ui/UiManager.h"

#include <algorithm>

using AudioGroup = AudioMixerController::AudioGroup;

namespace
{

const engine::Registration<MenuAudioManager> MENU_AUDIO_MANAGER("MenuAudioManager");

constexpr double MAX_WAIT = 10.0; // seconds for loading a voice line

} // namespace

void MenuAudioManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("EffectsSources", &MenuAudioManager::EffectsSources);
	outType.Field("SpeechSources", &MenuAudioManager::SpeechSources);
}

void MenuAudioManager::PlaySoundEffect(const std::string& inSoundName)
{
	PlaySound(inSoundName, AudioGroup::MenuEffects);
}

void MenuAudioManager::PlaySound(const std::string& inSoundName, AudioGroup inGroup)
{
	if (!inSoundName.empty() && engine::UiManager::BeginSound(inSoundName))
	{
		PlayClipAt(engine::Resources::Load<engine::AudioClip>("Sounds/UI/" + inSoundName), inGroup);
	}
}

void MenuAudioManager::PlaySoundSpeech(const std::string& inSoundName)
{
	if (!inSoundName.empty())
	{
		StartTask(LoadItemInternal(m_RequestHolder, inSoundName));
	}
}

void MenuAudioManager::PlayClipAt(const std::shared_ptr<engine::AudioClip>& inClip, AudioGroup inGroup)
{
	if (inClip == nullptr)
	{
		engine::Log::Warning("Clip is null. Audio couldnt be played.");
		return;
	}
	if (inGroup != AudioGroup::MenuEffects && inGroup != AudioGroup::MenuSpeech)
	{
		return;
	}
	const auto& sources = inGroup == AudioGroup::MenuEffects ? EffectsSources : SpeechSources;
	const auto free =
	    std::find_if(sources.begin(), sources.end(), [](const engine::Ref<engine::AudioSource>& inSource) {
		    return inSource && !inSource->IsPlaying();
	    });
	if (free != sources.end())
	{
		(*free)->SetClip(inClip);
		(*free)->Play();
	}
}

std::string MenuAudioManager::AudioPath(std::string inSpeechId)
{
	std::replace(inSpeechId.begin(), inSpeechId.end(), '/', '-');
	return inSpeechId;
}

engine::Task MenuAudioManager::LoadItemInternal(SpriteLoader::RequestHolder outHolder, std::string inSpeechId)
{
	const std::shared_ptr<ResourceHolder<engine::AudioClip>> request =
	    AssetBundlesManager::Instance().RequestLoadAssetBundle<engine::AudioClip>(AssetBundlePriority::SceneAudio,
	                                                                              AudioPath(inSpeechId), true);
	const double deadline = engine::Time::Now() + MAX_WAIT;
	while (!request->IsDone() && engine::Time::Now() < deadline)
	{
		co_await engine::NextFrame();
	}
	const std::shared_ptr<engine::AudioClip> clip = request->Asset();
	if (clip == nullptr)
	{
		engine::Log::Error("Failed to load Speech: " + inSpeechId);
	}
	outHolder.CleanUpAndAssign(request);
	PlayClipAt(clip, AudioGroup::MenuSpeech);
}
