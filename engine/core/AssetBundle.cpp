#include "engine/core/AssetBundle.h"

#include "engine/core/Log.h"
#include "engine/core/TemporaryFolder.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <optional>
#include <stdexcept>

#include <unistd.h>

namespace engine
{

namespace
{

constexpr std::string_view HEAD = "HeistBundle 1";
constexpr std::string_view TEMPLATES = "templates/";

constexpr std::string_view FOLDERS = "heist-bundles-"; // followed by the process ID and a random text

// Deletes the folders that crashed processes left behind.
void RemoveLeftFolders(const std::filesystem::path& inTemporary)
{
	std::error_code error;
	for (const auto& entry : std::filesystem::directory_iterator(inTemporary, error))
	{
		const std::string name = entry.path().filename().string();
		const int process = name.starts_with(FOLDERS) ? std::atoi(name.c_str() + FOLDERS.size()) : 0;
		if (process > 0 && kill(process, 0) != 0 && errno == ESRCH)
		{
			std::filesystem::remove_all(entry.path(), error);
		}
	}
}

// The unpacked bundles of this process. The files stay until it ends, because textures and sounds are loaded lazily,
// and each map opens its lighting again.
class UnpackedBundles
{
public:
	std::string MakeFolder()
	{
		if (!m_Folder)
		{
			RemoveLeftFolders(std::filesystem::temp_directory_path());
			// A new folder of its own: other users of this machine could have put links into one with a known name.
			m_Folder.emplace(std::string(FOLDERS) + std::to_string(getpid()));
		}
		const std::string folder = m_Folder->Path() + "/" + std::to_string(m_Count++);
		std::filesystem::create_directory(folder);
		return folder;
	}
	// Keyed by file and modification time, because a newer version may have been downloaded.
	std::shared_ptr<AssetBundle>& Of(const std::string& inFile)
	{
		std::error_code error;
		return m_Bundles[{inFile, std::filesystem::last_write_time(inFile, error)}];
	}

private:
	std::optional<TemporaryFolder> m_Folder;
	int m_Count = 0;
	std::map<std::pair<std::string, std::filesystem::file_time_type>, std::shared_ptr<AssetBundle>> m_Bundles;
};

// A truncated texture would load, but black. So a full disk must be detected here.
void WriteWhole(const std::filesystem::path& inFile, const std::string& inContent)
{
	std::filesystem::create_directories(inFile.parent_path());
	std::ofstream stream(inFile, std::ios::binary);
	stream << inContent;
	stream.close(); // flushes the last bytes
	if (!stream)
	{
		throw std::runtime_error("'" + inFile.string() + "' cannot be written");
	}
}

bool LeadsOutside(const std::string& inPath)
{
	return inPath.empty() || inPath.front() == '/' || inPath.find("..") != std::string::npos;
}

} // namespace

std::shared_ptr<AssetBundle> AssetBundle::Open(const std::string& inFile)
{
	static UnpackedBundles unpacked;
	std::shared_ptr<AssetBundle>& known = unpacked.Of(inFile);
	if (known != nullptr)
	{
		return known;
	}
	std::string folder;
	try
	{
		std::ifstream stream(inFile, std::ios::binary);
		std::string head;
		if (!std::getline(stream, head) || head != HEAD)
		{
			throw std::runtime_error("not an asset bundle");
		}
		auto bundle = std::make_shared<AssetBundle>();
		folder = unpacked.MakeFolder();
		bundle->m_Root = Resources::AddFolder(folder);
		bundle->Unpack(stream, folder);
		known = bundle;
		return bundle;
	}
	catch (const std::exception& error)
	{
		Log::Error(inFile + ": " + error.what());
		// If the disk is full, partly unpacked files would keep it full.
		std::error_code ignored;
		std::filesystem::remove_all(folder, ignored);
		return nullptr;
	}
}

void AssetBundle::Unpack(std::istream& inStream, const std::string& inFolder)
{
	std::size_t length = 0;
	std::string path;
	while (inStream >> length && std::getline(inStream.ignore(1), path))
	{
		constexpr std::size_t MAX_FILE_SIZE = 64 << 20;
		if (LeadsOutside(path) || length > MAX_FILE_SIZE)
		{
			throw std::runtime_error("'" + path + "' cannot be unpacked");
		}
		std::string content(length, '\0');
		if (!inStream.read(content.data(), static_cast<std::streamsize>(length)))
		{
			throw std::runtime_error("truncated in '" + path + "'");
		}
		WriteWhole(std::filesystem::path(inFolder) / path, content);

		std::string name = std::filesystem::path(path).replace_extension().string();
		m_Names.push_back(name.starts_with(TEMPLATES) ? name.substr(TEMPLATES.size()) : name);
	}
	if (!inStream.eof())
	{
		throw std::runtime_error("damaged after '" + path + "'");
	}
}

bool AssetBundle::Holds(const std::string& inName) const
{
	return std::find(m_Names.begin(), m_Names.end(), inName) != m_Names.end();
}

} // namespace engine
