#pragma once

#include "engine/core/Component.h"
#include "game/defs/weapons/WeaponDefs.h"

class BasicBrain;

// A shot on its way.
class Bullet : public engine::Component
{
public:
	// Without one the shot harms nothing.
	BasicBrain* OwnerBrain() const { return m_OwnerBrain.Get(); }
	void SetOwnerBrain(engine::Ref<BasicBrain> inBrain) { m_OwnerBrain = std::move(inBrain); }
	WeaponDefs::WeaponID WeaponID() const { return m_WeaponID; }
	void SetWeaponID(WeaponDefs::WeaponID inWeapon) { m_WeaponID = inWeapon; }
	// 0: the owner's own level counts.
	int WeaponLevel() const { return m_WeaponLevel; }
	void SetWeaponLevel(int inLevel) { m_WeaponLevel = inLevel; }
	// The muzzle.
	engine::SceneObject* ShootTransform() const { return m_ShootTransform.Get(); }
	void SetShootTransform(engine::Ref<engine::SceneObject> inMuzzle) { m_ShootTransform = std::move(inMuzzle); }

private:
	engine::Ref<BasicBrain> m_OwnerBrain;
	engine::Ref<engine::SceneObject> m_ShootTransform;
	WeaponDefs::WeaponID m_WeaponID = WeaponDefs::WeaponID::Error;
	int m_WeaponLevel = 0;
};
