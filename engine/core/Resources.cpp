/*
 * Finds resource files by paths without extension, in the data folder or an added folder, and
 * caches what is loaded by type and path. A lookup first refuses paths that could lead outside,
 * then chooses the folder, then looks for a matching file. The cache owns one reference to each
 * resource, so a use count of 1 means that nobody else holds it; both unloading functions depend
 * on this.
 */
#include "engine/core/Resources.h"

#include "engine/core/Unicode.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <vector>

namespace engine
{

namespace
{

std::string FindDataFolder()
{
	// With an error code, a failed call yields an empty path or false instead of an exception, and
	// an empty start is skipped.
	std::error_code error;
	// Searches the program's folder and those above it, then the current folder and those above it.
	for (std::filesystem::path start :
	     {std::filesystem::read_symlink("/proc/self/exe", error).parent_path(), std::filesystem::current_path(error)})
	{
		for (; !start.empty(); start = start.parent_path())
		{
			// Requires the subfolder too, so that an unrelated folder named "data" isn't taken.
			if (std::filesystem::is_directory(start / "data" / "scenes", error))
			{
				return (start / "data").string();
			}
			// The parent of the root is the root itself, so the path never becomes empty and the
			// loop would not end.
			if (start == start.parent_path())
			{
				break;
			}
		}
	}
	return "data";
}

std::string& Folder()
{
	static std::string folder = FindDataFolder();
	return folder;
}

// A path such as "templates/added:2/Crate" leads to the file templates/Crate.xml in the third added folder.
constexpr std::string_view ADDED_MARK = "added:";

std::vector<std::string>& AddedFolders()
{
	static std::vector<std::string> folders;
	return folders;
}

// The file's path without its extension.
std::string Locate(std::string inPath)
{
	const std::size_t mark = inPath.find(ADDED_MARK);
	if (mark == std::string::npos)
	{
		return Folder() + "/" + inPath;
	}
	// For "templates/added:2/Crate", atoi reads 2 and stops at the slash. An index without a
	// folder, including a negative one, which wraps to a huge value, falls back to the data folder
	// below.
	const auto index = static_cast<std::size_t>(std::atoi(inPath.c_str() + mark + ADDED_MARK.size()));
	// Removes "added:2/", which leaves "templates/Crate". If no slash follows the mark, npos + 1
	// wraps to 0 and the count becomes huge, so everything from the mark on is erased.
	inPath.erase(mark, inPath.find('/', mark) + 1 - mark);
	return (index < AddedFolders().size() ? AddedFolders()[index] : Folder()) + "/" + inPath;
}

// Against path traversal: a path from untrusted data must not lead out of the data folder.
bool IsInside(const std::string& inPath)
{
	// Two adjacent dots are refused anywhere, even within a name such as "a..b".
	return !inPath.empty() && inPath.front() != '/' && inPath.find("..") == std::string::npos;
}

using CacheKey = std::pair<std::type_index, std::string>;

std::map<CacheKey, std::shared_ptr<void>>& Cache()
{
	static std::map<CacheKey, std::shared_ptr<void>> cache;
	return cache;
}

} // namespace

const std::string& Resources::DataFolder()
{
	return Folder();
}

void Resources::SetDataFolder(std::string inFolder)
{
	Folder() = std::move(inFolder);
	// The keys don't contain the data folder, so old entries would otherwise answer for files of
	// the new one. Resources still held elsewhere stay alive.
	Cache().clear();
}

std::optional<std::string> Resources::FindFile(const std::string& inPath,
                                               std::initializer_list<std::string_view> inEndings)
{
	if (!IsInside(inPath))
	{
		return std::nullopt;
	}
	const std::string place = Locate(inPath);
	// The order of the endings is their priority: the first existing file wins.
	for (const std::string_view ending : inEndings)
	{
		std::string file = place + std::string(ending);
		std::error_code error;
		if (std::filesystem::is_regular_file(file, error))
		{
			return file;
		}
	}
	return std::nullopt;
}

bool Resources::Exists(const std::string& inPath)
{
	for (const char* folder : {"", "templates/"})
	{
		// A refused path becomes empty; its folder can't be opened, so the loop below has no
		// entries.
		const std::filesystem::path file = IsInside(inPath) ? Locate(folder + inPath) : "";
		std::error_code error;
		for (const std::filesystem::directory_entry& entry :
		     std::filesystem::directory_iterator(file.parent_path(), error))
		{
			// Compares names without the last extension: "Crate.xml" matches "Crate", and so does
			// a subfolder named "Crate".
			if (entry.path().stem() == file.filename())
			{
				return true;
			}
		}
	}
	return false;
}

std::string Resources::AddFolder(std::string inFolder)
{
	AddedFolders().push_back(std::move(inFolder));
	// The first folder gives "added:0/". Locate recognizes this mark inside a path and takes the
	// index from it.
	return std::string(ADDED_MARK) + std::to_string(AddedFolders().size() - 1) + "/";
}

void Resources::UnloadCached(std::type_index inType, const std::string& inPath)
{
	const auto found = Cache().find({inType, inPath});
	if (found != Cache().end() && found->second.use_count() == 1)
	{
		Cache().erase(found);
	}
}

std::shared_ptr<void> Resources::LoadCached(std::type_index inType, const std::string& inPath,
                                            const std::function<std::shared_ptr<void>()>& inLoad)
{
	const CacheKey key(inType, inPath);
	const auto found = Cache().find(key);
	if (found != Cache().end())
	{
		return found->second;
	}
	std::shared_ptr<void> loaded = inLoad();
	// A failed load isn't remembered, so the next request tries again.
	if (loaded != nullptr)
	{
		Cache()[key] = loaded;
	}
	return loaded;
}

void Resources::UnloadUnused()
{
	// Repeated, because an unloaded material may have been the last user of its textures.
	while (std::erase_if(Cache(), [](const auto& inEntry) { return inEntry.second.use_count() == 1; }) > 0)
	{
	}
}

std::optional<std::string> Resources::Text(const std::string& inPath)
{
	const std::shared_ptr<TextResource> resource = Load<TextResource>(inPath);
	return resource != nullptr ? std::optional(resource->Text) : std::nullopt;
}

std::shared_ptr<TextResource> ResourceLoader<TextResource>::Load(const std::string& inPath)
{
	// If several files share the name, the earlier ending wins, such as .json before .txt.
	const std::optional<std::string> file = Resources::FindFile(inPath, {".json", ".txt", ".csv", ".tsv", ".xml"});
	if (!file)
	{
		return nullptr;
	}
	std::ifstream stream(*file, std::ios::binary);
	std::ostringstream text;
	text << stream.rdbuf();
	return std::make_shared<TextResource>(TextResource{std::string(StripBom(text.view()))});
}

} // namespace engine
