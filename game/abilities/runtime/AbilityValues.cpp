#include "game/abilities/runtime/AbilityValues.h"

#include "engine/core/EnumNames.h"
#include "game/backend/title/PfGameData.h"
#include "game/backend/title/TitleRecords.h"
#include "game/defs/items/LevelStats.h"

void AbilityValues::Take(const AbilityCustomData& inData)
{
	m_Duration = static_cast<float>(inData.Duration);
	m_RechargeTime = static_cast<float>(inData.Cooldown);
	m_Range = static_cast<float>(inData.Range);
	m_Damage = static_cast<float>(inData.Damage);
	m_Amount = static_cast<float>(inData.Amount);
}

const AbilityCustomData* AbilityValues::Find(AbilityType inType)
{
	return PfGameData::AbilityCustomData.Find(std::string(engine::EnumName(inType)));
}

float AbilityValues::ScaleByLevel(int inFigure, const AbilityCustomData& inData, int inLevel, AbilityType inRarityOf)
{
	const Rarity rarity = PfGameData::GetRarity(std::string(engine::EnumName(inRarityOf)));
	return LevelStats::GetAbilityStat(inLevel, static_cast<float>(inFigure), inData.LevelUpgradeMultiplier, rarity);
}
