#include "game/core/text/TextBase.h"
#include "game/core/text/LocalizationTable.h"
#include "game/core/text/TextBaseSettings.h"

#include "engine/core/Resources.h"
#include "engine/core/Storage.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

using namespace TextLocalization;
using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::IsSupersetOf;

namespace
{

class TextBaseTest : public testing::Test
{
protected:
	LogLines m_Log;

	// A data folder of the test's own with two tables.
	static void UseOwnData()
	{
		engine::Storage::Write("data/TextBaseSettings.json",
		                       R"({"m_StandardTextFiles": ["Texts/First", "Texts/Second", "Texts/Missing"],
		                        "m_AvailableLanguages": [{"m_LanguageId": "English", "m_LanguageName": "English"},
		                                                 {"m_LanguageId": "Russian", "m_LanguageName": "Русский"}]})");
		engine::Storage::Write("data/Texts/First.csv", "\xEF\xBB\xBFKEYID,English,Russian\nhi,Hello,Привет\nboth,1,2\n"
		                                               "empty,,\nlock,Door,Дверь\n");
		engine::Storage::Write("data/Texts/Second.csv", "KEYID,English,Russian\nboth,3,4\n");
		engine::Resources::SetDataFolder(engine::Storage::Folder() + "/data");
	}
};

} // namespace

TEST_F(TextBaseTest, TableFallsBackToEnglish)
{
	engine::Preferences::SetText("Language", "Russian");
	const LocalizationTable table = LocalizationTable::FromString("KEYID,English,Russian\n"
	                                                              "full,Yes,Да\n"
	                                                              "gap,Yes,\n"
	                                                              "short,Yes\n"
	                                                              "none\n"
	                                                              " full ,No,Нет\n"
	                                                              "marks,x,\u201Cа\u2026\u201D\\nб\u2019\n");
	const std::pair<const char*, const char*> cases[] = {
	    {"full", "Да"}, {"gap", "Yes"}, {"short", "Yes"}, {"marks", "\"а...\"\nб'"}};
	for (const auto& [key, text] : cases)
	{
		ASSERT_NE(table[key], nullptr) << key;
		EXPECT_EQ(*table[key], text);
	}
	EXPECT_FALSE(table.KeyExists("none"));
	EXPECT_THAT(m_Log.All(), ElementsAre("String no current language Russian or default value for id none"));
}

TEST_F(TextBaseTest, TableWithAnInvalidHeaderStaysEmpty)
{
	engine::Preferences::SetText("Language", "Russian");
	const std::pair<const char*, const char*> cases[] = {
	    {"key,English\nhi,Hello", "Localization table load failed, header possibly wrong String"},
	    {"KEYID,German\nhi,Hallo", "String contain neither default language nor selected language Russian"},
	};
	for (const auto& [text, message] : cases)
	{
		EXPECT_THAT(LocalizationTable::FromString(text).Values, IsEmpty());
		EXPECT_EQ(m_Log.All().back(), message);
	}
}

TEST_F(TextBaseTest, LaterTablesAndDownloadedTextsOverrideEarlierOnes)
{
	UseOwnData();
	EXPECT_EQ(TextBase::Get("hi"), "Hello");
	EXPECT_EQ(TextBase::Get("hi", "!"), "Hello!");
	EXPECT_EQ(TextBase::Get("both"), "3");
	EXPECT_EQ(TextBase::GetRaw("empty"), std::nullopt);
	EXPECT_EQ(TextBase::Get("nobody", "!"), "!NoKey-nobody");
	EXPECT_TRUE(TextBase::KeyExists("hi", "_long"));
	EXPECT_THAT(m_Log.All(),
	            ElementsAre("Localization resource table not found! - Texts/Missing", "Duplicated text id both"));

	TextBase::Instance().SetCdnText("\xEF\xBB\xBFKEYID\tEnglish\nhi\tGood day\nlock\t\nnew\tNews");
	EXPECT_EQ(TextBase::Get("hi"), "Good day");
	EXPECT_EQ(TextBase::Get("lock"), "Door");
	EXPECT_EQ(TextBase::Get("new"), "News");
	EXPECT_FALSE(TextBase::KeyExists("new"));
	TextBase::Instance().SetCdnText("<html>Not Found</html>");
	EXPECT_EQ(TextBase::Get("hi"), "Good day") << "a failed download keeps the old texts";
}

TEST_F(TextBaseTest, ChangingTheLanguageReloadsAndIsSaved)
{
	UseOwnData();
	::setenv("LC_ALL", "de_DE.UTF-8", 1);
	EXPECT_EQ(TextBase::CurrentLanguage(), "English");
	TextBase::SetCurrentLanguage("Klingon");
	EXPECT_THAT(m_Log.All(), Contains("Unsupported language Klingon"));
	EXPECT_FALSE(engine::Preferences::Has("Language"));
	TextBase::SetCurrentLanguageName("Русский");
	EXPECT_EQ(TextBase::Get("hi"), "Привет");
	EXPECT_EQ(engine::Preferences::Text("Language"), "Russian");
	EXPECT_EQ(TextBase::CurrentLanguageName(), "Русский");
}

TEST_F(TextBaseTest, RussianDeviceStartsInRussian)
{
	::setenv("LC_ALL", "ru_RU.UTF-8", 1);
	EXPECT_EQ(TextBase::CurrentLanguage(), "Russian");
}

TEST_F(TextBaseTest, EveryLanguageOfTheGameLoads)
{
	TextBase::SetReportLoadingErrors(true);
	ASSERT_NE(TextBase::Settings(), nullptr);
	for (const TextBaseSettings::LanguageInfo& language : TextBase::Settings()->m_AvailableLanguages)
	{
		TextBase::SetCurrentLanguage(language.m_LanguageId);
		EXPECT_TRUE(TextBase::GetRaw("Error_Sync_Title"));
	}
	EXPECT_THAT(m_Log.All(), IsEmpty());
	const std::string json = TextBase::Settings()->SerializeJson();
	EXPECT_EQ(TextBaseSettings::DeserializeJson(json).SerializeJson(), json);
}
