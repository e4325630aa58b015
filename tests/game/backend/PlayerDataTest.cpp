#include "engine/core/Scene.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

// Reads can overtake writes: a stale response must not restore money that was spent meanwhile.
TEST(PlayerDataTest, StaleReadDoesNotOverwriteALaterPurchase)
{
	FakeBackend& backend = FakeBackend::Install();
	int reads = 0;
	backend.On("GetPlayerCombinedInfo", [&reads](const Json&) {
		const char* const cash = reads++ == 0 ? "100" : "60";
		return Json::Parse(R"({"InfoResultPayload": {"UserVirtualCurrency": {"CA": )" + std::string(cash) + "}}}");
	});
	backend.On("UpdateAvatarUrl", "{}");
	PfPlayerData::ReloadGoods();
	WritableAccount::Player.VirtualCurrency.Set("CA", 60);
	BackendService::Current().UpdateAvatarUrl({"7"}, {}, {}); // any write
	for (int i = 0; i < 5; ++i)
	{
		RunFrame();
		EXPECT_EQ(*PfPlayerData::VirtualCurrency.Find("CA"), 60);
	}
	engine::Scenes::Clear();
	BackendService::SetCurrent(nullptr);
}

TEST(PlayerDataTest, LoadoutsLoadedMeanwhileKeepTheLastChanges)
{
	FakeBackend& backend = FakeBackend::Install();
	backend.On("ExecuteCloudScript:GetPlayerLoadoutsClient", R"([{"Character": "Marlow", "Primary": "AK5"}])");
	backend.On("ExecuteCloudScript:SaveLoadouts", "{}");
	const auto weaponAfterResponses = [] {
		RunSeconds(0.1);
		return PfPlayerData::LoadoutBuilds.Find("Marlow")->Primary;
	};
	PfPlayerData::GetPlayerLoadouts();
	ASSERT_EQ(weaponAfterResponses(), "AK5");

	PfPlayerData::EditBuild("Marlow")->Primary = "G36";
	PfPlayerData::GetPlayerLoadouts();
	EXPECT_EQ(weaponAfterResponses(), "G36") << "not saved yet";
	PfPlayerData::GetPlayerLoadouts();
	PfPlayerData::SaveLoadouts();
	EXPECT_EQ(weaponAfterResponses(), "G36") << "saved after the request";

	backend.On("ExecuteCloudScript:SaveLoadouts", R"({"Error": true})");
	PfPlayerData::EditBuild("Marlow")->Primary = "M16";
	PfPlayerData::SaveLoadouts();
	EXPECT_EQ(weaponAfterResponses(), "AK5") << "a refused change is undone";
	engine::Scenes::Clear();
	BackendService::SetCurrent(nullptr);
}
