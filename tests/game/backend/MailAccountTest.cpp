#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "game/backend/account/PlayFabAccount.h"

#include "tests/support/FakeBackend.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

namespace
{

class AccountScreen final : public engine::Component
{
};
const engine::Registration<AccountScreen> ACCOUNT_SCREEN("AccountScreen");

} // namespace

TEST(MailAccountTest, IsNamedByItsAddressAndTellsWhenThatIsTaken)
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
