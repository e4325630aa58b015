#include "game/backend/account/WritableAccount.h"
#include "game/hud/selection/CharacterSelectionHUD.h"

#include "engine/core/ClockOverrides.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/render/Screen.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiElement.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/hud/selection/CharacterSelectionLoaderHUD.h"
#include "game/hud/selection/PlayerCharacterHUD.h"
#include "game/hud/selection/TeamPlayerCards.h"
#include "game/match/modes/GameModeBase.h"
#include "game/menus/loadouts/turntable/MenuModels.h"
#include "game/net/schema/tokens/ChosenBuildToken.h"
#include "tests/game/hud/CharacterSelectionTest.h"
#include "tests/support/Frames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::Scenes;
using engine::UiManager;
using MultiplayerDefs::Side;
using PlayerDefs::PlayerCharacter;
using ::testing::Each;
using ::testing::ElementsAre;
using ::testing::HasSubstr;

namespace
{

constexpr const char* FIRST = "/Screens/SelectCharacter/Frame/";
constexpr const char* SECOND = "/Screens/SelectCharacter2/";

} // namespace

TEST_F(CharacterSelectionTest, SelectsAndChangesACharacterOfTheOwnSide)
{
	Open("CharacterSelection");
	auto& screen = *engine::FindComponent<CharacterSelectionHUD>();
	ASSERT_TRUE(screen.IsReady());
	EXPECT_EQ(TextOf(std::string(FIRST) + "Builds/Card0/Name"), "NORA VANCE");
	EXPECT_EQ(TextOf(std::string(FIRST) + "Panel/Name"), "NORA VANCE");

	Press(std::string(FIRST) + "Builds/Card2");
	EXPECT_EQ(screen.ActualBuild(), 2);
	EXPECT_EQ(TextOf(std::string(FIRST) + "Panel/Name"), "LUCIA MARR");

	Press(std::string(FIRST) + "Select");
	EXPECT_FALSE(UiManager::IsVisible("SelectCharacter"));
	EXPECT_TRUE(UiManager::IsVisible("SelectCharacter2"));
	EXPECT_EQ(TextOf(std::string(SECOND) + "Cards/Own/Seen/Character"), "LUCIA MARR");

	Press(std::string(SECOND) + "Change");
	EXPECT_TRUE(UiManager::IsVisible("SelectCharacter"));
	Press(std::string(FIRST) + "Builds/Card3");
	Press(std::string(FIRST) + "Select");
	EXPECT_EQ(TextOf(std::string(SECOND) + "Cards/Own/Seen/Character"), "VICTOR HALE");

	RunSeconds(GameModeBase::SecondsOfCharacterSelection() + 1.0);
	EXPECT_FALSE(UiManager::IsVisible("SelectCharacter2"));
	RunSeconds(2.5);
	EXPECT_FALSE(Scenes::IsLoaded("CharacterSelection"));
	// No server is connected to receive the choice.
	EXPECT_THAT(m_Log.Complaints(), Each(HasSubstr("not the a client")));
}

// The server creates the character more than a second after the client's countdown.
TEST_F(CharacterSelectionTest, MapPictureStaysUntilTheCharacterExists)
{
	engine::SceneObject::Create("MapBackground").AddComponent<engine::UiElement>(); // in matches, the HUD contains it
	Open("CharacterSelection");
	RunSeconds(GameModeBase::SecondsOfCharacterSelection());
	EXPECT_TRUE(UiManager::IsVisible("MapBackground"));
	RunSeconds(2.0);
	EXPECT_FALSE(UiManager::IsVisible("MapBackground"));
}

TEST_F(CharacterSelectionTest, QuickClicksLeaveNoImagesOfAnotherCharacter)
{
	Open("CharacterSelection");
	const engine::RawImage& skill =
	    *engine::FindObject(std::string(FIRST) + "Panel/Skill/Sign/Picture")->GetComponent<engine::RawImage>();
	const std::shared_ptr<engine::Texture> image = skill.Texture();
	ASSERT_NE(image, nullptr);
	engine::FindObject(std::string(FIRST) + "Builds/Card1")->GetComponent<engine::Button>()->Click();
	RunFrame();
	Press(std::string(FIRST) + "Builds/Card0");
	RunSeconds(1.0);
	EXPECT_EQ(skill.Texture(), image);
}

TEST_F(CharacterSelectionTest, QuickChoicesOfTeammatesLeaveNoImagesOfAnotherCharacter)
{
	Open("CharacterSelection");
	Press(std::string(FIRST) + "Select");
	// B's choice moves the images that A no longer needs to the end of the queue.
	SendChoice("A", PlayerCharacter::LuciaMarr, false, 1, 0.0);
	SendChoice("A", PlayerCharacter::OwenTrask, true, 1, 0.0);
	SendChoice("B", PlayerCharacter::LuciaMarr, true, 2, 1.0);
	const auto skillOf = [](const char* inCard) {
		const std::string path = std::string(SECOND) + "Cards/" + inCard + "/Seen/Things/Skill";
		return engine::FindObject(path)->GetComponent<engine::RawImage>()->Texture();
	};
	ASSERT_NE(skillOf("Mate1"), nullptr);
	EXPECT_NE(skillOf("Mate0"), skillOf("Mate1"));
}

TEST_F(CharacterSelectionTest, EachTeammateHasOneCard)
{
	Open("CharacterSelection");
	SendChoice("A", PlayerCharacter::OwenTrask);
	SendChoice("B", PlayerCharacter::LuciaMarr);
	SendChoice("A", PlayerCharacter::NoraVance, true);
	SendChoice("C", PlayerCharacter::VictorHale);
	// All three cards are taken: D and E wait for a free one.
	SendChoice("D", PlayerCharacter::VictorHale);
	SendChoice("E", PlayerCharacter::VictorHale);
	SendChoice("D", PlayerCharacter::OwenTrask);
	EXPECT_THAT(Shown<TeamPlayerCharacterHUD>(), ElementsAre("A", "B", "C"));
	SendLeave("E");
	SendLeave("B");
	SendLeave("A");
	EXPECT_THAT(Shown<TeamPlayerCharacterHUD>(), ElementsAre("", "D", "C"));
	// The cards of the second screen are filled once it is shown; the first one is the player's own.
	Press(std::string(FIRST) + "Select");
	EXPECT_THAT(Shown<TeamPlayerInfoHUD>(), ElementsAre("", "C", "D", ""));
}

// The player has joined late in round one. Its end interrupts their selection, or follows shortly after it.
TEST_F(CharacterSelectionTest, LateSelectionForRoundOneLeavesThatForRoundTwoIntact)
{
	using State = GameModeBase::GameModeState;
	for (const double secondsInRound : {1.0, 7.0, 10.0})
	{
		SCOPED_TRACE(secondsInRound);
		engine::SceneObject& loader = engine::SceneObject::Create("Loader");
		loader.AddComponent<CharacterSelectionLoaderHUD>();
		RunSeconds(0.1);
		Mode().SetGameState(State::RoundOne);
		RunSeconds(0.1);
		Mode().OnCHSShowSelectionReceived(Side::SideRed, POLICE);
		RunSeconds(0.5);
		Press(std::string(FIRST) + "Select");
		RunSeconds(secondsInRound);
		Mode().SetGameState(State::Stats);
		RunSeconds(10.0);
		Mode().OnCHSShowSelectionReceived(Side::SideBlue, POLICE);
		Mode().SetGameState(State::WaitingForRoundTwo);
		RunSeconds(5.0);
		EXPECT_TRUE(UiManager::IsVisible("SelectCharacter"));
		EXPECT_FALSE(UiManager::IsVisible("SelectCharacter2"));
		loader.Destroy();
		Scenes::Unload("CharacterSelection");
		RunSeconds(0.1);
	}
}

// Players who rejoin in round one get no selection, so the scene stays until round two.
TEST_F(CharacterSelectionTest, TeammatesOfTheLastRoundHaveNoCards)
{
	Scenes::Load("CharacterSelection", engine::SceneLoad::Additive);
	RunSeconds(0.1);
	SendChoice("Bot of round one", PlayerCharacter::Rigby, true);
	Mode().OnCHSShowSelectionReceived(Side::SideBlue, POLICE);
	for (const char* mate : {"A", "B", "C"})
	{
		SendChoice(mate, PlayerCharacter::NoraVance);
	}
	EXPECT_THAT(Shown<TeamPlayerCharacterHUD>(), ElementsAre("A", "B", "C"));
	Press(std::string(FIRST) + "Select");
	EXPECT_THAT(Shown<TeamPlayerInfoHUD>(), ElementsAre("", "A", "B", "C"));
}

TEST_F(CharacterSelectionTest, CharactersNotOwnedAreLocked)
{
	for (const PlayerCharacter character : POLICE)
	{
		const std::string name(engine::EnumName(character));
		auto token = std::make_shared<TokenData>();
		auto item = std::make_shared<CatalogItem>();
		item->ItemId = name;
		token->Token = item;
		token->ItemID = name;
		token->Category = Category::Character;
		token->Group = Group::Cop;
		WritableAccount::Title.TokensData[name] = token;
	}
	WritableAccount::Player.TokensInventory["LuciaMarr"] = {};
	Open("CharacterSelection", Side::SideRed);
	const auto& screen = *engine::FindComponent<CharacterSelectionHUD>();
	EXPECT_EQ(screen.ActualBuild(), 2);
	Press(std::string(FIRST) + "Builds/Card0");
	EXPECT_EQ(screen.ActualBuild(), 2);
	EXPECT_EQ(TextOf(std::string(FIRST) + "Builds/Card0/Power"), "LOCKED");
}

// Leaving the screen while a character model loads must not stop the others from loading.
TEST_F(CharacterSelectionTest, SelectingWhileModelsLoadStillShowsAllCharacters)
{
	Scenes::Load("CharacterSelection", engine::SceneLoad::Additive);
	RunSeconds(0.1);
	Mode().OnCHSShowSelectionReceived(Side::SideBlue, POLICE);
	SendChoice("A", PlayerCharacter::OwenTrask, true);
	engine::FindComponent<CharacterSelectionHUD>()->OnSelectButtonClicked();
	engine::FindComponent<CharacterSelectionHUD>()->OnReselectButtonClicked();
	engine::FindComponent<CharacterSelectionHUD>()->OnSelectButtonClicked();
	RunSeconds(3.0);
	EXPECT_FALSE(MenuModels::Instance()->IsLoading());
	for (const char* place : {"/Stage/Character", "/TeamStage/Own/Root", "/TeamStage/Mate0/Root"})
	{
		EXPECT_EQ(engine::FindObject(place)->Children().size(), 1u) << place;
	}
}

TEST_F(CharacterSelectionTest, ResizingTheWindowWhileModelsLoadStillShowsTheCharacter)
{
	engine::Screen::SetResolution(900, 850);
	Open("CharacterSelection");
	Press(std::string(FIRST) + "Select");
	RunSeconds(1.0);
	const engine::SceneObject& place = *engine::FindObject("/TeamStage/Mate0/Root");
	const engine::Vector3 before = place.LocalPosition();
	SendChoice("A", PlayerCharacter::OwenTrask, true, 1, 0.0);
	RunFrame();
	ASSERT_NE(place.LocalPosition(), before) << "hidden until it is complete";
	engine::Screen::SetResolution(1600, 500);
	RunSeconds(2.0);
	EXPECT_LT(engine::Distance(place.LocalPosition(), before), 0.01f);
	engine::Screen::SetResolution(1920, 1080);
}

// Otherwise players could still be choosing after the server has chosen for them.
TEST_F(CharacterSelectionTest, SlowClientGetsNoExtraTimeToChoose)
{
	engine::ClockOverrides::UseFrameTimeForRealSeconds();
	Open("CharacterSelection");
	engine::Time::SetScale(0.1f);                                  // slow client; the server's time goes on
	RunSeconds(GameModeBase::SecondsOfCharacterSelection() - 0.8); // since Open(), 0.3 s less than the server's time
	EXPECT_FALSE(UiManager::IsVisible("SelectCharacter"));
	engine::Time::SetScale(1.0f);
}
