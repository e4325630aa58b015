#include "unused/settings/options/SettingDefaultLoaders.h"

#include "engine/core/Device.h"
#include "engine/core/Log.h"
#include "game/core/scene/SystemInformation.h"

namespace Settings
{

namespace
{

using Quality = SettingDefaultLoader::Quality;

// A chip of the tested kind decides, whether it is a high-end model or not.
bool Decide(bool inIsOfKind, bool inIsHighEnd, Quality& outQuality)
{
	outQuality = inIsOfKind && inIsHighEnd ? Quality::Medium : Quality::Low;
	return inIsOfKind;
}

} // namespace

bool SettingDefaultLoader_Android::TryHandleNVIDIA(Quality& outQuality)
{
	if (SystemInformation::IsNVIDIAShieldConsole())
	{
		outQuality = Quality::High;
		return true;
	}
	return Decide(SystemInformation::IsNVIDIADevice(), SystemInformation::IsHighEndNVIDIADevice(), outQuality) ||
	       SystemInformation::HasLowVideoMemory();
}

bool SettingDefaultLoader_Android::HandleUltraLowEndDevice(Quality& outQuality)
{
	constexpr int ENOUGH_MEGABYTES = 1536;
	outQuality = Quality::Low;
	return SystemInformation::HasLowVideoMemory() || engine::Device::Facts().MemoryMegabytes < ENOUGH_MEGABYTES;
}

bool SettingDefaultLoader_Android::HandleGLES30Device(Quality& outQuality)
{
	outQuality = Quality::Low;
	if (!SystemInformation::IsGLES30())
	{
		return false;
	}
	engine::Log::Information("Is GLES 3!");
	if (!HandleAndreno(outQuality))
	{
		HandleMali(outQuality);
	}
	return true;
}

bool SettingDefaultLoader_Android::HandleAndreno(Quality& outQuality)
{
	return Decide(SystemInformation::IsAndreno(), SystemInformation::IsHighEndAndreno(), outQuality);
}

bool SettingDefaultLoader_Android::HandleMali(Quality& outQuality)
{
	return Decide(SystemInformation::IsMali(), SystemInformation::IsHighEndMali(), outQuality);
}

} // namespace Settings
