#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/net/EntityRef.h"
#include "engine/net/ProtocolToken.h"
#include "game/defs/weapons/WeaponDefs.h"

// Owner and damage of a projectile. Parts that it doesn't contain are not sent.
struct ProjectileStateToken : engine::ProtocolToken
{
	ProjectileStateToken() = default;
	ProjectileStateToken(const engine::EntityRef& inOwner, float inRelativeDamage, float inRelativeForce)
	    : RelativeDamage(inRelativeDamage), RelativeForce(inRelativeForce), Owner(inOwner), ContainsDamage(true),
	      ContainsForce(true), ContainsOwner(true)
	{
	}

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;

	float RelativeDamage = 0.0f;
	float RelativeForce = 0.0f;
	engine::EntityRef Owner;
	bool ContainsDamage = false;
	bool ContainsForce = false;
	bool ContainsOwner = false;
};

// Spawn token of grenades and throwing knives. Also contains the pose and velocity of the throw.
struct GrenadeProjectileStateToken final : ProjectileStateToken
{
	GrenadeProjectileStateToken() = default;
	GrenadeProjectileStateToken(const engine::EntityRef& inOwner, float inRelativeDamage, float inRelativeForce,
	                            const engine::Vector3& inPosition, const engine::Quaternion& inRotation,
	                            const engine::Vector3& inVelocity, WeaponDefs::WeaponID inBulletWeaponID)
	    : ProjectileStateToken(inOwner, inRelativeDamage, inRelativeForce), Position(inPosition), Rotation(inRotation),
	      Velocity(inVelocity), BulletWeaponID(inBulletWeaponID)
	{
	}

	void Read(engine::BitReader& inPacket) override;
	void Write(engine::BitWriter& outPacket) const override;

	engine::Vector3 Position;
	engine::Quaternion Rotation;
	engine::Vector3 Velocity;
	WeaponDefs::WeaponID BulletWeaponID{};
};
