#pragma once

#include <optional>
#include <string>

namespace DataParsing
{
class DataNode;
}

namespace Settings
{

// The player's settings file, and the defaults that come with the game.
class SettingsDataAccess
{
public:
	// In the player's storage folder.
	static std::string SettingsFileName() { return "settings.data"; }
	// Consoles keep no files: every start is the first one there.
	static bool DiskAccessEnabled();

	// None, and a logged error, when the file can't be read as a tree.
	static std::optional<DataParsing::DataNode> LoadSettings();
	// False, and a logged error, when the file couldn't be written. The old one is untouched then.
	static bool Save(const DataParsing::DataNode& inContent);

	static bool FileExists(const std::string& inFileName);
	static bool SettingsFileExists() { return FileExists(SettingsFileName()); }
	static void DeleteSettings();

	// None, and a logged error, when the game data lack it.
	static std::optional<DataParsing::DataNode> LoadAsset(const std::string& inPath);
};

} // namespace Settings
