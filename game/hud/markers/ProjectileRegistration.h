#pragma once

#include "engine/core/Component.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"

class GrenadeBullet;
class ThrowingKnifeBullet;
struct KnifeHitInfo;

// Components of grenades and throwing knives that show a grenade indicator while the projectile is dangerous.

class GrenadeRegistrationHUD final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void OnExplosion();

	WeaponDefs::WeaponID m_WeaponID = WeaponDefs::WeaponID::FragGrenade;
	engine::Ref<GrenadeBullet> m_GrenadeBullet;
};

class KnifeRegistrationHUD final : public engine::Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	// A knife that sticks somewhere is harmless.
	void OnKnifeHit(const KnifeHitInfo&) { OnRenderersDeactivated(); }
	void OnRenderersDeactivated();
	void OnOwnerChanged();

	engine::Ref<ThrowingKnifeBullet> m_ThrowingKnifeBullet;
};
