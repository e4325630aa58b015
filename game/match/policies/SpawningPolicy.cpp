#include "game/match/policies/SpawningPolicy.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/records/PlayerControllerBase.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/match/respawn/PlayerRespawnPoint.h"
#include "game/match/respawn/PlayerRespawnPointManager.h"
#include "game/server/roster/ClientManager.h"

using engine::Quaternion;
using engine::Vector3;

namespace
{

// Seconds that a body may take to become ready.
constexpr double HANDLERS_TIMEOUT = 5.0;
constexpr float FLOOR_BELOW = 0.1f; // metres

struct Target
{
	Vector3 Position;
	Quaternion Rotation;
};

// Without a respawn point, the character stays where it is, and the queue continues.
std::optional<Target> FindTarget(MultiplayerDefs::Team inTeam, MultiplayerDefs::Side inSide,
                                 const engine::SceneObject& inWho)
{
	const PlayerRespawnPoint* point = PlayerRespawnPointManager::GetPlayerRespawner(inTeam, inSide);
	if (point == nullptr)
	{
		engine::Log::Error("There is no respawn point for " + inWho.Name());
		return std::nullopt;
	}
	return Target{point->Holder().Position(), point->Holder().Rotation()};
}

} // namespace

engine::Task SpawningPolicy::SpawnClient(engine::Ref<engine::SceneObject> inPlayer)
{
	m_SpawningQueue.push_back(std::move(inPlayer));
	co_await HandleSpawning();
}

engine::Task SpawningPolicy::SpawnAll()
{
	for (const ClientHolder* client : ClientManager::Clients())
	{
		if (client->m_PlayerSceneObject)
		{
			m_SpawningQueue.push_back(client->m_PlayerSceneObject);
		}
	}
	co_await HandleSpawning();
}

engine::Task SpawningPolicy::HandleSpawning()
{
	if (!m_IsRunning)
	{
		co_await StartSpawning();
		co_return;
	}
	// The running task also processes the new entries.
	while (m_IsRunning)
	{
		co_await engine::NextFrame();
	}
}

engine::Task SpawningPolicy::StartSpawning()
{
	m_IsRunning = true;
	while (!m_SpawningQueue.empty())
	{
		const engine::Ref<engine::SceneObject> player = m_SpawningQueue.front();
		m_SpawningQueue.pop_front();
		co_await SpawnClientInternal(player, false, Vector3::Zero(), Quaternion::Identity());
	}
	m_IsRunning = false;
}

engine::Task SpawningPolicy::SpawnClientInternal(engine::Ref<engine::SceneObject> inPlayer, bool inIsFromBot,
                                                 Vector3 inLastPosition, Quaternion inLastRotation)
{
	if (!inPlayer)
	{
		engine::Log::Error("Invalid Player Sceneobject - null");
		co_return;
	}
	while (m_BlockSpawning)
	{
		co_await engine::NextFrame();
	}
	if (!inPlayer)
	{
		co_return;
	}
	Target target{inLastPosition, inLastRotation};
	if (!inIsFromBot)
	{
		const auto& data = *inPlayer->GetComponent<PlayerGameData>();
		const std::optional<Target> found = FindTarget(data.MultiplayerTeam(), data.MultiplayerSide(), *inPlayer);
		if (!found)
		{
			co_return;
		}
		target = *found;
	}
	const engine::Ref<PlayerControllerBase> controller = inPlayer->GetComponent<PlayerControllerBase>();
	const double timeout = engine::Time::Now() + HANDLERS_TIMEOUT;
	co_await engine::NextFrame();
	while (controller && !controller->IsReady() && engine::Time::Now() < timeout)
	{
		co_await engine::NextFrame();
	}
	if (controller && controller->IsReady())
	{
		co_await engine::NextFrame();
	}
	if (!controller)
	{
		co_return;
	}
	SetStartingPositionAndRotation(*controller, target.Rotation.Euler().Y, target.Position);
	inPlayer->GetComponent<HumanStatus>()->Restart();
}

void SpawningPolicy::SetStartingPositionAndRotation(PlayerControllerBase& outPlayer, float inYaw,
                                                    const Vector3& inPosition)
{
	outPlayer.Holder().SetPose(inPosition, Quaternion::Identity());
	// Respawn points are slightly above the floor. Otherwise the player's view would drop once they may move.
	outPlayer.GetComponent<engine::CharacterController>()->Move(Vector3::Up() * -FLOOR_BELOW);
	outPlayer.TurnTo(inYaw);
	if (NetworkingEventSupport::GetNetEntityFromTransform(&outPlayer.Holder()) == nullptr)
	{
		engine::Log::Error("SetStartingPositionAndRotation - no net_entity");
	}
	outPlayer.OnPlaced(inYaw, 0.0f);
}

engine::Task SpawningPolicy::SpawnAI(engine::Ref<engine::SceneObject> inBot, MultiplayerDefs::Team inTeam,
                                     PlayerDefs::PlayerCharacter inCharacter, bool inIsFromPlayer,
                                     Vector3 inLastPosition, Quaternion inLastRotation)
{
	if (!inBot)
	{
		engine::Log::Error("Invalid AICharacter Sceneobject - null");
		co_return;
	}
	Target target{inLastPosition, inLastRotation};
	if (!inIsFromPlayer)
	{
		inBot->GetComponent<HumanStatus>()->Restart();
		const std::optional<Target> found =
		    FindTarget(inTeam, MultiplayerDefs::GetSideFromCharacter(inCharacter), *inBot);
		if (!found)
		{
			co_return;
		}
		target = *found;
	}
	SetStartingPositionAndRotation(*inBot, target.Position, target.Rotation);
	inBot->SetActive(false);
	co_await engine::NextFrame();
	if (inBot)
	{
		SetStartingPositionAndRotation(*inBot, target.Position, target.Rotation);
		inBot->SetActive(true);
	}
}

void SpawningPolicy::SetStartingPositionAndRotation(engine::SceneObject& outBot, const Vector3& inPosition,
                                                    const Quaternion& inRotation)
{
	outBot.SetPose(inPosition, inRotation);
}
