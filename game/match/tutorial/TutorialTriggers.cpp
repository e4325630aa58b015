#include "game/match/tutorial/TutorialTriggers.h"

#include "engine/core/ComponentType.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/GameMode.h"
#include "game/match/bots/OtherAIManagers.h"
#include "game/match/modes/GameManager.h"
#include "game/match/tutorial/GameModeTutorial.h"

namespace
{

const engine::Registration<TutorialPlayerAITrigger> TUTORIAL_AI_TRIGGER_REGISTRATION("TutorialPlayerAITrigger");
const engine::Registration<TutorialPlayerTrigger> TUTORIAL_PLAYER_TRIGGER_REGISTRATION("TutorialPlayerTrigger");
const engine::Registration<TutorialPlayerInsideBuildingTrigger>
    TUTORIAL_BUILDING_TRIGGER_REGISTRATION("TutorialPlayerInsideBuildingTrigger");

GameModeTutorial* CurrentTutorial()
{
	return dynamic_cast<GameModeTutorial*>(GameManager::CurrentGameMode());
}

} // namespace

void TutorialTrigger::HandleStarted()
{
	if (!GameDefs::GameMode::IsTutorial())
	{
		Holder().Destroy();
	}
}

void TutorialTrigger::OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject*)
{
	if (inMessage == TriggerDefs::Message::TriggerEnter && NetworkingUtilities::IsServer() &&
	    CurrentTutorial() != nullptr && !WasTriggered())
	{
		m_WasTriggered = true;
		HandlePlayerEntered();
	}
}

// A player who came through the back door may already have placed the drill, or may already play as police.
bool TutorialPlayerAITrigger::WasTriggered() const
{
	return TutorialTrigger::WasTriggered() ||
	       CurrentTutorial()->TutorialState() != GameModeTutorial::TutorialModeState::Scene0RoundOne;
}

void TutorialPlayerAITrigger::HandlePlayerEntered()
{
	CurrentTutorial()->SetTutorialState(GameModeTutorial::TutorialModeState::Scene1FirstCop);
	if (auto* bots = dynamic_cast<TutorialGameModeAIManager*>(GameModeAIManager::Instance()))
	{
		bots->SpawnAI();
	}
}

bool TutorialPlayerTrigger::WasTriggered() const
{
	return TutorialTrigger::WasTriggered() ||
	       CurrentTutorial()->TutorialState() > GameModeTutorial::TutorialModeState::Scene1FirstCop;
}

void TutorialPlayerTrigger::HandlePlayerEntered()
{
	StartTask(WarnOfOfficer());
}

// A fast or lagging player can get here at the same time as to the trigger that spawns the officer, or before.
engine::Task TutorialPlayerTrigger::WarnOfOfficer()
{
	while (CurrentTutorial() != nullptr &&
	       CurrentTutorial()->TutorialState() == GameModeTutorial::TutorialModeState::Scene0RoundOne)
	{
		co_await engine::NextFrame();
	}
	// A player who has placed the drill meanwhile doesn't need the warning.
	if (CurrentTutorial() != nullptr &&
	    CurrentTutorial()->TutorialState() == GameModeTutorial::TutorialModeState::Scene1FirstCop)
	{
		NetTutorialEventListener::SendTutorialMessageEventToClients(GameModeTutorial::Message::CopIsComing);
	}
}

void TutorialPlayerInsideBuildingTrigger::HandlePlayerEntered()
{
	const bool isFirstPart = CurrentTutorial()->GameState() <= GameModeBase::GameModeState::Stats;
	GameModeTutorial::SendStep(isFirstPart ? 13 : 21, "Player gets inside the building");
}
