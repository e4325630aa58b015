#include "engine/core/Scene.h"
#include "engine/core/Storage.h"

#include "game/ExecutionOrder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

int main(int inCount, char** inArguments)
{
	testing::InitGoogleTest(&inCount, inArguments);
	// A test never touches the developer's own saved files.
	std::string folder = (std::filesystem::temp_directory_path() / "heist-test-XXXXXX").string();
	if (::mkdtemp(folder.data()) == nullptr)
	{
		return 1;
	}
	engine::Storage::SetFolder(folder);
	SetUpExecutionOrder();
	const int status = RUN_ALL_TESTS();
	engine::Scenes::Clear();
	std::filesystem::remove_all(folder);
	return status;
}
