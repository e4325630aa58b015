#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/ui/Label.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/BrainHolder.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/hud/markers/TutorialPopUpHUD.h"
#include "game/match/bots/BotHolder.h"
#include "game/match/bots/OtherAIManagers.h"
#include "game/match/heist/Drill.h"
#include "game/match/modes/GameModeCasual.h"
#include "game/match/tutorial/GameModeTutorial.h"
#include "game/match/tutorial/TutorialTriggers.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/server/roster/NMMJoinHandler.h"
#include "game/stats/records/MatchStatsHolder.h"

#include "tests/game/match/ServerMatch.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>

#include <algorithm>

using engine::Vector3;
using GameDefs::GameMode;
using ::testing::AllOf;
using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::Not;

namespace
{

class OtherModesTest : public ServerMatch
{
protected:
	std::vector<State> States() const
	{
		std::vector<State> states;
		for (const auto& [state, time] : m_States)
		{
			states.push_back(state);
		}
		return states;
	}
	void StartTutorial()
	{
		GameMode::SetModeType(GameMode::GameModeType::Tutorial);
		StartDuel();
		ASSERT_TRUE(RunUntil(State::RoundOne));
	}
	static GameModeTutorial& TutorialMode() { return dynamic_cast<GameModeTutorial&>(Mode()); }
	// Whether the hint is shown: only then the tutorial accepts an answer.
	static bool WasHinted(GameModeTutorial::Message inHint)
	{
		const LogLines log;
		TutorialMode().HandleAnswer(inHint);
		return !log.Has("Unexpected tutorial answer ignored: " + std::to_string(static_cast<int>(inHint)));
	}
};

} // namespace

TEST_F(OtherModesTest, CasualMatchHasOneRoundAndSwapsTheSidesForTheRematch)
{
	GameMode::SetModeType(GameMode::GameModeType::Casual);
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	GameModeAIManager::Instance()->CleanUpAIs();
	const std::vector<std::string> before = NMMRematch::NMMGetPlayerSides();
	ASSERT_TRUE(RunUntil(State::End));
	const std::vector<std::string> after = NMMRematch::NMMGetPlayerSides();
	ASSERT_EQ(before.size(), 2u);
	EXPECT_THAT(after, ElementsAre(before[1], before[0]));
	EXPECT_EQ(NMMRematch::NMMGetPlayerIds().size(), 2u);
	ASSERT_TRUE(RunUntil(State::Quit));
	EXPECT_THAT(States(), ElementsAre(State::WaitingForRound, State::RoundOne, State::Stats, State::End, State::Quit));
	EXPECT_EQ(GameMode::RoundCounter(), 1);
}

TEST_F(OtherModesTest, ReconnectingAfterAWonCasualMatchGivesTheVictory)
{
	GameMode::SetModeType(GameMode::GameModeType::Casual);
	StartDuel();
	ASSERT_TRUE(RunUntil(State::RoundOne));
	MatchStatsHolder::Instance()->UpdateScoreSafes(Side::SideRed, 5000, 0);
	Leave("Robin");
	Mode().SetSecondsLeft(1);
	ASSERT_TRUE(RunUntil(State::Stats));
	const LogLines log;
	HasLoaded(Join("Robin", Side::SideRed));
	Run(1.0);
	EXPECT_THAT(log.All(), Contains(AllOf(HasSubstr("Safe Send: True"), HasSubstr("to player Robin"))));
}

// On a map of its own, where all bots spawn at once.
TEST_F(OtherModesTest, HordeModeHasTwentyAgainstFour)
{
	ASSERT_TRUE(NMMJoinHandler::SetUpGameMode("GMV", 0, 0, false));
	const LogLines log;
	StartDuel(GameMode::LevelToLoad());
	ASSERT_TRUE(RunUntil(State::RoundOne));
	EXPECT_THAT(log.Complaints(), Not(Contains(HasSubstr("respawner"))));
	std::vector<Vector3> places;
	for (const BotHolder* bot : GameModeAIManager::Instance()->GetAllAIs())
	{
		const Vector3 place = bot->m_AICharacterSceneObject->Position();
		EXPECT_TRUE(std::none_of(places.begin(), places.end(),
		                         [&](const Vector3& inOther) { return engine::Distance(place, inOther) < 0.6f; }))
		    << place.X << " " << place.Z;
		places.push_back(place);
	}
	using MultiplayerDefs::Side;
	EXPECT_EQ(GameModeAIManager::Instance()->CountAIs(Side::SideBlue), HordeGameModeAIManager::NumberOfBlueBots);
	EXPECT_EQ(GameModeAIManager::Instance()->CountAIs(Side::SideRed) + ClientManager::CountClients(Side::SideRed), 4);
}

TEST_F(OtherModesTest, TutorialAcceptsOnlyRequestedAnswers)
{
	using Message = GameModeTutorial::Message;
	ASSERT_NO_FATAL_FAILURE(StartTutorial());
	TutorialMode().HandleAnswer(Message::RememberSafes);
	TutorialMode().HandleAnswer(static_cast<Message>(200));
	EXPECT_EQ(Mode().GameState(), State::RoundOne);
	TutorialMode().ExpectAnswerTo(Message::CopIsComing);
	TutorialMode().HandleAnswer(Message::ShootButton);
	EXPECT_TRUE(TutorialMode().CanAIShoot());
	TutorialMode().SetCanAIShoot(false);
	TutorialMode().HandleAnswer(Message::ShootButton); // a second time
	EXPECT_FALSE(TutorialMode().CanAIShoot());
	TutorialMode().ExpectAnswerTo(Message::SafeSecured);
	TutorialMode().HandleAnswer(Message::RememberSafes);
	EXPECT_EQ(Mode().GameState(), State::Quit);
}

// It has no result screens, in which other matches clear the stored lobby.
TEST_F(OtherModesTest, FinishedTutorialIsNotOfferedForRejoining)
{
	GameMode::SetModeType(GameMode::GameModeType::Tutorial);
	LoadBank();
	engine::Preferences::SetText("lobbyId", "L1");
	TutorialMode().StartTask(TutorialMode().ShutDownClient());
	EXPECT_EQ(engine::Preferences::Text("lobbyId"), "");
}

// A hint box interrupts the player.
TEST_F(OtherModesTest, TutorialHintAppearsOnlyForInactivePlayers)
{
	using Message = GameModeTutorial::Message;
	ASSERT_NO_FATAL_FAILURE(StartTutorial());
	const engine::SceneObject* body = ClientManager::Clients().front()->m_PlayerSceneObject.Get();
	auto& player = *NetworkingEventSupport::GetNetEntityFromTransform(body)->GetComponent<NetPlayerState>();
	const auto lookAround = [&](int inSeconds) {
		for (int i = 1; i <= inSeconds; ++i)
		{
			player.ResetYawPitch(static_cast<float>(i) * 70.0f, 0.0f);
			Run(1.0);
		}
	};
	TutorialMode().ExpectAnswerTo(Message::Welcome);
	TutorialMode().HandleAnswer(Message::MoveToSafe);
	lookAround(21);
	EXPECT_FALSE(WasHinted(Message::MoveNearSafeHeister));
	Run(15.5);
	EXPECT_TRUE(WasHinted(Message::MoveNearSafeHeister));
	Run(25.0);
	EXPECT_FALSE(WasHinted(Message::MoveNearSafeHeister)) << "the hint was shown just now";
	Run(5.5);
	EXPECT_TRUE(WasHinted(Message::MoveNearSafeHeister));

	// Placing the drill requires standing still for a while.
	engine::SceneObject& learner = *ClientManager::Clients().front()->m_PlayerSceneObject;
	auto& data = *learner.GetComponentInChildren<PlayerGameData>();
	data.SetIsUsingTarget(true);
	TutorialMode().SetTutorialState(GameModeTutorial::TutorialModeState::Scene1Drill);
	TutorialMode().ExpectAnswerTo(Message::DrillSafe);
	TutorialMode().HandleAnswer(Message::DrillSafe);
	Run(16.0);
	EXPECT_FALSE(WasHinted(Message::MoveNearSafeHeister));
	data.SetIsUsingTarget(false);
	learner.SetPosition(Mode().ChosenDrills().at(0)->Holder().Position() + Vector3(2.6f, 0.0f, 0.0f));
	Run(16.0);
	EXPECT_TRUE(WasHinted(Message::MoveNearSafeHeister)) << "the player must go closer";
}

// The player has missed until the drill had finished, and nothing else is left to do.
TEST_F(OtherModesTest, TutorialHintNamesTheLastRemainingOpponent)
{
	using Message = GameModeTutorial::Message;
	ASSERT_NO_FATAL_FAILURE(StartTutorial());
	GameModeAIManager::Instance()->CleanUpAIs();
	TutorialMode().SetTutorialState(GameModeTutorial::TutorialModeState::Scene2SecondCop);
	TutorialMode().ExpectAnswerTo(Message::CopIsComing);
	TutorialMode().HandleAnswer(Message::ShootButton);
	auto& learner = *ClientManager::Clients().front()->m_PlayerSceneObject->GetComponentInChildren<PlayerGameData>();
	learner.SetIsShooting(true);
	Run(1.0);
	learner.SetIsShooting(false);
	Run(16.0);
	EXPECT_FALSE(WasHinted(Message::ShootButton)) << "the player has already fired";
	Mode().ChosenDrills().at(0)->SetState(Drill::DrillState::Finished);
	Run(5.0);
	EXPECT_TRUE(WasHinted(Message::ShootButton));
	Run(20.0);
	EXPECT_FALSE(WasHinted(Message::ShootButton)) << "there must be time to aim";
	Run(5.0);
	EXPECT_TRUE(WasHinted(Message::ShootButton));

	engine::Template::Load("Gui/HUD/TUTORIAL_HUD").Instantiate();
	TutorialPopUpHUD& messages = *TutorialPopUpHUD::Instance();
	messages.SetHidden(engine::SceneObject::Create("Markers"), engine::SceneObject::Create("Hints"));
	messages.ShowPopUp(Message::ShootButton);
	EXPECT_THAT(engine::FindObject("TutorialPopUpMessage")->Find("Text")->GetComponent<engine::Label>()->Text(),
	            HasSubstr("The vault is open"));
}

// The player has jammed the drill, and guards it where the opponent doesn't pass.
TEST_F(OtherModesTest, TutorialHintAppearsWhileWaitingForTheLastOpponent)
{
	using Message = GameModeTutorial::Message;
	ASSERT_NO_FATAL_FAILURE(StartTutorial());
	engine::SceneObject& learner = *ClientManager::Clients().front()->m_PlayerSceneObject;
	learner.SetPosition(Mode().ChosenDrills().at(0)->Holder().Position() + Vector3(2.6f, 0.0f, 0.0f));
	TutorialMode().SetTutorialState(GameModeTutorial::TutorialModeState::Scene4Heister);
	TutorialMode().ExpectAnswerTo(Message::DefendSafe);
	TutorialMode().HandleAnswer(Message::DefendSafe);
	auto& data = *learner.GetComponentInChildren<PlayerGameData>();
	data.SetIsShooting(true);
	Run(10.0);
	data.SetIsShooting(false);
	Run(14.0);
	EXPECT_FALSE(WasHinted(Message::ShootButton));
	Run(2.0);
	EXPECT_TRUE(WasHinted(Message::ShootButton));
}

TEST_F(OtherModesTest, TutorialPlayerIsInvulnerableEvenAfterFallingIntoTheSea)
{
	ASSERT_NO_FATAL_FAILURE(StartTutorial());
	auto& learner = *ClientManager::Clients().front()->m_PlayerSceneObject->GetComponent<HumanStatus>();
	for (const char* life : {"first", "second"})
	{
		Run(10.0); // longer than the spawn protection
		ASSERT_FALSE(learner.IsDeath()) << life;
		const float health = learner.ActualHP();
		learner.DoDamage(5000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
		EXPECT_EQ(learner.ActualHP(), health) << life;
		learner.ForceDeath(-1.0f, DestructionDefs::DamageType::Script, nullptr);
		EXPECT_TRUE(learner.IsDeath()) << life;
	}
}

TEST_F(OtherModesTest, TutorialHintComesLaterIfThePlayerHitsTheOpponent)
{
	using Message = GameModeTutorial::Message;
	ASSERT_NO_FATAL_FAILURE(StartTutorial());
	TutorialMode().SetTutorialState(GameModeTutorial::TutorialModeState::Scene2SecondCop);
	Mode().ChosenDrills().at(0)->SetState(Drill::DrillState::Finished);
	GameModeAIManager::Instance()->GetAllAIs().at(0)->m_AttackersBrains.emplace_back(
	    ClientManager::Clients().front()->m_PlayerSceneObject->GetComponentInChildren<BrainHolder>()->GetBrain());
	TutorialMode().ExpectAnswerTo(Message::CopIsComing);
	TutorialMode().HandleAnswer(Message::ShootButton);
	Run(6.0);
	EXPECT_FALSE(WasHinted(Message::ShootButton));
	Run(2.0);
	EXPECT_TRUE(WasHinted(Message::ShootButton));
}

TEST_F(OtherModesTest, TutorialRefillsTheAmmunition)
{
	ASSERT_NO_FATAL_FAILURE(StartTutorial());
	auto& player = *ClientManager::Clients().front()->m_PlayerSceneObject->GetComponentInChildren<PlayerGameData>();
	WeaponSelector& weapons = *player.WeaponSelector();
	weapons.DoMaskAction();
	Run(5.0);
	WeaponItem& gun = *weapons.GetCurrentWeaponController()->WeaponItem();
	ASSERT_EQ(WeaponDefs::GetWeaponSlot(gun.WeaponID), WeaponDefs::WeaponSlot::Big);
	for (const std::int16_t left : {0, 5})
	{
		gun.SetTotalAmmoCount(0);
		gun.SetAmmoCount(left);
		Run(1.5);
		EXPECT_EQ(gun.AmmoCount(), gun.MagazineCapacity) << left;
		EXPECT_GT(gun.TotalAmmoCount(), 0) << left;
	}
	player.SetIsShooting(true);
	gun.SetAmmoCount(5);
	Run(1.5);
	EXPECT_EQ(gun.AmmoCount(), gun.MagazineCapacity) << "the client's may be full, and its shots would have to wait";
}

// A player who entered by the back door may later leave by the front doors.
TEST_F(OtherModesTest, TutorialIsNotSetBackByWhereThePlayerWalks)
{
	using Step = GameModeTutorial::TutorialModeState;
	ASSERT_NO_FATAL_FAILURE(StartTutorial());
	engine::FindComponent<TutorialPlayerTrigger>()->FireTriggerMessage(TriggerDefs::Message::TriggerEnter, nullptr);
	Mode().ChosenDrills().at(0)->SetState(Drill::DrillState::Drilling);
	ASSERT_EQ(TutorialMode().TutorialState(), Step::Scene2SecondCop);
	engine::FindComponent<TutorialPlayerAITrigger>()->FireTriggerMessage(TriggerDefs::Message::TriggerEnter, nullptr);
	Run(0.5);
	EXPECT_EQ(TutorialMode().TutorialState(), Step::Scene2SecondCop);
	EXPECT_FALSE(WasHinted(GameModeTutorial::Message::ShootButton)) << "no opponent is expected";
}

TEST_F(OtherModesTest, TutorialAdvancesWithBotDeathsAndTheDrill)
{
	using Message = GameModeTutorial::Message;
	using Step = GameModeTutorial::TutorialModeState;
	ASSERT_NO_FATAL_FAILURE(StartTutorial());
	TutorialMode().SetTutorialState(Step::Scene1FirstCop);
	TutorialMode().HandleBotDied();
	EXPECT_EQ(TutorialMode().TutorialState(), Step::Scene1Drill);
	EXPECT_FALSE(WasHinted(Message::DrillSafe)) << "the prompt hides the bot's death";
	Run(2.0);
	EXPECT_TRUE(WasHinted(Message::DrillSafe));
	Drill& drill = *Mode().ChosenDrills().at(0);
	drill.SetState(Drill::DrillState::Drilling);
	EXPECT_EQ(TutorialMode().TutorialState(), Step::Scene2SecondCop);
	TutorialMode().HandleBotDied();
	EXPECT_EQ(TutorialMode().TutorialState(), Step::Scene3RoundTwo);
	EXPECT_EQ(drill.State(), Drill::DrillState::Finished) << "no opponent is left to stop the drill";
	Run(2.0);
	EXPECT_TRUE(WasHinted(Message::SafeIsOpen)); // follows DrillSecure
	ASSERT_TRUE(RunUntil(State::RoundTwo));
	drill.SetState(Drill::DrillState::Jammed);
	EXPECT_EQ(TutorialMode().TutorialState(), Step::Scene4Heister);
	TutorialMode().HandleBotDied();
	EXPECT_EQ(TutorialMode().TutorialState(), Step::Scene5End);
	Run(2.0);
	EXPECT_TRUE(WasHinted(Message::RememberSafes)); // follows SafeSecured
}

TEST_F(OtherModesTest, TutorialWarnsOfTheOfficerEvenIfThePlayerIsFast)
{
	using Message = GameModeTutorial::Message;
	ASSERT_NO_FATAL_FAILURE(StartTutorial());
	engine::FindComponent<TutorialPlayerTrigger>()->FireTriggerMessage(TriggerDefs::Message::TriggerEnter, nullptr);
	Run(1.0);
	EXPECT_FALSE(WasHinted(Message::ShootButton)) << "no officer is near yet";
	engine::FindComponent<TutorialPlayerAITrigger>()->FireTriggerMessage(TriggerDefs::Message::TriggerEnter, nullptr);
	Run(0.5);
	EXPECT_TRUE(WasHinted(Message::ShootButton));
}

TEST_F(OtherModesTest, TutorialWaitsForAnOpponentThatHasNotSpawnedYet)
{
	using Step = GameModeTutorial::TutorialModeState;
	ASSERT_NO_FATAL_FAILURE(StartTutorial());
	Run(1.0);
	TutorialMode().SetTutorialState(Step::Scene4Heister);
	auto& bots = *static_cast<TutorialGameModeAIManager*>(GameModeAIManager::Instance());
	HumanStatus& opponent = *bots.GetAllAIs().at(0)->m_SoldierStatus;
	const auto kill = [&] { opponent.DoDamage(5000.0f, DestructionDefs::DamageType::Script, nullptr); };
	kill();
	EXPECT_EQ(TutorialMode().TutorialState(), Step::Scene4Heister) << "this opponent hasn't spawned yet";
	bots.SpawnAI();
	Run(0.5);
	kill();
	EXPECT_EQ(TutorialMode().TutorialState(), Step::Scene5End);
}
