/*
 * Tests objects that react to a player who comes near, with scripted keys and simulated time. The
 * fixture provides the input, the player and the key binding; each test places its object at the
 * origin and moves the player with StepUp and Duck. Both helpers also let time pass, which counts
 * towards the hold times.
 */
#include "apps/scripted/ScriptedInput.h"
#include "engine/core/Scene.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/match/triggers/MovingDoor.h"
#include "game/player/control/InputManager_Wrapper.h"
#include "game/settings/controls/Controlls.h"
#include "unused/match/interaction/InteractiveButton.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using engine::KeyCode;
using engine::SceneObject;

namespace
{

class InteractiveObjectTest : public testing::Test
{
protected:
	void SetUp() override
	{
		// The input reads from a member of the fixture, so the source is valid only as long as the
		// fixture lives.
		engine::Input::SetSource(&m_Keys);
		SceneObject::Create("Input").AddComponent<InputSystem::InputManager_Wrapper>();
		m_Player = &SceneObject::Create("Player");
		m_Player->AddComponent<PlayerGameData>().SetHumanTransform(*m_Player);
		// Binds E as the second key of the action; holding E in the tests has an effect only
		// through this.
		Settings::Controlls::GetControl(Settings::ActionControlType::UseInteraction)->SetKeyCode2(KeyCode::E);
	}

	// Puts the player one metre in front of the object at the origin.
	void StepUp(float inYaw = 0.0f)
	{
		// With a yaw of 0 the player looks along +Z, towards the origin; 180 turns the back to it.
		m_Player->SetPose({0.0f, 0.0f, -1.0f}, engine::Quaternion::FromEuler({0.0f, inYaw, 0.0f}));
		RunSeconds(0.2);
	}
	// Moves the player eight metres away and waits, so that the next StepUp counts as a fresh
	// approach.
	void Duck()
	{
		m_Player->SetPosition({0.0f, 0.0f, -8.0f});
		RunSeconds(0.7);
	}

	ScriptedInput m_Keys;
	SceneObject* m_Player = nullptr;
};

} // namespace

TEST_F(InteractiveObjectTest, ButtonIsUsedByHoldingTheKeyInFrontOfIt)
{
	const SceneObject& top = *MakeTemplate("Button", R"(<Object name="Door">
		<MovingDoor/>
		<Object name="Button">
			<InteractiveButton m_UseNotRequired="false" m_RequiredHoldTime="1" m_Message="Toggle">
				<m_TargetScripts><Item>..</Item></m_TargetScripts>
			</InteractiveButton>
		</Object>
	</Object>)")
	                              .Instantiate();
	auto& button = *top.GetComponentInChildren<InteractiveButton>();
	const auto& door = *top.GetComponent<MovingDoor>();
	int uses = 0;
	button.OnButtonUsed.Add([&] { ++uses; });
	Duck();
	m_Keys.Hold(KeyCode::E);
	RunSeconds(1.5);
	EXPECT_EQ(uses, 0) << "too far away";
	m_Keys.Release(KeyCode::E);
	StepUp(180.0f);
	m_Keys.Hold(KeyCode::E);
	RunSeconds(1.5);
	EXPECT_EQ(uses, 0) << "the player looks away";
	m_Keys.Release(KeyCode::E);

	StepUp();
	// Two holds of 0.7 seconds make 1.4 in all, more than the required 1, but neither is long
	// enough alone. The second goes on for another 0.5 and passes the limit at 1.2.
	m_Keys.Hold(KeyCode::E);
	RunSeconds(0.7);
	m_Keys.Release(KeyCode::E);
	RunSeconds(0.1);
	m_Keys.Hold(KeyCode::E);
	RunSeconds(0.7);
	EXPECT_EQ(uses, 0) << "the key was released in between";
	RunSeconds(0.5);
	EXPECT_EQ(uses, 1);
	EXPECT_EQ(door.DoorRequestedStates(), MovingDoor::RequestedStates::Opened);
	// The key is still down, and two more seconds would be enough for another use if holding it
	// repeated the action.
	RunSeconds(2.0);
	EXPECT_EQ(uses, 1) << "once per key press";
}

TEST_F(InteractiveObjectTest, ButtonWithoutKeyRepeatsAndWorksAfterARespawn)
{
	const SceneObject& object =
	    *MakeTemplate("Place", R"(<Object name="Place"><InteractiveButton m_RequiredHoldTime="1"/></Object>)")
	         .Instantiate();
	int uses = 0;
	object.GetComponent<InteractiveButton>()->OnButtonUsed.Add([&] { ++uses; });
	Duck();
	StepUp();
	// No key is pressed here; standing near is enough. With the 0.2 seconds of StepUp the player
	// has been there for 3.0 seconds, in which two uses are complete and a third is not.
	RunSeconds(2.8);
	EXPECT_EQ(uses, 2);
	m_Player->Destroy();
	RunSeconds(1.0);
	// The old pointer must be replaced before StepUp moves the player again. The button has to
	// find the new player by itself.
	m_Player = &SceneObject::Create("Player");
	m_Player->AddComponent<PlayerGameData>().SetHumanTransform(*m_Player);
	StepUp();
	RunSeconds(1.6);
	EXPECT_EQ(uses, 3);
}

TEST_F(InteractiveObjectTest, PickupDisappearsWhenCollected)
{
	const SceneObject& object =
	    *MakeTemplate("Find", R"(<Object name="Find"><InteractiveObject/></Object>)").Instantiate();
	Duck();
	EXPECT_TRUE(object.IsActive());
	// The player looks away on purpose: unlike the button with a key, a pickup needs only
	// nearness.
	StepUp(180.0f);
	EXPECT_FALSE(object.IsActive());
}
