#include "game/menus/format/LevelGains.h"

#include <algorithm>
#include <cmath>

namespace NewMenus::Utils
{

float WeaponDamgDiff(const WeaponCustomData& inWeapon, int inLevel, Rarity inRarity)
{
	return inWeapon.DamageLvlFull(inLevel + 1, inRarity) - inWeapon.DamageLvlFull(inLevel, inRarity);
}

float WeaponDpsDiff(const WeaponCustomData& inWeapon, int inLevel, Rarity inRarity)
{
	const float shots = std::min(static_cast<float>(inWeapon.Magazine), static_cast<float>(inWeapon.RPM) / 60.0f);
	return shots * WeaponDamgDiff(inWeapon, inLevel, inRarity);
}

float ArmorDiff(const ArmorCustomData& inArmor, int inLevel, Rarity inRarity)
{
	return inArmor.ArmourLvl(inLevel + 1, inRarity) - inArmor.ArmourLvl(inLevel, inRarity);
}

float AbilityAmountDiff(const AbilityCustomData& inAbility, int inLevel, Rarity inRarity)
{
	return inAbility.AmountLvl(inLevel + 1, inRarity) - inAbility.AmountLvl(inLevel, inRarity);
}

float AbilityDamageDiff(const AbilityCustomData& inAbility, int inLevel, Rarity inRarity)
{
	return inAbility.DamageLvl(inLevel + 1, inRarity) - inAbility.DamageLvl(inLevel, inRarity);
}

float AbilityDurationDiff(const AbilityCustomData& inAbility, int inLevel, Rarity inRarity)
{
	return inAbility.DurationLvl(inLevel + 1, inRarity) - inAbility.DurationLvl(inLevel, inRarity);
}

int HealthDiff(const BaseCharData& inCharacter, int inLevel, Rarity inRarity)
{
	return static_cast<int>(inCharacter.HpLvl(inLevel + 1, inRarity)) -
	       static_cast<int>(inCharacter.HpLvl(inLevel, inRarity));
}

float PrefWeaponDiff(const BaseCharData& inCharacter, int inLevel, Rarity inRarity)
{
	return inCharacter.WeaponStatLvl(inLevel + 1, inRarity) - inCharacter.WeaponStatLvl(inLevel, inRarity);
}

int AbilityDiff(float inIncrement, int inLevel)
{
	return static_cast<int>(std::floor(static_cast<float>(inLevel + 1) * inIncrement)) -
	       static_cast<int>(std::floor(static_cast<float>(inLevel) * inIncrement));
}

} // namespace NewMenus::Utils
