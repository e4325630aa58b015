#include "game/abilities/deployables/AbilitySentryGun.h"

#include "engine/core/ComponentType.h"
#include "engine/render/Camera.h"
#include "game/abilities/deployables/SentryGunProjectile.h"
#include "game/characters/records/PlayerGameData.h"

namespace
{
const engine::Registration<AbilitySentryGun> SENTRY_GUN_ABILITY("AbilitySentryGun");
} // namespace

void AbilitySentryGun::SetupAbilityValues(const AbilityCustomData& inData)
{
	AbilityProjectile::SetupAbilityValues(inData);
	m_Lifetime = m_Duration;
	m_Duration = 0.0f;
}

void AbilitySentryGun::SetupProjectile(ProjectileBase& outProjectile)
{
	AbilityProjectile::SetupProjectile(outProjectile);
	static_cast<SentryGunProjectile&>(outProjectile).SetFeatures(m_Damage, ItemLevel());
}

void AbilitySentryGun::SetupProjectilePositionAndRotation(engine::SceneObject& outProjectile,
                                                          const engine::SceneObject* inHand)
{
	const engine::SceneObject& camera = PlayerGameData()->SceneCamera()->Holder();
	const engine::Vector3 ahead = PlayerGameData()->HumanTransform()->Forward();
	const engine::Vector3 hand = ProjectileBase::CheckProjectileCollision(LaunchPosition(inHand), camera);
	outProjectile.SetPose(SentryGunProjectile::PlaceAhead(hand, ahead), engine::Quaternion::LookRotation(ahead));
}
