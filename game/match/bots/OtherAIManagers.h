#pragma once

#include "game/match/bots/GameModeAIManager.h"

// Horde mode: four heisters against many police bots.
class HordeGameModeAIManager final : public GameModeAIManager
{
public:
	static constexpr int NumberOfBlueBots = 20;

protected:
	void CreateStandardSetOfBots() override;
	int SlotsOf(MultiplayerDefs::Side inSide) const override;
};

// Tutorial: one bot per round, as a target. It is placed by `SpawnAI` and doesn't respawn.
class TutorialGameModeAIManager final : public GameModeAIManager
{
public:
	void SpawnAI();

protected:
	void OnGameStateChange() override;
	engine::Task CreateAIs() override;
	std::string GetRandomName(MultiplayerDefs::Side inSide) override;
	void PlaceOnCreation(BotHolder&) override {}
	void OnAIDied(BotHolder& outBot, const HitInfo* inHit) override;
	engine::Task HandleRespawn(engine::Ref<BotHolder>) override { co_return; }

private:
	engine::Ref<BotHolder> m_Opponent; // set when it is placed
};
