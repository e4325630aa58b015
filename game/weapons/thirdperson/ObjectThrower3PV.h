#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/weapons/bots/HumanGrenadeThrower.h"

#include <memory>

class Bullet;
class GrenadeBullet;
class HumanBrain;
class ThrowingKnifeBullet;
template <class T>
class SceneObjectPool;

// Lets a bot throw what it carries, when the clip of its throw lets go.
class ObjectThrower3PV final : public engine::Component
{
public:
	// Whoever builds the bot says what it carries.
	void SetThrowable(WeaponDefs::WeaponID inThrowable, int inItemLevel);
	WeaponDefs::WeaponID ThrowableId() const { return m_ThrowableId; }
	bool HasGrenade() const;
	// What this thrower makes of an object's own damage and blast. Throws `std::out_of_range` for one that it does not
	// know.
	static HumanGrenadeThrower::Multipliers
	GetDamageAndExplosionMultiplier(HumanGrenadeThrower::ObjectType inObjectType);

	// At the enemy that its squad has given it, once in 5 seconds at most.
	void Launch();

	static void Describe(engine::TypeDescription& outType);
	void HandleDestroyed() override;

private:
	void CreatePool();
	const engine::Template& Projectile() const;
	void ThrowGrenade(GrenadeBullet& outGrenade, const engine::Vector3& inTarget) const;
	void ThrowKnife(ThrowingKnifeBullet& outKnife, const engine::Vector3& inTarget) const;
	// From the thrower's feet.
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
