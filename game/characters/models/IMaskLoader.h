#pragma once

#include "engine/core/Event.h"
#include "game/defs/weapons/WeaponDefs.h"

namespace engine
{
class SceneObject;
}

// Whoever dresses a character tells of the mask on its head and of the weapons in its hands.
class IMaskLoader
{
public:
	virtual ~IMaskLoader() = default;

	engine::Event<engine::SceneObject&> OnMaskLoaded;
	engine::Event<engine::SceneObject&, WeaponDefs::WeaponID> OnWeaponLoaded;

	// The mask is on, and the hands are free for the weapon.
	virtual void TakeMainWeapon() {}
};
