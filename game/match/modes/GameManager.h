#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/match/interaction/TargetObjectClient.h"

class GameModeAIManager;
class GameModeBase;

// Leads to everything that a match consists of. The level has a mode and a manager of bots for each kind of match, all
// switched off; those that this match needs are switched on from here.
class GameManager final : public Singletons::ComponentSingleton<GameManager>
{
public:
	// Raised by every setting, also of the same text. No display listens.
	engine::Event<const std::string&> OnGameMessageChanged;

	// None when the level lacks the one that it takes.
	GameModeBase* GameMode() const { return m_GameMode.Get(); }
	// The same from anywhere; none also without a match.
	static GameModeBase* CurrentGameMode() { return Instance() != nullptr ? Instance()->GameMode() : nullptr; }

	// What the player at this machine is using.
	TargetObjectClient& TargetObject() { return m_TargetObject; }

	// What is to be done now.
	const std::string& GameMessage() const { return m_GameMessage; }
	void SetGameMessage(std::string inMessage);

	// A round is being played; false also without a match.
	static bool IsGameRunning();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	void SwitchGameModeOn();
	void SwitchAIManagerOn();

	// --- From the level ---
	engine::Ref<GameModeBase> m_GameModeBase;
	engine::Ref<GameModeBase> m_GameModeCasual;
	engine::Ref<GameModeBase> m_GameModeTutorial;
	engine::Ref<GameModeAIManager> m_BaseGameModeAIManager;
	engine::Ref<GameModeAIManager> m_TutorialGameModeAIManager;
	engine::Ref<GameModeAIManager> m_HordeGameModeAIManager;

	// --- While playing ---
	engine::Ref<GameModeBase> m_GameMode;
	engine::Ref<GameModeAIManager> m_GameModeAIManager;
	TargetObjectClient m_TargetObject;
	std::string m_GameMessage;
};
