#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiElement.h"
#include "engine/ui/UiManager.h"
#include "game/core/text/LocalizationMessage.h"
#include "game/core/text/TextBase.h"
#include "game/menus/lobby/LobbyGUIUpdater.h"
#include "game/net/schema/LobbyStates.h"
#include "game/net/schema/SchemaTypes.h"
#include "tests/support/Screenshots.h"

using namespace engine;

namespace
{

constexpr int BLUE = 1;
constexpr int RED = 2;

struct Place
{
	const char* Name;
	int Side;
	bool IsBot = false;
	int Icon = 1;
	int State = 1;
	int Rank = 5;
	const char* Id = "";
};

class LobbyGUITest : public testing::Test
{
protected:
	void SetUp() override
	{
		Scenes::Load("LobbyGUI");
		RunSeconds(0.2);
		UiManager::Show("Lobby", true);
		LobbyGUIUpdater::ShowLobbyGUI();
		m_Lobby = FindComponent<LobbyGUIUpdater>();
		ASSERT_NE(m_Lobby, nullptr);
	}
	void TearDown() override { Scenes::Clear(); }

	void Update(const std::vector<Place>& inPlaces, int inVisibleBots = 8)
	{
		const auto state = Pooled<IBL_LobbyState>::Take(IBL_LobbyState::Meta());
		for (std::size_t i = 0; i < inPlaces.size(); ++i)
		{
			BO_LobbyObject& player = state->Players()[static_cast<int>(i)];
			player.SetName(inPlaces[i].Name);
			player.SetPlayFabID(inPlaces[i].Id);
			player.SetSide(inPlaces[i].Side);
			player.SetIconID(inPlaces[i].Icon);
			player.SetState(inPlaces[i].State);
			player.SetRankID(inPlaces[i].Rank);
			player.SetEliteRankPosition(42);
			player.SetIsBot(inPlaces[i].IsBot);
		}
		m_Lobby->UpdateData(state->Players(), "me", inVisibleBots);
	}

	SceneObject* Card(int inIndex)
	{
		const std::string side = inIndex % 2 == 0 ? "Own" : "Other";
		return m_Lobby->Holder().Find("Lobby/WaitingForPlayers/" + side + "/Card" + std::to_string(inIndex));
	}

	// Returns the names on the visible cards.
	std::string Cards()
	{
		std::string names;
		for (int i = 0; i < 8; ++i)
		{
			const bool isShown = Card(i)->GetComponent<UiElement>()->IsVisible();
			names += (isShown ? Card(i)->Find("Name")->GetComponent<Label>()->Text() : "-") + " ";
		}
		return names;
	}

	std::string TextAt(const std::string& inPath)
	{
		return m_Lobby->Holder().Find("Lobby/" + inPath)->GetComponent<Label>()->Text();
	}

	LobbyGUIUpdater* m_Lobby = nullptr;
};

struct Line
{
	const char* What;
	std::vector<Place> Places;
	int VisibleBots;
	const char* Cards;
};

const Place ME_BLUE{.Name = "me", .Side = BLUE, .Id = "me"};
const Place ME_RED{.Name = "me", .Side = RED, .Id = "me"};

const Line LINES[] = {
    {"the own side has the even cards", {ME_BLUE, {"r1", RED}, {"b2", BLUE}, {"r2", RED}}, 8, "me r1 b2 r2 - - - - "},
    {"whichever it is", {{"b1", BLUE}, ME_RED, {"r2", RED}}, 8, "me b1 r2 - - - - - "},
    {"a stranger sees nothing new", {{"b1", BLUE}, {"r1", RED}}, 8, "- - - - - - - - "},
    {"without icon or side there is no player",
     {ME_BLUE, {"x", BLUE, false, 0}, {"y", 0}, {"b2", BLUE}},
     8,
     "me - b2 - - - - - "},
    {"bots share the places that they may take, and those turned away count",
     {ME_BLUE, {"b1", BLUE, true}, {"b2", BLUE, true}, {"r1", RED, true}, {"r2", RED, true}},
     3,
     "me r1 b1 - - - - - "},
    {"no bots are no cards", {ME_BLUE, {"b1", BLUE, true}, {"r1", RED, true}}, 0, "me - - - - - - - "},
    {"a fifth of one side has no room",
     {ME_RED, {"r2", RED}, {"r3", RED}, {"r4", RED}, {"r5", RED}},
     8,
     "me - r2 - r3 - r4 - "},
};

} // namespace

TEST_F(LobbyGUITest, EveryPlayerGetsACardOnTheirSide)
{
	for (const Line& line : LINES)
	{
		SCOPED_TRACE(line.What);
		m_Lobby->ClearData();
		Update(line.Places, line.VisibleBots);
		EXPECT_EQ(Cards(), line.Cards);
	}
}

TEST_F(LobbyGUITest, BackKeyLeavesOnlyWhileTheLobbyIsShown)
{
	struct Counter
	{
		int Times = 0;
		void Add() { ++Times; }
	} left;
	m_Lobby->OnLeave.Add(&left, &Counter::Add);
	UiManager::OnBackPressed();
	EXPECT_EQ(left.Times, 1);
	UiManager::Hide("Lobby", true);
	UiManager::OnBackPressed();
	EXPECT_EQ(left.Times, 1) << "the match has begun";
}

TEST_F(LobbyGUITest, ShowsTimesRanksAndTheLevel)
{
	m_Lobby->UpdateElapsedTime(4.6f);
	EXPECT_EQ(TextAt("Header/Elapsed/Time"), "05s");
	m_Lobby->ClearData();
	EXPECT_FALSE(m_Lobby->Holder().Find("Lobby/Header/Elapsed")->IsActiveSelf()) << "the time of an earlier search";
	m_Lobby->UpdateRemainingTime(125.0f);
	EXPECT_EQ(TextAt("WaitingForPlayers/Middle/Time"), "125s");
	m_Lobby->UpdateLevelToLoad("Größe банк");
	EXPECT_EQ(TextAt("WaitingForPlayers/Middle/Level"), "[GRÖSSE БАНК]");
	m_Lobby->UpdateLevelToLoad("");
	EXPECT_FALSE(m_Lobby->Holder().Find("Lobby/WaitingForPlayers/Middle/Level")->IsActiveSelf());

	Update({ME_BLUE, {"r1", RED, false, 1, 1, 16}, {"b2", BLUE, false, 1, 1, 17}});
	EXPECT_EQ(Card(0)->Find("League")->GetComponent<Label>()->Text(), "Silver II");
	EXPECT_EQ(Card(1)->Find("League")->GetComponent<Label>()->Text(), "Platinum I");
	EXPECT_EQ(Card(2)->Find("League")->GetComponent<Label>()->Text(), "Elite 42");
}

TEST_F(LobbyGUITest, ShowsIconsOfPlayersWhoJoinedWhileHidden)
{
	SceneObject& lobby = *m_Lobby->Holder().Find("Lobby/WaitingForPlayers");
	lobby.SetActive(false);
	Update({ME_BLUE});
	lobby.SetActive(true);
	RunSeconds(0.05);
	const std::shared_ptr<Sprite> picture = Card(0)->Find("Frame/Icon")->GetComponent<Image>()->Sprite();
	ASSERT_NE(picture, nullptr);
	EXPECT_EQ(picture->Name(), "PlayerIcon_001");
}

TEST_F(LobbyGUITest, SearchedPlayersShowASpinner)
{
	Update({ME_BLUE, {"", BLUE, false, 3, 0}});
	RunSeconds(0.05);
	EXPECT_FALSE(Card(0)->Find("Frame/Spinner")->IsActive());
	EXPECT_EQ(Card(0)->Find("Frame/Icon")->GetComponent<Image>()->Sprite()->Name(), "PlayerIcon_001");
	EXPECT_TRUE(Card(2)->Find("Frame/Spinner")->IsActive());
	EXPECT_EQ(Card(2)->Find("Frame/Icon")->GetComponent<Image>()->Sprite(), nullptr);

	// An icon that is still loading must not appear after its card was emptied.
	Update({{"me", BLUE, false, 5, 1, 5, "me"}});
	Update({{"me", BLUE, false, 5, 0, 5, "me"}});
	RunSeconds(0.05);
	RunSeconds(0.05);
	EXPECT_EQ(Card(0)->Find("Frame/Icon")->GetComponent<Image>()->Sprite(), nullptr);
	Update({{"me", BLUE, false, 5, 2, 5, "me"}});
	EXPECT_FALSE(Card(0)->GetComponent<UiElement>()->IsVisible());
}

namespace
{

class LobbyPictureTest : public ScreenshotTest
{
};

struct PictureSize
{
	const char* Name;
	int Width;
	int Height;
	int Side;
};

} // namespace

TEST_F(LobbyPictureTest, ShowsBothTeamsAtEveryResolution)
{
	Scenes::Load("LobbyGUI");
	RunSeconds(0.5);
	UiManager::Show("Lobby", true);
	LobbyGUIUpdater::ShowWaitForConnectionGUI();
	auto& lobby = *FindComponent<LobbyGUIUpdater>();
	lobby.UpdateElapsedTime(7.0f);
	RunSeconds(0.5);
	EXPECT_GT(CountColors(), 1000u);
	Keep("LobbySearch");

	LobbyGUIUpdater::ShowLobbyGUI();
	lobby.UpdateRemainingTime(24.0f);
	lobby.UpdateLevelToLoad("Strip Mall");
	lobby.UpdateMapPicture("StripMall");
	const char* const names[] = {"Anna", "Rook", "Кирилл", "xX_Sniper_Xx", "Mo", "The Longest Name Of All",
	                             "",     "Dozer"};
	const PictureSize sizes[] = {{"Lobby16x9", 1280, 720, RED},
	                             {"Lobby21x9", 1680, 720, BLUE},
	                             {"LobbyPhone", 844, 390, RED},
	                             {"Lobby4x3", 1024, 768, BLUE}};
	for (const PictureSize& size : sizes)
	{
		SCOPED_TRACE(size.Name);
		Screen::SetResolution(size.Width, size.Height);
		const auto state = Pooled<IBL_LobbyState>::Take(IBL_LobbyState::Meta());
		for (int i = 0; i < 8; ++i)
		{
			BO_LobbyObject& player = state->Players()[i];
			player.SetName(names[i]);
			player.SetPlayFabID(i == 0 ? "me" : "");
			player.SetSide(i % 2 == 0 ? size.Side : BLUE + RED - size.Side);
			player.SetIconID((i % 2 == 0) == (size.Side == RED) ? 5 + i : 17 + i);
			player.SetState(i == 6 ? 0 : 1);
			player.SetRankID(i * 5 % 18);
		}
		lobby.UpdateData(state->Players(), "me", 8);
		RunSeconds(0.5);
		EXPECT_GT(CountColors({0.0f, 0.1f, 0.4f, 0.7f}), 1000u);
		EXPECT_GT(CountColors({0.6f, 0.1f, 0.4f, 0.7f}), 1000u);
		Keep(size.Name);
	}
	TextLocalization::TextBase::SetCurrentLanguage("Russian");
	TextLocalization::SendOnLocalize();
	RunSeconds(0.1);
	Keep("LobbyRussian");
}
