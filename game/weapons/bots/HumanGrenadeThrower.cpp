/*
 * Throws a bot's grenade or spit where there is authority: it measures the distance, applies the
 * impulse, derives the damage from the frag grenade's data and activates the object last.
 */
#include "game/weapons/bots/HumanGrenadeThrower.h"

#include "engine/core/EnumNames.h"
#include "engine/core/SceneObject.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/weapons/explosives/GrenadeBullet.h"

using WeaponDefs::WeaponID;

HumanGrenadeThrower::Multipliers HumanGrenadeThrower::GetDamageAndExplosionMultiplier(ObjectType inObjectType)
{
	// Spit keeps a tenth of the damage but adds force 6. Anything else keeps the full damage,
	// without force.
	return inObjectType == ObjectType::BloodSpit ? Multipliers{0.1f, 6.0f} : Multipliers{1.0f, 0.0f};
}

void HumanGrenadeThrower::ThrowAtTarget(GrenadeBullet& outGrenade, const engine::Vector3& inTarget, HumanBrain* inOwner,
                                        ObjectType inObjectType, bool inAddRandomRotation)
{
	if (!NetworkingUtilities::HasAuthority())
	{
		outGrenade.Holder().SetActive(false);
		return;
	}
	outGrenade.DeactivateSafetyLock();
	const engine::SceneObject* root = inOwner != nullptr ? inOwner->Memory().RootTransform.Get() : nullptr;
	// Without an owner or its root, the distance is measured from the grenade itself.
	const engine::Vector3 start = (root != nullptr ? *root : outGrenade.Holder()).Position();
	const float speed = outGrenade.GetSuggestedImpulse(engine::Distance(start, inTarget));
	outGrenade.EnablePhysics(true);
	outGrenade.SetIgnoreCollisionFor(outGrenade.BlockExplosionDuration());
	outGrenade.ApplyImpulse(inTarget, speed, inAddRandomRotation);

	const Multipliers multipliers = GetDamageAndExplosionMultiplier(inObjectType);
	const auto grenade = ItemFactory::Weapons::GetWeaponDescription(WeaponID::FragGrenade);
	const Rarity rarity = PfGameData::GetRarity(std::string(engine::EnumName(WeaponID::FragGrenade)));
	// The cast drops decimals, so a maximum of 90.9 enters as 90. The owner's level and the rarity
	// then decide the damage, with level 1 for a missing owner.
	const float damage = LevelStats::GetWeaponDmg(inOwner != nullptr ? inOwner->Level() : 1,
	                                              static_cast<int>(grenade->m_DamageMax), rarity);
	// Within its own radius.
	outGrenade.SetBulletProperties(
	    {.SecondaryDamage = damage * multipliers.Damage, .SecondaryForce = multipliers.ExplosionForce});
	// The properties above must be in place before this call.
	outGrenade.Activate();
}
