/*
 * Launches a grenade at a target on the peer with authority, then gives it damage and activates
 * it. The distance to the target sets the impulse, and the object type scales the damage and the
 * explosion force.
 */
#include "game/weapons/bots/GrenadeThrow.h"

#include "engine/core/EnumNames.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/weapons/explosives/GrenadeBullet.h"

using engine::SceneObject;
using WeaponDefs::WeaponID;

namespace
{
// Factor on the impulse of a bot in ragdoll: a suggested 12 becomes 1.2, so the grenade lands far
// short of the target.
constexpr float THROW_WHILE_LYING = 0.1f;
} // namespace

GrenadeThrow::Multipliers GrenadeThrow::GetDamageAndExplosionMultiplier(ObjectType inObjectType)
{
	return inObjectType == ObjectType::BloodSpit ? Multipliers{0.1f, 6.0f} : Multipliers{1.0f, 0.0f};
}

void GrenadeThrow::ThrowAtTarget(GrenadeBullet& outGrenade, const engine::Vector3& inTarget, HumanBrain* inOwner,
                                 ObjectType inObjectType, bool inAddRandomRotation)
{
	if (!NetworkingUtilities::HasAuthority())
	{
		outGrenade.Holder().SetActive(false);
		return;
	}
	outGrenade.DeactivateSafetyLock();
	// The root only serves to measure the distance. The grenade itself isn't moved there.
	const SceneObject* root = inOwner != nullptr ? inOwner->Memory().RootTransform.Get() : nullptr;
	const engine::Vector3 start = (root != nullptr ? *root : outGrenade.Holder()).Position();
	const bool isLying = inOwner != nullptr && inOwner->HumanMemory().Status.IsInRagdoll;
	const float speed =
	    outGrenade.GetSuggestedImpulse(engine::Distance(start, inTarget)) * (isLying ? THROW_WHILE_LYING : 1.0f);
	outGrenade.EnablePhysics(true);
	outGrenade.SetIgnoreCollisionFor(outGrenade.BlockExplosionDuration());
	outGrenade.ApplyImpulse(inTarget, speed, inAddRandomRotation);

	const Multipliers multipliers = GetDamageAndExplosionMultiplier(inObjectType);
	const auto grenade = ItemFactory::Weapons::GetWeaponDescription(WeaponID::FragGrenade);
	const Rarity rarity = PfGameData::GetRarity(std::string(engine::EnumName(WeaponID::FragGrenade)));
	// Spit is also based on the frag grenade's damage: if this gives 80, spit deals 8 with force
	// 6, and a grenade 80 with force 0. Without an owner, level 1 counts.
	const float damage = LevelStats::GetWeaponDmg(inOwner != nullptr ? inOwner->Level() : 1,
	                                              static_cast<int>(grenade->m_DamageMax), rarity);
	// Without falloff distances, the grenade's own radius applies.
	outGrenade.SetBulletProperties(
	    {.SecondaryDamage = damage * multipliers.Damage, .SecondaryForce = multipliers.ExplosionForce});
	// Comes last, so that the grenade already has its damage when it becomes active.
	outGrenade.Activate();
}
