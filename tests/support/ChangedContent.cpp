#include "tests/support/ChangedContent.h"

#include "engine/core/Resources.h"
#include "engine/core/Storage.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

namespace fs = std::filesystem;

ChangedContent::ChangedContent() : m_Folder(engine::Storage::Folder() + "/content")
{
	fs::remove_all(m_Folder);
	fs::create_directories(m_Folder);
	for (const auto& entry : fs::directory_iterator(fs::absolute(engine::Resources::DataFolder())))
	{
		if (entry.path().filename() != "Backend")
		{
			fs::create_symlink(entry.path(), fs::path(m_Folder) / entry.path().filename());
		}
	}
	fs::copy(engine::Resources::DataFolder() + "/Backend", m_Folder + "/Backend", fs::copy_options::recursive);
}

ChangedContent& ChangedContent::Replace(const std::string& inFile, const std::string& inOld, const std::string& inNew)
{
	const std::string path = m_Folder + "/Backend/" + inFile;
	std::ifstream in(path);
	std::string text(std::istreambuf_iterator<char>(in), {});
	const std::size_t place = text.find(inOld);
	EXPECT_NE(place, std::string::npos) << inFile << " has no " << inOld;
	std::ofstream(path) << (place != std::string::npos ? text.replace(place, inOld.size(), inNew) : text);
	return *this;
}
