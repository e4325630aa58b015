/*
 * Creates a uniquely named folder and removes it with its contents on destruction.
 */
#include "engine/core/TemporaryFolder.h"

#include <cerrno>
#include <cstdlib>
#include <system_error>

namespace engine
{

TemporaryFolder::TemporaryFolder(const std::string& inName, const std::filesystem::path& inParent)
    : m_Path((inParent / (inName + "-XXXXXX")).string())
{
	// Replaces the X's within m_Path itself, so Path() gives the real name.
	if (::mkdtemp(m_Path.data()) == nullptr)
	{
		const std::error_code reason(errno, std::generic_category());
		throw std::filesystem::filesystem_error("cannot create a temporary folder", m_Path, reason);
	}
}

TemporaryFolder::~TemporaryFolder()
{
	// Takes the error, so the destructor doesn't throw.
	std::error_code ignored;
	std::filesystem::remove_all(m_Path, ignored);
}

} // namespace engine
