#include "tests/apps/heist/RunHeist.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include <unistd.h>

// Renders a menu to a screenshot, as developers of screens do.
TEST(ScenePictureTest, RendersAMenuWithAnAccountAndPressesAButton)
{
	const std::filesystem::path folder =
	    std::filesystem::path(testing::TempDir()) / ("heist-scene-" + std::to_string(getpid()));
	std::filesystem::create_directories(folder);
	setenv("TMPDIR", folder.c_str(), 1); // the account's folder is created there
	const auto show = [&](const std::string& inPress) {
		return RunHeistDev(
		    "--scene NewMainMenu --account --language Russian --low --width 320 --height 180 --at 0.1 --press '" +
		        inPress + "' --screenshot " + (folder / "shop.png").string(),
		    100);
	};
	const Outcome shop = show("MainMenuBar/Places/Shop");
	EXPECT_EQ(shop.Status, 0) << shop.Output;
	EXPECT_THAT(shop.Output, testing::HasSubstr("draw calls"));
	EXPECT_GT(std::filesystem::file_size(folder / "shop.png"), 5000u);
	const Outcome nowhere = show("MainMenuBar/Places/Nowhere");
	EXPECT_EQ(nowhere.Status, 1);
	EXPECT_THAT(nowhere.Output, testing::HasSubstr("There is nothing to press at 'MainMenuBar/Places/Nowhere'"));
	std::filesystem::remove_all(folder);
}
