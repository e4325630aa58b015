#pragma once

#include <string>

namespace Settings
{

// Chooses the quality preset for this device if the player has no settings yet.
class SettingDefaultLoader
{
public:
	enum class Quality
	{
		Low = 0,
		Medium = 1,
		High = 2,
		Ultra = 3
	};

	static Quality QualitySettings();
	// The preset's file name.
	static std::string Filename() { return Filename(QualitySettings()); }
	static std::string Filename(Quality inQuality);
};

class SettingDefaultLoader_iOS
{
public:
	static SettingDefaultLoader::Quality GetQuality();
};

} // namespace Settings
