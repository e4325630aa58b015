#pragma once

#include "engine/core/Trackable.h"
#include "game/defs/abilities/AbilityType.h"
#include "game/match/heist/Drill.h"

#include <string>

class GameModeBase;
class HumanGameData;
class Van;
struct HitInfo;

// Match log for the operator of the server: one line for each new state, drill, opened safe, delivered bag, used
// ability and death.
class MatchLog final : public engine::Trackable
{
public:
	explicit MatchLog(GameModeBase& outMode);

	static void LogAbility(const HumanGameData& inUser, AbilityType inAbility);
	static void LogDeath(const engine::SceneObject& inDead, const HitInfo* inHit);

private:
	void HandleProperty(const std::string& inName);
	void HandleDrill(Drill& inDrill);
	void HandleBag(int inCount, Drill::DrillDifficulty inSafe);

	engine::Ref<GameModeBase> m_Mode;
};
