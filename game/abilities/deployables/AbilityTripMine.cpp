#include "game/abilities/deployables/AbilityTripMine.h"

#include "engine/core/ComponentType.h"
#include "game/abilities/deployables/TripMineProjectile.h"
#include "game/characters/health/PlayerStatus.h"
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

void AbilityTripMine::HandleDisabled()
{
	AbilityProjectile::HandleDisabled();
	m_HandItem.End();
}

engine::Task AbilityTripMine::GetMainAbilityTask(engine::Ref<engine::SceneObject> inHand, int)
{
	co_await m_HandItem.SwitchToItem();
	co_await engine::Seconds(WaitBeforeDuration);
	const PlayerStatus* status = OwnStatus();
	if (status != nullptr && !status->IsDeath())
	{
		DoSpecialEffect(inHand.Get());
		ReportNoise();
	}
	co_await m_HandItem.SwitchToRegular(OwnStatus(), WaitAfterAbility);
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
