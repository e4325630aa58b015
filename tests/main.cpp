#include "engine/core/Check.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"

#include "game/ExecutionOrder.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

namespace
{

// An exception that only went into the log, or a failed check, is a fault like any other. A test that wants one looks
// into the log itself: see LogLines.
class MistakesFail final : public testing::EmptyTestEventListener
{
	void OnTestEnd(const testing::TestInfo&) override
	{
		EXPECT_EQ(engine::Log::InternalErrorCount(), 0) << "see the log above";
	}
};

} // namespace

int main(int inCount, char** inArguments)
{
	testing::InitGoogleTest(&inCount, inArguments);
	testing::UnitTest::GetInstance()->listeners().Append(new MistakesFail);
	engine::ReportCrashes();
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
