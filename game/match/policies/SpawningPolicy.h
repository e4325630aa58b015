#pragma once

#include "engine/maths/Quaternion.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/match/policies/GameModePolicy.h"

#include <deque>

namespace MultiplayerDefs
{
enum class Team : int;
}
class PlayerControllerBase;

// Spawns players and bots at respawn points of their side. Players are queued, so that they don't spawn inside each
// other.
class SpawningPolicy final : public GameModePolicy
{
public:
	using GameModePolicy::GameModePolicy;

	// While blocked, players wait.
	void BlockSpawning(bool inIsBlocked) { m_BlockSpawning = inIsBlocked; }

	engine::Task SpawnClient(engine::Ref<engine::SceneObject> inPlayer);
	// Not queued. With inIsFromBot, spawns in the pose of the replaced bot, otherwise at a respawn point.
	engine::Task SpawnClientInternal(engine::Ref<engine::SceneObject> inPlayer, bool inIsFromBot,
	                                 engine::Vector3 inLastPosition, engine::Quaternion inLastRotation);
	// With inIsFromPlayer, takes over the pose of a player who left and keeps the bot's health. Otherwise restores its
	// health and uses a respawn point.
	engine::Task SpawnAI(engine::Ref<engine::SceneObject> inBot, MultiplayerDefs::Team inTeam,
	                     PlayerDefs::PlayerCharacter inCharacter, bool inIsFromPlayer, engine::Vector3 inLastPosition,
	                     engine::Quaternion inLastRotation);

	static void SetStartingPositionAndRotation(PlayerControllerBase& outPlayer, float inYaw,
	                                           const engine::Vector3& inPosition);
	static void SetStartingPositionAndRotation(engine::SceneObject& outBot, const engine::Vector3& inPosition,
	                                           const engine::Quaternion& inRotation);

	// --- Not called yet ---
	engine::Task SpawnAll();

private:
	engine::Task HandleSpawning();
	engine::Task StartSpawning();

	std::deque<engine::Ref<engine::SceneObject>> m_SpawningQueue;
	bool m_IsRunning = false;
	bool m_BlockSpawning = false;
};
