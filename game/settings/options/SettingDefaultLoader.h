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

// Detects graphics chips; each function returns whether it has decided. Only tests call them: on Android the preset is
// always Low.
class SettingDefaultLoader_Android
{
public:
	using Quality = SettingDefaultLoader::Quality;

	static Quality GetQuality() { return Quality::Low; }

	static bool TryHandleNVIDIA(Quality& outQuality);
	static bool HandleUltraLowEndDevice(Quality& outQuality);
	static bool HandleGLES30Device(Quality& outQuality);
	static bool HandleAndreno(Quality& outQuality);
	static bool HandleMali(Quality& outQuality);
};

class SettingDefaultLoader_WindowsPhone
{
public:
	static SettingDefaultLoader::Quality GetQuality() { return SettingDefaultLoader::Quality::High; }
};

} // namespace Settings
