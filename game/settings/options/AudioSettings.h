/*
 * Declares the audio options as static values that all code shares, while an instance only moves
 * them to and from a settings node.
 */
#pragma once

#include "game/settings/options/SettingsBase.h"

namespace Settings
{

// Audio settings. Volumes are 0 to 1.
class AudioSettings final : public SettingsBase
{
public:
	// Loading doesn't touch it, so each run starts with 1.
	static inline Value<float> m_MainVolume{1.0f}; // not stored
	static inline Value<float> m_MusicVolume{1.0f};
	static inline Value<float> m_SpeechVolume{1.0f};
	static inline Value<float> m_EffectsVolume{1.0f};
	static inline Value<bool> m_EffectsEnabled{true};
	static inline Value<bool> m_MusicEnabled{true};
	static inline Value<bool> m_SpeechEnabled{true};

	void LoadSettings(const DataParsing::DataNode* inNode) override;
	void SaveSettings(DataParsing::DataNode* outNode) override;
};

} // namespace Settings
