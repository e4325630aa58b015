#include "engine/core/AssetBundle.h"

#include "engine/core/Storage.h"
#include "tests/support/FullDisk.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <unistd.h>

using namespace engine;

// Any user of a machine can see the process's ID and create folders for temporary files.
TEST(AssetBundleTest, FollowsNoLinksThatOthersHavePrepared)
{
	Storage::Write("diary", "dear diary");
	Storage::Write("bundle", "HeistBundle 1\n5 light.txt\nlight");
	const std::filesystem::path prepared =
	    std::filesystem::temp_directory_path() / ("heist-bundles-" + std::to_string(getpid()));
	std::filesystem::create_directories(prepared / "0");
	std::filesystem::create_symlink(std::filesystem::absolute(Storage::Folder()) / "diary", prepared / "0/light.txt");
	EXPECT_NE(AssetBundle::Open(Storage::Folder() + "/bundle"), nullptr);
	EXPECT_EQ(Storage::Read("diary"), "dear diary");
	std::filesystem::remove_all(prepared);
}

TEST(AssetBundleTest, ReturnsNullIfTheDiskIsFull)
{
	// The shorter content is only written when its file is closed.
	for (const std::size_t length : {5'000, 500'000})
	{
		const std::string name = std::to_string(length);
		Storage::Write(name, "HeistBundle 1\n" + name + " light.txt\n" + std::string(length, 'x'));
		const std::string file = Storage::Folder() + "/" + name;
		{
			const FullDisk disk(2'000);
			EXPECT_EQ(AssetBundle::Open(file), nullptr) << length;
		}
		const std::shared_ptr<AssetBundle> bundle = AssetBundle::Open(file);
		ASSERT_NE(bundle, nullptr) << "there is space again";
		EXPECT_EQ(bundle->Load<TextResource>("light")->Text.size(), length);
	}
}
