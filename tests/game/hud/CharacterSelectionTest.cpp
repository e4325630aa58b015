#include "game/backend/account/WritableAccount.h"
#include "game/hud/selection/CharacterSelectionHUD.h"

#include "engine/core/ClockOverrides.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiManager.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/hud/selection/CharacterSelectionOldHUD.h"
#include "game/hud/selection/PlayerCharacterHUD.h"
#include "game/hud/selection/TeamPlayerCards.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/menus/loadouts/turntable/MenuModels.h"
#include "game/net/schema/tokens/ChosenBuildToken.h"
#include "game/server/builds/ClientInventory.h"
#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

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

const std::vector<PlayerCharacter> POLICE{PlayerCharacter::NoraVance, PlayerCharacter::OwenTrask,
                                          PlayerCharacter::LuciaMarr, PlayerCharacter::VictorHale};

// The screens as they lie over a level, and a match that says what the server would.
class CharacterSelectionTest : public ::testing::Test
{
protected:
	CharacterSelectionTest()
	{
		// Only its events matter: it never starts.
		engine::Storage::Write("templates/Match.xml",
		                       R"(<Object name="Match"><GameManager m_GameModeBase="Mode"/>
			<Object name="Mode"><GameModeBase enabled="false"/></Object></Object>)");
		const std::string folder = engine::Resources::AddFolder(engine::Storage::Folder());
		engine::Template::Load(folder + "Match").Instantiate();
		m_Log.Clear();
	}
	~CharacterSelectionTest() override { Scenes::Clear(); }

	static GameModeBase& Mode() { return *GameManager::CurrentGameMode(); }
	void Open(const char* inScene, Side inSide = Side::SideBlue)
	{
		Scenes::Load(inScene, engine::SceneLoad::Additive);
		RunSeconds(0.1);
		Mode().OnCHSShowSelectionReceived(inSide, POLICE);
		RunSeconds(0.5);
	}
	void Tell(const std::string& inPlayer, PlayerCharacter inCharacter, bool inIsReady = false, int inIndex = 1)
	{
		std::vector<ClassBuild> builds;
		ClientInventory::SetFakeBuilds(builds);
		ClassBuild build = builds.back();
		build.PlayerCharacter = inCharacter;
		Mode().OnCHSChosenBuildReceived({inIndex, inPlayer, inPlayer, 3, inIsReady, build});
		RunSeconds(0.1);
	}
	void TellGone(const std::string& inPlayer) { Tell(inPlayer, PlayerCharacter::Unknown, false, 255); }

	static std::string TextOf(const std::string& inPath)
	{
		const engine::SceneObject* object = engine::FindObject(inPath);
		return object != nullptr ? object->GetComponent<engine::Label>()->Text() : "nothing at " + inPath;
	}
	static void Press(const std::string& inPath)
	{
		engine::FindObject(inPath)->GetComponent<engine::Button>()->Click();
		RunSeconds(0.3);
	}
	// Whom the cards show, by their ids.
	template <class T>
	static std::vector<std::string> Shown()
	{
		std::vector<std::string> players;
		for (const T* card : engine::FindComponents<T>(true))
		{
			players.push_back(card->PlayFabID());
		}
		return players;
	}

	LogLines m_Log;
};

constexpr const char* FIRST = "/Screens/SelectCharacter/Frame/";
constexpr const char* SECOND = "/Screens/SelectCharacter2/";

} // namespace

TEST_F(CharacterSelectionTest, ThePlayerTakesOneOfHisSidesBuilds)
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
	// There is no server to hear the choice.
	EXPECT_THAT(m_Log.Complaints(), Each(HasSubstr("not the a client")));
}

TEST_F(CharacterSelectionTest, EverySideMateHasOneCard)
{
	Open("CharacterSelection");
	Tell("A", PlayerCharacter::OwenTrask);
	Tell("B", PlayerCharacter::LuciaMarr);
	Tell("A", PlayerCharacter::NoraVance, true);
	Tell("C", PlayerCharacter::VictorHale);
	// There is no room for them yet.
	Tell("D", PlayerCharacter::VictorHale);
	Tell("E", PlayerCharacter::VictorHale);
	Tell("D", PlayerCharacter::OwenTrask);
	EXPECT_THAT(Shown<TeamPlayerCharacterHUD>(), ElementsAre("A", "B", "C"));
	TellGone("E");
	TellGone("B");
	TellGone("A");
	EXPECT_THAT(Shown<TeamPlayerCharacterHUD>(), ElementsAre("", "D", "C"));
	// The cards of the second screen hear it all once they are seen; the player's own stands before them.
	Press(std::string(FIRST) + "Select");
	EXPECT_THAT(Shown<TeamPlayerInfoHUD>(), ElementsAre("", "C", "D", ""));
}

TEST_F(CharacterSelectionTest, CharactersThatHeDoesNotOwnAreLocked)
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
	EXPECT_EQ(TextOf(std::string(FIRST) + "Builds/Card0/Power"), "NOT UNLOCKED");
}

// Whoever leaves the screen while his character is still being put together must not stop the others'.
TEST_F(CharacterSelectionTest, AHastyChoiceLetsAllCharactersCome)
{
	Scenes::Load("CharacterSelection", engine::SceneLoad::Additive);
	RunSeconds(0.1);
	Mode().OnCHSShowSelectionReceived(Side::SideBlue, POLICE);
	Tell("A", PlayerCharacter::OwenTrask, true);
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

// Or somebody would still choose when the server has long chosen for him.
TEST_F(CharacterSelectionTest, ASlowScreenLeavesNoMoreTimeToChoose)
{
	engine::ClockOverrides::UseFrameTimeForRealSeconds();
	Open("CharacterSelection");
	engine::Time::SetScale(0.1f); // a screen that draws too slowly; the server goes on
	RunSeconds(GameModeBase::SecondsOfCharacterSelection() + 1.0);
	EXPECT_FALSE(UiManager::IsVisible("SelectCharacter"));
	engine::Time::SetScale(1.0f);
}

TEST_F(CharacterSelectionTest, TheEarlierScreenServesAsWell)
{
	Open("CharacterSelectionOld");
	const std::string screen = "/Screens/SelectCharacter/";
	EXPECT_EQ(TextOf(screen + "Loadout"), "LOADOUT 1");
	Press(screen + "Builds/Build2");
	EXPECT_EQ(TextOf(screen + "Loadout"), "LOADOUT 3");
	EXPECT_EQ(TextOf(screen + "Panel/Name"), "LUCIA MARR");
	Tell("A", PlayerCharacter::OwenTrask, true);
	EXPECT_THAT(Shown<TeamPlayerHUD>(), ElementsAre("A", "", ""));
	Press(screen + "Select");
	EXPECT_TRUE(engine::FindObject(screen + "Choose")->IsActive());
	Mode().OnCHSConfirmationReceived(true);
	EXPECT_FALSE(engine::FindObject(screen + "Choose")->IsActive());
	RunSeconds(GameModeBase::SecondsOfCharacterSelection() + 3.0);
	EXPECT_FALSE(UiManager::IsVisible("SelectCharacter"));
	// There is no server to hear the choice.
	EXPECT_THAT(m_Log.Complaints(), Each(HasSubstr("not the a client")));
}
