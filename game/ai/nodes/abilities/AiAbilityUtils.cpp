#include "game/ai/nodes/abilities/AiAbilityUtils.h"

#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAIManager.h"

#include <algorithm>
#include <iterator>

using engine::Vector3;

std::vector<BasicBrain*> AiAbilityUtils::GetAllBrains()
{
	std::vector<BasicBrain*> brains;
	if (const TeamAIManager* manager = TeamAIManager_Component::Instance())
	{
		manager->IterateThroughAllBrains([&](BasicBrain& inBrain) { brains.push_back(&inBrain); });
	}
	return brains;
}

std::vector<BasicBrain*> AiAbilityUtils::GetAllBrainsInGivenRadius(const std::vector<BasicBrain*>& inBrains,
                                                                   const Vector3& inPosition, float inRadius)
{
	std::vector<BasicBrain*> close;
	std::copy_if(inBrains.begin(), inBrains.end(), std::back_inserter(close), [&](const BasicBrain* inBrain) {
		const engine::SceneObject* const root = inBrain->Memory().RootTransform.Get();
		return root != nullptr && (root->Position() - inPosition).SquaredLength() <= inRadius * inRadius;
	});
	return close;
}

std::vector<HumanBrain*> AiAbilityUtils::GetEnemiesInRadius(float inRadius, const HumanMemory& inHumanMemory)
{
	std::vector<HumanBrain*> enemies;
	if (inRadius == 0.0f || !inHumanMemory.RootTransform || !inHumanMemory.HumanBrain)
	{
		return enemies;
	}
	for (BasicBrain* brain :
	     GetAllBrainsInGivenRadius(GetAllBrains(), inHumanMemory.RootTransform->Position(), inRadius))
	{
		auto* const human = dynamic_cast<HumanBrain*>(brain);
		if (human != nullptr && human->Side != inHumanMemory.HumanBrain->Side)
		{
			enemies.push_back(human);
		}
	}
	return enemies;
}

bool AiAbilityUtils::IsLocked(const AbilityHint& inHint, const BasicBrain* inBrainToIgnore)
{
	const AbilityHint::BrainList& brains = inHint.LockedBy();
	return !brains.empty() && (brains.size() > 1 || brains.front().Get() != inBrainToIgnore);
}

AbilityHint* AiAbilityUtils::GetClosestUnlockedHintInGivenRadius(const Hints& inHints, const Vector3& inPosition,
                                                                 float inRadius, const BasicBrain* inBrainToIgnore,
                                                                 AbilityHint::Filter inFits)
{
	AbilityHint* closest = nullptr;
	float closestDistance2 = 0.0f;
	for (const engine::Ref<AbilityHint>& hint : inHints)
	{
		if (!hint || IsLocked(*hint, inBrainToIgnore) || (inFits != nullptr && !inFits(*hint)))
		{
			continue;
		}
		const float distance2 = (hint->Holder().Position() - inPosition).SquaredLength();
		if (distance2 <= inRadius * inRadius && (closest == nullptr || distance2 < closestDistance2))
		{
			closest = hint.Get();
			closestDistance2 = distance2;
		}
	}
	return closest;
}
