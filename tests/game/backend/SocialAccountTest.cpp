#include "engine/core/Scene.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/services/OutsideServices.h"
#include "game/core/messages/Messenger.h"
#include "game/core/text/Dates.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/FakeSocialNetwork.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

TEST(SocialAccountTest, ClaimedSocialAccountReportsItsOwnersName)
{
	FakeBackend& backend = FakeBackend::Install();
	std::vector<std::string> heard;
	Messenger<bool>::AddListener(Messages::FbLinked,
	                             [&](bool inIsLinked) { heard.push_back(inIsLinked ? "linked" : "not linked"); });
	Messenger<std::string>::AddListener(Messages::FbAlreadyLinkedToOtherAccount,
	                                    [&](const std::string& inName) { heard.push_back(inName); });
	const auto link = [&] {
		heard.clear();
		PfAuthentication::InitFacebook();
		RunFrames(0.5, 1000.0);
		return heard;
	};
	EXPECT_EQ(link(), std::vector<std::string>{"not linked"}) << "there is no social network";
	SocialService::SetCurrent(std::make_unique<FakeSocialNetwork>());
	backend.On("GetPlayFabIDsFromFacebookIDs", R"({"Data": [{"FacebookId": "1234", "PlayFabId": "ABCD"}]})");
	backend.On("GetPlayerProfile", [](const Json& inRequest) {
		const bool isHis = inRequest.Find("PlayFabId")->ToText() == "ABCD";
		return Json::Parse(isHis ? R"({"PlayerProfile": {"DisplayName": "Boris"}})" : "{}");
	});
	backend.Refuse("LinkFacebookAccount", BackendError::LinkedAccountAlreadyClaimed);
	EXPECT_EQ(link(), (std::vector<std::string>{"not linked", "Boris"}));
	backend.On("LinkFacebookAccount", "{}");
	EXPECT_EQ(link(), std::vector<std::string>{"linked"});
	EXPECT_TRUE(PfAuthentication::FacebookOptionsOn);
	PfAuthentication::UnlinkFacebookAccount();
	EXPECT_FALSE(PfAuthentication::FacebookOptionsOn);
	EXPECT_EQ(backend.CountOf("UnlinkFacebookAccount"), 1);
	SocialService::SetCurrent(nullptr);
}

// A player who uses two devices at once would lose what one of them writes.
TEST(LastDeviceTest, RecentLoginOnAnotherDeviceBlocksTheAccount)
{
	const std::string own = PfAuthentication::GetRealDeviceId();
	const std::int64_t now = Dates::Parse("2026-01-31T12:00:00.000Z").value();
	struct Case
	{
		std::string Device;
		std::string Machine;
		int MinutesAgo;
		bool IsBlockingView;
	};
	for (const Case& last : {Case{"other", "", 1, true},
	                         {"other", "", 60, false},
	                         {own, "", 1, false},
	                         {own, "the one with a copy of the folder", 1, true}})
	{
		FakeBackend& backend = FakeBackend::Install();
		const Json stored = Json::Object{{"DeviceId", last.Device},
		                                 {"MachineId", last.Machine},
		                                 {"LastTime", Dates::Write(now - last.MinutesAgo * 60000)}};
		const Json data = Json::Object{{"LastloginData", Json::Object{{"Value", stored.Write()}}}};
		backend.On("LoginWithCustomID", [&](const Json&) -> std::optional<Json> {
			return Json::Object{{"SessionTicket", "session"},
			                    {"PlayFabId", "1234"},
			                    {"LastLoginTime", "2026-01-31T12:00:00.000Z"},
			                    {"InfoResultPayload", Json::Object{{"UserData", data}}}};
		});
		PfAuthentication::LoginWithDeviceId(false);
		RunFrames(0.5, 1000.0);
		EXPECT_EQ(PfAuthentication::AnotherDeviceConnected, last.IsBlockingView) << last.Device << last.MinutesAgo;
		EXPECT_EQ(backend.CountOf("UpdateUserData"), last.IsBlockingView ? 0 : 1)
		    << "otherwise it takes over the account";
	}
	engine::Scenes::Clear();
}
