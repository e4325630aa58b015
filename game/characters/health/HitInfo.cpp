#include "game/characters/health/HitInfo.h"

#include "engine/core/SceneObject.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/HumanData.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/weapons/WeaponID.h"

namespace
{

// Trip mines have the level of their owner's ability.
int TripMineLevel(const BasicBrain* inOwner)
{
	const engine::SceneObject* root = inOwner != nullptr ? inOwner->Memory().RootTransform.Get() : nullptr;
	const HumanData* data = root != nullptr ? root->GetComponent<HumanData>() : nullptr;
	return data != nullptr ? data->InventoryItemLevels()[static_cast<int>(ClassBuild::LevelIndices::Ability)] : 0;
}

} // namespace

HitInfo::HitInfo(BasicBrain* inSourceBrain, engine::SceneObject* inSource, const engine::Vector3& inPosition,
                 const engine::Vector3& inDirection, const engine::Vector3& inNormal, WeaponDefs::WeaponID inWeapon)
    : HitInfoTemplate(inSourceBrain, inSource, inPosition, inDirection, inNormal), m_WeaponID(inWeapon),
      WeaponLevel(inWeapon == WeaponDefs::WeaponID::Tripmine ? TripMineLevel(inSourceBrain) : 0)
{
}
