#include "game/characters/health/HitInfo.h"

#include "engine/core/SceneObject.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/HumanData.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/weapons/bullets/Bullet.h"

namespace
{

engine::SceneObject* RootOf(const BasicBrain* inBrain)
{
	return inBrain != nullptr ? inBrain->Memory().RootTransform.Get() : nullptr;
}

// Trip mines have the level of their owner's ability.
int TripMineLevel(const BasicBrain* inOwner)
{
	const engine::SceneObject* root = RootOf(inOwner);
	const HumanData* data = root != nullptr ? root->GetComponent<HumanData>() : nullptr;
	return data != nullptr ? data->InventoryItemLevels()[static_cast<int>(ClassBuild::LevelIndices::Ability)] : 0;
}

int LevelOf(const Bullet& inBullet)
{
	const BasicBrain* owner = inBullet.OwnerBrain();
	return inBullet.WeaponLevel() != 0 || owner == nullptr ? inBullet.WeaponLevel() : owner->Level();
}

engine::SceneObject* SourceOf(const Bullet& inBullet)
{
	const bool isTurret = inBullet.WeaponID() == WeaponDefs::WeaponID::SentryGun;
	return isTurret ? inBullet.ShootTransform() : RootOf(inBullet.OwnerBrain());
}

} // namespace

HitInfo::HitInfo(BasicBrain* inSourceBrain, engine::SceneObject* inSource, const engine::Vector3& inPosition,
                 const engine::Vector3& inDirection, const engine::Vector3& inNormal, WeaponDefs::WeaponID inWeapon)
    : HitInfoTemplate(inSourceBrain, inSource, inPosition, inDirection, inNormal), m_WeaponID(inWeapon),
      WeaponLevel(inWeapon == WeaponDefs::WeaponID::Tripmine ? TripMineLevel(inSourceBrain) : 0)
{
}

HitInfo::HitInfo(const Bullet& inBullet, engine::SceneObject* inSource, const engine::Vector3& inPosition,
                 const engine::Vector3& inDirection, const engine::Vector3& inNormal)
    : HitInfoTemplate(inBullet.OwnerBrain(), inSource, inPosition, inDirection, inNormal),
      m_WeaponID(inBullet.WeaponID()), WeaponLevel(LevelOf(inBullet))
{
}

HitInfo::HitInfo(const Bullet& inBullet, const engine::Vector3& inDirection, const DestructionDefs::RaycastHit& inHit)
    : HitInfo(inBullet, SourceOf(inBullet), inHit.point, inDirection, inHit.normal)
{
}
