#pragma once

#include <optional>
#include <string>

namespace DataParsing
{
class DataNode;
}

namespace Settings
{

// Access to the player's settings file and to the built-in defaults.
class SettingsDataAccess
{
public:
	// In the player's storage folder.
	static std::string SettingsFileName() { return "settings.data"; }
	// False on consoles, which store no files: every start is like the first one.
	static bool DiskAccessEnabled();

	// Returns nullopt if there is no file. If it can't be parsed, also logs an error.
	static std::optional<DataParsing::DataNode> LoadSettings();
	// Logs an error and returns false if the file could not be written. Then the old one is unchanged.
	static bool Save(const DataParsing::DataNode& inContent);

	static bool FileExists(const std::string& inFileName);
	static bool SettingsFileExists() { return FileExists(SettingsFileName()); }

	// Logs an error and returns nullopt if there is no such resource.
	static std::optional<DataParsing::DataNode> LoadAsset(const std::string& inPath);

	// --- Not called yet ---
	static void DeleteSettings();
};

} // namespace Settings
