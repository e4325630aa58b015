#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/weapons/bots/GrenadeThrow.h"

#include <memory>

class Bullet;
class GrenadeBullet;
class HumanBrain;
class ThrowingKnifeBullet;
template <class T>
class SceneObjectPool;

// Throws a bot's grenade or knife when the throwing animation releases it.
class ObjectThrower3PV final : public engine::Component
{
public:
	// Called by the code that sets up the bot.
	void SetThrowable(WeaponDefs::WeaponID inThrowable, int inItemLevel);
	WeaponDefs::WeaponID ThrowableId() const { return m_ThrowableId; }
	// Whether bots handle the throwable as a grenade: all but the throwing knife.
	static bool IsGrenade(WeaponDefs::WeaponID inThrowable);
	bool HasGrenade() const { return IsGrenade(m_ThrowableId); }
	// Factors for an object's own damage and explosion force. Throws a `std::out_of_range` for an unknown type.
	static GrenadeThrow::Multipliers GetDamageAndExplosionMultiplier(GrenadeThrow::ObjectType inObjectType);

	// Throws at the enemy that the squad has assigned to the bot, at most once in 5 seconds.
	void Launch();

	static void Describe(engine::TypeDescription& outType);
	void HandleDestroyed() override;

private:
	void CreatePool();
	const engine::Template& Projectile() const;
	void ThrowGrenade(GrenadeBullet& outGrenade, const engine::Vector3& inTarget) const;
	void ThrowKnife(ThrowingKnifeBullet& outKnife, const engine::Vector3& inTarget) const;
	// Distance from the thrower's feet.
	float DistanceTo(const engine::Vector3& inTarget) const;
	float SpeedFactor() const;

	engine::Template m_FragGrenadeBullet;
	engine::Template m_FlashGrenadeBullet;
	engine::Template m_KnifeBullet;

	std::shared_ptr<SceneObjectPool<Bullet>> m_BulletPool;
	engine::Ref<HumanBrain> m_CachedHumanBrain;
	WeaponDefs::WeaponID m_ThrowableId = WeaponDefs::WeaponID::FragGrenade;
	int m_ItemLevel = 0;
	double m_NextThrow = 0.0; // game time
};
