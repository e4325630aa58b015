#pragma once

#include "engine/core/Template.h"
#include "game/weapons/bullets/Bullet.h"

namespace engine
{
class LodGroup;
class Component;
} // namespace engine

class DistanceInfo;

// What a blast does to those whom it reaches in full.
struct ExplosionProperties
{
	float Radius = 0.0f;
	float Damage = 0.0f;
	DestructionDefs::DamageType DamageType = DestructionDefs::DamageType::Explosion;
	float Force = 0.0f; // 0: it pushes nobody
};

// A projectile that blows up, or a thing that does when it is shot to pieces. Blasts hurt friend and foe alike, and
// only where the server decides.
class ExplosiveObject : public Bullet
{
public:
	engine::Event<> OnExplosion;

	float Radius() const { return m_Radius; }

	// Copies of another peer's projectile wait until that one has blown up.
	virtual void Explode(const engine::Vector3& inContactPoint, bool inIsSynchronizedExplosion);
	// With a range of its own: all of the damage up to the minimum, nothing from the maximum on.
	virtual void Explode(const engine::Vector3& inContactPoint, float inFalloffMax, float inFalloffMin,
	                     bool inIsSynchronizedExplosion);
	void FireExplosionEvent() { OnExplosion(); }
	void EnableRenderer(bool inIsEnabled);

	// --- Blasts of all kinds ---
	// Of a projectile, on everybody around, its thrower too. Without a positive falloff the damage falls from the very
	// middle on.
	static void DamageSurroundings(const Bullet& inBullet, engine::SceneObject& inSource,
	                               const ExplosionProperties& inExplosion, float inFalloffMax, float inFalloffMin);
	// Of a brain: all of the damage within half the radius.
	static void DamageSurroundings(BasicBrain* inSourceBrain, engine::SceneObject& inSource,
	                               const ExplosionProperties& inExplosion, bool inDamageSelf, bool inDamageFriends,
	                               WeaponDefs::WeaponID inWeapon);
	static void DamageBrain(BasicBrain* inSourceBrain, engine::SceneObject& inSource,
	                        const engine::Vector3& inSourcePosition, const BasicBrain& inTarget,
	                        const ExplosionProperties& inExplosion, WeaponDefs::WeaponID inWeapon);

	// How a blast sees somebody: nothing solid and big is in between. Other characters hide nobody.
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

	// The picture and the noise, without any harm.
	void ShowExplosion();
	void ReportExplosion();

	float m_Radius = 4.0f; // where no range is given
	float m_DeactivateAfter = 4.0f;

private:
	void BlowUp(const ExplosionProperties& inExplosion, float inFalloffMax, float inFalloffMin);
	// Sets off the other explosives around, through whatever lies in between.
	static void DamageObjects(BasicBrain* inSourceBrain, engine::SceneObject& inSource,
	                          const ExplosionProperties& inExplosion);

	engine::Template m_ExplosionTemplate;
	engine::Ref<ObjectStatus> m_ObjectStatus; // its own, or none

	std::vector<engine::Ref<engine::Component>> m_Visible; // renderers and lamps
	engine::Ref<engine::LodGroup> m_LODGroup;
	engine::Ref<engine::SceneObject> m_ExplosionSceneObject;
};
