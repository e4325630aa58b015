#include "game/hud/markers/ProjectileRegistration.h"

#include "engine/core/Fields.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/hud/markers/IndicatorManagerHUD.h"
#include "game/weapons/bullets/ThrowingKnifeBullet.h"
#include "game/weapons/explosives/GrenadeBullet.h"

namespace
{

const engine::Registration<GrenadeRegistrationHUD> GRENADE_REGISTRATION_HUD_REGISTRATION("GrenadeRegistrationHUD");
const engine::Registration<KnifeRegistrationHUD> KNIFE_REGISTRATION_HUD_REGISTRATION("KnifeRegistrationHUD");

constexpr float KNIFE_RADIUS = 20.0f;

void CreateIndicator(engine::SceneObject& inProjectile, float inRadius, WeaponDefs::WeaponID inWeapon)
{
	if (IndicatorManagerHUD* indicators = IndicatorManagerHUD::Instance())
	{
		indicators->CreateGrenadeIndicator(inProjectile, inRadius, inWeapon);
	}
}

void DestroyIndicator(const engine::SceneObject& inProjectile)
{
	if (IndicatorManagerHUD* indicators = IndicatorManagerHUD::Instance())
	{
		indicators->DestroyIndicator(inProjectile);
	}
}

} // namespace

// --- Grenades ---

void GrenadeRegistrationHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_WeaponID", &GrenadeRegistrationHUD::m_WeaponID);
}

void GrenadeRegistrationHUD::HandleEnabled()
{
	if (!m_GrenadeBullet)
	{
		m_GrenadeBullet = GetComponent<GrenadeBullet>();
	}
	Listen(m_GrenadeBullet->OnExplosion, &GrenadeRegistrationHUD::OnExplosion);
	CreateIndicator(Holder(), m_GrenadeBullet->Radius(), m_WeaponID);
}

void GrenadeRegistrationHUD::HandleDisabled()
{
	DestroyIndicator(Holder());
}

void GrenadeRegistrationHUD::OnExplosion()
{
	DestroyIndicator(Holder());
}

// --- Knives ---

void KnifeRegistrationHUD::HandleEnabled()
{
	if (!m_ThrowingKnifeBullet)
	{
		m_ThrowingKnifeBullet = GetComponent<ThrowingKnifeBullet>();
	}
	Listen(m_ThrowingKnifeBullet->OnKnifeHit, &KnifeRegistrationHUD::OnKnifeHit);
	Listen(m_ThrowingKnifeBullet->OnRenderersDeactivated, &KnifeRegistrationHUD::OnRenderersDeactivated);
	Listen(m_ThrowingKnifeBullet->OnOwnerChanged, &KnifeRegistrationHUD::OnOwnerChanged);
	CreateIndicator(Holder(), KNIFE_RADIUS, WeaponDefs::WeaponID::ThrowingKnife);
}

void KnifeRegistrationHUD::HandleDisabled()
{
	DestroyIndicator(Holder());
}

void KnifeRegistrationHUD::OnRenderersDeactivated()
{
	DestroyIndicator(Holder());
}

// The player's own knives and those of teammates are harmless to them.
void KnifeRegistrationHUD::OnOwnerChanged()
{
	const BasicBrain* owner = m_ThrowingKnifeBullet->OwnerBrain();
	const PlayerGameData* player = PlayerGameData::CurrentClient();
	const HumanStatus* status = player != nullptr ? player->HumanState() : nullptr;
	if (owner != nullptr && status != nullptr && Bullet::IsFriendlyFire(*owner, *status))
	{
		DestroyIndicator(Holder());
	}
}
