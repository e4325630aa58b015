#include "game/backend/services/OutsideServices.h"
#include "engine/core/Scene.h"
#include "game/backend/account/PlayFabTitleIds.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/services/AppsFlyerManager.h"
#include "game/backend/services/EngineRewardedVideos.h"
#include "game/match/modes/RemoteTuningManager.h"
#include "game/settings/options/VideoSettings.h"

#include "tests/support/FakeBackend.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <map>

using testing::ElementsAre;
using testing::IsEmpty;

// How the game uses third-party services, which builds may provide.

namespace
{

class RecordingAttribution final : public AttributionService
{
public:
	explicit RecordingAttribution(std::vector<std::string>& outNotes) : m_Notes(outNotes) {}

	void Start() override { m_Notes.emplace_back("start"); }
	void SetCustomerUserId(const std::string& inId) override { m_Notes.push_back("player " + inId); }
	void TrackEvent(const std::string& inName, const std::map<std::string, std::string>&) override
	{
		if (!inName.starts_with("retention")) // depends on the date
		{
			m_Notes.push_back(inName);
		}
	}

private:
	std::vector<std::string>& m_Notes;
};

class OneVideo final : public VideoAdService
{
public:
	explicit OneVideo(Result inResult) : m_Result(inResult) {}

	void Initialize(const std::string&, bool) override {}
	bool IsReady(const std::string&) override { return true; }
	void Show(const std::string&, std::function<void(Result)> inOnResult) override { inOnResult(m_Result); }

private:
	Result m_Result;
};

class SetTuning final : public TuningService
{
public:
	SetTuning(const char* inSettings, bool inIsBaseline) : m_Settings(inSettings), m_IsBaseline(inIsBaseline) {}

	int Seconds = 0;

	void Initialize(const std::string&, OnSettings inOnSettings) override { inOnSettings(m_Settings, m_IsBaseline); }
	void StartTimedSnapshot(const std::string&, int inSeconds) override { Seconds = inSeconds; }

private:
	std::string m_Settings;
	bool m_IsBaseline;
};

} // namespace

TEST(OutsideServicesTest, MilestonesAreTrackedOnceAndOnlyForTheLiveTitle)
{
	std::vector<std::string> notes;
	AttributionService::SetCurrent(std::make_unique<RecordingAttribution>(notes));
	FakeBackend& backend = FakeBackend::Install();
	WritableAccount::Player.PlayerId = "1A";
	backend.SetTitleId("somebody's own");
	AppsFlyerManager::Init();
	AppsFlyerManager::UserSpentGold(500);
	EXPECT_THAT(notes, IsEmpty());

	backend.SetTitleId(std::string(PlayFabTitleIds::Ostrane));
	AppsFlyerManager::Init();
	AppsFlyerManager::DailyLogin();
	AppsFlyerManager::DailyLogin();
	AppsFlyerManager::UserSpentGold(60);
	AppsFlyerManager::UserSpentCash(999);
	AppsFlyerManager::UserSpentGold(60);
	AppsFlyerManager::UserSpentGold(60);
	for (int victories = 1; victories <= 4; ++victories)
	{
		WritableAccount::Player.CasualVictoriesCounter = victories;
		AppsFlyerManager::QuickMacthWonEvent();
	}
	EXPECT_THAT(notes,
	            ElementsAre("start", "player 1A", "user_spent_100_gold", "quick_match_won_1x", "quick_match_won_3x"));
	AttributionService::SetCurrent(nullptr);
	engine::Scenes::Clear();
}

TEST(OutsideServicesTest, RewardedAdReportsItsResultAndAMissingOneCountsAsWatched)
{
	std::vector<int> results;
	const auto show = [&] {
		EngineRewardedVideos::Instance()->ShowRewardedAd([&](int inResult) { results.push_back(inResult); });
	};
	show();
	for (const auto result :
	     {VideoAdService::Result::Failed, VideoAdService::Result::Skipped, VideoAdService::Result::Finished})
	{
		VideoAdService::SetCurrent(std::make_unique<OneVideo>(result));
		show();
	}
	EXPECT_THAT(results, ElementsAre(1, -1, 0, 1));
	VideoAdService::SetCurrent(nullptr);
	engine::Scenes::Clear();
}

TEST(OutsideServicesTest, RemoteTuningSetsTheQualityOnlyWhenEnabled)
{
	std::vector<int> qualities;
	auto made = std::make_unique<SetTuning>(R"({"VideoQuality": 3})", false);
	SetTuning& service = *made;
	TuningService::SetCurrent(std::move(made));
	RemoteTuningManager& tuning = *RemoteTuningManager::Instance();
	const auto ask = [&] {
		tuning.InitRemoteTuning([&](int inQuality) { qualities.push_back(inQuality); });
		RemoteTuningManager::StartTimedSnapshot(1000);
	};
	RemoteTuningManager::SetIsRemoteTuningOn(true); // has no effect in this build
	ask();
	EXPECT_THAT(qualities, IsEmpty());
	EXPECT_EQ(service.Seconds, 0);

	Settings::VideoSettings::_remoteTuningOn.SetValue(true);
	ask();
	ask();
	EXPECT_THAT(qualities, ElementsAre(3, 3));
	EXPECT_EQ(service.Seconds, 120);
	TuningService::SetCurrent(nullptr);
	engine::Scenes::Clear();
}
