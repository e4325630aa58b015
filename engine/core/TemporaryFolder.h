#pragma once

#include <filesystem>
#include <string>

namespace engine
{

// A new folder for temporary files, which is deleted with this object.
class TemporaryFolder
{
public:
	// The folder's name begins with that. Throws std::filesystem::filesystem_error if it can't be created.
	explicit TemporaryFolder(const std::string& inName,
	                         const std::filesystem::path& inParent = std::filesystem::temp_directory_path());
	~TemporaryFolder();
	TemporaryFolder(const TemporaryFolder&) = delete;
	TemporaryFolder& operator=(const TemporaryFolder&) = delete;

	const std::string& Path() const { return m_Path; }

private:
	std::string m_Path;
};

} // namespace engine
