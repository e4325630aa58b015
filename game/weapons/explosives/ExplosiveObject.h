#pragma once

#include "engine/core/Template.h"
#include "game/weapons/bullets/Bullet.h"

namespace engine
{
class LodGroup;
class Component;
} // namespace engine

class DistanceInfo;

// An explosion with its values at full power, before falloff.
struct ExplosionProperties
{
	float Radius = 0.0f;
	float Damage = 0.0f;
	DestructionDefs::DamageType DamageType = DestructionDefs::DamageType::Explosion;
	float Force = 0.0f; // 0: no push
};

// A projectile that explodes, or an object that does when it is destroyed. Explosions hurt friends and enemies alike.
// In PvP matches, only the server deals their damage.
class ExplosiveObject : public Bullet
{
public:
	engine::Event<> OnExplosion;

	float Radius() const { return m_Radius; }

	// Copies of another peer's projectile ignore this call unless it is synchronized: they wait for the original to
	// explode.
	virtual void Explode(const engine::Vector3& inContactPoint, bool inIsSynchronizedExplosion);
	// With its own falloff range: full damage up to `inFalloffMin`, none from `inFalloffMax` on.
	virtual void Explode(const engine::Vector3& inContactPoint, float inFalloffMax, float inFalloffMin,
	                     bool inIsSynchronizedExplosion);
	void FireExplosionEvent() { OnExplosion(); }
	void EnableRenderer(bool inIsEnabled);

	// --- Explosions of all kinds ---
	// Of a projectile: damages all characters around, its thrower included. Without a positive falloff range, the
	// damage decreases from the centre on.
	static void DamageSurroundings(const Bullet& inBullet, engine::SceneObject& inSource,
	                               const ExplosionProperties& inExplosion, float inFalloffMax, float inFalloffMin);
	// Of an attacker without a projectile: full damage within half the radius.
	static void DamageSurroundings(BasicBrain* inSourceBrain, engine::SceneObject& inSource,
	                               const ExplosionProperties& inExplosion, bool inDamageSelf, bool inDamageFriends,
	                               WeaponDefs::WeaponID inWeapon);
	static void DamageBrain(BasicBrain* inSourceBrain, engine::SceneObject& inSource,
	                        const engine::Vector3& inSourcePosition, const BasicBrain& inTarget,
	                        const ExplosionProperties& inExplosion, WeaponDefs::WeaponID inWeapon);

	// Line of sight from an explosion to a target. Only large solid obstacles block it, not other characters.
	struct Sight
	{
		engine::Vector3 Direction;
		float Distance = 0.0f;
	};
	static std::optional<Sight> CanSeeTarget(const engine::Vector3& inSourcePosition,
	                                         const engine::SceneObject* inAimTransform, float inHeightOffset);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	virtual void ObjectStatusOnDestruction(float inRemainingHP, DamageType inType, const HitInfo* inHit);
	void TryDestroy() override;

	// Plays the explosion effect without dealing damage.
	void ShowExplosion();
	void ReportExplosion();

	float m_Radius = 4.0f; // metres, if no range is given
	float m_DeactivateAfter = 4.0f;

private:
	void ExecuteExplosion(const ExplosionProperties& inExplosion, float inFalloffMax, float inFalloffMin);
	// Damages the other explosives around, even through walls, which may cause a chain reaction.
	static void DamageObjects(BasicBrain* inSourceBrain, engine::SceneObject& inSource,
	                          const ExplosionProperties& inExplosion);

	engine::Template m_ExplosionTemplate;
	engine::Ref<ObjectStatus> m_ObjectStatus; // nullptr if it can't be shot

	std::vector<engine::Ref<engine::Component>> m_Visible; // renderers and lights
	engine::Ref<engine::LodGroup> m_LODGroup;
	engine::Ref<engine::SceneObject> m_ExplosionSceneObject;
};
