#pragma once

#include "game/ai/nodes/abilities/AbilityHint.h"

class HumanBrain;
class HumanMemory;

// Searches for characters and hints nearby, for ability nodes.
namespace AiAbilityUtils
{

using Hints = std::vector<engine::Ref<AbilityHint>>;

std::vector<BasicBrain*> GetAllBrains();
std::vector<BasicBrain*> GetAllBrainsInGivenRadius(const std::vector<BasicBrain*>& inBrains,
                                                   const engine::Vector3& inPosition, float inRadius);
// Humans of another side, including dead ones.
std::vector<HumanBrain*> GetEnemiesInRadius(float inRadius, const HumanMemory& inHumanMemory);

bool IsLocked(const AbilityHint& inHint, const BasicBrain* inBrainToIgnore);
AbilityHint* GetClosestUnlockedHintInGivenRadius(const Hints& inHints, const engine::Vector3& inPosition,
                                                 float inRadius, const BasicBrain* inBrainToIgnore,
                                                 AbilityHint::Filter inFits = nullptr);

} // namespace AiAbilityUtils
