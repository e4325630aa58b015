#include "engine/core/Storage.h"
#include "tests/apps/heist/RunHeist.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <string>

using testing::HasSubstr;

// The scripted player must never use the player's own account: it would choose the name, skip the tutorial and open
// rewards.
TEST(DisplaysTest, UnreachableDisplayExitsInsteadOfStartingTheScriptedPlayer)
{
	const std::string folder = std::filesystem::absolute(engine::Storage::Folder());
	const std::string service = "--service http://127.0.0.1:1";
	struct Case
	{
		std::string Environment;
		std::string Options;
		int Status;
		std::string Words;
		std::string Program = "heist";
	};
	const Case cases[] = {
	    {"DISPLAY=:none", "", 2, "the display :none can't be reached"},
	    {"DISPLAY=:none SDL_VIDEODRIVER=x11", "", 2, "the display :none can't be reached"},
	    {"DISPLAY= WAYLAND_DISPLAY=none", "", 2, "the display none can't be reached"},
	    {"DISPLAY=:none", "--client " + service, 2, "the display :none can't be reached"},
	    {"DISPLAY=:none", "--scene Armoury", 1, "the display :none can't be reached", "heist-dev"},
	    {"DISPLAY=", "", 2, "The game needs a display"},
	    {"DISPLAY=", service, 2, "The game needs a display"},
	    {"DISPLAY=", service, 2, "There is no display, and a script plays", "heist-dev"},
	    {"__EGL_VENDOR_LIBRARY_DIRS=/nowhere", "--client", 2, "The graphics driver must offer OpenGL ES 3"},
	};
	for (const Case& each : cases)
	{
		const std::string player = folder + "/" + std::to_string(&each - cases);
		const bool isScene = each.Options.starts_with("--scene");
		// Leak detection is off, because leaks in the display's libraries would change the exit status.
		const Outcome outcome =
		    RunHeist(each.Options + (isScene ? "" : " --player " + player), MAX_RUN_SECONDS,
		             "ASAN_OPTIONS=detect_leaks=0 " + each.Environment, ProgramFolder() / each.Program);
		EXPECT_EQ(outcome.Status, each.Status) << each.Environment << " " << each.Options;
		EXPECT_THAT(outcome.Output, HasSubstr(each.Words));
		EXPECT_FALSE(std::filesystem::exists(player + "/pictures"));
	}
}

TEST(DisplaysTest, EmptyDisplayNameStartsTheScriptedPlayer)
{
	const std::string folder = std::filesystem::absolute(engine::Storage::Folder());
	const Outcome outcome = RunHeistDev("--player " + folder, 5, "DISPLAY=");
	EXPECT_THAT(outcome.Output, HasSubstr("There is no display, so the game plays by itself for a few minutes"));
	EXPECT_THAT(outcome.Output, HasSubstr("Interrupted, so the rest was left out"));
	EXPECT_FALSE(std::filesystem::exists(folder + "/login")) << "uses a data folder of its own";
}

TEST(DisplaysTest, ScreenshotNeedsNoWindowWithAnySdlVideoDriver)
{
	const std::string picture = std::filesystem::absolute(engine::Storage::Folder()) / "picture.png";
	const Outcome outcome = RunHeistDev("--scene Armoury --at 0.1 --width 64 --height 64 --screenshot " + picture,
	                                    MAX_RUN_SECONDS, "DISPLAY= SDL_VIDEODRIVER=x11 ASAN_OPTIONS=detect_leaks=0");
	EXPECT_EQ(outcome.Status, 0) << outcome.Output;
	EXPECT_TRUE(std::filesystem::exists(picture));
}
