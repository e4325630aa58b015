#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/match/interaction/TargetObjectClient.h"

class GameModeAIManager;
class GameModeBase;

// Entry point to everything in a match. The level contains a game mode and a bot manager for each kind of match, all
// inactive; this activates the ones that are needed.
class GameManager final : public Singletons::ComponentSingleton<GameManager>
{
public:
	// Raised by every call of the setter, even if the text is the same. No screen shows the text.
	engine::Event<const std::string&> OnGameMessageChanged;

	// nullptr if the level lacks the mode that is needed.
	GameModeBase* GameMode() const { return m_GameMode.Get(); }
	// The game mode, or nullptr without a match.
	static GameModeBase* CurrentGameMode() { return Instance() != nullptr ? Instance()->GameMode() : nullptr; }

	// What the local player is using.
	TargetObjectClient& TargetObject() { return m_TargetObject; }

	// Current instruction for the player.
	void SetGameMessage(std::string inMessage);

	// Whether a round is being played. False without a match.
	static bool IsGameRunning();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

	// --- Not called yet ---
	const std::string& GameMessage() const { return m_GameMessage; }

private:
	void SwitchGameModeOn();
	void SwitchAIManagerOn();

	// --- Set in the level ---
	engine::Ref<GameModeBase> m_GameModeBase;
	engine::Ref<GameModeBase> m_GameModeCasual;
	engine::Ref<GameModeBase> m_GameModeTutorial;
	engine::Ref<GameModeAIManager> m_BaseGameModeAIManager;
	engine::Ref<GameModeAIManager> m_TutorialGameModeAIManager;
	engine::Ref<GameModeAIManager> m_HordeGameModeAIManager;

	// --- Runtime state ---
	engine::Ref<GameModeBase> m_GameMode;
	engine::Ref<GameModeAIManager> m_GameModeAIManager;
	TargetObjectClient m_TargetObject;
	std::string m_GameMessage;
};
