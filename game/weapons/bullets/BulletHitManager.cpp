/*
 * Passes bullet hits on to the listeners of `OnBulletHit`, with the weapon and whether the head
 * was hit.
 */
#include "game/weapons/bullets/BulletHitManager.h"

#include "engine/core/ComponentType.h"
#include "game/characters/health/BodyPartStatus.h"
#include "game/characters/health/HitInfo.h"
#include "game/core/scene/Physics.h"

namespace
{
const engine::Registration<BulletHitManager> HIT_MANAGER_REGISTRATION("BulletHitManager");
} // namespace

void BulletHitManager::FireBulletHit(const ObjectStatus& inStatus, const HitInfo& inHit)
{
	const auto* part = dynamic_cast<const BodyPartStatus*>(&inStatus);
	const BodyPartStatus* root = part != nullptr ? part->RootBodyPartStatus() : nullptr;
	// Shields and bodies that are already dead raise no event. Targets that aren't body parts have
	// no root status and are still reported.
	if (inStatus.Holder().Layer() == Physics::Shield || (root != nullptr && root->IsDeath()))
	{
		return;
	}
	OnBulletHit(inHit.m_WeaponID, part != nullptr && part->BoneType() == engine::BodyBone::Head);
}
