#include "game/match/tutorial/GameModeTutorial.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/net/Connection.h"
#include "game/backend/player/PlayFabServerPlayerData.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/input/actions/InputManager.h"
#include "game/match/bots/OtherAIManagers.h"
#include "game/match/heist/Drill.h"
#include "game/match/modes/CharacterSelection.h"
#include "game/match/policies/CameraPolicy.h"
#include "game/match/tutorial/SafesPolicyTutorial.h"
#include "game/match/tutorial/TutorialAIManager.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/analytics/ServerMetrics.h"
#include "game/stats/results/GameReward.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>
#include <utility>

using InputSystem::InputManager;

namespace
{

const engine::Registration<GameModeTutorial> GAME_MODE_TUTORIAL_REGISTRATION("GameModeTutorial");

constexpr float MIN_MOVE = 1.0f;   // metres
constexpr float MIN_TURN = 0.998f; // cosine of the smallest turn, about 4 degrees
constexpr float AT_SAFE = 3.0f;    // metres
constexpr double SECONDS_BETWEEN_REFILLS = 1.0;
constexpr double MAX_WAIT_FOR_REPORT = 10.0;
constexpr double SECONDS_TO_SEE_DEATH = 1.5;

// --- Reminders ---

using Step = GameModeTutorial::TutorialModeState;
using Message = GameModeTutorial::Message;

// A hint interrupts the player. So it is shown only after some seconds without walking, looking around or shooting, and
// not if the player is busy in one of these ways.
enum Busy
{
	NotBusy = 0,
	AtTheSafe = 1,      // guards it, as instructed
	KnowsHowToFire = 2, // has fired before
	UsesTheSafe = 4,    // interacts with it; standing nearby isn't enough
};

struct Reminder
{
	Step Of;
	Message Hint;
	double Seconds;
	double LongerEachTime; // factor: repeated hints disturb players who aim slowly
	int Busy;
};

constexpr Reminder REMINDERS[] = {
    {Step::Scene0RoundOne, Message::MoveNearSafeHeister, 15.0, 2.0, UsesTheSafe},
    {Step::Scene1FirstCop, Message::ShootButton, 15.0, 6.0, KnowsHowToFire},
    {Step::Scene1Drill, Message::MoveNearSafeHeister, 15.0, 2.0, UsesTheSafe},
    {Step::Scene2SecondCop, Message::ShootButton, 15.0, 6.0, AtTheSafe | KnowsHowToFire},
    {Step::Scene3RoundTwo, Message::MoveNearSafeCop, 15.0, 2.0, UsesTheSafe},
    // A player who has just jammed the drill has fired before and stands at the safe. Either would suppress this hint
    // forever.
    {Step::Scene4Heister, Message::ShootButton, 15.0, 6.0, NotBusy},
};
// Once the vault is open, only the opponent keeps the tutorial from continuing.
constexpr Reminder OPPONENT_IS_LEFT{Step::Scene2SecondCop, Message::ShootButton, 4.0, 6.0, NotBusy};
// A player who hits the opponent has found them and knows how to shoot, but may think that this was enough.
constexpr Reminder OPPONENT_IS_HURT{Step::Scene2SecondCop, Message::ShootButton, 7.0, 6.0, NotBusy};

ClientHolder* TutorialClient()
{
	const std::vector<ClientHolder*> clients = ClientManager::Clients();
	return clients.empty() ? nullptr : clients.front();
}

PlayerGameData* TutorialPlayerData()
{
	const ClientHolder* learner = TutorialClient();
	return learner != nullptr && learner->m_PlayerSceneObject
	           ? learner->m_PlayerSceneObject->GetComponentInChildren<PlayerGameData>()
	           : nullptr;
}

void Prompt(GameModeTutorial::Message inPrompt)
{
	NetTutorialEventListener::SendTutorialMessageEventToClients(inPrompt);
}

struct Pose
{
	engine::Vector3 Position;
	engine::Vector3 View;
};

std::optional<Pose> TutorialPlayerPose()
{
	const ClientHolder* learner = TutorialClient();
	return learner != nullptr && learner->m_PlayerSceneObject
	           ? std::optional(Pose{learner->m_PlayerSceneObject->Position(), learner->m_PlayerSceneObject->Forward()})
	           : std::nullopt;
}

// Whether the player is walking or looking around. A hint would only interrupt them.
bool IsPlayerMoving(const std::optional<Pose>& inBefore)
{
	const std::optional<Pose> now = TutorialPlayerPose();
	return inBefore && now &&
	       (engine::Distance(inBefore->Position, now->Position) >= MIN_MOVE ||
	        engine::Dot(inBefore->View, now->View) < MIN_TURN);
}

bool IsLearnerShooting()
{
	const PlayerGameData* data = TutorialPlayerData();
	return data != nullptr && data->IsShooting();
}

bool IsPlayerInteracting()
{
	const PlayerGameData* data = TutorialPlayerData();
	return data != nullptr && data->IsUsingTarget();
}

bool IsOpponentHurt()
{
	const GameModeAIManager* bots = GameModeAIManager::Instance();
	return bots != nullptr && std::ranges::any_of(bots->GetAllAIs(), [](const BotHolder* inBot) {
		       return !inBot->m_AttackersBrains.empty();
	       });
}

const Reminder* FindReminder(Step inStep, bool inIsVaultOpen)
{
	if (inIsVaultOpen && inStep == Step::Scene2SecondCop)
	{
		return IsOpponentHurt() ? &OPPONENT_IS_HURT : &OPPONENT_IS_LEFT;
	}
	const auto* found = std::ranges::find(REMINDERS, inStep, &Reminder::Of);
	return found != std::end(REMINDERS) ? found : nullptr;
}

void SpawnBots()
{
	if (auto* bots = dynamic_cast<TutorialGameModeAIManager*>(GameModeAIManager::Instance()))
	{
		bots->SpawnAI();
	}
}

} // namespace

void GameModeTutorial::HandleCreated()
{
	GameModeBase::HandleCreated();
	ReplaceSafesPolicy(std::make_unique<SafesPolicyTutorial>(*this));
}

SafesPolicyTutorial& GameModeTutorial::TutorialSafes()
{
	return static_cast<SafesPolicyTutorial&>(Safes());
}

// --- Flow of the tutorial ---

engine::Task GameModeTutorial::RunMatch()
{
	m_TutorialState = TutorialModeState::Unknown;
	SetTutorialState(TutorialModeState::Scene0RoundOne);
	co_await BeginMatch();
	m_ArrowMain = engine::Template::Load("SceneObjects/SM_tut_ArrowMainEntrance").Instantiate();
	m_ArrowBack = engine::Template::Load("SceneObjects/SM_tut_ArrowBackEntrance").Instantiate();
	ShowArrows(true, false);
	TurnSceneBlockersOn(false);
	StartTask(KeepGunLoaded());
	if (!NetworkingUtilities::IsServer())
	{
		co_return;
	}
	co_await StartWaitingForRound(GameModeState::WaitingForRound, SecondsAtStartRoundOne());
	StartNewRound();
	SetGameState(GameModeState::RoundOne);
	co_await engine::Seconds(1.0);
	Prompt(Message::Welcome);
}

// The player can neither reload nor switch weapons, so the gun is refilled whenever they stop firing. Client and server
// count the ammo separately. The server also refills it during a burst, because its count must never run out first: it
// would delay the client's next shots until its own refill.
engine::Task GameModeTutorial::KeepGunLoaded()
{
	while (true)
	{
		co_await engine::Seconds(SECONDS_BETWEEN_REFILLS);
		const bool isServer = NetworkingUtilities::IsServer();
		const PlayerGameData* learner = isServer ? TutorialPlayerData() : PlayerGameData::CurrentClient();
		const auto* inventory = learner != nullptr ? learner->GetComponent<PlayerData>() : nullptr;
		const std::shared_ptr<WeaponItem> gun =
		    inventory != nullptr ? inventory->FindWeapon(learner->CurrentWeapon()) : nullptr;
		if (gun != nullptr && WeaponDefs::GetWeaponSlot(gun->WeaponID) == WeaponDefs::WeaponSlot::Big &&
		    (gun->RoundsLeft() == 0 ||
		     ((isServer || !learner->IsShooting()) && gun->AmmoCount() < gun->MagazineCapacity)))
		{
			gun->FillExtraAmmoAndMagazine(1.0f);
		}
	}
}

engine::Task GameModeTutorial::StartRoundTwo()
{
	TurnSceneBlockersOn(false);
	ShowArrows(false, true);
	SetIsWon(false);
	co_await StartWaitingForRound(GameModeState::WaitingForRoundTwo, SecondsAtStartRoundTwo());
	SwapSides();
	StartNewRound();
	TutorialSafes().PrepareCopRound();
	TutorialSafes().StartDrilling();
	SetIsWon(false);
	SetGameState(GameModeState::RoundTwo);
	co_await engine::Seconds(1.0);
	Prompt(Message::PlayAsCop);
}

engine::Task GameModeTutorial::FinishGame()
{
	if (GameReward* reward = GameReward::Instance())
	{
		reward->SendRewardsToClients();
	}
	SendStep(24, "Tutorial Complete");
	// The client leaves immediately and reloads its account, which must contain the completed tutorial by then.
	const double deadline = engine::Time::Real() + MAX_WAIT_FOR_REPORT;
	while (PlayFabServerPlayerData::HasPendingReports() && engine::Time::Real() < deadline)
	{
		co_await engine::NextFrame();
	}
	SetGameState(GameModeState::Quit);
}

void GameModeTutorial::SetTutorialState(TutorialModeState inState)
{
	if (inState == m_TutorialState)
	{
		return;
	}
	if (inState < TutorialModeState::Scene0RoundOne || inState > TutorialModeState::Scene5End)
	{
		throw std::out_of_range("Unexpected tutorial state!!!");
	}
	m_TutorialState = inState;
	m_Reminders = 0;
	TutorialAIManagerList* stages = TutorialAIManagerList::Instance();
	if (stages != nullptr && inState != TutorialModeState::Scene5End)
	{
		const bool isFirst =
		    inState == TutorialModeState::Scene0RoundOne || inState == TutorialModeState::Scene1FirstCop;
		stages->SetActiveManager(isFirst ? 0 : 1);
	}
}

engine::Task GameModeTutorial::PromptAfterDeath(Message inPrompt)
{
	const TutorialModeState step = m_TutorialState;
	co_await engine::Seconds(SECONDS_TO_SEE_DEATH);
	// The player can have placed the drill meanwhile. This prompt would replace the one that spawns the next opponent.
	if (m_TutorialState == step)
	{
		Prompt(inPrompt);
	}
}

void GameModeTutorial::HandleBotDied()
{
	switch (m_TutorialState)
	{
	case TutorialModeState::Scene1FirstCop:
		SendStep(15, "Player kills tutorial NPC");
		SetTutorialState(TutorialModeState::Scene1Drill);
		m_CanAIShoot = false;
		StartTask(PromptAfterDeath(Message::DrillSafe));
		break;
	case TutorialModeState::Scene2SecondCop:
		SendStep(18, "Player kills NPC");
		TutorialSafes().FinishDrilling();
		SendDrillingComplete();
		SetTutorialState(TutorialModeState::Scene3RoundTwo);
		StartTask(PromptAfterDeath(Message::DrillSecure));
		break;
	case TutorialModeState::Scene4Heister:
		SendStep(25, "Player kills third NPC");
		SetTutorialState(TutorialModeState::Scene5End);
		StartTask(PromptAfterDeath(Message::SafeSecured));
		break;
	default:
		break;
	}
}

void GameModeTutorial::SendStep(int inStep, const char* inName)
{
	if (const ClientHolder* learner = TutorialClient())
	{
		ServerMetrics::TutorialStep(learner->m_Connection.Get(), inStep, inName);
	}
}

void GameModeTutorial::SendDrillingComplete()
{
	if (!std::exchange(m_IsDrillingSent, true))
	{
		SendStep(19, "Drilling complete");
	}
}

// --- The player's answers ---

void GameModeTutorial::ExpectAnswerTo(Message inPrompt)
{
	// Some prompts are followed by others on the client, and only the last one is answered.
	const auto answer = [inPrompt] {
		switch (inPrompt)
		{
		case Message::Welcome:
			return Message::MoveToSafe;
		case Message::CopIsComing:
			return Message::ShootButton;
		case Message::DrillSecure:
			return Message::SafeIsOpen;
		case Message::PlayAsCop:
			return Message::MoveNearSafeCop;
		case Message::SafeSecured:
			return Message::RememberSafes;
		default:
			return inPrompt;
		}
	}();
	++m_ExpectedAnswers.at(static_cast<std::size_t>(answer));
}

void GameModeTutorial::HandleAnswer(Message inAnswer)
{
	const auto index = static_cast<std::size_t>(inAnswer);
	if (index >= m_ExpectedAnswers.size() || m_ExpectedAnswers[index] == 0)
	{
		engine::Log::Information("Unexpected tutorial answer ignored: " + std::to_string(index));
		return;
	}
	--m_ExpectedAnswers[index];
	switch (inAnswer)
	{
	case Message::MoveToSafe:
		PutMaskOn();
		StartTask(RemindIdlePlayer(Message::MoveNearSafeHeister));
		break;
	case Message::ShootButton:
		StartDuel();
		break;
	case Message::DrillSafe:
	case Message::MoveNearSafeHeister:
		StartTask(RemindIdlePlayer(Message::MoveNearSafeHeister));
		break;
	case Message::DrillPlanted:
	case Message::DefendSafe:
		StartDuel();
		SpawnBots();
		break;
	case Message::SafeIsOpen:
		StartTask(StartRoundTwo());
		break;
	case Message::MoveNearSafeCop:
		PutMaskOn();
		StartTask(RemindIdlePlayer(Message::MoveNearSafeCop));
		break;
	case Message::RememberSafes:
		StartTask(FinishGame());
		break;
	default:
		break;
	}
}

void GameModeTutorial::PutMaskOn() const
{
	if (const PlayerGameData* data = TutorialPlayerData())
	{
		data->OnMaskRequested();
	}
}

void GameModeTutorial::StartDuel()
{
	m_CanAIShoot = true;
	StartTask(RemindIdlePlayer(Message::ShootButton));
}

bool GameModeTutorial::IsVaultOpen() const
{
	return std::ranges::any_of(ChosenDrills(), [](const engine::Ref<Drill>& inDrill) {
		return inDrill && inDrill->State() == Drill::DrillState::Finished;
	});
}

bool GameModeTutorial::IsAtSafe(const engine::Vector3& inPosition) const
{
	return std::ranges::any_of(ChosenDrills(), [&](const engine::Ref<Drill>& inDrill) {
		return inDrill && engine::Distance(inDrill->Holder().Position(), inPosition) < AT_SAFE;
	});
}

engine::Task GameModeTutorial::RemindIdlePlayer(Message inHint)
{
	const TutorialModeState step = m_TutorialState;
	const Reminder* reminder = FindReminder(step, IsVaultOpen());
	if (reminder == nullptr || reminder->Hint != inHint)
	{
		co_return;
	}
	const double longer = std::pow(reminder->LongerEachTime, m_Reminders);
	std::optional<Pose> before = TutorialPlayerPose();
	double since = engine::Time::Now();
	while (engine::Time::Now() < since + longer * reminder->Seconds)
	{
		co_await engine::NextFrame();
		if (m_TutorialState != step || !before)
		{
			co_return;
		}
		if (IsLearnerShooting() && !std::exchange(m_IsFiresGunSend, true))
		{
			SendStep(14, "Player fires gun");
		}
		reminder = FindReminder(step, IsVaultOpen()); // the vault may have opened
		if (IsPlayerMoving(before) || IsLearnerShooting() ||
		    ((reminder->Busy & KnowsHowToFire) != 0 && m_IsFiresGunSend) ||
		    ((reminder->Busy & UsesTheSafe) != 0 && IsPlayerInteracting()) ||
		    ((reminder->Busy & AtTheSafe) != 0 && IsAtSafe(before->Position)))
		{
			before = TutorialPlayerPose();
			since = engine::Time::Now();
		}
	}
	++m_Reminders;
	Prompt(inHint);
}

// --- Joining players ---

engine::Task GameModeTutorial::ChangeRespawner()
{
	co_await engine::Seconds(1.0);
	ActivateSecondRespawners();
}

engine::Task GameModeTutorial::RespondClient(engine::Ref<ClientHolder> inClient)
{
	const engine::Ref<engine::Connection> connection = inClient->m_Connection;
	CharacterSelection::LogStep("RespondClient Start", connection.Get());
	if (!IsReady(inClient))
	{
		CharacterSelection::LogStep("RespondClient Ready not received", connection.Get());
		co_return;
	}
	while (inClient && inClient->m_PlayerData == nullptr)
	{
		co_await engine::NextFrame();
	}
	// The client may have left meanwhile.
	if (IsReady(inClient))
	{
		CharacterSelection::LogStep("RespondClient After data ready", connection.Get());
		Selection().Choose(0, *inClient);
		CreateSynchronizationObject(true, *inClient);
	}
}

// --- On the client ---

void GameModeTutorial::PrepareClient()
{
	GameModeBase::PrepareClient();
	switch (GameState())
	{
	case GameModeState::WaitingForRoundTwo:
	case GameModeState::RoundTwo:
		ShowArrows(false, true);
		TutorialSafes().PrepareCopRound();
		break;
	case GameModeState::Quit:
		StartTask(ShutDownClient());
		break;
	default:
		break;
	}
}

void GameModeTutorial::HandleBlocActions()
{
	StartTask(BlockAll(true, ++m_BlockTaskID));
}

void GameModeTutorial::UnblockMoving()
{
	StartTask(UnblockMovingTask(++m_BlockTaskID));
}

engine::Task GameModeTutorial::UnblockMovingTask(int inTaskId)
{
	co_await BlockActions(inTaskId);
	if (InputManager* input = InputManager::Instance())
	{
		input->BlockJump(true, *this);
	}
}

void GameModeTutorial::UnblockShooting()
{
	if (InputManager* input = InputManager::Instance())
	{
		input->BlockShooting(false, *this);
		input->BlockSwitchWeapon(true, *this);
		input->BlockReloadWeapon(true, *this);
	}
}

void GameModeTutorial::TutorialObjectiveCamera()
{
	ShowArrows(false, m_ArrowBack && m_ArrowBack->IsActive());
	Cameras().SetToObjectiveCamera();
}

void GameModeTutorial::ShowArrows(bool inIsMain, bool inIsBack)
{
	if (m_ArrowMain && m_ArrowBack)
	{
		m_ArrowMain->SetActive(inIsMain);
		m_ArrowBack->SetActive(inIsBack);
	}
}
