#pragma once

#include "engine/core/Event.h"
#include "game/defs/weapons/WeaponDefs.h"

namespace engine
{
class SceneObject;
}

// Interface of the components that equip a character. Reports its mask and its weapons.
class IMaskLoader
{
public:
	virtual ~IMaskLoader() = default;

	engine::Event<engine::SceneObject&> OnMaskLoaded;
	engine::Event<engine::SceneObject&, WeaponDefs::WeaponID> OnWeaponLoaded;

	// Called when the mask is on and the hands are free for the weapon.
	virtual void TakeMainWeapon() {}
};
