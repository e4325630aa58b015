#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/match/bots/BotHolder.h"

#include <memory>

class SpawningPolicy;
struct ClientHolder;

// Owns the bots of the match, on the server, and knows where a returning player goes.
class GameModeAIManager : public Singletons::ComponentSingleton<GameModeAIManager>
{
public:
	using BotHolder = ::BotHolder;

	GameModeAIManager();
	~GameModeAIManager() override;

	// Its character stands there.
	engine::Event<BotHolder&> OnAICreated;
	engine::Event<BotHolder&> OnAIDestroyed;

	const std::vector<engine::Ref<BotHolder>>& GetAllAIs() const { return m_BotHolders; }
	// The one with that body, or none.
	static BotHolder* GetBot(const engine::SceneObject* inBody);
	// None of them stays; the sides are being swapped.
	void CleanUpAIs();

	// Which of the lobby's eight bots is a side's next one, after so many. Teams keep theirs when they change sides. -1
	// when there is none.
	static int GetSideIndex(int inCountOfSide, MultiplayerDefs::Side inSide, bool inIsSidesSwitched);

	void HandleCreated() override;
	void HandleStarted() override;
	void HandleDestroyed() override;

protected:
	virtual void OnGameStateChange();

private:
	engine::Task StartOnServer();
	void GameModePropertyChanged(const std::string& inName);
	void OnClientStartCreating(ClientHolder& inClient);

	std::unique_ptr<SpawningPolicy> m_SpawningPolicy;
	std::vector<engine::Ref<BotHolder>> m_BotHolders; // in the order of their creation
};
