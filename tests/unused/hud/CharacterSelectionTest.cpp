/*
 * Takes an older selection screen through one whole pass: a build is pressed, a choice for player
 * A arrives, the own choice is made and confirmed, and the time runs out. All steps share one
 * screen and one game mode, so their order matters and a failed step can upset the later ones.
 */
#include "engine/core/Scene.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/hud/selection/PlayerCharacterHUD.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/schema/tokens/ChosenBuildToken.h"
#include "unused/hud/selection/TeamPlayerHUD.h"

#include "tests/game/hud/CharacterSelectionTest.h"
#include "tests/support/Frames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::UiManager;
using PlayerDefs::PlayerCharacter;
using ::testing::Each;
using ::testing::ElementsAre;
using ::testing::HasSubstr;

TEST_F(CharacterSelectionTest, OldSelectionScreenStillWorks)
{
	Open("CharacterSelectionOld");
	const std::string screen = "/Screens/SelectCharacter/";
	EXPECT_EQ(TextOf(screen + "Loadout"), "LOADOUT 1");
	Press(screen + "Builds/Build2");
	EXPECT_EQ(TextOf(screen + "Loadout"), "LOADOUT 3");
	EXPECT_EQ(TextOf(screen + "Panel/Name"), "LUCIA MARR");
	SendChoice("A", PlayerCharacter::OwenTrask, true);
	EXPECT_THAT(Shown<TeamPlayerHUD>(), ElementsAre("A", "", ""));
	Press(screen + "Select");
	// Choose appears with the press and goes only when the confirmation arrives, so it is checked
	// on both sides of that call.
	EXPECT_TRUE(engine::FindObject(screen + "Choose")->IsActive());
	Mode().OnCHSConfirmationReceived(true);
	EXPECT_FALSE(engine::FindObject(screen + "Choose")->IsActive());
	// The three extra seconds let the screen close after the selection time has passed.
	RunSeconds(GameModeBase::SecondsOfCharacterSelection() + 3.0);
	EXPECT_FALSE(UiManager::IsVisible("SelectCharacter"));
	// No server is connected to receive the choice.
	EXPECT_THAT(m_Log.Complaints(), Each(HasSubstr("not the a client")));
}
