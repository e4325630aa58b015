#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "game/backend/services/OutsideServices.h"
#include "unused/backend/account/PlayFabAccount.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/FakeSocialNetwork.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

namespace
{

class AccountScreen final : public engine::Component
{
};
const engine::Registration<AccountScreen> ACCOUNT_SCREEN("AccountScreen");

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
