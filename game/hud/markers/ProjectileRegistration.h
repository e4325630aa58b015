#pragma once

#include "engine/core/Component.h"
#include "game/defs/weapons/WeaponDefs.h"

class GrenadeBullet;
class ThrowingKnifeBullet;
struct KnifeHitInfo;

// They stand on projectiles and have the player warned of them while they are dangerous.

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
	// Where it sticks, it hurts nobody any more.
	void OnKnifeHit(const KnifeHitInfo&) { OnRenderersDeactivated(); }
	void OnRenderersDeactivated();
	void OnOwnerChanged();

	engine::Ref<ThrowingKnifeBullet> m_ThrowingKnifeBullet;
};
