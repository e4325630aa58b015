#include "tests/apps/heist/RunHeist.h"

#include "engine/core/Storage.h"
#include "tests/support/BackendProcess.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

// Without a display, the scripted player saves screenshots of what a new player would see.
TEST(FirstPicturesTest, ScriptedPlayerSavesAScreenshotOfEveryScreenUpToTheMenu)
{
	const std::string folder = std::filesystem::absolute(engine::Storage::Folder());
	const BackendProcess backend(folder + "/backend");
	ASSERT_NE(backend.Port(), 0);
	setenv("SDL_VIDEODRIVER", "offscreen", 1);
	const Outcome player =
	    RunHeistDev("--client --name Zelda --matches 0 --speed 5 --width 320 --height 180 --player " + folder +
	                    "/player --service http://127.0.0.1:" + std::to_string(backend.Port()),
	                250);
	std::ostringstream log;
	log << std::ifstream(folder + "/player/log.txt").rdbuf();
	EXPECT_EQ(player.Status, 0) << log.str();
	EXPECT_THAT(log.str(), testing::Not(testing::HasSubstr("error: ")));
	std::set<std::string> pictures;
	for (const auto& entry : std::filesystem::directory_iterator(folder + "/player/pictures"))
	{
		EXPECT_GT(entry.file_size(), 1000u) << entry.path();
		pictures.insert(entry.path().filename());
	}
	// On a slow machine a screen may be gone before its screenshot.
	EXPECT_THAT(pictures, testing::Contains("01-terms.png"));
	EXPECT_THAT(pictures, testing::Contains(testing::EndsWith("-menu.png")));
}
