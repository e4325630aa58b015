/*
 * Loads and saves the audio options by passing a visitor from `SettingsBase` over one shared list,
 * so both directions use the same names.
 */
#include "game/settings/options/AudioSettings.h"

#include "game/settings/options/SettingsValues.h"

namespace Settings
{

namespace
{

// An option missing here is neither loaded nor saved, as is the case for `m_MainVolume`.
template <class Visit>
void VisitStored(Visit inVisit)
{
	inVisit(AudioSettings::m_MusicVolume, "m_MusicVolume");
	inVisit(AudioSettings::m_SpeechVolume, "m_SpeechVolume");
	inVisit(AudioSettings::m_EffectsVolume, "m_EffectsVolume");
	inVisit(AudioSettings::m_EffectsEnabled, "m_EffectsEnabled");
	inVisit(AudioSettings::m_MusicEnabled, "m_MusicEnabled");
	inVisit(AudioSettings::m_SpeechEnabled, "m_SpeechEnabled");
}

} // namespace

void AudioSettings::LoadSettings(const DataParsing::DataNode* inNode)
{
	VisitStored(Loader(inNode));
}

void AudioSettings::SaveSettings(DataParsing::DataNode* outNode)
{
	VisitStored(Saver(outNode));
}

} // namespace Settings
