/*
 * Reads and writes the settings file and reads built-in defaults, both as JSON. The file
 * operations depend on `DiskAccessEnabled`, so on consoles the file counts as missing; assets are
 * loaded there as well.
 */
#include "game/settings/options/SettingsDataAccess.h"

#include "game/core/data/DataNodeJson.h"

#include "engine/core/Device.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/core/Storage.h"

namespace Settings
{

bool SettingsDataAccess::DiskAccessEnabled()
{
	return !engine::Device::IsConsole();
}

std::optional<DataParsing::DataNode> SettingsDataAccess::LoadSettings()
{
	if (!SettingsFileExists())
	{
		return std::nullopt;
	}
	try
	{
		return DataParsing::DataNodeJson::FromJsonFile(SettingsFileName());
	}
	catch (const std::exception& error)
	{
		engine::Log::Error("The settings file can't be read: {}", error.what());
		// An unreadable file gives the same result as a missing one, so the caller needs just one
		// fallback.
		return std::nullopt;
	}
}

bool SettingsDataAccess::Save(const DataParsing::DataNode& inContent)
{
	// Without disk access nothing is written and the result is true, so consoles don't report a
	// failed save.
	return !DiskAccessEnabled() ||
	       engine::Storage::Write(SettingsFileName(), DataParsing::DataNodeJson::ToJson(inContent));
}

bool SettingsDataAccess::FileExists(const std::string& inFileName)
{
	return DiskAccessEnabled() && engine::Storage::Exists(inFileName);
}

void SettingsDataAccess::DeleteSettings()
{
	if (SettingsFileExists())
	{
		engine::Storage::Delete(SettingsFileName());
	}
}

std::optional<DataParsing::DataNode> SettingsDataAccess::LoadAsset(const std::string& inPath)
{
	// Checked before parsing, so that a missing asset is logged with its path.
	if (!engine::Resources::Text(inPath))
	{
		engine::Log::Error("Can't find asset " + inPath);
		return std::nullopt;
	}
	return DataParsing::DataNodeJson::FromJsonResource(inPath);
}

} // namespace Settings
