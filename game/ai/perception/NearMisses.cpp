/*
 * Finds the point of a shot's way that is nearest to each enemy's chest, and stamps the time on
 * enemies that were close to it with no static obstacle between.
 */
#include "game/ai/perception/NearMisses.h"

#include "engine/core/Time.h"
#include "engine/maths/Shapes.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/characters/records/BasicBrain.h"

#include <algorithm>

void NearMisses::Alert(const BasicBrain& inShooter, const engine::Ray& inWay, float inLength)
{
	constexpr float CLOSE = 1.5f;     // metres
	constexpr float FARTHEST = 20.0f; // metres; otherwise distant fights would distract bots
	const TeamAIManager* const manager = TeamAIManager_Component::Instance();
	if (manager == nullptr)
	{
		return;
	}
	for (const TeamAIDefs::Side side : TeamAIDefs::GetEnemiesOfSide(inShooter.GetID().Side))
	{
		manager->IterateThroughBrainsFromSide(side, [&](const BasicBrain& inEnemy) {
			const auto* const memory = dynamic_cast<const HumanMemory*>(&inEnemy.Memory());
			if (memory == nullptr || memory->HumanResources == nullptr)
			{
				return;
			}
			const engine::Vector3 chest = ChestPositionOf(*memory);
			// The projection is limited to the part of the way that counts. For a chest 30 metres
			// ahead on a shot of 50, the point stays at 20, so the distance is at least 10 and
			// nothing happens.
			const float nearest =
			    std::clamp(engine::Dot(chest - inWay.Origin, inWay.Direction), 0.0f, std::min(inLength, FARTHEST));
			const engine::Vector3 place = inWay.PointAt(nearest);
			if (engine::Distance(place, chest) < CLOSE && HasLineOfSight(chest, place, STATIC_SIGHT_LAYERS))
			{
				memory->HumanResources->ShotPassedTimeStamp.SetValue(engine::Time::Now());
			}
		});
	}
}
