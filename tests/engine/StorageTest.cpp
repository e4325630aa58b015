#include "engine/core/Storage.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace engine;

TEST(Preferences, SurviveAnyTextAndBelongToTheirFolder)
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
	EXPECT_EQ(Preferences::Number("plain", 5), 5) << "no number";
	Preferences::Delete("plain");
	EXPECT_FALSE(Preferences::Has("plain"));
}

TEST(Storage, AFailedWriteCostsNothing)
{
	EXPECT_TRUE(Storage::Write("saves/one.data", "old"));
	// A folder stands where the file should go.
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
