#include "apps/scripted/SampleAccount.h"
#include "engine/core/Scene.h"
#include "game/ExecutionOrder.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/BackendService.h"
#include "game/settings/options/SettingsManager.h"

#include <gtest/gtest.h>

TEST(SampleAccountTest, LoadsAPlayerWithItems)
{
	SetUpExecutionOrder();
	Settings::SettingsManager::Init();
	ASSERT_TRUE(SampleAccount::Load());
	EXPECT_EQ(PfPlayerData::AccountInfo.TitleInfo.DisplayName, "Anna");
	EXPECT_NE(PfPlayerData::TokensInventory.Find("Kestrel77"), nullptr);
	EXPECT_NE(PfPlayerData::LoadoutBuilds.Find("Penrose"), nullptr);
	engine::Scenes::Clear();
	BackendService::SetCurrent(nullptr);
}
