#pragma once

#include "game/settings/options/SettingsBase.h"

namespace Settings
{

// How loud things are. Volumes are fractions of the full one.
class AudioSettings final : public SettingsBase
{
public:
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
