/*
 * Copies an ability's numbers from the backend data, then scales the one that grows with level and
 * rarity. A table tells which member that is and how to round it; types without a row keep the
 * copied numbers.
 */
#include "game/abilities/runtime/AbilityValues.h"

#include "engine/core/EnumNames.h"
#include "game/backend/title/PfGameData.h"
#include "game/backend/title/TitleRecords.h"
#include "game/defs/items/LevelStats.h"

#include <algorithm>
#include <cmath>

namespace
{

// One row per growing ability. The pointer to member lets the same code scale a different value
// for each of them.
struct GrowingValue
{
	AbilityType Ability;
	float AbilityValues::*Value;
	float (*Round)(float) = nullptr;
};

constexpr GrowingValue GROWING[] = {
    {AbilityType::HealSelf, &AbilityValues::m_Amount, &truncf},
    {AbilityType::Bulldozer, &AbilityValues::m_Amount, &truncf},
    {AbilityType::Gravebreaker, &AbilityValues::m_Amount, &truncf},
    {AbilityType::AmmoDrop, &AbilityValues::m_Amount, &roundf}, // whole percents, as on the item's page
    {AbilityType::Jammer, &AbilityValues::m_Duration},
    {AbilityType::SentryGun, &AbilityValues::m_Damage},
    {AbilityType::TripMine, &AbilityValues::m_Damage},
};

} // namespace

void AbilityValues::Take(const AbilityCustomData& inData, AbilityType inType, int inLevel)
{
	m_Duration = static_cast<float>(inData.Duration);
	m_RechargeTime = static_cast<float>(inData.Cooldown);
	m_Range = static_cast<float>(inData.Range);
	m_Damage = static_cast<float>(inData.Damage);
	m_Amount = static_cast<float>(inData.Amount);
	const auto* const growing = std::ranges::find(GROWING, inType, &GrowingValue::Ability);
	if (growing != std::end(GROWING))
	{
		float& value = this->*growing->Value;
		const Rarity rarity = PfGameData::GetRarity(std::string(engine::EnumName(inType)));
		// The base was copied afresh above, so calling Take again does not scale an already scaled
		// value.
		value = LevelStats::GetAbilityStat(inLevel, value, inData.LevelUpgradeMultiplier, rarity);
		// A result of 57.6 becomes 57 for HealSelf and 58 for AmmoDrop, and stays 57.6 for
		// SentryGun, which has no rounding.
		value = growing->Round != nullptr ? growing->Round(value) : value;
	}
}

const AbilityCustomData* AbilityValues::Find(AbilityType inType)
{
	return PfGameData::AbilityCustomData.Find(std::string(engine::EnumName(inType)));
}
