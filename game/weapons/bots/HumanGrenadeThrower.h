#pragma once

class GrenadeBullet;
class HumanBrain;

namespace engine
{
struct Vector3;
}

// Throws of bots.
//
// STAND-IN: nothing follows the animation of a throw yet.
class HumanGrenadeThrower
{
public:
	enum class ObjectType
	{
		Grenade = 0,
		BloodSpit = 1
	};

	struct Multipliers
	{
		float Damage = 1.0f;
		float ExplosionForce = 0.0f;
	};
	static Multipliers GetDamageAndExplosionMultiplier(ObjectType inObjectType);

	// The grenade leaves from where it is. On a client it only vanishes: the server throws it.
	static void ThrowAtTarget(GrenadeBullet& outGrenade, const engine::Vector3& inTarget, HumanBrain* inOwner,
	                          ObjectType inObjectType, bool inAddRandomRotation);
};
