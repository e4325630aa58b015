#pragma once

#include "game/settings/options/SettingDefaultLoader.h"

namespace Settings
{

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
