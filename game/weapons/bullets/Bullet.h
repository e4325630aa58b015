#pragma once

#include "engine/core/Event.h"
#include "engine/maths/Quaternion.h"
#include "engine/maths/Shapes.h"
#include "game/core/pools/PooledComponent.h"
#include "game/core/scene/Physics.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <optional>

namespace engine
{
class Hitbox;
class HitboxBody;
struct RayHit;
} // namespace engine

namespace ScoreDefs
{
enum class EventType;
}

class BaseBrain_Component;
class BasicBrain;
class ObjectStatus;
struct ClientInfo;
struct HitInfo;

// How a bullet flies, and its damage. Distances are in metres, speeds in metres per second.
struct BulletProperties
{
	float Speed = 0.0f;
	float MaxDistance = 0.0f;
	float DamageMax = 0.0f; // up to FalloffDistanceMin
	float DamageMin = 0.0f; // from FalloffDistanceMax on
	float FalloffDistanceMin = 0.0f;
	float FalloffDistanceMax = 0.0f;
	float Force = 0.0f; // push on impact; 0: none
	// Of an explosion. For flash grenades, the damage is the duration in seconds.
	float SecondaryDamage = 0.0f;
	float SecondaryForce = 0.0f;
	float CriticalDamageMultiplier = 1.0f; // for headshots
};

// A shot in flight. The shooter takes it from an object pool, sets its position, properties, weapon and owner, and
// activates it. On a client it flies frame by frame, for display. On the server it is hitscan: the whole flight happens
// at once, and the damage has been dealt when `Activate` returns.
class Bullet : public PooledComponent
{
public:
	using RaycastHit = DestructionDefs::RaycastHit;
	using DamageType = DestructionDefs::DamageType;

	// Raised at the end of a flight, with the last hit (nullptr or empty without one), and whether that stopped the
	// bullet.
	engine::Event<Bullet&, const RaycastHit*, bool> OnBulletHit;

	// --- Set before activation ---
	void SetBulletPosition(const engine::Vector3& inStart, const engine::Quaternion& inRotation);
	void SetBulletProperties(const BulletProperties& inProperties) { m_Properties = inProperties; }
	const BulletProperties& Properties() const { return m_Properties; }
	WeaponDefs::WeaponID WeaponID() const { return m_WeaponID; }
	void SetWeaponID(WeaponDefs::WeaponID inWeapon) { m_WeaponID = inWeapon; }
	// 0 uses the owner's own level.
	int WeaponLevel() const { return m_WeaponLevel; }
	void SetWeaponLevel(int inLevel) { m_WeaponLevel = inLevel; }
	// Without an owner, the shot does no damage.
	BasicBrain* OwnerBrain() const { return m_OwnerBrain.Get(); }
	virtual void SetOwnerBrain(engine::Ref<BasicBrain> inBrain) { m_OwnerBrain = std::move(inBrain); }
	// The muzzle.
	engine::SceneObject* ShootTransform() const { return m_ShootTransform.Get(); }
	void SetShootTransform(engine::Ref<engine::SceneObject> inMuzzle) { m_ShootTransform = std::move(inMuzzle); }
	// Without a value, the template's own type applies.
	void SetDamageTypeOverride(std::optional<DamageType> inType) { m_DamageTypeOverride = inType; }
	// Lag compensation: provides the server frame that the shooter saw. Without it, the current one counts.
	void SetClientInfo(std::shared_ptr<const ClientInfo> inInfo) { m_ClientInfo = std::move(inInfo); }

	// Adds a random deviation of up to `inSpread` degrees, both vertically and horizontally.
	static engine::Quaternion GetInaccurateRotation(const engine::Quaternion& inStartRotation, float inSpread);

	// --- Flight ---
	void Activate() override;
	void Deactivate(bool inReturnToPool) override;
	void FireBullet();

	float ComputeDamage(float inDistance) const;
	DamageType CurrentDamageType() const { return m_DamageTypeOverride.value_or(m_DamageType); }

	// Describes a hit by this bullet.
	HitInfo MakeHitInfo(engine::SceneObject* inSource, const engine::Vector3& inPosition,
	                    const engine::Vector3& inDirection, const engine::Vector3& inNormal) const;
	HitInfo MakeHitInfo(const engine::Vector3& inDirection, const RaycastHit& inHit) const;

	// --- Copies of another peer's projectile ---
	// Their hits wait for the owner's confirmation, and they stay visible until their network entity removes them.
	bool IsNonOwnerAndSynchronized = false;
	bool IsSynchronizedHit = false; // confirmed by the owner
	bool WaitingForSynchronizedHit = false;

	// --- Shared by all weapons ---
	// Reports a shot to the other peers. `inRoot` is the shooter's root object.
	static void SendBulletEvent(const engine::SceneObject& inRoot, const engine::Vector3& inPosition,
	                            const engine::Quaternion& inRotation);
	// Friendly fire: whether the target is on the shooter's side. Always false for mines.
	static bool IsFriendlyFire(const BasicBrain& inOwnerBrain, const ObjectStatus& inTarget);
	// Whether the part belongs to a teammate who overlaps the shooter. Bullets pass through them, because the shooter
	// can't see them. `inSeenAt` is the lag-compensated position.
	static bool OverlapsShooter(const BasicBrain& inShooter, engine::SceneObject& inPart,
	                            std::optional<engine::Vector3> inSeenAt = std::nullopt);
	// Returns nullptr for objects, and for bodies without a brain.
	static BaseBrain_Component* GetTargetBrain(const ObjectStatus& inTarget);
	// Stores which part of the body was hit.
	static void SetBoneType(const ObjectStatus& inTarget, HitInfo& outHit);

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Position in the simulation.
	const engine::Vector3& ActualPosition() const { return m_ActualPosition; }
	float DistanceTraveled() const { return m_DistanceTraveled; }

protected:
	struct HitboxRaycastHit
	{
		RaycastHit Hit;
		engine::Hitbox* Box = nullptr;
	};

	// The flight from the first step to the end. Ends as soon as `inTaskID` differs from `m_BulletTaskID`.
	virtual engine::Task HandleBulletMovement(int inTaskID);
	// Returns whether the hit ends the flight. `outSize` is the length of the current step, and may be shortened to the
	// hit.
	virtual bool HandleHit(const engine::Ray& inRay, const RaycastHit& inHit, bool inFliesOn, float& outSize);
	virtual void AttachProjectileToCollider(const RaycastHit& inHit, const engine::Vector3& inDirection);
	virtual void ApplyDamage(ObjectStatus& outStatus, const RaycastHit& inHit, const HitInfo& inHitInfo);
	// Called after the flight.
	virtual void TryDestroy() { Deactivate(true); }

	// Returns the first hit of the step. Characters are hit where they were when the shooter saw them.
	std::optional<RaycastHit> FindHit(const engine::Ray& inRay, float inReach) const;
	std::optional<HitboxRaycastHit> DoAuthoritativeRayCast(const engine::Ray& inRay, float inReach) const;
	// Returns the nearer one. At the same distance, the hitbox wins.
	static std::optional<RaycastHit> PrepareHit(const std::optional<RaycastHit>& inColliderHit,
	                                            const std::optional<RaycastHit>& inHitboxHit);
	// Deals the damage for that distance from the muzzle (damage falloff).
	void DealDamage(ObjectStatus& outStatus, float inDistance, bool inIsCritical, const HitInfo& inHitInfo) const;
	// Length of the collider ray for a step.
	float StepReach(float inSize) const;
	void CountForOwner(ScoreDefs::EventType inEvent) const;

	BulletProperties m_Properties;
	int m_HitLayerMask = Physics::ShotsByPlayerHitAll;
	DamageType m_DamageType = DamageType::ShotMedium;
	engine::Vector3 m_Forward = engine::Vector3::Forward();
	engine::Vector3 m_ActualPosition;
	float m_DistanceTraveled = 0.0f;
	int m_BulletTaskID = 0;

private:
	std::optional<engine::RayHit> RaycastColliders(const engine::Ray& inRay, float inReach) const;
	float GetRaySize() const;
	engine::Task WaitForSynchronizedHit();
	void ApplyForce(ObjectStatus& outStatus, const RaycastHit& inHit, const HitInfo& inHitInfo) const;
	bool IsOwnersBody(const engine::Component& inBody) const;
	engine::Vector3 MovementSinceSeen(engine::SceneObject& inPart) const;
	// `OverlapsShooter` for the body's position in that frame.
	bool HitboxOverlapsShooter(const engine::HitboxBody& inBody, int inFrame) const;

	engine::Ref<BasicBrain> m_OwnerBrain;
	engine::Ref<engine::SceneObject> m_ShootTransform;
	std::shared_ptr<const ClientInfo> m_ClientInfo;
	int m_RewindFrame = 0;       // server frame the shooter saw; 0 if unknown
	float m_RewindOffset = 0.0f; // see ClientInfo
	std::optional<DamageType> m_DamageTypeOverride;
	WeaponDefs::WeaponID m_WeaponID{};
	int m_WeaponLevel = 0;
};
