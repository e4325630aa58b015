#include "game/abilities/deployables/AbilityTripMine.h"

#include "engine/core/ComponentType.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/characters/records/PlayerGameData.h"

namespace
{
const engine::Registration<AbilityTripMine> TRIP_MINE_ABILITY("AbilityTripMine");
} // namespace

void AbilityTripMine::SetupAbilityValues(const AbilityCustomData& inData)
{
	AbilityProjectile::SetupAbilityValues(inData);
	m_Lifetime = m_Duration;
	m_Duration = 0.0f;
}

void AbilityTripMine::HandleEnabled()
{
	AbilityProjectile::HandleEnabled();
	m_HandItem.Begin(Selector());
}

engine::Task AbilityTripMine::GetMainAbilityTask(engine::Ref<engine::SceneObject> inHand, int)
{
	co_await m_HandItem.SwitchToItem();
	co_await engine::Seconds(WaitBeforeDuration);
	DoSpecialEffect(inHand.Get());
	ReportNoise();
	co_await m_HandItem.SwitchToRegular(WaitAfterAbility);
}

void AbilityTripMine::SetupProjectile(ProjectileBase& outProjectile)
{
	AbilityProjectile::SetupProjectile(outProjectile);
	// `m_Amount` is the hearing range of the alarm in metres.
	static_cast<TripMineProjectile&>(outProjectile).SetFeatures(m_Damage, m_Range, m_Amount);
}

void AbilityTripMine::SetupProjectilePositionAndRotation(engine::SceneObject& outProjectile, const engine::SceneObject*)
{
	outProjectile.SetPose(TripMineProjectile::PlaceBelow(PlayerGameData()->HumanTransform()->Position()), {});
}
