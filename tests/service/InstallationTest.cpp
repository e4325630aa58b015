#include "engine/core/Storage.h"

#include "tests/support/FullDisk.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>

namespace fs = std::filesystem;

namespace
{

class InstallationTest : public testing::Test
{
protected:
	InstallationTest() { fs::remove_all(m_Folder); }

	bool MakeCertificate(const std::string& inHost = "127.0.0.1") const
	{
		const std::string command = "tools/make-certificate " + inHost + " '" + m_Folder.string() + "' 2>/dev/null";
		return std::system(command.c_str()) == 0;
	}
	static std::string Read(const fs::path& inFile)
	{
		std::ifstream file(inFile);
		return {std::istreambuf_iterator<char>(file), {}};
	}

	const fs::path m_Folder = fs::absolute(engine::Storage::Folder()) / "an installation";
};

} // namespace

TEST_F(InstallationTest, FullDiskDestroysNoCertificate)
{
	const auto makeWithoutRoom = [&] {
		const FullDisk disk(0);
		return MakeCertificate();
	};
	const auto readAll = [&] {
		std::map<std::string, std::string> files;
		for (const fs::directory_entry& entry : fs::directory_iterator(m_Folder))
		{
			files[entry.path().filename()] = Read(entry.path());
		}
		return files;
	};
	EXPECT_FALSE(makeWithoutRoom());
	EXPECT_TRUE(MakeCertificate()) << "works again with free space";
	const std::map<std::string, std::string> files = readAll();
	EXPECT_EQ(files.size(), 4u);
	EXPECT_FALSE(makeWithoutRoom());
	EXPECT_EQ(readAll(), files);
}

// Older versions of make-certificate left it empty on a full disk.
TEST_F(InstallationTest, LostCaCertificateIsRestoredForExistingClients)
{
	ASSERT_TRUE(MakeCertificate());
	const std::string players = m_Folder / "players.pem";
	for (const bool isEmpty : {true, false})
	{
		fs::rename(m_Folder / "ca.pem", players);
		if (isEmpty)
		{
			std::ofstream(m_Folder / "ca.pem").flush();
		}
		EXPECT_TRUE(MakeCertificate("moved.example.org"));
		for (const std::string& authority : {players, (m_Folder / "ca.pem").string()})
		{
			const std::string files = "'" + authority + "' '" + (m_Folder / "certificate.pem").string() + "'";
			EXPECT_EQ(std::system(("openssl verify -CAfile " + files).c_str()), 0) << isEmpty;
		}
	}
}
