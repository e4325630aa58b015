/*
 * Maps the platform to a quality preset and the preset to a file name. `Ultra` is never chosen
 * here.
 */
#include "game/settings/options/SettingDefaultLoader.h"

#include "engine/core/Device.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"

namespace Settings
{

namespace
{

using Quality = SettingDefaultLoader::Quality;

} // namespace

Quality SettingDefaultLoader::QualitySettings()
{
	switch (engine::Device::Facts().Platform)
	{
	case engine::Platform::Ios:
		return SettingDefaultLoader_iOS::GetQuality();
	case engine::Platform::Android:
	case engine::Platform::Tizen:
	case engine::Platform::SamsungTv:
		return Quality::Low;
	default:
		// Platforms not listed above get `High`, unless they render in software.
		return engine::Device::Facts().UsesSoftwareRenderer ? Quality::Low : Quality::High;
	}
}

std::string SettingDefaultLoader::Filename(Quality inQuality)
{
	const std::string_view name = engine::EnumName(inQuality);
	// `Medium` gives "MediumSettings". A value without a name in the enumeration falls back to
	// "LowSettings".
	return std::string(name.empty() ? engine::EnumName(Quality::Low) : name) + "Settings";
}

Quality SettingDefaultLoader_iOS::GetQuality()
{
	engine::Log::Information("------ IOS: " + std::string(engine::EnumName(Quality::Medium)));
	return Quality::Medium;
}

} // namespace Settings
