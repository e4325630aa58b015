#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/UiManager.h"
#include "unused/backend/safes/PlayFabSafeSync.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

namespace
{

class SafeScreen final : public engine::Component
{
};
const engine::Registration<SafeScreen> SAFE_SCREEN("SafeScreen");

} // namespace

TEST(StartUpTest, RefusedSafeDrillingShowsAnError)
{
	FakeBackend::Install().On("ExecuteCloudScript:StartSafeDrilling", R"({"Error": true})");
	const auto drilling = std::make_shared<PlayFabSafeSyncResult>();
	auto& screen = engine::SceneObject::Create("Screen").AddComponent<SafeScreen>();
	screen.StartTask(PlayFabSafeSync::StartSafeDrillingTask(0, drilling, "1234"));
	RunFrames(0.5, 1000.0);
	EXPECT_EQ(engine::FindComponents<engine::UiNotice>().size(), 1u);
	EXPECT_TRUE(drilling->m_OperationFinished);
	EXPECT_FALSE(drilling->m_OperationSuccessful);
}
