#include "game/fx/audio/AudioMixerController.h"

#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/ui/UiManager.h"
#include "game/settings/options/AudioSettings.h"

#include <cmath>
#include <map>

using Settings::AudioSettings;

namespace
{

struct VolumeParameter
{
	const char* Name;
	const AudioSettings::Value<float>& Volume;
	const AudioSettings::Value<bool>& IsEnabled;
};

const VolumeParameter PARAMETERS[] = {
    {"Speech", AudioSettings::m_SpeechVolume, AudioSettings::m_SpeechEnabled},
    {"Effects", AudioSettings::m_EffectsVolume, AudioSettings::m_EffectsEnabled},
    {"FlashGrenade", AudioSettings::m_EffectsVolume, AudioSettings::m_EffectsEnabled},
    {"Music", AudioSettings::m_MusicVolume, AudioSettings::m_MusicEnabled},
    {"SafeMusic", AudioSettings::m_MusicVolume, AudioSettings::m_MusicEnabled},
    {"MenuSpeech", AudioSettings::m_SpeechVolume, AudioSettings::m_SpeechEnabled},
    {"MenuEffects", AudioSettings::m_EffectsVolume, AudioSettings::m_EffectsEnabled},
};

struct State
{
	std::shared_ptr<engine::AudioMixer> Mixer;
	std::map<AudioMixerController::AudioGroup, std::shared_ptr<engine::AudioMixerGroup>> Groups;
	bool IsInitialized = false;
};

State& TheState()
{
	static State state;
	return state;
}

void FindGroups()
{
	State& state = TheState();
	state.Mixer = engine::Resources::Load<engine::AudioMixer>("AudioMixer");
	if (state.Mixer == nullptr)
	{
		engine::Log::Error("Can't load the audio mixer");
		return;
	}
	engine::ForEachEnumerator<AudioMixerController::AudioGroup>([&](auto inGroup, std::string_view inName) {
		if (std::shared_ptr<engine::AudioMixerGroup> group = engine::AudioMixer::FindGroup(state.Mixer, inName))
		{
			state.Groups[inGroup] = std::move(group);
		}
		else
		{
			engine::Log::Error("No audio group for " + std::string(inName));
		}
	});
}

void UpdateSettingsVolume()
{
	for (const VolumeParameter& parameter : PARAMETERS)
	{
		if (TheState().Mixer != nullptr)
		{
			TheState().Mixer->SetParameter(parameter.Name, AudioMixerController::CalculateVolume(
			                                                   parameter.Volume.Value(), parameter.IsEnabled.Value()));
		}
	}
}

} // namespace

void AudioMixerController::Initialize()
{
	State& state = TheState();
	if (state.IsInitialized)
	{
		return;
	}
	state.IsInitialized = true;
	FindGroups();
	for (auto* volume :
	     {&AudioSettings::m_MusicVolume, &AudioSettings::m_SpeechVolume, &AudioSettings::m_EffectsVolume})
	{
		volume->OnValueChanged.Add([](float) { UpdateSettingsVolume(); });
	}
	for (auto* isOn :
	     {&AudioSettings::m_EffectsEnabled, &AudioSettings::m_MusicEnabled, &AudioSettings::m_SpeechEnabled})
	{
		isOn->OnValueChanged.Add([](bool) { UpdateSettingsVolume(); });
	}
	UpdateSettingsVolume();
	engine::UiManager::SetSoundGroup(GetGroup(AudioGroup::MenuEffects));
}

std::shared_ptr<engine::AudioMixerGroup> AudioMixerController::GetGroup(AudioGroup inGroup)
{
	Initialize();
	const auto found = TheState().Groups.find(inGroup);
	if (found == TheState().Groups.end())
	{
		engine::Log::Error("No audio group " + std::string(engine::EnumName(inGroup)));
		return nullptr;
	}
	return found->second;
}

void AudioMixerController::SetAudioGroup(engine::SceneObject& outObject,
                                         const std::shared_ptr<engine::AudioMixerGroup>& inGroup)
{
	for (engine::AudioSource* source : outObject.GetComponentsInChildren<engine::AudioSource>(true))
	{
		source->SetOutputGroup(inGroup);
	}
}

void AudioMixerController::PerformAudioCheck()
{
	for (const engine::AudioSource* source : engine::FindComponents<engine::AudioSource>(true))
	{
		if (source->OutputGroup() == nullptr)
		{
			engine::Log::Error("Audio source without group " + source->Holder().Name());
		}
	}
}

float AudioMixerController::CalculateVolume(float inVolume, bool inIsEnabled)
{
	constexpr float LOWEST_VOLUME = 0.01f;
	return !inIsEnabled || !(inVolume >= LOWEST_VOLUME) ? engine::AudioMixer::SILENCE : 20.0f * std::log10(inVolume);
}
