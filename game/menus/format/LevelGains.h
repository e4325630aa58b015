#pragma once

#include "game/backend/title/TitleRecords.h"

// Stat gains of the next level.
namespace NewMenus::Utils
{

float WeaponDamgDiff(const WeaponCustomData& inWeapon, int inLevel, Rarity inRarity);
float WeaponDpsDiff(const WeaponCustomData& inWeapon, int inLevel, Rarity inRarity);
float ArmorDiff(const ArmorCustomData& inArmor, int inLevel, Rarity inRarity);
float AbilityAmountDiff(const AbilityCustomData& inAbility, int inLevel, Rarity inRarity);
float AbilityDamageDiff(const AbilityCustomData& inAbility, int inLevel, Rarity inRarity);
float AbilityDurationDiff(const AbilityCustomData& inAbility, int inLevel, Rarity inRarity);
int HealthDiff(const BaseCharData& inCharacter, int inLevel, Rarity inRarity);
float PrefWeaponDiff(const BaseCharData& inCharacter, int inLevel, Rarity inRarity);
int AbilityDiff(float inIncrement, int inLevel);

} // namespace NewMenus::Utils
