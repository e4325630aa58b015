// What the HUD shows in a running round, with a single player.

#include "apps/scripted/ScriptedInput.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/ClockOverrides.h"
#include "engine/core/Device.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "engine/render/Camera.h"
#include "engine/render/DrawDevice.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiNotice.h"
#include "engine/ui/UiRect.h"
#include "game/abilities/effects/AbilityMediShot.h"
#include "game/abilities/runtime/AbilityManager.h"
#include "game/abilities/runtime/AbilityProgressHandler.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/PfPlayerData.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/characters/voice/PlayerChatter.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/characters/voice/SpeechManager.h"
#include "game/characters/voice/SpeechSoundSource.h"
#include "game/defs/items/CharacterInventory.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/hud/feed/AbilityNoticesHUD.h"
#include "game/hud/feed/MessageBlockHUD.h"
#include "game/hud/markers/IndicatorHUDBase.h"
#include "game/hud/markers/MarkerExclusionArea.h"
#include "game/hud/results/EndScreenHUD.h"
#include "game/hud/results/NetDisconnectEventListener.h"
#include "game/hud/round/HandsPoseHandling.h"
#include "game/hud/round/NetDisconnectWarningEventListener.h"
#include "game/hud/round/PlayAnimsHUD.h"
#include "game/hud/round/RespawnerHUD.h"
#include "game/hud/status/AbilityHUD.h"
#include "game/hud/status/AmmunitionTexts.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/status/FlashManagerHUD.h"
#include "game/hud/touch/LocalPlayerInput.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/policies/SafesPolicy.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/ConnectionEvents.h"
#include "game/net/schema/MessageEvents.h"
#include "game/player/control/InputManager_Wrapper.h"
#include "game/settings/controls/Controlls.h"
#include "game/settings/options/SettingsManager.h"
#include "game/stats/feed/MessageManager.h"
#include "game/stats/records/MatchStatsHolderClient.h"
#include "game/stats/records/MatchStatsToken.h"
#include "game/stats/results/GameReward.h"
#include "game/weapons/explosives/FlashGrenadeBullet.h"
#include "game/weapons/explosives/FlashGrenadeManager.h"

#include "tests/game/player/FirstPersonScene.h"
#include "tests/support/AllocationCount.h"
#include "tests/support/FakeBackend.h"
#include "tests/support/Processes.h"
#include "tests/support/Screenshots.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using engine::SceneObject;
using engine::UiManager;
using MultiplayerDefs::Side;
using State = GameModeBase::GameModeState;

namespace
{

// Game mode whose state changes only when a test sets it.
class StandingMode final : public GameModeBase
{
public:
	static void Describe(engine::TypeDescription& outType) { GameModeBase::Describe(outType); }

	void TakeDrills()
	{
		ReplaceSafesPolicy(std::make_unique<SafesPolicy>(*this));
		Safes().PrepareForRound();
	}

protected:
	engine::Task RunMatch() override { co_return; }
};
const engine::Registration<StandingMode> STANDING_MODE_REGISTRATION("StandingMode");

void MakeMatch()
{
	const std::string data = engine::Resources::DataFolder();
	const engine::Template match = MakeTemplate("Match", R"(
<Object name="Match">
	<GameManager m_GameModeBase="Mode" m_BaseGameModeAIManager="Bots"/>
	<Object name="Mode" active="false"><StandingMode/></Object>
	<Object name="Bots" active="false"><GameModeAIManager/></Object>
	<Object name="Statistics"><MatchStatsHolderClient/><MessageManager/></Object>
</Object>)");
	match.Instantiate();
	engine::Resources::SetDataFolder(data);
}

} // namespace

class RoundHUDTest : public ScreenshotTest
{
protected:
	void SetUp() override
	{
		ScreenshotTest::SetUp();
		Settings::SettingsManager::Init();
		engine::Input::SetSource(&Script);
		MakeMatch();
		SceneObject::Create("Input").AddComponent<InputSystem::InputManager_Wrapper>();

		SceneObject& anna = SceneObject::Create("Anna");
		anna.AddComponent<PlayerData>();
		Player = anna.AddComponent<PlayerGameData>();
		Player->SetMultiplayerSide(Side::SideRed);
		Player->SetPlayerName("Anna");
		Player->SetHumanTransform(anna);
		Status = anna.AddComponent<PlayerStatus>();
		Player->SetPlayerState(Status);
		Status->ResetHP(200.0f);
		Status->ResetSP(0.0f);
		Hud = engine::Template::Load("HUD/Match").Instantiate();
		RunFrame();
		UiManager::Show("HUD", true);
		RunFrame();
	}
	void TearDown() override
	{
		engine::Input::SetSource(nullptr);
		ScreenshotTest::TearDown();
	}

	void Hurt(float inDamage, SceneObject* inFrom = nullptr, const engine::Vector3& inDirection = {})
	{
		const HitInfo hit(nullptr, inFrom, {}, inDirection, {}, WeaponDefs::WeaponID::M16);
		Status->DoDamage(inDamage, DestructionDefs::DamageType::ShotMedium, &hit);
	}
	// Lets the player heal themselves. The ability's progress is a component of outEntity.
	AbilityBase& GiveAbility(SceneObject& outEntity)
	{
		auto& abilities = Player->Holder().AddComponent<AbilityManager>();
		auto& syringe = Player->Holder().AddComponent<AbilityMediShot>();
		syringe.SetupAbility(AbilityType::HealSelf);
		auto& handler = outEntity.AddComponent<AbilityProgressHandler>();
		handler.SetAbility(&syringe);
		abilities.AddAbilityHolder(syringe, handler);
		RunSeconds(0.1);
		return syringe;
	}
	// Starts the network, which messages need, and enables the component that shows them.
	template <class Notice>
	Notice& StartMessages() const
	{
		SetUpNetwork();
		engine::Network::StartServer({}, 1);
		RunFrame();
		auto& notice = *Part("Round/Control").GetComponent<Notice>();
		notice.SetEnabled(false);
		notice.SetEnabled(true);
		return notice;
	}
	static void Jam(float inSeconds)
	{
		const auto event = G_MessageJammerEvent::Create();
		event->SetName("<size=90>Bob");
		event->SetSpriteIndex(1);
		event->SetDuration(inSeconds);
		engine::FindComponent<MessageManager>()->OnEvent(*event);
	}
	static GameModeBase& Mode() { return *GameManager::CurrentGameMode(); }
	static void SetClock(int inSeconds)
	{
		Mode().SetSecondsLeft(inSeconds);
		RunFrame();
	}
	static std::string VisibleResults()
	{
		std::string names;
		for (const char* name : {"FirstRoundEnd", "SecondRoundEnd", "FinalResult", "MostValuablePlayer", "EndScreen"})
		{
			names += UiManager::IsVisible(name) ? std::string(name) + " " : "";
		}
		return names;
	}
	SceneObject& Part(const char* inPath) const { return *Hud->Find(inPath); }
	const engine::Label& Text(const char* inPath) const { return *Part(inPath).GetComponent<engine::Label>(); }

	ScriptedInput Script;
	engine::Ref<PlayerGameData> Player;
	engine::Ref<PlayerStatus> Status;
	engine::Ref<SceneObject> Hud;
};

TEST_F(RoundHUDTest, HealthNumberChangesColorAndWarnsWhenLow)
{
	const engine::Color& red = ColorDefs::HeisterRedLight;
	const struct
	{
		float Health;
		const char* Text;
		engine::Color Color;
		bool IsWarned;
	} cases[] = {{200.0f, "200", ColorDefs::HUDGreen, false},
	             {75.0f, "75", ColorDefs::HUDYellow, false},
	             {50.0f, "50", red, false},
	             {25.0f, "25", red, false},
	             {24.5f, "25", red, true},
	             {-30.0f, "0", red, false}};
	for (const auto& entry : cases)
	{
		Status->SetActualHP(entry.Health);
		// Damage below 1 doesn't start the avatar's shake animation, whose blinking would change the colour.
		Status->OnDamageReceived(0.5f, 0.0f, entry.Health, DestructionDefs::DamageType::Script, nullptr, false);
		EXPECT_EQ(Text("Round/HUD/Status/HealthNumber").Text(), entry.Text);
		EXPECT_EQ(Text("Round/HUD/Status/HealthNumber").Color(), entry.Color) << entry.Health;
		EXPECT_EQ(UiManager::IsVisible("LowHealth"), entry.IsWarned) << entry.Health;
	}
}

TEST_F(RoundHUDTest, HealthTurnsGreenIfThePlayerIsHealedRightAfterAHit)
{
	Hurt(160.0f);
	RunSeconds(0.1);
	Status->SetHPDoDamage(200.0f);
	RunSeconds(1.0);
	EXPECT_EQ(Text("Round/HUD/Status/HealthNumber").Color(), ColorDefs::HUDGreen);
}

TEST_F(RoundHUDTest, PlayersWhoDieAtOnceDontSayThatTheyAreAlmostDead)
{
	SceneObject& voices = SceneObject::Create("Voices");
	voices.AddComponent<SpeechManager>();
	voices.AddComponent<PlayerChatterManager>();
	const auto hasSaidIt = [this] {
		bool hasSaidIt = false;
		for (int i = 0; i < 10; ++i)
		{
			RunSeconds(0.1);
			hasSaidIt |= PlayerChatter::IsLineOf(ChatterType::AlmostDead, PlayerChatter::PresentLine(Player->Holder()));
		}
		return hasSaidIt;
	};
	Hurt(190.0f);
	EXPECT_TRUE(hasSaidIt());
	RunSeconds(3.0);
	Status->SetActualHP(200.0f);
	Hurt(190.0f);
	RunSeconds(0.1);
	Hurt(50.0f);
	EXPECT_TRUE(Status->IsDeath());
	EXPECT_FALSE(hasSaidIt());
}

TEST_F(RoundHUDTest, HealthUpdatesAfterTheHudWasHidden)
{
	UiManager::Hide("HUD", true);
	Hurt(40.0f);
	UiManager::Show("HUD", true);
	EXPECT_EQ(Text("Round/HUD/Status/HealthNumber").Text(), "160");
	Hurt(10.0f);
	EXPECT_EQ(Text("Round/HUD/Status/HealthNumber").Text(), "150");
}

TEST_F(RoundHUDTest, HitIndicatorPointsAtTheAttacker)
{
	SceneObject& enemy = SceneObject::Create("Enemy");
	// The player looks north (+z). Angles in degrees, counter-clockwise from the top of the screen.
	const struct
	{
		engine::Vector3 FlightDirection;
		float Turn;
	} cases[] = {{{0, 0, -1}, 0.0f}, {{-1, 0, 0}, 270.0f}, {{0, 0, 1}, 180.0f}, {{1, 0, 0}, 90.0f}};
	for (const auto& entry : cases)
	{
		Hurt(5.0f, &enemy, entry.FlightDirection);
		EXPECT_NEAR(std::fmod(Part("Round/HUD/HitFrom").LocalEuler().Z + 360.0f, 360.0f), entry.Turn, 0.1f);
		EXPECT_GT(Part("Round/HUD/HitFrom/Mark").GetComponent<engine::Image>()->Alpha(), 0.9f);
	}
	RunSeconds(2.2);
	EXPECT_EQ(Part("Round/HUD/HitFrom/Mark").GetComponent<engine::Image>()->Alpha(), 0.0f);
	Hurt(1000.0f, &enemy, {0, 0, -1});
	RunSeconds(0.1);
	EXPECT_EQ(Part("Round/HUD/HitFrom/Mark").GetComponent<engine::Image>()->Alpha(), 0.0f)
	    << "no hit indicator after death";
}

TEST_F(RoundHUDTest, ClockWarnsBeforeTheRoundEnds)
{
	Mode().SetGameState(State::RoundOne);
	const engine::Color plain = Text("Round/HUD/Clock/Time").Color();
	SetClock(183);
	EXPECT_EQ(Text("Round/HUD/Clock/Time").Text(), "03:03");
	SetClock(61);
	EXPECT_EQ(Text("Round/HUD/Clock/Time").Color(), plain);
	SetClock(60);
	EXPECT_NE(Text("Round/HUD/Clock/Time").Color(), plain);
	EXPECT_FALSE(UiManager::IsVisible("HUDHurryUp"));
	SetClock(30);
	EXPECT_TRUE(UiManager::IsVisible("HUDHurryUp"));
	RunSeconds(5.0);
	SetClock(15);
	EXPECT_FALSE(UiManager::IsVisible("HUDHurryUp")) << "only once per round";
	EXPECT_EQ(Text("Round/HUD/Clock/Time").Color(), ColorDefs::HeisterRedLight);
}

TEST_F(RoundHUDTest, LastMinuteIsAnnouncedOnlyAtItsBeginning)
{
	Mode().SetGameState(State::RoundOne);
	SceneObject& voices = SceneObject::Create("Voices");
	voices.AddComponent<SpeechManager>();
	voices.AddComponent<PlayerChatterManager>();
	const auto isAnnouncedAt = [](int inSeconds) {
		SetClock(inSeconds);
		RunSeconds(0.2);
		return !engine::FindComponents<SpeechSoundSource>().empty();
	};
	EXPECT_FALSE(isAnnouncedAt(20)) << "the player has just joined";
	EXPECT_FALSE(isAnnouncedAt(100));
	EXPECT_TRUE(isAnnouncedAt(60));
}

// It marks safes where a drill can be placed.
TEST_F(RoundHUDTest, DrillIconDisappearsInExtraTime)
{
	Drill& drill = *engine::Template::Load("Heist/StandardSafe").Instantiate()->GetComponentInChildren<Drill>();
	dynamic_cast<StandingMode&>(Mode()).TakeDrills();
	RunFrame();
	drill.SetState(Drill::DrillState::Waiting);
	const SceneObject& icon = *drill.Vault()->DrillIcon();
	EXPECT_TRUE(icon.IsActive());
	Mode().SetIsExtraTime(true);
	EXPECT_FALSE(icon.IsActive());
	// A heister gives up placing it.
	drill.SetState(Drill::DrillState::Placing);
	drill.SetState(Drill::DrillState::Waiting);
	EXPECT_FALSE(icon.IsActive());
}

TEST_F(RoundHUDTest, ExtraTimeClockPausesWhileADrillIsBeingJammedAndResets)
{
	Drill& drill = *engine::Template::Load("Entities/drill_small").Instantiate()->GetComponent<Drill>();
	dynamic_cast<StandingMode&>(Mode()).TakeDrills();
	Mode().SetGameState(State::RoundOne);
	RunFrame();
	const auto stands = [this] {
		const bool isTold = Part("Round/HUD/ExtraTime/Pause").IsActive();
		EXPECT_NE(isTold, Part("Round/HUD/ExtraTime/Time").IsActive());
		return isTold;
	};
	drill.SetState(Drill::DrillState::Drilling);
	Mode().SetIsExtraTime(true);
	EXPECT_FALSE(stands());
	drill.SetState(Drill::DrillState::Jamming);
	EXPECT_TRUE(stands());
	// The round ends. Clients receive both changes together.
	Mode().SetIsExtraTime(false);
	drill.SetState(Drill::DrillState::Jammed);
	drill.SetState(Drill::DrillState::Drilling);
	Mode().SetIsExtraTime(true);
	EXPECT_FALSE(stands());
}

TEST_F(RoundHUDTest, ObjectiveTextExpiresInRealTimeOnSlowClients)
{
	engine::ClockOverrides::UseFrameTimeForRealSeconds();
	engine::Time::SetScale(0.1f);
	Mode().SetGameState(State::RoundOne);
	Part("Round/Control").GetComponent<PlayAnimsHUD>()->ShowHUDElements();
	RunSeconds(8.0);
	EXPECT_TRUE(UiManager::IsVisible("HUDObjective"));
	RunSeconds(3.0);
	EXPECT_FALSE(UiManager::IsVisible("HUDObjective"));
	engine::Time::SetScale(1.0f);
}

TEST_F(RoundHUDTest, TutorialHidesTheLockedAbility)
{
	auto& display = *Part("Round/Control").GetComponent<PlayAnimsHUD>();
	display.ShowHUDElements();
	EXPECT_TRUE(Part("Round/HUD/Belt/Ability").IsActive());
	GameDefs::GameMode::SetIsTutorial(true);
	display.ShowHUDElements();
	EXPECT_FALSE(Part("Round/HUD/Belt/Ability").IsActive());
	GameDefs::GameMode::SetIsTutorial(false);
}

// Touch buttons show the same, but are hidden while a gamepad is connected.
TEST_F(RoundHUDTest, PhoneShowsAbilityAndGrenadesOnlyWithAGamepad)
{
	engine::Device::Facts().Platform = engine::Platform::Android;
	for (const char* gamepad : {"", "Pad", ""})
	{
		Script.PlugGamepad(1, gamepad);
		RunSeconds(0.1);
		EXPECT_EQ(Part("Round/HUD/Belt/Ability").IsActive(), *gamepad != '\0');
		EXPECT_EQ(Part("Round/HUD/Belt/Throw").IsActive(), *gamepad != '\0');
	}
	engine::Device::Facts().Platform = engine::Platform::Linux;
}

// The player has neither ability nor grenades yet, and their HUD elements have never been enabled.
TEST_F(RoundHUDTest, GamepadOnAPhoneRevealsNothingInTheTutorial)
{
	engine::Device::Facts().Platform = engine::Platform::Android;
	GameDefs::GameMode::SetIsTutorial(true);
	Hud->Destroy();
	RunFrame();
	Hud = engine::Template::Load("HUD/Match").Instantiate();
	RunFrame();
	Part("Round/Control").GetComponent<PlayAnimsHUD>()->ShowHUDElements();
	Script.PlugGamepad(1, "Pad");
	RunSeconds(0.5);
	EXPECT_TRUE(Part("Round/HUD/Belt").IsActive());
	for (const engine::Graphic* seen : Part("Round/HUD/Belt").GetComponentsInChildren<engine::Graphic>())
	{
		ADD_FAILURE() << seen->Holder().Parent()->Name() << "/" << seen->Holder().Name();
	}
	GameDefs::GameMode::SetIsTutorial(false);
	engine::Device::Facts().Platform = engine::Platform::Linux;
}

TEST_F(RoundHUDTest, ShowsTheNumberOfGrenades)
{
	EXPECT_FALSE(Part("Round/HUD/Belt/Throw/Shown").IsActive()) << "no grenades yet";
	const auto grenades = ItemFactory::Weapons::CreateWeapon(WeaponDefs::WeaponID::FragGrenade, 1, "", 0);
	grenades->SetAmmoCount(1);
	grenades->SetTotalAmmoCount(1);
	PlayerData::CurrentClient()
	    ->CharacterInventory()
	    ->GetWeaponSlot(WeaponDefs::WeaponSlot::Explosive)
	    ->SetWeapon(grenades);
	RunFrame();
	EXPECT_TRUE(Part("Round/HUD/Belt/Throw/Shown").IsActive());
	for (const char* left : {"2", "1", "0"})
	{
		EXPECT_EQ(Text("Round/HUD/Belt/Throw/Shown/Left/Count").Text(), left);
		grenades->ConsumeThrowable();
		RunFrame();
	}
}

TEST_F(RoundHUDTest, InteractionIconAvoidsOtherHudElements)
{
	SceneObject& sign = Part("Round/Using/UseAction");
	SceneObject& display = SceneObject::Create("Display", &Part("Round/Using"));
	engine::UiRect::Get(display).SetSize({300.0f, 400.0f});
	display.AddComponent<MarkerExclusionArea>();
	const engine::Rect taken = IndicatorHUDBase::PlaceOnScreen(display);
	const engine::Vector2 own = IndicatorHUDBase::PlaceOnScreen(sign).Center();
	ASSERT_TRUE(taken.Contains(own));
	TargetObjectClient& target = GameManager::Instance()->TargetObject();
	target.SetState(TargetState::Started);
	RunFrame();
	const engine::Rect place = IndicatorHUDBase::PlaceOnScreen(sign);
	EXPECT_TRUE(place.X >= taken.Right() || place.Right() <= taken.X || place.Top() <= taken.Y) << place.X;
	display.SetActive(false);
	target.SetState(TargetState::Stopped);
	EXPECT_NEAR(IndicatorHUDBase::PlaceOnScreen(sign).Center().X, own.X, 0.1f);
}

TEST_F(RoundHUDTest, NoteAboutTheFreeMouseDisappearsBeforeTheResults)
{
	Mode().SetGameState(State::RoundOne);
	AddLocalPlayerInput();
	const engine::Ref<SceneObject> note = engine::FindObject("/FreeMouse");
	engine::Input::SetCursorLocked(true);
	RunFrame();
	engine::Input::SetCursorLocked(false);
	RunFrame();
	EXPECT_TRUE(note->IsActive());
	Mode().SetGameState(State::Stats);
	RunFrame();
	EXPECT_FALSE(note->IsActive());
}

// The message covers the screen only after a moment, and its button needs the mouse.
TEST_F(RoundHUDTest, ShotInTheMomentOfADisconnectionLeavesTheMouseFree)
{
	Mode().SetGameState(State::RoundOne);
	AddLocalPlayerInput();
	RunFrame();
	const auto shoot = [this] {
		engine::Input::SetCursorLocked(false);
		Script.Press(engine::KeyCode::MouseLeft, 0.05).Wait(0.05);
		RunFrame();
		RunFrame();
		return engine::Input::IsCursorLocked();
	};
	EXPECT_TRUE(shoot());
	for (const char* message : {"Error Notification", "Reconnect_Info_PopUp"})
	{
		RunSeconds(0.2);
		engine::UiNotice* notice = UiManager::ShowNotice({.Template = message});
		EXPECT_FALSE(shoot()) << message;
		notice->Hide();
		RunSeconds(1.0);
	}
}

TEST_F(RoundHUDTest, BannerShowsTheResultOfTheRoundNotOfTheMatch)
{
	const auto banner = [&](int inOwnBefore, int inOwn, int inRivalBefore, int inRival) {
		ClientGameRoundStatsHolder own;
		own.m_TeamScoreInPreviousRound = inOwnBefore;
		own.m_TeamScoreInRound = inOwn;
		ClientGameRoundStatsHolder rival;
		rival.m_TeamScoreInPreviousRound = inRivalBefore;
		rival.m_TeamScoreInRound = inRival;
		const MatchStatsToken message(180.0f, {own, rival}, {}, Side::SideRed);
		MatchStatsHolderClient::Instance()->ReceiveScoreFromServer(&message);
		return Text("Results/Screens/RoundEndPose/Text").Text();
	};
	Player->SetMultiplayerTeam(MultiplayerDefs::Team::Team1);
	Mode().SetGameState(State::End);
	MatchStatsHolderClient::Instance()->SetMatchAchievement(GameReward::AchievementType::MostKills);
	EXPECT_EQ(banner(420, 120, 270, 230), "ROUND 2 LOST");
	EXPECT_EQ(banner(0, 230, 400, 120), "ROUND 2 WON");
	EXPECT_FALSE(Part("Results/Screens/RoundEndPose/Details").IsActive()) << "says who has won the match";
	EXPECT_EQ(banner(0, 230, 400, 230), "ROUND 2 DRAWN") << "for both";
}

TEST_F(RoundHUDTest, BannerNamesTheWinnerOfATie)
{
	GameReward& reward = engine::SceneObject::Create("Reward").AddComponent<GameReward>();
	GameDefs::GameMode::SetIsCasual(true);
	Player->SetMultiplayerTeam(MultiplayerDefs::Team::Team1);
	Mode().SetGameState(State::RoundOne);
	Mode().SetGameState(State::Stats);
	const MatchStatsToken message(180.0f, {{}, {}}, {}, Side::SideRed);
	MatchStatsHolderClient::Instance()->ReceiveScoreFromServer(&message);
	RunSeconds(0.5);
	reward.ReceiveRewardFromServer(true, GameReward::NO_SAFE, 0, GameReward::AchievementType::MostKills);
	RunSeconds(0.1);
	EXPECT_EQ(Text("Results/Screens/RoundEndPose/Text").Text(), "ROUND WON");
	EXPECT_THAT(Text("Results/Screens/RoundEndPose/Details").Text(), testing::HasSubstr("YOU HAVE THE BEST PLAYER"));
	GameDefs::GameMode::SetIsCasual(false);
}

// Also for clients that joined without the menu and don't know what kind of match it is.
TEST_F(RoundHUDTest, SingleRoundMatchEndsWithOnlyTheEndScreen)
{
	Player->SetMultiplayerTeam(MultiplayerDefs::Team::Team1);
	Mode().SetGameState(State::RoundOne);
	Mode().SetGameState(State::Stats);
	const MatchStatsToken message(180.0f, {{}, {}}, {}, Side::SideRed);
	MatchStatsHolderClient::Instance()->ReceiveScoreFromServer(&message);
	RunSeconds(8.0);
	EXPECT_EQ(VisibleResults(), "FirstRoundEnd ");
	Mode().SetGameState(State::End);
	RunSeconds(8.0);
	EXPECT_EQ(VisibleResults(), "EndScreen ");
}

TEST_F(RoundHUDTest, RankedMatchEndsWithItsResultThePodiumAndTheRank)
{
	FakeBackend::Install().On("GetPlayerStatisticVersions", R"({"StatisticVersions": []})"); // for the leaderboard
	engine::Frame::SetRenderingEnabled(false); // the podium would take a minute
	SceneObject::Create("Reward").AddComponent<GameReward>();
	Player->SetMultiplayerTeam(MultiplayerDefs::Team::Team1);
	Mode().SetGameState(State::RoundTwo);
	Mode().SetGameState(State::End);
	MatchStatsToken message(180.0f, {{}, {}}, {}, Side::SideRed);
	message.m_RoundWinner = true;
	message.m_AchievementList = {GameReward::AchievementType::MostKills};
	MatchStatsHolderClient::Instance()->ReceiveScoreFromServer(&message);
	const struct
	{
		double Seconds;
		const char* Results;
	} screens[] = {{8.0, "SecondRoundEnd "},
	               {7.0, "SecondRoundEnd FinalResult "},
	               {6.0, "MostValuablePlayer "},
	               {10.0, "EndScreen "}};
	for (const auto& [seconds, results] : screens)
	{
		RunSeconds(seconds);
		EXPECT_EQ(VisibleResults(), results);
	}
	EXPECT_EQ(Text("Results/Screens/FinalResult/Text").Text(), "VICTORY");
	EXPECT_THAT(Text("Results/Screens/FinalResult/Details").Text(), testing::HasSubstr("YOU HAVE THE BEST PLAYER"));
	EXPECT_TRUE(Part("Results/Screens/EndScreen/Rank/Ranked").IsActive());
	EXPECT_FALSE(Part("Results/Screens/EndScreen/NextGame").IsActive()) << "no other match follows";
	EXPECT_TRUE(Part("Results/Screens/EndScreen/Leave").IsActive());
	engine::Frame::SetRenderingEnabled(true);
	BackendService::SetCurrent(nullptr);
}

TEST_F(RoundHUDTest, PodiumStaysUntilTheNamesHaveFaded)
{
	UiManager::Show("MostValuablePlayer", true);
	RunSeconds(0.5);
	EXPECT_TRUE(Part("Results/Podium").IsActive());
	UiManager::Hide("MostValuablePlayer");
	RunSeconds(0.1);
	EXPECT_TRUE(Part("Results/Podium").IsActive());
	EXPECT_EQ(Part("Results/Podium").LocalScale(), engine::Vector3::One());
	RunSeconds(0.2);
	EXPECT_FALSE(Part("Results/Podium").IsActive());
}

TEST_F(RoundHUDTest, OwnScoreIsShownFirst)
{
	MatchStatsHolderClient& stats = *MatchStatsHolderClient::Instance();
	stats.SetHeistersTeam(40);
	stats.SetCopsTeam(70);
	stats.SetDirty();
	EXPECT_EQ(Text("Round/HUD/Scores/Own").Text() + ":" + Text("Round/HUD/Scores/Rival").Text(), "40:70");
	EXPECT_EQ(Text("Round/HUD/Scores/Own").Color(), ColorDefs::HeisterRedLight);
}

TEST_F(RoundHUDTest, CountsDownTheLastSecondsBeforeARound)
{
	Mode().SetGameState(State::WaitingForRound);
	SetClock(7);
	EXPECT_EQ(Text("Round/Countdown/Digits").Text(), "");
	EXPECT_NE(Text("Round/Countdown/First").Text(), "") << "a caption explains the countdown";
	RunSeconds(2.1);
	EXPECT_EQ(Text("Round/Countdown/Digits").Text(), "5");
	RunSeconds(4.0);
	EXPECT_EQ(Text("Round/Countdown/Digits").Text(), "1");
	RunSeconds(1.0);
	EXPECT_FALSE(Part("Round/Countdown/Digits").IsActiveSelf());
}

TEST_F(RoundHUDTest, JammerLocksTheAbilityUntilItEndsOrTheHudIsDisabled)
{
	auto& jammer = StartMessages<JammerHUD>();
	const auto isLocked = [] {
		return !InputSystem::InputManager::Instance()
		            ->GetButton(Settings::ActionControlType::SpecialAbility)
		            ->m_IsEnabled;
	};
	Jam(5.0f);
	EXPECT_TRUE(jammer.IsECMJammed());
	EXPECT_TRUE(isLocked());
	EXPECT_EQ(Text("Round/Jammer/Text").Text().find("<size"), std::string::npos) << "tags in names are removed";
	EXPECT_NE(Text("Round/Jammer/Text").Text().find("<color=#5fd0f5>"), std::string::npos) << "it's a police officer";
	RunSeconds(1.0);
	const engine::Rect notice = IndicatorHUDBase::PlaceOnScreen(Part("Round/Jammer"));
	const engine::Rect second = IndicatorHUDBase::PlaceOnScreen(Part("Round/ExtraAmmo"));
	EXPECT_LT(second.Y + second.Height, notice.Y) << "teammates can supply ammo meanwhile";
	EXPECT_GT(second.Y, 0.55f * IndicatorHUDBase::ScreenSize().Y) << "the notices hide enemies at eye height";
	Jam(5.0f); // queued, then takes over
	RunSeconds(5.0);
	EXPECT_TRUE(isLocked());
	RunSeconds(2.5);
	EXPECT_FALSE(isLocked());

	Jam(60.0f);
	RunSeconds(0.2);
	jammer.SetEnabled(false);
	EXPECT_FALSE(isLocked());
	EndNetwork();
}

TEST_F(RoundHUDTest, AmmunitionFromATeammateIsAnnounced)
{
	Mode().SetGameState(State::RoundOne);
	StartMessages<ExtraAmmoHUD>();
	for (const auto& [giver, isAnnounced] : {std::pair("Bob", true), {"Anna", false}}) // Anna is the player
	{
		const auto event = G_MessageExtraAmmoEvent::Create();
		event->SetName(giver);
		event->SetSpriteIndex(1);
		engine::FindComponent<MessageManager>()->OnEvent(*event);
		RunSeconds(0.5);
		EXPECT_EQ(UiManager::IsVisible("ExtraAmmo"), isAnnounced) << giver;
		const std::string green = "<color=#b1fe8e>" + std::string(giver) + "<";
		EXPECT_EQ(Text("Round/ExtraAmmo/Text").Text().find(green) != std::string::npos, isAnnounced) << giver;
		RunSeconds(8.0);
		EXPECT_FALSE(UiManager::IsVisible("ExtraAmmo")) << giver;
	}
	EndNetwork();
}

TEST_F(RoundHUDTest, MatchCanEndWhileAJammerHidesTheAbilityOnAPhone)
{
	engine::Template::Load("HUD/TouchControls").Instantiate();
	SceneObject& entity = SceneObject::Create("Ability");
	GiveAbility(entity);
	StartMessages<JammerHUD>();
	Jam(60.0f);
	RunSeconds(0.2);
	entity.Destroy(); // the connection ends first
	RunFrame();
	Hud->Destroy();
	RunFrame();
	EndNetwork();
}

TEST_F(RoundHUDTest, DeathNoticeShowsKillerAndRespawnTime)
{
	SetUpNetwork();
	engine::Network::StartServer({}, 1);
	RunFrame();
	auto& notice = *Part("Round/Control").GetComponent<RespawnerHUD>();
	notice.SetEnabled(false);
	notice.SetEnabled(true);
	Player->SetSpriteIndex(1);
	auto& kills = *engine::FindComponent<MessageBlockHUD>();
	kills.SetEnabled(false);
	kills.SetEnabled(true);
	UiManager::Show("HUD", true);
	WeaponDefs::WeaponID weapon = WeaponDefs::WeaponID::M16;
	const auto tell = [&weapon](const std::string& inName, bool inIsVictim) {
		const auto event = G_MessagePersonalEvent::Create();
		event->SetName(inName);
		event->SetIsNameVictim(inIsVictim);
		event->SetSide(static_cast<int>(Side::SideBlue));
		event->SetWeaponID(static_cast<int>(weapon));
		event->SetWeaponLevel(3);
		event->SetSpriteIndex(1);
		event->SetSecondsOfRespawn(5.0f);
		engine::FindComponent<MessageManager>()->OnEvent(*event);
		RunSeconds(0.5);
	};
	tell("Boris", true); // the player's own kill
	EXPECT_FALSE(UiManager::IsVisible("Respawn"));
	Status->ForceDeath(0.0f, DestructionDefs::DamageType::Script, nullptr);
	tell("Boris", false);
	EXPECT_TRUE(UiManager::IsVisible("Respawn"));
	EXPECT_EQ(Text("Round/Respawn/Killer").Text(), "<color=#5fd0f5>Boris</color>");
	EXPECT_EQ(Text("Round/Respawn/WeaponLevel").Text(), "Lv. 3");
	RunSeconds(1.5);
	EXPECT_NEAR(std::stof(Text("Round/Respawn/Time").Text()), 3.0f, 0.2f);
	Status->Restart();
	EXPECT_FALSE(UiManager::IsVisible("Respawn"));

	tell(MessageManager::YOURSELF, true);
	EXPECT_EQ(Text("Round/Respawn/Killer").Text(), "You");
	RunSeconds(3.0); // notices are shown one after the other
	const float top = IndicatorHUDBase::PlaceOnScreen(Part("Round/Respawn")).Top();
	EXPECT_LE(top, IndicatorHUDBase::PlaceOnScreen(Part("Round/HUD/ExtraTime/Caption")).Y)
	    << "must not cover the caption of the extra time";
	EXPECT_LT(top, IndicatorHUDBase::PlaceOnScreen(Part("Round/Hits")).Y) << "must not cover the hits";
	RunSeconds(3.0);
	EXPECT_FALSE(UiManager::IsVisible("Respawn")) << "expires without a respawn, too";

	weapon = WeaponDefs::WeaponID::Error; // fell into the water
	tell(MessageManager::YOURSELF, true);
	EXPECT_EQ(Text("Round/Respawn/Killer").Text() + " " + Text("Round/Respawn/Action").Text(), "You died");
	EXPECT_EQ(Text("Round/Respawn/WeaponName").Text(), "");
	RunSeconds(6.0);
	UiManager::Hide("HUD", true);
	tell("Boris", false);
	EXPECT_FALSE(UiManager::IsVisible("Respawn")) << "the round is over";
	EndNetwork();
}

TEST_F(RoundHUDTest, ObjectiveTextCoversNeitherWarningsNorTouchButtons)
{
	const auto placeOfTask = [this] {
		UiManager::Show("HUDObjective", true);
		RunSeconds(0.5);
		return IndicatorHUDBase::PlaceOnScreen(Part("Round/HUDObjective"));
	};
	const engine::Rect task = placeOfTask();
	for (const char* warning : {"Round/HUD/NoAmmunition", "Round/HUD/FullHealth"})
	{
		EXPECT_GE(task.Y, IndicatorHUDBase::PlaceOnScreen(Part(warning)).Top()) << warning;
	}
	const std::vector<engine::Rect> taken = MarkerExclusionArea::AvoidedAreas({});
	EXPECT_TRUE(std::any_of(taken.begin(), taken.end(), [&task](const engine::Rect& inTaken) {
		return inTaken.Contains(task.Center());
	})) << "a marker at the lower edge would cover it";

	engine::Device::Facts().Platform = engine::Platform::Android;
	Hud->Destroy();
	RunFrame();
	Hud = engine::Template::Load("HUD/Match").Instantiate();
	RunFrame();
	const float bottom = placeOfTask().Y;
	const float height = IndicatorHUDBase::ScreenSize().Y;
	for (const float dotsPerInch : {400.0f, 200.0f}) // phone and tablet have different layouts
	{
		engine::Device::Facts().DotsPerInch = dotsPerInch;
		Settings::Controlls::LoadDefaultTouchControls();
		for (const Settings::TouchControlDescriptor& button : Settings::Controlls::TouchControls)
		{
			EXPECT_LT((button.Position().Y + 0.5f * button.Size()) * height, bottom)
			    << engine::EnumName(button.Type()) << " at " << dotsPerInch;
		}
	}
}

TEST_F(RoundHUDTest, FlashDependsOnViewDirectionAndDistance)
{
	SceneObject::Create("Ringing").AddComponent<FlashGrenadeManager>();
	RunSeconds(0.1);
	auto& grenade = *engine::Template::Load("Entities/FlashGrenade").Instantiate()->GetComponent<FlashGrenadeBullet>();
	grenade.SetBulletProperties({.FalloffDistanceMin = 10.0f, .FalloffDistanceMax = 20.0f, .SecondaryDamage = 2.0f});
	const auto flash = [&grenade](const engine::Vector3& inPlace) {
		grenade.Holder().SetPosition(inPlace);
		FlashManagerHUD::Instance()->CreateFlashEffect(grenade);
	};
	const auto& white = *Part("Flash/White").GetComponent<engine::Image>();
	flash({0, 0, -5});
	EXPECT_FALSE(white.IsEnabled()) << "behind the player";
	flash({0, 0, 15});
	EXPECT_NEAR(white.Alpha(), 0.5f, 0.01f);
	flash({0, 0, 5});
	EXPECT_EQ(white.Alpha(), 1.0f);
	flash({0, 0, 15});
	EXPECT_EQ(white.Alpha(), 1.0f) << "a weaker flash doesn't shorten a stronger one";
	RunSeconds(1.9);
	EXPECT_EQ(white.Alpha(), 1.0f);
	flash({0, 0, -5}); // behind the player: doesn't prolong the blindness
	RunSeconds(0.6);
	EXPECT_NEAR(white.Alpha(), 0.5f, 0.1f);
	RunSeconds(0.7);
	EXPECT_FALSE(white.IsEnabled());

	grenade.Holder().SetPosition({0, 0, 5});
	grenade.OnFlashExplosion(grenade);
	EXPECT_EQ(white.Alpha(), 1.0f);
	Hurt(1000.0f);
	RunSeconds(1.1);
	EXPECT_FALSE(white.IsEnabled()) << "death ends the flash";

	flash({0, 0, 5});
	RunSeconds(2.5);
	const float left = white.Alpha();
	ASSERT_LT(left, 0.6f);
	FlashManagerHUD::Instance()->StopFlashEffect();
	RunFrame();
	EXPECT_LE(white.Alpha(), left) << "it was fading already";
}

TEST_F(RoundHUDTest, HealMessageIsHiddenAfterARespawn)
{
	UiManager::Show("HUDHeal", true);
	SceneObject& ability = engine::FindComponent<AbilityHUD>()->Holder();
	ability.SetActive(false); // the player dies
	ability.SetActive(true);
	EXPECT_FALSE(UiManager::IsVisible("HUDHeal"));
}

TEST_F(RoundHUDTest, PhoneShowsHealingButNotForARespawn)
{
	engine::Device::Facts().Platform = engine::Platform::Android;
	AbilityBase& syringe = GiveAbility(Player->Holder());
	const auto use = [&](bool inDies) {
		Status->SetActualHP(50.0f);
		syringe.OnAbilityUsed(syringe, nullptr);
		RunSeconds(0.5);
		if (inDies)
		{
			Hurt(1000.0f);
			RunSeconds(2.0);
			Status->Restart();
		}
		else
		{
			Status->SetActualHP(130.0f);
		}
		RunSeconds(0.2);
		return UiManager::IsVisible("HUDHeal");
	};
	EXPECT_FALSE(use(true));
	EXPECT_TRUE(use(false));
	engine::Device::Facts().Platform = engine::Platform::Linux;
}

TEST_F(RoundHUDTest, KillFeedIsHiddenDuringCharacterSelection)
{
	Mode().SetGameState(State::RoundOne);
	const auto isRead = [] {
		UiManager::Hide("Log", true);
		ElementNamesHUD::ShowInRound("Log");
		return UiManager::IsVisible("Log");
	};
	EXPECT_TRUE(isRead());
	engine::Scenes::Load("CharacterSelection", engine::SceneLoad::Additive);
	RunFrame();
	UiManager::Show("SelectCharacter", true);
	EXPECT_FALSE(isRead());
}

TEST_F(RoundHUDTest, NeedsFewDrawCallsAndIdleFramesDoNotAllocate)
{
	Mode().SetGameState(State::RoundOne);
	SetClock(100);
	for (const char* element : {"HUDObjective", "Respawn", "Jammer", "Log", "Notification", "HUDHeal"})
	{
		UiManager::Show(element, true);
	}
	Hurt(20.0f);
	RunSeconds(3.0);
	EXPECT_LE(engine::DrawDevice::Current()->Statistics().DrawCalls, 15);
	Keep("Round");
	for (const char* element : {"HUDObjective", "Respawn", "Jammer", "Log", "Notification", "HUDHeal"})
	{
		UiManager::Hide(element, true);
	}
	RunSeconds(3.0);
	const std::size_t before = AllocationCount();
	RunSeconds(1.0);
	EXPECT_EQ(AllocationCount(), before);
}

TEST(HandsPoseTest, HandsShowTheResultOfTheRound)
{
	FirstPersonScene scene;
	MakeMatch();
	GameModeBase& mode = *GameManager::CurrentGameMode();
	mode.SetGameState(State::RoundOne); // in which the player wears the mask
	scene.Spawn(WeaponDefs::WeaponID::M16);
	SceneObject::Create("Pose").AddComponent<HandsPoseHandling>();
	MatchStatsHolderClient& stats = *MatchStatsHolderClient::Instance();
	const auto takesPose = [&](WeaponDefs::WeaponID inPose) {
		return RunFramesUntil([&] { return scene.Weapon() != nullptr && scene.Weapon()->m_WeaponID == inPose; }, 3.0,
		                      1000.0);
	};

	stats.SetIsWinner(true);
	const MatchStatsHolderClient::TeamStats teams(2);
	stats.OnClientMatchStatsChanged(teams, {}, 180.0f);
	RunSeconds(1.0);
	EXPECT_EQ(scene.Weapon()->m_WeaponID, WeaponDefs::WeaponID::M16) << "the round goes on";
	mode.SetGameState(State::Stats);
	EXPECT_TRUE(takesPose(WeaponDefs::WeaponID::HeistersWin));

	scene.Selector().SelectWeapon(WeaponDefs::WeaponID::M16, true);
	mode.SetGameState(State::RoundTwo);
	RunSeconds(1.0);
	mode.SetGameState(State::End);
	RunSeconds(1.0);
	EXPECT_EQ(scene.Weapon()->m_WeaponID, WeaponDefs::WeaponID::M16) << "only the result of the first round is known";
	stats.SetIsWinner(false);
	stats.OnClientMatchStatsChanged(teams, {}, 180.0f);
	EXPECT_TRUE(takesPose(WeaponDefs::WeaponID::HeistersLose));
}

TEST(EndScreenTest, ServerShutdownAfterTheMatchReturnsToTheMenuWithoutANotice)
{
	FakeBackend::Install().SetHeld(true);
	MakeMatch();
	SceneObject::Create("Screen").AddComponent<EndScreenHUD>();
	auto& listener = SceneObject::Create("Network").AddComponent<NetDisconnectEventListener>();
	GameManager::CurrentGameMode()->SetGameState(State::Quit);
	listener.ConnectRefused({}, nullptr);
	EXPECT_EQ(engine::FindComponent<engine::UiNotice>(), nullptr);
	EXPECT_TRUE(RunFramesUntil([] { return engine::Scenes::IsLoaded("SecondLoading"); }, 5.0, 1000.0));
}

TEST(EndScreenTest, ConnectionLossBeforeTheNextQuickMatchIsReportedAndAllowsRejoining)
{
	for (const bool isCasual : {false, true})
	{
		FakeBackend::Install().SetHeld(true);
		MakeMatch();
		GameDefs::GameMode::SetIsCasual(isCasual);
		engine::Preferences::SetText("lobbyId", "L9");
		engine::Template::Load("HUD/Results").Instantiate();
		engine::FindComponent<EndScreenHUD>()->StartNextGame();
		GameManager::CurrentGameMode()->SetGameState(State::End);
		SceneObject::Create("Network").AddComponent<NetDisconnectEventListener>().ConnectRefused({}, nullptr);
		EXPECT_EQ(engine::FindComponent<engine::UiNotice>() != nullptr, isCasual);
		RunSeconds(20.0);
		EXPECT_EQ(engine::Preferences::Text("lobbyId"), isCasual ? "L9" : "");
		EXPECT_EQ(engine::Scenes::IsLoaded("SecondLoading"), !isCasual) << "the message stays";
		engine::Scenes::Clear();
	}
}

// In `Stats` the client has no character. In `End` it gets one together with the results.
TEST(EndScreenTest, ShowsTheResultsOfAQuickMatchAfterReconnecting)
{
	for (const State state : {State::Stats, State::End})
	{
		MakeMatch();
		GameDefs::GameMode::SetIsCasual(true);
		GameReward& reward = SceneObject::Create("Reward").AddComponent<GameReward>();
		auto& cameras = SceneObject::Create("Cameras").AddComponent<CameraProfileManager>();
		cameras.ActivateCamera(CameraProfileManager::CameraType::Environment);
		SceneObject& hud = *engine::Template::Load("HUD/Match").Instantiate();
		RunSeconds(0.1);
		GameManager::CurrentGameMode()->SetGameState(state);
		ClientIndividualStatsHolder own;
		own.m_Kills = 7;
		ClientGameRoundStatsHolder winner;
		winner.m_TeamScoreInRound = 100;
		const MatchStatsToken message(180.0f, {{}, winner}, own, Side::SideRed);
		MatchStatsHolderClient::Instance()->ReceiveScoreFromServer(&message);
		reward.ReceiveRewardFromServer(true, GameReward::NO_SAFE, 0, GameReward::AchievementType::None);
		if (state == State::End)
		{
			SceneObject& anna = SceneObject::Create("Anna");
			anna.SetPosition({5.0f, 0.0f, 0.0f});
			anna.AddComponent<PlayerData>();
			anna.AddComponent<PlayerGameData>().SetPlayerState(&anna.AddComponent<PlayerStatus>());
			cameras.RegisterCameraType(CameraProfileManager::CameraType::Player, anna.AddComponent<engine::Camera>());
			cameras.ActivateCamera(CameraProfileManager::CameraType::Player);
		}
		RunSeconds(6.0);
		EXPECT_FALSE(UiManager::IsVisible("FirstRoundEnd")) << "the table would be empty";
		GameManager::CurrentGameMode()->SetGameState(State::End);
		RunSeconds(1.0);
		const auto text = [&](const std::string& inPath) {
			return hud.Find("Results/Screens/EndScreen/" + inPath)->GetComponent<engine::Label>()->Text();
		};
		EXPECT_EQ(text("Result/Text"), "Victory") << engine::EnumName(state);
		EXPECT_EQ(text("Rank/Unranked/Kills/Value"), "7") << engine::EnumName(state);
		EXPECT_TRUE(UiManager::IsVisible("Background")) << engine::EnumName(state);
		EXPECT_FALSE(engine::Input::IsCursorLocked()) << engine::EnumName(state);
		engine::Scenes::Clear();
		GameDefs::GameMode::SetIsCasual(false);
	}
}

TEST(EndScreenTest, FanfareAnnouncesTheResultOnce)
{
	for (const bool isCasual : {true, false})
	{
		MakeMatch();
		GameDefs::GameMode::SetIsCasual(isCasual);
		GameReward& reward = SceneObject::Create("Reward").AddComponent<GameReward>();
		const SceneObject& hud = *engine::Template::Load("HUD/Results").Instantiate();
		GameManager::CurrentGameMode()->SetGameState(isCasual ? State::RoundOne : State::RoundTwo);
		const MatchStatsToken message(180.0f, {{}, {}}, {}, Side::SideRed);
		MatchStatsHolderClient::Instance()->ReceiveScoreFromServer(&message);
		reward.ReceiveRewardFromServer(true, GameReward::NO_SAFE, 0, GameReward::AchievementType::None);
		GameManager::CurrentGameMode()->SetGameState(State::End);
		int fanfares = 0;
		bool wasPlaying = false;
		for (int i = 0; i < 70; ++i)
		{
			RunSeconds(0.5);
			const auto sources = hud.GetComponentsInChildren<engine::AudioSource>(true);
			const bool isPlaying =
			    std::any_of(sources.begin(), sources.end(), [](const auto* s) { return s->IsPlaying(); });
			fanfares += isPlaying && !wasPlaying ? 1 : 0;
			wasPlaying = isPlaying;
		}
		EXPECT_EQ(fanfares, 1) << (isCasual ? "quick match" : "ranked match");
		engine::Scenes::Clear();
		GameDefs::GameMode::SetIsCasual(false);
	}
}

TEST(EndScreenTest, ShowsTheRankedResultsIfTheCharacterArrivesAfterThem)
{
	MakeMatch();
	GameDefs::GameMode::SetIsCasual(false);
	SceneObject& hud = *engine::Template::Load("HUD/Results").Instantiate();
	GameManager::CurrentGameMode()->SetGameState(State::End);
	ClientIndividualStatsHolder own;
	own.m_Kills = 7;
	const MatchStatsToken message(180.0f, {{}, {}}, own, Side::SideRed);
	MatchStatsHolderClient::Instance()->ReceiveScoreFromServer(&message);
	RunSeconds(1.0);
	SceneObject& anna = SceneObject::Create("Anna");
	anna.AddComponent<PlayerData>();
	anna.AddComponent<PlayerGameData>().SetPlayerState(&anna.AddComponent<PlayerStatus>());
	RunSeconds(5.0);
	EXPECT_FALSE(UiManager::IsVisible("RoundEndPose")) << "the next screens would overlap it";
	EXPECT_TRUE(UiManager::IsVisible("SecondRoundEnd"));
	const SceneObject& kills = *hud.Find("Screens/SecondRoundEnd/StatsInfo/Kills/Value");
	EXPECT_EQ(kills.GetComponent<engine::Label>()->Text(), "7");
}

TEST(EndScreenTest, PlayerIsNoLongerNewAfterACompletedMatch)
{
	WritableAccount::Player.IsNewPlayer = true;
	MakeMatch();
	SceneObject& before = SceneObject::Create("Left early");
	before.AddComponent<EndScreenHUD>();
	before.Destroy();
	RunFrame();
	EXPECT_TRUE(PfPlayerData::IsNewPlayer);
	engine::Template::Load("HUD/Results").Instantiate();
	auto& screen = *engine::FindComponent<EndScreenHUD>();
	screen.StartNextGame();
	RunSeconds(1.0); // the server admits the player to the next match
	EXPECT_TRUE(PfPlayerData::IsNewPlayer) << "the end screen still needs it";
	screen.Holder().Root().Destroy();
	RunFrame();
	EXPECT_FALSE(PfPlayerData::IsNewPlayer);
}

TEST(AmmunitionTextsTest, LeadingZerosAreDim)
{
	const engine::Color white{1.0f, 1.0f, 1.0f, 1.0f};
	const struct
	{
		int Count;
		const char* Text;
	} cases[] = {{0, "<color=#FFFFFF80>00</color><color=#FFFFFFff>0</color>"},
	             {42, "<color=#FFFFFF80>0</color><color=#FFFFFFff>42</color>"},
	             {100, "<color=#FFFFFF80></color><color=#FFFFFFff>100</color>"}};
	for (const auto& entry : cases)
	{
		EXPECT_EQ(AmmunitionTexts::Magazine(entry.Count, white), entry.Text);
	}
}

TEST_F(RoundHUDTest, IdlePlayerSeesACountdownToTheKick)
{
	engine::ClockOverrides::UseFrameTimeForRealSeconds();
	auto& listener = SceneObject::Create("Network").AddComponent<NetDisconnectWarningEventListener>();
	const auto warning = NetDisconnectWarningEvent::Create();
	const auto warn = [&](bool inIsIdle) {
		warning->SetSetActive(inIsIdle);
		listener.OnEvent(*warning);
	};
	EXPECT_FALSE(Part("Round/Idle").IsActive());
	warn(true);
	RunSeconds(2.5);
	EXPECT_TRUE(Part("Round/Idle").IsActive());
	EXPECT_EQ(Text("Round/Idle/Digits").Text(), "8");
	warn(false); // the player has moved
	EXPECT_FALSE(Part("Round/Idle").IsActive());
	warn(true);
	EXPECT_EQ(Text("Round/Idle/Digits").Text(), "10");
	engine::Time::SetScale(0.1f); // slow client; the server's time goes on
	RunSeconds(2.5);
	EXPECT_EQ(Text("Round/Idle/Digits").Text(), "8");
	engine::Time::SetScale(1.0f);
	Hud->SetActive(false);
	warn(true); // must not fail while the HUD is hidden
}
