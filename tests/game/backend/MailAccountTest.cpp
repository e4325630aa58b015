#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "game/backend/account/PfAuthentication.h"
#include "game/backend/services/OutsideServices.h"
#include "game/core/messages/Messenger.h"
#include "game/core/text/Dates.h"
#include "unused/backend/account/PlayFabAccount.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <functional>

namespace
{

class AccountScreen final : public engine::Component
{
};
const engine::Registration<AccountScreen> ACCOUNT_SCREEN("AccountScreen");

// Fake social network that accepts all logins, or refuses them with Refusal.
class FakeSocialNetwork final : public SocialService
{
public:
	std::string Refusal;

	bool IsInitialized() override { return m_IsInitialized; }
	void Initialize(std::function<void()> inOnDone) override
	{
		m_IsInitialized = true;
		inOnDone();
	}
	void LogIn(OnLoggedIn inOnDone) override
	{
		m_IsLoggedIn = Refusal.empty();
		inOnDone(Refusal);
	}
	bool IsLoggedIn() override { return m_IsLoggedIn; }
	void LogOut() override { m_IsLoggedIn = false; }
	std::string AccessToken() override { return m_IsLoggedIn ? "token" : ""; }
	std::string UserId() override { return "1234"; }

private:
	bool m_IsInitialized = false;
	bool m_IsLoggedIn = false;
};

} // namespace

TEST(MailAccountTest, AccountIsNamedByItsAddressAndReportsATakenOne)
{
	FakeBackend& backend = FakeBackend::Install();
	auto& screen = engine::SceneObject::Create("Screen").AddComponent<AccountScreen>();
	const auto create = [&] {
		const auto result = std::make_shared<PlayFabCreateAccountActionResult>();
		screen.StartTask(PlayFabAccount::CreateAccount(result, "Anna.Long-Name@Example.com", "secret"));
		RunFrames(0.5, 1000.0);
		return result;
	};
	const auto refused = create();
	EXPECT_FALSE(refused->m_IsSuccessful);
	EXPECT_TRUE(refused->m_Error);
	EXPECT_EQ(backend.CountOf("UpdateUserTitleDisplayName"), 0);

	backend.On("RegisterPlayFabUser", "{}");
	backend.On("UpdateUserTitleDisplayName", "{}");
	EXPECT_TRUE(create()->m_IsSuccessful);
	ASSERT_EQ(backend.CountOf("UpdateUserTitleDisplayName"), 1);
	EXPECT_EQ(backend.Requests().back().second.Find("DisplayName")->ToText(), "anna.long-name@example.co");
	engine::Scenes::Clear();
}

TEST(MailAccountTest, PasswordResetSendsTheAddressInLowerCase)
{
	FakeBackend& backend = FakeBackend::Install();
	auto& screen = engine::SceneObject::Create("Screen").AddComponent<AccountScreen>();
	for (const bool isKnown : {false, true})
	{
		if (isKnown)
		{
			backend.On("SendAccountRecoveryEmail", "{}");
		}
		const auto result = std::make_shared<PlayFabResetPasswordActionResult>();
		screen.StartTask(PlayFabAccount::ResetPassword(result, "Anna@Example.com"));
		RunFrames(0.5, 1000.0);
		EXPECT_EQ(result->m_IsSuccessful, isKnown);
		EXPECT_EQ(result->m_Error.has_value(), !isKnown);
		EXPECT_EQ(backend.Requests().back().second.Find("Email")->ToText(), "anna@example.com");
	}
	engine::Scenes::Clear();
}

TEST(SocialAccountTest, LoginFailsWithoutANetworkOrIfItRefuses)
{
	std::vector<bool> answers;
	const auto logIn = [&] { GooglePlayGamesLogin::Login([&](bool inIsIn) { answers.push_back(inIsIn); }); };
	logIn();
	auto made = std::make_unique<FakeSocialNetwork>();
	FakeSocialNetwork& network = *made;
	SocialService::SetCurrent(std::move(made));
	logIn();
	EXPECT_TRUE(network.IsLoggedIn());
	GooglePlayGamesLogin::Logout();
	EXPECT_FALSE(network.IsLoggedIn());
	network.Refusal = "no";
	logIn();
	EXPECT_EQ(answers, (std::vector<bool>{false, true, false}));
	SocialService::SetCurrent(nullptr);
	GooglePlayGamesLogin::Logout();
}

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
