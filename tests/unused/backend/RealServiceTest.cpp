#include "unused/backend/player/PlayFabCharacterBuildSync.h"
#include "unused/backend/safes/PlayFabDailyRewardSync.h"
#include "unused/backend/safes/PlayFabSafeSync.h"

#include "tests/game/backend/RealServiceTest.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using testing::ElementsAre;

TEST_F(RealServiceTest, SafeFromAServerCanBeDrilledAndOpened)
{
	const std::string anna = Enter("Anna");
	const auto slots = [&](int inSlot) {
		const auto info = std::make_shared<PlayFabSafeSlotInfoResult>();
		Run(PlayFabSafeSync::GetSafeSlotInfoTask(inSlot, info, anna));
		return *info;
	};
	const auto succeeds = [&](engine::Task inTask, const PlayFabSafeSync::Result& inResult) {
		Run(std::move(inTask));
		EXPECT_TRUE(inResult->m_OperationFinished);
		return inResult->m_OperationSuccessful;
	};
	constexpr int SLOT = 3;
	EXPECT_FALSE(slots(SLOT).m_OperationSuccessful) << "the slot is empty";
	m_Direct->IsServer = true;
	const auto given = std::make_shared<PlayFabSafeSyncResult>();
	EXPECT_TRUE(succeeds(PlayFabSafeSync::GiveSafeToPlayerSlotTask(SLOT, "2", "0", given, anna), given));
	EXPECT_FALSE(succeeds(PlayFabSafeSync::GiveSafeToPlayerSlotTask(SLOT, "1", "0", given, anna), given))
	    << "the slot is full";
	const auto more = std::make_shared<PlayFabGiveSafeToFirstAvailableSlotResult>();
	EXPECT_TRUE(succeeds(PlayFabSafeSync::GiveSafeToFirstAvailableSlotTask("1", "0", more, anna), more));
	EXPECT_EQ(more->Name, "SafeName1");

	m_Direct->IsServer = false;
	const PlayFabSafeSlotInfoResult safe = slots(SLOT);
	EXPECT_EQ(safe.Name, "SafeName2");
	EXPECT_GT(safe.GoldSkip, 0);
	const auto drill = std::make_shared<PlayFabSafeSyncResult>();
	EXPECT_TRUE(succeeds(PlayFabSafeSync::StartSafeDrillingTask(SLOT, drill, anna), drill));
	EXPECT_FALSE(succeeds(PlayFabSafeSync::OpenDrilledSafeTask(SLOT, drill, anna), drill)) << "too early";
	m_Service.Pass(safe.TimeToDrill / 2 * service::SECOND);
	const auto left = std::make_shared<PlayFabSafeSyncRemainingTimeResult>();
	EXPECT_TRUE(succeeds(PlayFabSafeSync::GetRemainingTimeForSafeTask(SLOT, left, anna), left));
	EXPECT_GT(left->RemainingTime, 0);
	EXPECT_LE(left->RemainingTime, safe.TimeToDrill / 2);
	m_Service.Pass(safe.TimeToDrill / 2 * service::SECOND);
	EXPECT_TRUE(succeeds(PlayFabSafeSync::OpenDrilledSafeTask(SLOT, drill, anna), drill));
	EXPECT_FALSE(slots(SLOT).m_OperationSuccessful) << "the slot is empty again";

	using Outcome = PlayFabOpenSafeForGoldResult::OpenSafeForGoldEnum;
	const auto bought = std::make_shared<PlayFabOpenSafeForGoldResult>();
	EXPECT_TRUE(succeeds(PlayFabSafeSync::OpenSafeForGoldTask(SLOT, bought, anna), bought));
	EXPECT_EQ(bought->m_Result, Outcome::PlayfabFail);
}

TEST_F(RealServiceTest, DailyRewardsRunOneAtATimeAndPayAfterTheirTime)
{
	const std::string anna = Enter("Anna");
	const std::int64_t cash = Money().at("CA");
	const auto check = [&] {
		m_Direct->IsServer = true;
		const auto result = std::make_shared<PlayFabDailyRewardCheckResult>();
		Run(PlayFabDailyRewardSync::CheckDailyRewardsAndStartOneTask(result, anna));
		EXPECT_TRUE(result->m_OperationFinished && result->m_OperationSuccessful);
		return result->m_RemainingTime;
	};
	const auto open = [&] {
		const auto result = std::make_shared<PlayFabDailyRewardOpenSlotResult>();
		Run(PlayFabDailyRewardSync::OpenDailyRewardSlotTask(0, result, anna));
		EXPECT_TRUE(result->m_OperationFinished);
		return result->m_OperationSuccessful ? result->m_Reward : -1;
	};
	const auto first = check();
	EXPECT_GT(first[0], 60) << "seconds";
	EXPECT_LT(first[1], 0) << "the other one hasn't started";
	EXPECT_EQ(open(), -1) << "too early";

	m_Service.Pass((first[0] + 1) * service::SECOND);
	const auto second = check();
	EXPECT_EQ(second[0], 0);
	EXPECT_GT(second[1], 60);
	const int reward = open();
	EXPECT_GT(reward, 0);
	EXPECT_EQ(open(), -1) << "already taken";
	m_Direct->IsServer = false;
	EXPECT_EQ(Money().at("CA"), cash + reward);
}

TEST_F(RealServiceTest, CharacterBuildsAreStoredAndRestored)
{
	using Outcome = PlayFabCharacterBuildSyncResult;
	const std::string anna = Enter("Anna");
	const auto builds = std::make_shared<CharacterBuildList>();
	const auto get = [&](int inBuilds, int inItems) {
		Run(PlayFabCharacterBuildSync::GetCharacterBuildTask(builds, inBuilds, inItems, anna));
		return builds->m_OperationResult;
	};
	EXPECT_EQ(get(1, 2), Outcome::BUILD_KEY_NOT_PRESENT);
	builds->m_Builds = {{{"Mask", "Rifle"}, {"Cap", "Shotgun"}}, {{"Mask", "Pistol"}, {"Cap", "Baton"}}};
	Run(PlayFabCharacterBuildSync::UpdateCharacterBuildTask(builds, anna));
	EXPECT_EQ(builds->m_OperationResult, Outcome::SUCCESS);
	builds->m_Builds.clear();
	EXPECT_EQ(get(2, 3), Outcome::TOKEN_MISMATCH);
	EXPECT_EQ(get(2, 2), Outcome::SUCCESS);
	ASSERT_EQ(builds->m_Builds.size(), 2u);
	EXPECT_THAT(builds->m_Builds[0].m_Heister, ElementsAre("Mask", "Rifle"));
	EXPECT_THAT(builds->m_Builds[1].m_Enforcer, ElementsAre("Cap", "Baton"));
}
