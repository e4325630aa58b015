/*
 * Maps a weapon to its animator category, with a logged fallback when the lookup finds none.
 */
#include "game/defs/characters/PlayerAnimationDefs.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/defs/weapons/WeaponID.h"

WeaponDefs::WeaponTypeCategory PlayerAnimationDefs::GetAimCategory(WeaponDefs::WeaponID inWeapon)
{
	const std::optional<WeaponDefs::WeaponTypeCategory> category = WeaponDefs::FindWeaponTypeCategory(inWeapon);
	if (!category)
	{
		engine::Log::Error("Invalid WeaponID: " + std::string(engine::EnumName(inWeapon)));
	}
	// An unknown weapon continues as `None`, so callers needn't handle an empty optional.
	return category.value_or(WeaponDefs::WeaponTypeCategory::None);
}
