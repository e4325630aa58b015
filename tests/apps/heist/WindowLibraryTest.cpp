#include "engine/render/AbiCheck.h"

#include "tests/apps/heist/RunHeist.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include <unistd.h>

// A build writes the library minutes before the executable, and the game may be started in between.
TEST(WindowLibraryTest, LibraryOfAnotherBuildIsRefused)
{
	const std::filesystem::path programs = std::filesystem::read_symlink("/proc/self/exe").parent_path();
	const std::filesystem::path folder = programs / ("other-build-" + std::to_string(getpid()));
	std::filesystem::create_directories(folder);
	std::filesystem::create_hard_link(programs / "heist", folder / "heist");
	std::ifstream stream(programs / "heist_window.so", std::ios::binary);
	std::string library((std::istreambuf_iterator<char>(stream)), {});
	std::size_t classes = engine::ABI_HASH;
	const std::string number(reinterpret_cast<const char*>(&classes), sizeof(classes));
	const std::size_t place = library.find(number);
	ASSERT_NE(place, std::string::npos);
	++library[place];
	std::ofstream(folder / "heist_window.so", std::ios::binary) << library;

	const Outcome outcome =
	    RunHeist("--scene Armoury --screenshot " + (folder / "picture.png").string(), 60, (folder / "heist").string());
	EXPECT_NE(outcome.Status, 0);
	EXPECT_THAT(outcome.Output, testing::HasSubstr("The window's library is from another build than the program"));
	std::filesystem::remove_all(folder);
}
