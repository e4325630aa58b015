#include "game/match/respawn/PlayerRespawnPointManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/BrainRegistry.h"
#include "game/core/scene/Physics.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/modes/GameModeData.h"
#include "game/match/respawn/PlayerRespawnPoint.h"
#include "game/match/respawn/PlayerRespawnTrigger.h"

#include <algorithm>
#include <cstdio>
#include <iterator>

using Points = std::vector<PlayerRespawnPoint*>;

namespace
{

const engine::Registration<PlayerRespawnPointManager>
    PLAYER_RESPAWN_POINT_MANAGER_REGISTRATION("PlayerRespawnPointManager");

constexpr float PVP_BLOCK_SECONDS = 10.0f;
constexpr float BLOCK_SECONDS = 5.0f;

template <class Condition>
Points Filter(const Points& inPoints, Condition inCondition)
{
	Points result;
	std::copy_if(inPoints.begin(), inPoints.end(), std::back_inserter(result), inCondition);
	return result;
}

PlayerRespawnPoint* AnyOf(const Points& inPoints)
{
	return inPoints.empty()
	           ? nullptr
	           : inPoints[static_cast<std::size_t>(engine::Random::Range(0, static_cast<int>(inPoints.size())))];
}

bool IsClear(const PlayerRespawnPoint* inPoint)
{
	const engine::Vector3 middle = inPoint->Holder().Position() + engine::Vector3(0.0f, 0.5f, 0.0f);
	return engine::PhysicsWorld::OverlapSphere(middle, 0.5f, Physics::Characters).empty();
}

// Positions of the team's players and bots.
std::vector<engine::Vector3> TeamPositions(MultiplayerDefs::Team inTeam)
{
	using TeamAIDefs::Side;
	std::vector<BasicBrain*> brains;
	if (const BrainRegistry* registry = BrainRegistry::Current())
	{
		if (inTeam == MultiplayerDefs::Team::Team1)
		{
			registry->GetBrains(Side::Team1, brains);
			registry->GetBrains(Side::Team1AI, brains);
		}
		else if (inTeam == MultiplayerDefs::Team::Team2)
		{
			registry->GetBrains(Side::Team2, brains);
			registry->GetBrains(Side::Team2AI, brains);
		}
	}
	std::vector<engine::Vector3> positions;
	for (const BasicBrain* brain : brains)
	{
		if (brain->Memory().RootTransform)
		{
			positions.push_back(brain->Memory().RootTransform->Position());
		}
	}
	return positions;
}

// In PvP, returns a random one of the third of the points that is farthest from all positions. Otherwise returns the
// nearest.
PlayerRespawnPoint* ChooseByDistance(const Points& inPoints, const std::vector<engine::Vector3>& inPositions)
{
	if (inPositions.empty() || inPoints.empty())
	{
		return AnyOf(inPoints);
	}
	const bool isFarWanted = GameModeData::IsPvpMultiplayer();
	std::vector<std::pair<float, PlayerRespawnPoint*>> order;
	for (PlayerRespawnPoint* point : inPoints)
	{
		float sum = 0.0f;
		for (const engine::Vector3& position : inPositions)
		{
			sum += engine::Distance(position, point->Holder().Position());
		}
		order.emplace_back(isFarWanted ? -sum : sum, point);
	}
	std::stable_sort(order.begin(), order.end(),
	                 [](const auto& inA, const auto& inB) { return inA.first < inB.first; });
	const int count = isFarWanted ? std::max(1, static_cast<int>(order.size()) / 3) : 1;
	return order[static_cast<std::size_t>(engine::Random::Range(0, count))].second;
}

std::string Describe(const PlayerRespawnPoint* inPoint)
{
	const engine::Vector3 place = inPoint != nullptr ? inPoint->Holder().Position() : engine::Vector3();
	char text[64];
	std::snprintf(text, sizeof(text), "|(%.1f, %.1f, %.1f)", place.X, place.Y, place.Z);
	return (inPoint != nullptr ? inPoint->Holder().Name() : std::string()) + text;
}

PlayerRespawnPoint* GetBestRespawnPoint(MultiplayerDefs::Team inTeam, MultiplayerDefs::Side inSide,
                                        const Points& inPoints)
{
	const Points valid = Filter(inPoints, [&](auto* inPoint) { return inPoint->CanBeUsed(inSide, false); });
	const Points free = Filter(valid, [&](auto* inPoint) { return inPoint->CanBeUsed(inSide, true); });
	const Points& pool = free.empty() ? valid : free;
	Points candidates = Filter(pool, IsClear);
	if (candidates.empty())
	{
		engine::Log::Error("Failed to find valid respawner for: " + std::string(engine::EnumName(inSide)));
		candidates = pool;
	}
	PlayerRespawnPoint* chosen = ChooseByDistance(candidates, TeamPositions(inTeam));
	engine::Log::Information("Selected(" + std::string(engine::EnumName(inTeam)) + "|" +
	                         std::string(engine::EnumName(inSide)) + ")[" + std::to_string(valid.size()) + "|" +
	                         std::to_string(free.size()) + "]: " + Describe(chosen));
	return chosen;
}

} // namespace

void PlayerRespawnPointManager::HandleCreated()
{
	m_THIS = this;
}

void PlayerRespawnPointManager::HandleDestroyed()
{
	m_THIS = nullptr;
}

PlayerRespawnTrigger* PlayerRespawnPointManager::ActiveGroup()
{
	return m_THIS != nullptr ? m_THIS->m_ActiveRespawner.Get() : nullptr;
}

void PlayerRespawnPointManager::ActivateRespawner(PlayerRespawnTrigger& inGroup)
{
	if (m_THIS == nullptr)
	{
		engine::Log::Error("The scene has no PlayerRespawnPointManager for " + inGroup.Holder().Name());
		return;
	}
	m_THIS->m_ActiveRespawner = inGroup;
}

PlayerRespawnPoint* PlayerRespawnPointManager::GetPlayerRespawner(MultiplayerDefs::Team inTeam,
                                                                  MultiplayerDefs::Side inSide)
{
	const PlayerRespawnTrigger* group = ActiveGroup();
	if (group == nullptr || group->Respawners().empty())
	{
		return nullptr;
	}
	Points points;
	for (const engine::Ref<PlayerRespawnPoint>& point : group->Respawners())
	{
		if (point)
		{
			points.push_back(point.Get());
		}
	}
	PlayerRespawnPoint* chosen = GetBestRespawnPoint(inTeam, inSide, points);
	if (chosen != nullptr)
	{
		const float block = GameModeData::IsPvpMultiplayer() ? PVP_BLOCK_SECONDS : BLOCK_SECONDS;
		chosen->SetBlockingTimestamp(engine::Time::Now() + block);
		chosen->DecreaseUseCount();
	}
	return chosen;
}

int PlayerRespawnPointManager::GetRespawnerIndex(const PlayerRespawnPoint* inPoint)
{
	const PlayerRespawnTrigger* group = ActiveGroup();
	if (group == nullptr || inPoint == nullptr)
	{
		return -1;
	}
	const auto& points = group->Respawners();
	const auto found = std::find(points.begin(), points.end(), inPoint);
	return found != points.end() ? static_cast<int>(found - points.begin()) : -1;
}

PlayerRespawnPoint* PlayerRespawnPointManager::GetRespawnerFromIndex(int inIndex)
{
	const PlayerRespawnTrigger* group = ActiveGroup();
	return group != nullptr && inIndex >= 0 && inIndex < static_cast<int>(group->Respawners().size())
	           ? group->Respawners()[static_cast<std::size_t>(inIndex)].Get()
	           : nullptr;
}

int PlayerRespawnPointManager::GetRespawnCost()
{
	const PlayerRespawnTrigger* group = ActiveGroup();
	return group != nullptr ? group->Cost() : -1;
}
