#include "engine/core/Resources.h"
#include "engine/ui/UiManager.h"
#include "tests/support/Screenshots.h"

#include <filesystem>

using namespace engine;

using NoticePictureTest = ScreenshotTest;

TEST_F(NoticePictureTest, EveryNoticeIsRendered)
{
	for (const auto& file : std::filesystem::directory_iterator(Resources::DataFolder() + "/templates/UI/Notices"))
	{
		const std::string name = file.path().stem().string();
		SCOPED_TRACE(name);
		const Ref<UiNotice> notice =
		    UiManager::ShowNotice({.Template = name,
		                           .Title = "No connection",
		                           .Message = "The server can't be reached. The game will restart."});
		ASSERT_TRUE(notice);
		RunSeconds(0.5);
		EXPECT_GT(CountColors(), 150u);
		Keep("Notice " + name);
		notice->Hide();
		RunSeconds(0.3);
		EXPECT_FALSE(notice);
	}
}
