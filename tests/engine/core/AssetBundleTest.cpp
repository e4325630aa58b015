#include "engine/core/AssetBundle.h"

#include "engine/core/Storage.h"
#include "tests/support/FullDisk.h"

#include <gtest/gtest.h>

using namespace engine;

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
