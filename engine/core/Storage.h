#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine
{

// The folder with this player's files, which persist between runs. Two clients on one machine with different folders
// are two players.
class Storage
{
public:
	static const std::string& Folder();
	static void SetFolder(std::string inFolder);

	static bool Exists(const std::string& inPath);
	static std::optional<std::string> Read(const std::string& inPath);
	enum class Access
	{
		Everybody,
		Owner // other users of this machine can't read it
	};
	// Atomic: writes a temporary file and renames it, so that a failed write never destroys the old file. Returns false
	// and logs an error on failure.
	static bool Write(const std::string& inPath, std::string_view inContent, Access inAccess = Access::Everybody);
	static bool Delete(const std::string& inPath);
};

// Small settings by key, in a file in the storage folder that is written on every change.
class Preferences
{
public:
	static bool Has(const std::string& inKey);
	static std::string Text(const std::string& inKey, const std::string& inDefault = {});
	static int Number(const std::string& inKey, int inDefault = 0);
	static float Float(const std::string& inKey, float inDefault = 0.0f);
	static void SetText(const std::string& inKey, const std::string& inValue);
	static void SetNumber(const std::string& inKey, int inValue);
	static void SetFloat(const std::string& inKey, float inValue);
	static void Delete(const std::string& inKey);
};

} // namespace engine
