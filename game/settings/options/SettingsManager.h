#pragma once

#include "game/settings/controls/Controlls.h"
#include "game/settings/options/AudioSettings.h"
#include "game/settings/options/GameSettings.h"
#include "game/settings/options/VideoSettings.h"

namespace Settings
{

// Loads all settings when the program starts, and saves them when somebody asks for it.
class SettingsManager
{
public:
	static constexpr int SettingsVersion = 14;
	static constexpr const char* AssetPath = "Settings/Device/";

	// Once a process, and before anybody reads a setting. Without a usable file of this version, the device's preset
	// and the default controls are in force.
	static void Init();

	static void Load();
	static void Load(const DataParsing::DataNode* inHolder, bool inCheckVersion);
	static void LoadDefaults();
	// The whole file. False when it couldn't be written.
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
