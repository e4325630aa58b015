#include "engine/core/Check.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"

#include "game/ExecutionOrder.h"
#include "game/core/scene/Physics.h"

#include "tests/support/HermeticEnvironment.h"
#include "tests/support/TestClock.h"

#include <gtest/gtest.h>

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
	const HermeticEnvironment environment;
	TestClock::Start();
	SetUpExecutionOrder();
	Physics::SetUpCollisionMatrix();
	const int status = RUN_ALL_TESTS();
	engine::Scenes::Clear();
	return status;
}
