#include "engine/core/TemporaryFolder.h"
#include "engine/render/AbiCheck.h"

#include "tests/apps/heist/RunHeist.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <iterator>

// A build writes the library minutes before the executable, and the game may be started in between.
TEST(WindowLibraryTest, LibraryOfAnotherBuildIsRefused)
{
	const std::filesystem::path programs = ProgramFolder();
	const engine::TemporaryFolder other("other-build", programs);
	const std::filesystem::path folder = other.Path();
	std::filesystem::create_hard_link(programs / "heist-dev", folder / "heist-dev");
	std::ifstream stream(programs / "heist_window.so", std::ios::binary);
	std::string library((std::istreambuf_iterator<char>(stream)), {});
	std::size_t classes = engine::ABI_HASH;
	const std::string number(reinterpret_cast<const char*>(&classes), sizeof(classes));
	const std::size_t place = library.find(number);
	ASSERT_NE(place, std::string::npos);
	++library[place];
	std::ofstream(folder / "heist_window.so", std::ios::binary) << library;

	const Outcome outcome = RunHeist("--scene Armoury --screenshot " + Quoted(folder / "picture.png"), MAX_RUN_SECONDS,
	                                 "", folder / "heist-dev");
	EXPECT_NE(outcome.Status, 0);
	EXPECT_THAT(outcome.Output, testing::HasSubstr("The window library is from another build than the program"));
}
