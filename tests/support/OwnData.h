#pragma once

#include "engine/core/Resources.h"
#include "engine/core/Storage.h"

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

// Replaces a file of the game's data for this process only. On first use, the data folder is replaced with a copy made
// of links.
inline void ReplaceData(const std::string& inPath, const std::string& inText)
{
	namespace fs = std::filesystem;
	const fs::path folder = fs::absolute(engine::Storage::Folder()) / "data";
	if (engine::Resources::DataFolder() != folder)
	{
		fs::remove_all(folder);
		const fs::path original = fs::absolute(engine::Resources::DataFolder());
		fs::create_directories(folder);
		for (const fs::directory_entry& entry : fs::recursive_directory_iterator(original))
		{
			const fs::path copy = folder / entry.path().lexically_relative(original);
			entry.is_directory() ? (void)fs::create_directory(copy) : fs::create_symlink(entry.path(), copy);
		}
		engine::Resources::SetDataFolder(folder);
	}
	fs::remove(folder / inPath);
	fs::create_directories((folder / inPath).parent_path());
	std::ofstream(folder / inPath) << inText;
}

// Adds the data that only tests use: levels, characters and brains.
inline void AddTestData()
{
	namespace fs = std::filesystem;
	const fs::path tests = fs::canonical(fs::absolute(engine::Resources::DataFolder()) / "../tests");
	for (const fs::path& extra : {tests / "data", tests / "unused/data"})
	{
		std::error_code isMissing; // the second folder can be removed
		for (const fs::directory_entry& entry : fs::recursive_directory_iterator(extra, isMissing))
		{
			if (entry.is_regular_file())
			{
				std::ifstream file(entry.path());
				ReplaceData(entry.path().lexically_relative(extra),
				            {std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()});
			}
		}
	}
}
