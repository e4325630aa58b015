// A client uses its ability by key and by touch button, and its HUD shows the cooldown.

#include "apps/scripted/ScriptedClient.h"
#include "engine/core/Device.h"
#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/ui/Image.h"
#include "game/abilities/deployables/SentryGunProjectile.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/abilities/runtime/AbilityProgressHandler.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/server/roster/ClientManager.h"
#include "game/settings/controls/Controlls.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <cmath>
#include <tuple>

using AbilityState = AbilityProgressHandler::AbilityState;

namespace
{

constexpr int SECONDS_TO_CHOOSE = 8;

// Touch input on the ability button; the scripted client feeds everything else.
class TouchInput final : public engine::InputSource
{
public:
	explicit TouchInput(ScriptedClient& outHands) : m_Hands(outHands) { engine::Input::SetSource(this); }

	void Feed(engine::InputFeed& outFeed) override
	{
		m_Hands.Feed(outFeed);
		const engine::Vector2 part =
		    Settings::Controlls::GetTouchControl(Settings::ActionControlType::SpecialAbility)->Position();
		const engine::Vector2 place{part.X * static_cast<float>(engine::Screen::Width()),
		                            part.Y * static_cast<float>(engine::Screen::Height())};
		if (m_IsDown != WantsDown)
		{
			WantsDown ? outFeed.BeginTouch(1, place) : outFeed.EndTouch(1);
		}
		m_IsDown = WantsDown;
	}

	bool WantsDown = false;

private:
	ScriptedClient& m_Hands;
	bool m_IsDown = false;
};

// Damages the player on request, so that there is something to heal.
void RunServer(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1, SECONDS_TO_CHOOSE);
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("hurt"); }, 150.0));
	// Sets the health directly, because of the spawn protection.
	auto& status = *ClientManager::Clients().front()->m_PlayerSceneObject->GetComponent<PlayerStatus>();
	status.SetHPDoDamage(status.ActualHP() - 60.0f);
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 60.0));
}

AbilityProgressHandler* Handler()
{
	const AbilityManager* abilities = AbilityManager::CurrentClient();
	return abilities != nullptr && !abilities->GetAbilityHolders().empty()
	           ? abilities->GetAbilityHolders().front().m_ProgressHandler.Get()
	           : nullptr;
}

bool IsIn(AbilityState inState)
{
	return Handler() != nullptr && Handler()->State() == inState;
}

float ShownProgress(bool inIsPhone)
{
	const engine::SceneObject* ring =
	    engine::FindObject(inIsPhone ? "/TouchControls/Controls/Buttons/Ability/Place/Picture/Progress/Progress"
	                                 : "/HUD/Round/HUD/Belt/Ability/Progress");
	return ring->GetComponent<engine::Image>()->FillAmount();
}

struct Use
{
	const char* What;
	int Choice; // index among the heisters' characters
	bool (*HasWorked)();
};

float Health()
{
	return PlayerGameData::CurrentClient()->PlayerState()->ActualHP();
}

const Use USES[] = {
    {"heal shot", 0, [] { return Health() == PlayerGameData::CurrentClient()->PlayerState()->MaximumHP(); }},
    {"sentry gun", 2, [] { return engine::FindComponent<SentryGunProjectile>() != nullptr; }},
    {"trip mine", 3, [] { return engine::FindComponent<TripMineProjectile>() != nullptr; }},
};

void UseAbility(Board& outBoard, const Use& inUse, bool inIsPhone)
{
	engine::Device::Facts().Platform = inIsPhone ? engine::Platform::Android : engine::Platform::Linux;
	ScriptedClient& client = PlacedMatch::Join(outBoard, "Anna");
	client.SetChoice(inUse.Choice);
	TouchInput touch(client);
	ASSERT_TRUE(RunFramesUntil([] { return PlayerGameData::CurrentClient() != nullptr; }, 40.0));
	if (inIsPhone)
	{
		engine::Template::Load("HUD/TouchControls").Instantiate();
	}
	ASSERT_TRUE(RunFramesUntil([] { return IsIn(AbilityState::Loading) && Handler()->Progress() > 0.3f; }, 60.0));
	const auto isShown = [&] { return std::abs(ShownProgress(inIsPhone) - Handler()->Progress()) < 0.05f; };
	EXPECT_TRUE(RunFramesUntil(isShown, 1.0)) << ShownProgress(inIsPhone);
	ASSERT_TRUE(RunFramesUntil([] { return IsIn(AbilityState::Ready); }, 90.0));
	RunFrames(0.1);
	EXPECT_EQ(ShownProgress(inIsPhone), 1.0f);

	const float healthy = Health();
	outBoard.Write("hurt", "");
	ASSERT_TRUE(RunFramesUntil([&] { return Health() < healthy; }, 5.0));
	inIsPhone ? void(touch.WantsDown = true) : client.Hold(engine::KeyCode::F);
	EXPECT_TRUE(RunFramesUntil([] { return IsIn(AbilityState::Using); }, 2.0));
	touch.WantsDown = false;
	client.Release(engine::KeyCode::F);
	EXPECT_TRUE(RunFramesUntil(inUse.HasWorked, 8.0));
	outBoard.Write("done", "");
}

class AbilityButtonTest : public testing::TestWithParam<std::tuple<int, bool>>
{
};

} // namespace

TEST_P(AbilityButtonTest, UsesTheAbilityOnTheServer)
{
	const auto [use, isPhone] = GetParam();
	Processes processes(Pace::Lockstep);
	processes.Add("server", RunServer);
	processes.Add(USES[use].What,
	              [use = use, isPhone = isPhone](Board& outBoard) { UseAbility(outBoard, USES[use], isPhone); });
	processes.Run();
}

INSTANTIATE_TEST_SUITE_P(ByKey, AbilityButtonTest, testing::Combine(testing::Values(0, 1, 2), testing::Values(false)));
INSTANTIATE_TEST_SUITE_P(ByTouch, AbilityButtonTest, testing::Combine(testing::Values(0), testing::Values(true)));
