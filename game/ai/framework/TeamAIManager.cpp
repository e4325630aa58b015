#include "game/ai/framework/TeamAIManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"
#include "game/ai/framework/BasicBrain.h"

#include <algorithm>

using TeamAIDefs::Side;

namespace
{
const engine::Registration<TeamAIManager_Component> TEAM_AI_REGISTRATION("TeamAIManager_Component");
} // namespace

TeamAIManager::BrainList& TeamAIManager::ListOf(const BasicBrain& inBrain)
{
	return m_Sides.at(static_cast<std::size_t>(inBrain.GetID().Side));
}

void TeamAIManager::RegisterBrain(BasicBrain& inBrain)
{
	ListOf(inBrain).emplace_back(inBrain);
	OnBrainRegistered(inBrain);
}

void TeamAIManager::UnregisterBrain(BasicBrain& inBrain)
{
	BrainList& brains = ListOf(inBrain);
	const auto found = std::find_if(brains.begin(), brains.end(),
	                                [&](const engine::Ref<BasicBrain>& inEach) { return inEach.Get() == &inBrain; });
	if (found != brains.end())
	{
		brains.erase(found);
	}
	OnBrainUnregistered(inBrain);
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

void TeamAIManager::GetBrains(Side inSide, std::vector<BasicBrain*>& outResult) const
{
	for (const engine::Ref<BasicBrain>& brain : m_Sides.at(static_cast<std::size_t>(inSide)))
	{
		if (brain)
		{
			outResult.push_back(brain.Get());
		}
	}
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
	// Who has lost his body is nowhere.
	return place != nullptr ? (place->Position() - inPosition).SquaredLength() : NO_LIMIT;
}

void TeamAIManager::AddInRange(Side inSide, const engine::SceneObject& inTransform, float inRange,
                               DistanceList& outResult) const
{
	const engine::Vector3 position = inTransform.Position();
	for (const engine::Ref<BasicBrain>& brain : m_Sides.at(static_cast<std::size_t>(inSide)))
	{
		const float distance2 = brain ? GetDistance2(*brain, position) : NO_LIMIT;
		if (distance2 < NO_LIMIT && (inRange == NO_LIMIT || distance2 <= inRange * inRange))
		{
			outResult.emplace_back(*brain, inTransform, distance2);
		}
	}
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
