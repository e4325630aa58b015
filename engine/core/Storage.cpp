#include "engine/core/Storage.h"

#include "engine/core/Log.h"

#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>

#include <unistd.h>

namespace engine
{

namespace
{

std::string DefaultFolder()
{
	const char* data = std::getenv("XDG_DATA_HOME");
	const char* home = std::getenv("HOME");
	return data != nullptr && *data != '\0' ? std::string(data) + "/heist"
	       : home != nullptr                ? std::string(home) + "/.local/share/heist"
	                                        : std::string("saved");
}

std::string& TheFolder()
{
	static std::string folder = DefaultFolder();
	return folder;
}

std::string FullPath(const std::string& inPath)
{
	return TheFolder() + "/" + inPath;
}

constexpr const char* PREFERENCES_FILE = "preferences.txt";

// One "key=value" per line. Line breaks, "=" and backslashes are escaped by a backslash.
std::string Escape(std::string_view inText)
{
	std::string escaped;
	for (const char character : inText)
	{
		if (character == '\\' || character == '=')
		{
			escaped += '\\';
		}
		escaped += character == '\n' ? std::string_view("\\n") : std::string_view(&character, 1);
	}
	return escaped;
}

using Entries = std::map<std::string, std::string>;

Entries ReadEntries()
{
	Entries entries;
	std::string part[2];
	int side = 0;
	const std::string text = Storage::Read(PREFERENCES_FILE).value_or("");
	for (std::size_t i = 0; i < text.size(); ++i)
	{
		if (text[i] == '\n')
		{
			entries[part[0]] = part[1];
			part[0].clear();
			part[1].clear();
			side = 0;
		}
		else if (text[i] == '=' && side == 0)
		{
			side = 1;
		}
		else if (text[i] == '\\' && i + 1 < text.size())
		{
			++i;
			part[side] += text[i] == 'n' ? '\n' : text[i];
		}
		else
		{
			part[side] += text[i];
		}
	}
	return entries;
}

// Reads the file again if the storage folder has changed.
Entries& TheEntries()
{
	static Entries entries;
	static std::string folder;
	if (folder != TheFolder())
	{
		folder = TheFolder();
		entries = ReadEntries();
	}
	return entries;
}

void SaveEntries()
{
	std::string text;
	for (const auto& [key, value] : TheEntries())
	{
		text += Escape(key) + "=" + Escape(value) + "\n";
	}
	Storage::Write(PREFERENCES_FILE, text);
}

} // namespace

const std::string& Storage::Folder()
{
	return TheFolder();
}

void Storage::SetFolder(std::string inFolder)
{
	TheFolder() = std::move(inFolder);
}

bool Storage::Exists(const std::string& inPath)
{
	std::error_code error;
	return std::filesystem::exists(FullPath(inPath), error);
}

std::optional<std::string> Storage::Read(const std::string& inPath)
{
	std::ifstream stream(FullPath(inPath), std::ios::binary);
	if (!stream)
	{
		return std::nullopt;
	}
	std::string text;
	std::array<char, 65536> block;
	do
	{
		stream.read(block.data(), block.size());
		text.append(block.data(), static_cast<std::size_t>(stream.gcount()));
	} while (stream);
	// A partly read file counts as missing.
	return stream.bad() ? std::nullopt : std::optional(std::move(text));
}

bool Storage::Write(const std::string& inPath, std::string_view inContent, Access inAccess)
{
	const std::string file = FullPath(inPath);
	const std::string temporary = file + ".new" + std::to_string(::getpid());
	std::error_code error;
	std::filesystem::create_directories(std::filesystem::path(file).parent_path(), error);
	{
		std::ofstream stream(temporary, std::ios::binary | std::ios::trunc);
		if (inAccess == Access::Owner)
		{
			using Permissions = std::filesystem::perms;
			std::filesystem::permissions(temporary, Permissions::owner_read | Permissions::owner_write, error);
		}
		stream.write(inContent.data(), static_cast<std::streamsize>(inContent.size()));
		stream.flush();
		if (!stream)
		{
			Log::Error("Can't write the file " + inPath);
			std::filesystem::remove(temporary, error);
			return false;
		}
	}
	std::filesystem::rename(temporary, file, error);
	if (error)
	{
		Log::Error("Can't write the file " + inPath + ": " + error.message());
		std::filesystem::remove(temporary, error);
		return false;
	}
	return true;
}

bool Storage::Delete(const std::string& inPath)
{
	std::error_code error;
	return std::filesystem::remove(FullPath(inPath), error);
}

bool Preferences::Has(const std::string& inKey)
{
	return TheEntries().contains(inKey);
}

std::string Preferences::Text(const std::string& inKey, const std::string& inDefault)
{
	const auto found = TheEntries().find(inKey);
	return found != TheEntries().end() ? found->second : inDefault;
}

int Preferences::Number(const std::string& inKey, int inDefault)
{
	const std::string text = Text(inKey);
	char* end = nullptr;
	const long number = std::strtol(text.c_str(), &end, 10);
	return end != text.c_str() && *end == '\0' ? static_cast<int>(number) : inDefault;
}

float Preferences::Float(const std::string& inKey, float inDefault)
{
	const std::string text = Text(inKey);
	char* end = nullptr;
	const float number = std::strtof(text.c_str(), &end);
	return end != text.c_str() && *end == '\0' ? number : inDefault;
}

void Preferences::SetText(const std::string& inKey, const std::string& inValue)
{
	TheEntries()[inKey] = inValue;
	SaveEntries();
}

void Preferences::SetNumber(const std::string& inKey, int inValue)
{
	SetText(inKey, std::to_string(inValue));
}

void Preferences::SetFloat(const std::string& inKey, float inValue)
{
	char text[32];
	std::snprintf(text, sizeof(text), "%.9g", static_cast<double>(inValue));
	SetText(inKey, text);
}

void Preferences::Delete(const std::string& inKey)
{
	if (TheEntries().erase(inKey) > 0)
	{
		SaveEntries();
	}
}

} // namespace engine
