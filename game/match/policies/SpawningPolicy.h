#pragma once

#include "engine/maths/Quaternion.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/match/policies/GameModePolicy.h"

#include <deque>

namespace MultiplayerDefs
{
enum class Team : int;
}
class PlayerController;

// Puts players and bots into the round, healthy, where their side may begin. Players one after the other, so that none
// of them lands on another.
class SpawningPolicy final : public GameModePolicy
{
public:
	using GameModePolicy::GameModePolicy;

	// While blocked, players wait.
	void BlockSpawning(bool inIsBlocked) { m_BlockSpawning = inIsBlocked; }

	engine::Task SpawnClient(engine::Ref<engine::SceneObject> inPlayer);
	engine::Task SpawnAll();
	// At once; in the place of a bot, where that stands, or else at a respawn point.
	engine::Task SpawnClientInternal(engine::Ref<engine::SceneObject> inPlayer, bool inIsFromBot,
	                                 engine::Vector3 inLastPosition, engine::Quaternion inLastRotation);
	// In the place of a player who left, with what health the bot has, or else at a respawn point.
	engine::Task SpawnAI(engine::Ref<engine::SceneObject> inBot, MultiplayerDefs::Team inTeam,
	                     PlayerDefs::PlayerCharacter inCharacter, bool inIsFromPlayer, engine::Vector3 inLastPosition,
	                     engine::Quaternion inLastRotation);

	static void SetStartingPositionAndRotation(PlayerController& outPlayer, float inYaw,
	                                           const engine::Vector3& inPosition);
	static void SetStartingPositionAndRotation(engine::SceneObject& outBot, const engine::Vector3& inPosition,
	                                           const engine::Quaternion& inRotation);

private:
	engine::Task HandleSpawning();
	engine::Task StartSpawning();

	std::deque<engine::Ref<engine::SceneObject>> m_SpawningQueue;
	bool m_IsRunning = false;
	bool m_BlockSpawning = false;
};
