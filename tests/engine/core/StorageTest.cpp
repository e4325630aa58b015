#include "engine/core/Storage.h"

#include "engine/core/Resources.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace engine;

namespace
{

// A resource that holds another one, as a material holds its textures.
struct Shelf
{
	std::shared_ptr<Shelf> Below;

	static std::shared_ptr<Shelf> LoadResource(const std::string& inPath)
	{
		auto shelf = std::make_shared<Shelf>();
		shelf->Below = inPath.empty() ? nullptr : Resources::Load<Shelf>(inPath.substr(1));
		return shelf;
	}
};

} // namespace

TEST(Resources, UnusedResourcesAreUnloadedWithTheirDependencies)
{
	const std::shared_ptr<Shelf> kept = Resources::Load<Shelf>("xx");
	const std::weak_ptr<Shelf> unused = Resources::Load<Shelf>("xxxx");
	const std::weak_ptr<Shelf> below = unused.lock()->Below;
	EXPECT_EQ(below.lock()->Below, kept);
	Resources::UnloadUnused();
	EXPECT_TRUE(unused.expired());
	EXPECT_TRUE(below.expired());
	EXPECT_EQ(Resources::Load<Shelf>("xx"), kept);
	EXPECT_NE(kept->Below, nullptr);
}

TEST(Preferences, AnyTextSurvivesAndBelongsToItsFolder)
{
	const std::string first = Storage::Folder() + "/first";
	const std::string second = Storage::Folder() + "/second";
	const std::pair<std::string, std::string> texts[] = {
	    {"plain", "English"}, {"a=b", "c=d\\n\ne\\"}, {"empty", ""}, {"\\", "="}, {"Имя", "Анна"}};
	Storage::SetFolder(first);
	for (const auto& [key, text] : texts)
	{
		Preferences::SetText(key, text);
	}
	Preferences::SetNumber("number", -7);
	Preferences::SetFloat("float", 0.1f);

	Storage::SetFolder(second);
	EXPECT_FALSE(Preferences::Has("plain"));
	EXPECT_EQ(Preferences::Number("number", 3), 3);
	Preferences::SetText("plain", "Russian");

	Storage::SetFolder(first);
	for (const auto& [key, text] : texts)
	{
		EXPECT_TRUE(Preferences::Has(key)) << key;
		EXPECT_EQ(Preferences::Text(key, "lost"), text) << key;
	}
	EXPECT_EQ(Preferences::Number("number"), -7);
	EXPECT_EQ(Preferences::Float("float"), 0.1f);
	EXPECT_EQ(Preferences::Number("plain", 5), 5) << "not a number";
	Preferences::Delete("plain");
	EXPECT_FALSE(Preferences::Has("plain"));
}

TEST(Storage, FailedWriteKeepsExistingFiles)
{
	EXPECT_TRUE(Storage::Write("saves/one.data", "old"));
	// Writing fails because there is a folder of that name.
	EXPECT_TRUE(Storage::Write("blocked/file", ""));
	EXPECT_FALSE(Storage::Write("blocked", "new"));
	EXPECT_TRUE(Storage::Exists("blocked/file"));
	EXPECT_TRUE(Storage::Write("saves/one.data", "new"));
	EXPECT_EQ(Storage::Read("saves/one.data"), "new");
	EXPECT_EQ(Storage::Read("saves/two.data"), std::nullopt);
	int files = 0;
	for (const auto& entry : std::filesystem::recursive_directory_iterator(Storage::Folder()))
	{
		files += entry.is_regular_file() ? 1 : 0;
	}
	EXPECT_EQ(files, 2) << "no temporary file is left";
}
