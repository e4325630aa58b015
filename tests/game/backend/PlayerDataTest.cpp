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
