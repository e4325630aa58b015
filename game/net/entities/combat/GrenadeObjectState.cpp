#include "game/net/entities/combat/GrenadeObjectState.h"

#include "engine/core/ComponentType.h"
#include "engine/net/NetEntity.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/net/schema/tokens/ProjectileStateToken.h"
#include "game/player/shooters/ThrowingShooters.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/weapons/explosives/GrenadeBullet.h"

namespace
{

const engine::Registration<GrenadeObjectState> GRENADE_STATE_REGISTRATION("GrenadeObjectState");

constexpr float FARTHEST_GRENADE_DRIFT = 4.0f;
constexpr float GRENADE_RANGE = 500.0f;

} // namespace

GrenadeBullet& GrenadeObjectState::Grenade() const
{
	return static_cast<GrenadeBullet&>(*m_Bullet);
}

void GrenadeObjectState::RegisterEvents()
{
	ProjectileStateBase::RegisterEvents();
	Grenade().OnExplosion.Add(this, &GrenadeObjectState::HandleExplosion);
}

void GrenadeObjectState::HandleExplosion()
{
	if (Entity().IsOwner())
	{
		State()->SetHit(true);
	}
}

engine::TokenHandle GrenadeObjectState::GetProjectileStateToken() const
{
	return NetworkingUtilities::IsServer() ? MakeToken(Grenade().Velocity()) : nullptr;
}

void GrenadeObjectState::Attached()
{
	ProjectileStateBase::Attached();
	const auto* token = dynamic_cast<const GrenadeProjectileStateToken*>(Entity().AttachToken().get());
	if (m_IsOwner || token == nullptr)
	{
		return;
	}
	GrenadeBullet& grenade = Grenade();
	grenade.DeactivateSafetyLock();
	grenade.SetWeaponID(token->BulletWeaponID);
	const auto description = ItemFactory::Weapons::GetWeaponDescription(token->BulletWeaponID);
	grenade.SetBulletProperties({.Speed = State()->Speed(),
	                             .MaxDistance = GRENADE_RANGE,
	                             .FalloffDistanceMin = description->m_FalloffMin,
	                             .FalloffDistanceMax = description->m_FalloffMax,
	                             .SecondaryDamage = token->RelativeDamage});
	grenade.SetVelocity(token->Velocity);
	TakePhysics(*token);
	if (token->Owner.Get() != nullptr && token->Owner.Get()->HasControl())
	{
		StartTask(HideUntilHandOpens());
	}
}

engine::Task GrenadeObjectState::HideUntilHandOpens()
{
	const auto isInHand = [] {
		const PlayerGameData* player = PlayerGameData::CurrentClient();
		const WeaponSelector* hands = player != nullptr ? player->WeaponSelector() : nullptr;
		const WeaponController* held = hands != nullptr ? hands->GetCurrentWeaponController() : nullptr;
		const auto* thrower = held != nullptr ? held->GetComponent<ThrowableShooter>() : nullptr;
		return thrower != nullptr && !hands->IsDead() && thrower->IsInHand();
	};
	while (isInHand())
	{
		Grenade().EnableRenderer(false);
		co_await engine::NextFrame();
	}
	Grenade().EnableRenderer(true);
}

void GrenadeObjectState::OnPositionChanged_NonOwner()
{
	ProjectileStateBase::OnPositionChanged_NonOwner();
	FollowVelocity();
}

void GrenadeObjectState::OnHitChanged_NonOwner()
{
	ProjectileStateBase::OnHitChanged_NonOwner();
	if (State()->Hit())
	{
		Grenade().Explode(Holder().Position(), true);
	}
}

void GrenadeObjectState::SetPosition()
{
	if (IsOffBy(FARTHEST_GRENADE_DRIFT))
	{
		Holder().SetPose(State()->Position(), State()->Rotation());
	}
}
