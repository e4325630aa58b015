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

// How a bullet flies and what it does. Distances in metres, speeds in metres a second.
struct BulletProperties
{
	float Speed = 0.0f;
	float MaxDistance = 0.0f;
	float DamageMax = 0.0f; // up to FalloffDistanceMin
	float DamageMin = 0.0f; // from FalloffDistanceMax on
	float FalloffDistanceMin = 0.0f;
	float FalloffDistanceMax = 0.0f;
	float Force = 0.0f; // a push; 0: none
	// What a blast does, or how long a flash blinds.
	float SecondaryDamage = 0.0f;
	float SecondaryForce = 0.0f;
	float CriticalDamageMultiplier = 1.0f; // on heads
};

// A shot on its way. Whoever fires takes it from a pool, places it, gives it its properties, weapon and owner, and
// activates it. A client flies it frame by frame, for the picture; the server flies all of its way at once, so that
// there everything is settled when `Activate` returns.
class Bullet : public PooledComponent
{
public:
	using RaycastHit = DestructionDefs::RaycastHit;
	using DamageType = DestructionDefs::DamageType;

	// At the end of a flight: what it met last, or none, and whether that stopped it.
	engine::Event<Bullet&, const RaycastHit*, bool> OnBulletHit;

	// --- Before it is activated ---
	void SetBulletPosition(const engine::Vector3& inStart, const engine::Quaternion& inRotation);
	void SetBulletProperties(const BulletProperties& inProperties) { m_Properties = inProperties; }
	const BulletProperties& Properties() const { return m_Properties; }
	WeaponDefs::WeaponID WeaponID() const { return m_WeaponID; }
	void SetWeaponID(WeaponDefs::WeaponID inWeapon) { m_WeaponID = inWeapon; }
	// 0: the owner's own level counts.
	int WeaponLevel() const { return m_WeaponLevel; }
	void SetWeaponLevel(int inLevel) { m_WeaponLevel = inLevel; }
	// Without one the shot harms nothing.
	BasicBrain* OwnerBrain() const { return m_OwnerBrain.Get(); }
	virtual void SetOwnerBrain(engine::Ref<BasicBrain> inBrain) { m_OwnerBrain = std::move(inBrain); }
	// The muzzle.
	engine::SceneObject* ShootTransform() const { return m_ShootTransform.Get(); }
	void SetShootTransform(engine::Ref<engine::SceneObject> inMuzzle) { m_ShootTransform = std::move(inMuzzle); }
	// None: the template's own.
	void SetDamageTypeOverride(std::optional<DamageType> inType) { m_DamageTypeOverride = inType; }
	// Tells which moment of the past the shooter saw; without it the present one counts.
	void SetClientInfo(std::shared_ptr<const ClientInfo> inInfo) { m_ClientInfo = std::move(inInfo); }

	// Turned aside by up to so many degrees, up or down and left or right.
	static engine::Quaternion GetInaccurateRotation(const engine::Quaternion& inStartRotation, float inSpread);

	// --- Flight ---
	void Activate() override;
	void Deactivate(bool inReturnToPool) override;
	void FireBullet();

	// Where the simulation has it.
	const engine::Vector3& ActualPosition() const { return m_ActualPosition; }
	float DistanceTraveled() const { return m_DistanceTraveled; }
	float ComputeDamage(float inDistance) const;
	DamageType CurrentDamageType() const { return m_DamageTypeOverride.value_or(m_DamageType); }

	// --- A copy of another peer's projectile ---
	// Its own hits wait for what the owner says of them, and it stays visible until the entity takes it away.
	bool IsNonOwnerAndSynchronized = false;
	bool IsSynchronizedHit = false; // the owner's verdict
	bool WaitingForSynchronizedHit = false;

	// --- What other weapons share ---
	// Tells the other peers of a shot. The root is that of whoever fires it.
	static void SendBulletEvent(const engine::SceneObject& inRoot, const engine::Vector3& inPosition,
	                            const engine::Quaternion& inRotation);
	// Whether the target is on the side of whoever shoots. Mines are nobody's friends.
	static bool IsFriendlyFire(const BasicBrain& inOwnerBrain, const ObjectStatus& inTarget);
	// Whether that is a mate who stands where the shooter stands: who can't be seen stops no shot.
	// He may have stood elsewhere when the shooter saw him.
	static bool OverlapsShooter(const BasicBrain& inShooter, engine::SceneObject& inPart,
	                            std::optional<engine::Vector3> inSeenAt = std::nullopt);
	// None for things, and for bodies without a brain.
	static BaseBrain_Component* GetTargetBrain(const ObjectStatus& inTarget);
	// Writes down which part of the body was hit.
	static void SetBoneType(const ObjectStatus& inTarget, HitInfo& outHit);

	static void Describe(engine::TypeDescription& outType);

protected:
	struct HitboxRaycastHit
	{
		RaycastHit Hit;
		engine::Hitbox* Box = nullptr;
	};

	// The flight, from the first step to the end. It ends as soon as the id is no longer `m_BulletTaskID`.
	virtual engine::Task HandleBulletMovement(int inTaskID);
	// Says whether the hit ends the flight. The size is that of the present step, and may be shortened to the hit.
	virtual bool HandleHit(const engine::Ray& inRay, const RaycastHit& inHit, bool inIsReflected, float& outSize);
	virtual void AttachProjectileToCollider(const RaycastHit& inHit, const engine::Vector3& inDirection);
	virtual void ApplyDamage(ObjectStatus& outStatus, const RaycastHit& inHit, const HitInfo& inHitInfo);
	// After the flight.
	virtual void TryDestroy() { Deactivate(true); }

	// What the step meets first. Characters are hit where they stood when the shooter saw them.
	std::optional<RaycastHit> FindHit(const engine::Ray& inRay, float inReach) const;
	std::optional<HitboxRaycastHit> DoAuthoritativeRayCast(const engine::Ray& inRay, float inReach) const;
	// The nearer one; characters go first.
	static std::optional<RaycastHit> PrepareHit(const std::optional<RaycastHit>& inColliderHit,
	                                            const std::optional<RaycastHit>& inHitboxHit);
	// The whole damage at that distance from the muzzle.
	void DealDamage(ObjectStatus& outStatus, float inDistance, bool inIsCritical, const HitInfo& inHitInfo) const;
	// How far the collider ray of a step reaches.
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
	// In that frame.
	bool HitboxOverlapsShooter(const engine::HitboxBody& inBody, int inFrame) const;

	engine::Ref<BasicBrain> m_OwnerBrain;
	engine::Ref<engine::SceneObject> m_ShootTransform;
	std::shared_ptr<const ClientInfo> m_ClientInfo;
	int m_RewindFrame = 0; // the server's, which the shooter saw; 0 when nobody tells
	std::optional<DamageType> m_DamageTypeOverride;
	WeaponDefs::WeaponID m_WeaponID = WeaponDefs::WeaponID::Error;
	int m_WeaponLevel = 0;
};
