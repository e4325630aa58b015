#pragma once

#include "game/settings/controls/Controlls.h"
#include "game/settings/options/AudioSettings.h"
#include "game/settings/options/GameSettings.h"
#include "game/settings/options/VideoSettings.h"

namespace Settings
{

// Loads all settings when the program starts, and saves them on request.
class SettingsManager
{
public:
	static constexpr int SettingsVersion = 14;
	static constexpr const char* AssetPath = "Settings/Device/";

	// Call it once per process, before any setting is read. Without a valid file of this version, the device's preset
	// and the default controls apply.
	static void Init();

	static void Load();
	static void Load(const DataParsing::DataNode* inHolder, bool inCheckVersion);
	static void LoadDefaults();
	// Saves all settings. Returns false if the file could not be written.
	static bool Save();

private:
	static void LoadLanguageSettings(const DataParsing::DataNode& inHolder);

	static inline Controlls m_Controlls;
	static inline AudioSettings m_Audio;
	static inline GameSettings m_Game;
	static inline VideoSettings m_Video;
	static inline bool m_InitLock = false;
};

} // namespace Settings
