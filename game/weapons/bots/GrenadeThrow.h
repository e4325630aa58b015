#pragma once

class GrenadeBullet;
class HumanBrain;

namespace engine
{
struct Vector3;
}

// A bot's throw of a grenade, or of its spit.
class GrenadeThrow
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

	// The grenade starts at its current position. On a client it is only hidden, because the server throws it.
	static void ThrowAtTarget(GrenadeBullet& outGrenade, const engine::Vector3& inTarget, HumanBrain* inOwner,
	                          ObjectType inObjectType, bool inAddRandomRotation);
};
