#pragma once

#include "engine/core/Component.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/weapons/WeaponDefs.h"

// Weapon icon of a kill feed entry: one per weapon class, and one per throwable and ability.
class LogWeaponsHUD final : public engine::Component
{
public:
	void SetWeaponIcon(WeaponDefs::WeaponID inWeapon);
	// Shows no icon, and discards one that is still loading.
	void Reset();

	static void Describe(engine::TypeDescription& outType);
	void HandleDisabled() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

private:
	void SetNone();
	void SetIcon(const engine::Ref<engine::SceneObject>& inIcon);
	engine::Task SetGrenade(WeaponDefs::WeaponID inWeapon, int inTaskID);
	engine::Task SetAbility(WeaponDefs::WeaponID inWeapon, int inTaskID);

	engine::Ref<engine::SceneObject> m_Pistol;
	engine::Ref<engine::SceneObject> m_SMG;
	engine::Ref<engine::SceneObject> m_Rifle;
	engine::Ref<engine::SceneObject> m_SniperRifle;
	engine::Ref<engine::SceneObject> m_Shotgun;
	engine::Ref<engine::Image> m_Grenade;
	engine::Ref<engine::Image> m_Ability;

	SpriteLoader::RequestHolder m_RequestHolder;
	int m_TaskID = 0; // latest request; icons of older ones are discarded
};
