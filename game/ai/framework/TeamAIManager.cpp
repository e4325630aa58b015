#include "game/ai/framework/TeamAIManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAI_Soldiers.h"
#include "game/core/scene/NetworkingUtilities.h"

#include <algorithm>
#include <stdexcept>

using TeamAIDefs::Side;

namespace
{

const engine::Registration<TeamAIManager_Component> TEAM_AI_REGISTRATION("TeamAIManager_Component");

constexpr float SECONDS_BETWEEN_TICKS = 0.25f;

} // namespace

TeamAIManager::TeamAIManager(engine::Component& inOwner)
    : m_Team1AISoldiers(std::make_unique<TeamAI_Soldiers>(Side::Team1AI, *this, inOwner, false)),
      m_Team2AISoldiers(std::make_unique<TeamAI_Soldiers>(Side::Team2AI, *this, inOwner, false))
{
}

TeamAIManager::~TeamAIManager() = default;

TeamAI_Soldiers* TeamAIManager::SquadOf(Side inSide) const
{
	switch (inSide)
	{
	case Side::Team1AI:
	case Side::Team1SoloAI:
		return m_Team1AISoldiers.get();
	case Side::Team2AI:
	case Side::Team2SoloAI:
		return m_Team2AISoldiers.get();
	default:
		return nullptr;
	}
}

void TeamAIManager::RegisterBrain(BasicBrain& inBrain)
{
	const TeamAI_Soldiers* const squad = SquadOf(inBrain.GetID().Side);
	if (auto* human = dynamic_cast<HumanBrain*>(&inBrain); human != nullptr && squad != nullptr)
	{
		human->TeamMemory = squad->TeamMemory();
	}
	BrainRegistry::RegisterBrain(inBrain);
}

void TeamAIManager::ChangeBrainSide(BasicBrain& inBrain, Side inSide)
{
	UnregisterBrain(inBrain);
	inBrain.Memory().AI_ID.Side = inSide;
	if (inBrain.IsActive())
	{
		RegisterBrain(inBrain);
	}
}

void TeamAIManager::GetBrains(Side inSide, std::vector<HumanBrain*>& outResult) const
{
	using enum Side;
	constexpr std::array<Side, 5> HUMAN_SIDES{Team1, Team2, Zombies, Soldiers, Androids};
	if (std::find(HUMAN_SIDES.begin(), HUMAN_SIDES.end(), inSide) == HUMAN_SIDES.end())
	{
		throw std::out_of_range("inSide: " + std::string(engine::EnumName(inSide)));
	}
	IterateThroughBrainsFromSide(inSide, [&](BasicBrain& inBrain) {
		if (auto* human = dynamic_cast<HumanBrain*>(&inBrain))
		{
			outResult.push_back(human);
		}
	});
}

void TeamAIManager::GetMyEnemies(Side inMySide, std::vector<BasicBrain*>& outResult) const
{
	for (const Side side : TeamAIDefs::GetEnemiesOfSide(inMySide))
	{
		GetBrains(side, outResult);
	}
}

float TeamAIManager::GetDistance2(const BasicBrain& inBrain, const engine::Vector3& inPosition)
{
	const engine::SceneObject* place = inBrain.Memory().GetReferenceTransform();
	// A brain without a body is infinitely far away.
	return place != nullptr ? (place->Position() - inPosition).SquaredLength() : NO_LIMIT;
}

void TeamAIManager::AddInRange(Side inSide, const engine::SceneObject& inTransform, float inRange,
                               DistanceList& outResult) const
{
	const engine::Vector3 position = inTransform.Position();
	IterateThroughBrainsFromSide(inSide, [&](BasicBrain& inBrain) {
		const float distance2 = GetDistance2(inBrain, position);
		if (distance2 < NO_LIMIT && (inRange == NO_LIMIT || distance2 <= inRange * inRange))
		{
			outResult.emplace_back(inBrain, inTransform, distance2);
		}
	});
}

void TeamAIManager::GetMyEnemiesInRange(Side inMySide, const engine::SceneObject& inTransform, float inRange,
                                        DistanceList& outResult) const
{
	for (const Side side : TeamAIDefs::GetEnemiesOfSide(inMySide))
	{
		AddInRange(side, inTransform, inRange, outResult);
	}
}

void TeamAIManager::GetMyFriendliesInRange(Side inMySide, const engine::SceneObject& inTransform, float inRange,
                                           DistanceList& outResult) const
{
	for (const Side side : TeamAIDefs::GetFriendliesOfSide(inMySide))
	{
		AddInRange(side, inTransform, inRange, outResult);
	}
}

void TeamAIManager::GetBrainsInRange(const engine::SceneObject& inTransform, float inRange,
                                     DistanceList& outResult) const
{
	for (int side = 0; side < TeamAIDefs::SIDE_COUNT; ++side)
	{
		AddInRange(static_cast<Side>(side), inTransform, inRange, outResult);
	}
}

void TeamAIManager::GetBrainsInRange(Side inSide, const engine::SceneObject& inTransform, float inRange,
                                     DistanceList& outResult) const
{
	AddInRange(inSide, inTransform, inRange, outResult);
}

int TeamAIManager::GetCountOfFightingEnemyBrains() const
{
	std::vector<BasicBrain*> brains;
	for (const Side side : {Side::Zombies, Side::Soldiers, Side::Androids})
	{
		GetBrains(side, brains);
	}
	return static_cast<int>(brains.size());
}

std::vector<HumanBrain*> TeamAIManager::BrainsOfSquad(Side inSide, Side inSoloSide) const
{
	std::vector<BasicBrain*> brains;
	GetBrains(inSide, brains);
	GetBrains(inSoloSide, brains);
	std::vector<HumanBrain*> humans;
	for (BasicBrain* brain : brains)
	{
		if (auto* human = dynamic_cast<HumanBrain*>(brain))
		{
			humans.push_back(human);
		}
	}
	return humans;
}

void TeamAIManager::TickTeamBrains(float inDeltaTime)
{
	m_Team1AISoldiers->Tick(BrainsOfSquad(Side::Team1AI, Side::Team1SoloAI), inDeltaTime);
	m_Team2AISoldiers->Tick(BrainsOfSquad(Side::Team2AI, Side::Team2SoloAI), inDeltaTime);
}

void TeamAIManager_Component::HandleEnabled()
{
	if (NetworkingUtilities::HasAuthority())
	{
		StartTask(TickBrain());
	}
}

engine::Task TeamAIManager_Component::TickBrain()
{
	co_await engine::NextFrame();
	while (IsEnabled())
	{
		try
		{
			m_TeamAIManager.TickTeamBrains(SECONDS_BETWEEN_TICKS);
		}
		catch (const std::exception& error)
		{
			engine::Log::Exception(LogName(), error);
		}
		co_await engine::Seconds(SECONDS_BETWEEN_TICKS);
	}
}
