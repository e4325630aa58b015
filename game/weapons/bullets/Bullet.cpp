/*
 * Moves a shot along its path in a coroutine that casts rays step by step, and turns what they
 * meet into damage, force and hit counts. `Activate` stores the rewind frame and starts
 * `HandleBulletMovement`, whose steps pass through `FindHit` and then `HandleHit`. The task ID
 * ties a coroutine to its flight: `FireBullet` and `Deactivate` raise it, and a coroutine with an
 * outdated ID leaves its loop. Position, properties and owner must be set before activation,
 * because the first step already reads them.
 */
#include "game/weapons/bullets/Bullet.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/Hitbox.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "game/ai/controllers/EnemyInitializer.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/perception/NearMisses.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/characters/health/BodyPartStatus.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/net/schema/CombatEvents.h"
#include "game/server/roster/ClientInfo.h"
#include "game/stats/records/MatchStatsHolder.h"

#include <algorithm>

using engine::BodyBone;
using engine::Quaternion;
using engine::Vector3;

namespace
{

const engine::Registration<Bullet> BULLET_REGISTRATION("Bullet");

// Rays reach a little beyond the step. Otherwise a wall right behind its end could be missed, because the next ray
// might begin inside it.
constexpr float REACH_BEYOND_STEP = 1.07f;
// Keeps steps above zero when no time has passed, and moves a ray past a collider that it has to
// skip.
constexpr float SMALLEST_STEP = 0.001f;
// Limits hitbox hits even if the bullet's own range is longer.
constexpr float FARTHEST_HITBOX = 1000.0f;
constexpr float DISTANCE_FROM_SURFACE = 0.01f;

} // namespace

void Bullet::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_HitLayerMask", &Bullet::m_HitLayerMask);
	outType.Field("m_DamageType", &Bullet::m_DamageType);
}

void Bullet::SetBulletPosition(const Vector3& inStart, const Quaternion& inRotation)
{
	// The pose must be set first, because the flight direction is read back from it.
	Holder().SetPose(inStart, inRotation);
	m_ActualPosition = inStart;
	m_Forward = Holder().Forward();
	m_DistanceTraveled = 0.0f;
}

Quaternion Bullet::GetInaccurateRotation(const Quaternion& inStartRotation, float inSpread)
{
	// Both angles are drawn independently, so with a spread of 2 a shot can be off by 2 degrees in
	// both at once.
	const float pitch = engine::Random::Range(-inSpread, inSpread);
	const float yaw = engine::Random::Range(-inSpread, inSpread);
	return inStartRotation * Quaternion::FromEuler(pitch, yaw, 0.0f);
}

// --- Flight ---

void Bullet::Activate()
{
	PooledComponent::Activate();
	Holder().SetActive(true);
	// Kept for the whole flight, so that lag compensation also applies after a ricochet.
	m_RewindFrame = m_ClientInfo != nullptr ? m_ClientInfo->m_ServerFrame : 0;
	m_RewindOffset = m_ClientInfo != nullptr ? m_ClientInfo->m_FrameOffset : 0.0f;
	FireBullet();
}

void Bullet::Deactivate(bool inReturnToPool)
{
	// Makes the loop condition of a running flight fail, also for copies that return below and
	// stay visible.
	++m_BulletTaskID;
	if (IsNonOwnerAndSynchronized)
	{
		return;
	}
	PooledComponent::Deactivate(inReturnToPool);
	Holder().SetActive(false);
}

void Bullet::FireBullet()
{
	IsSynchronizedHit = false;
	WaitingForSynchronizedHit = false;
	// The ID is raised before it is passed on, so the new task matches the counter and older ones
	// no longer do.
	StartTask(HandleBulletMovement(++m_BulletTaskID));
}

float Bullet::GetRaySize() const
{
	if (NetworkingUtilities::IsServer())
	{
		// The whole remaining range is one step, so the loop ends in its first pass without
		// waiting for a frame.
		return m_Properties.MaxDistance - m_DistanceTraveled;
	}
	// At 300 m/s and a frame of 0.02 s, a step is 6 m long.
	return std::max(engine::Time::Delta() * m_Properties.Speed, SMALLEST_STEP);
}

float Bullet::StepReach(float inSize) const
{
	// The ray must not reach far past the maximum range: with 3 m left, a step of 6 m is cut to 3
	// and reaches 3.21 m.
	const float size = std::min(inSize, m_Properties.MaxDistance - m_DistanceTraveled);
	return std::max(size, SMALLEST_STEP) * REACH_BEYOND_STEP;
}

engine::Task Bullet::HandleBulletMovement(int inTaskID)
{
	while (m_BulletTaskID == inTaskID)
	{
		const engine::Ray ray{Holder().Position(), m_Forward};
		float size = GetRaySize();
		const std::optional<RaycastHit> hit = FindHit(ray, StepReach(size));
		if (m_OwnerBrain && NetworkingUtilities::IsServer())
		{
			// On the server, `size` is the entire remaining path, so this one call covers it up to
			// the hit.
			NearMisses::Alert(*m_OwnerBrain, ray, hit ? hit->distance : size);
		}
		m_ActualPosition += m_Forward * size;
		// Must run before the travelled distance grows, because `ApplyDamage` adds the hit's
		// distance to it. Otherwise the falloff would count this step twice.
		bool isHandled = hit && HandleHit(ray, *hit, false, size);
		// A copy can't decide on its own that a hit ends the flight. If the wait ends without
		// confirmation, the hit counts as unhandled and the bullet flies on.
		if (isHandled && IsNonOwnerAndSynchronized && !IsSynchronizedHit)
		{
			co_await WaitForSynchronizedHit();
			isHandled = IsSynchronizedHit;
		}
		if (!isHandled)
		{
			m_DistanceTraveled += size;
		}
		if (isHandled || m_DistanceTraveled >= m_Properties.MaxDistance)
		{
			// The pointer refers to a local of this step, so listeners may use it only during the
			// event. At the end of the range, the last argument is false.
			OnBulletHit(*this, hit ? &*hit : nullptr, isHandled);
			break;
		}
		// Also brings a copy back onto its path after `HandleHit` had placed it at a hit that
		// wasn't confirmed.
		Holder().SetPosition(m_ActualPosition);
		co_await engine::NextFrame();
	}
	// The flight was cancelled from outside. Listeners still hear of its end, but with an empty
	// hit.
	if (m_BulletTaskID != inTaskID)
	{
		const RaycastHit nothing;
		OnBulletHit(*this, &nothing, false);
	}
	TryDestroy();
}

engine::Task Bullet::WaitForSynchronizedHit()
{
	WaitingForSynchronizedHit = true;
	// Checks once per frame. The second condition keeps the task from waiting forever once the
	// bullet is no longer active.
	while (WaitingForSynchronizedHit && IsActivated())
	{
		co_await engine::NextFrame();
	}
}

// --- Hit detection ---

std::optional<Bullet::RaycastHit> Bullet::FindHit(const engine::Ray& inRay, float inReach) const
{
	const std::optional<HitboxRaycastHit> hitbox = DoAuthoritativeRayCast(inRay, inReach);
	const std::optional<engine::RayHit> collider = RaycastColliders(inRay, inReach);
	return PrepareHit(collider ? std::optional<RaycastHit>(*collider) : std::nullopt,
	                  hitbox ? std::optional(hitbox->Hit) : std::nullopt);
}

// On the server, characters are hit through their rewound hitboxes, so their colliders are skipped. The dead have
// disabled their hitboxes, because each client simulates its own ragdolls.
std::optional<engine::RayHit> Bullet::RaycastColliders(const engine::Ray& inRay, float inReach) const
{
	float start = 0.0f;
	while (start < inReach)
	{
		std::optional<engine::RayHit> hit =
		    engine::PhysicsWorld::Raycast({inRay.PointAt(start), inRay.Direction}, inReach - start, m_HitLayerMask);
		// Looks at the root, because the collider may sit on a limb while the hitbox body is at
		// the top of the character.
		const bool hasHitboxes = hit && NetworkingUtilities::IsServer() &&
		                         hit->Collider->Holder().Root().GetComponent<engine::HitboxBody>() != nullptr;
		const bool isInShooter = hit && m_OwnerBrain && OverlapsShooter(*m_OwnerBrain, hit->Collider->Holder());
		if (!hasHitboxes && !isInShooter)
		{
			// The distance was measured from the advanced start. After skipping a collider at 2 m,
			// the next ray starts at 2.001 m, and a hit 3 m further on is reported as 5.001 m.
			if (hit)
			{
				hit->Distance += start;
			}
			return hit;
		}
		// The next ray starts inside this collider, and rays ignore what they start in.
		start += hit->Distance + SMALLEST_STEP;
	}
	return std::nullopt;
}

std::optional<Bullet::HitboxRaycastHit> Bullet::DoAuthoritativeRayCast(const engine::Ray& inRay, float inReach) const
{
	int frame = m_RewindFrame;
	// Frame 0 means that the shooter's view is unknown. The server then uses its current frame,
	// while a client gets no hitbox hit and relies on colliders alone.
	if (frame == 0 && NetworkingUtilities::IsServer())
	{
		frame = engine::Network::ServerFrame();
	}
	if (frame == 0)
	{
		return std::nullopt;
	}
	const engine::HitboxHit* nearest = nullptr;
	const std::vector<engine::HitboxHit>& hits =
	    engine::HitboxHistory::CastRay(inRay.Origin, inRay.Direction, frame + m_RewindOffset);
	for (const engine::HitboxHit& hit : hits)
	{
		// Shots start close to the shooter, so the owner's body and overlapping teammates must be
		// left out before the nearest hit is chosen.
		const bool isInTheWay =
		    hit.Body != nullptr && !IsOwnersBody(*hit.Body) && !HitboxOverlapsShooter(*hit.Body, frame);
		if (isInTheWay && (nearest == nullptr || hit.Distance < nearest->Distance))
		{
			nearest = &hit;
		}
	}
	// The hitbox ray has no length limit of its own here, so hits beyond this step are dropped
	// now. One exactly at the reach is dropped too.
	if (nearest == nullptr || nearest->Distance >= std::min(inReach, FARTHEST_HITBOX))
	{
		return std::nullopt;
	}
	// The reversed ray direction stands in for the surface normal, so the bullet is later set back
	// along its own path.
	HitboxRaycastHit found{
	    {inRay.PointAt(nearest->Distance), -inRay.Direction, nearest->Distance, &nearest->Box->Holder()}, nearest->Box};
	// May be null, which `ApplyForce` checks.
	found.Hit.collider = nearest->Box->GetComponent<engine::Collider>();
	return found;
}

bool Bullet::IsOwnersBody(const engine::Component& inBody) const
{
	return m_OwnerBrain && m_OwnerBrain->Memory().RootTransform.Get() == &inBody.Holder();
}

bool Bullet::HitboxOverlapsShooter(const engine::HitboxBody& inBody, int inFrame) const
{
	// Takes the resolved frame as a parameter, because `m_RewindFrame` stays 0 when the server
	// falls back to its current one.
	return m_OwnerBrain &&
	       OverlapsShooter(*m_OwnerBrain, inBody.Holder(),
	                       engine::HitboxHistory::FindPosition(inBody, engine::Hitbox::BodyPart::Chest, inFrame));
}

std::optional<Bullet::RaycastHit> Bullet::PrepareHit(const std::optional<RaycastHit>& inColliderHit,
                                                     const std::optional<RaycastHit>& inHitboxHit)
{
	if (inColliderHit && inHitboxHit)
	{
		return inHitboxHit->distance <= inColliderHit->distance ? inHitboxHit : inColliderHit;
	}
	return inHitboxHit ? inHitboxHit : inColliderHit;
}

// --- Effects of a hit ---

bool Bullet::HandleHit(const engine::Ray& inRay, const RaycastHit& inHit, bool inFliesOn, float&)
{
	if (!inFliesOn)
	{
		AttachProjectileToCollider(inHit, inRay.Direction);
	}
	// Without an owner or a hit object, the flight still ends, but nothing is damaged or counted.
	if (!m_OwnerBrain || !inHit.transform)
	{
		return true;
	}
	auto* status = inHit.transform->GetComponent<ObjectStatus>();
	// Teammates and plain scenery both count as a miss. They stop the bullet all the same.
	if (status == nullptr || IsFriendlyFire(*m_OwnerBrain, *status))
	{
		CountForOwner(ScoreDefs::EventType::BulletMissed);
		return true;
	}
	CountForOwner(ScoreDefs::EventType::BulletHit);
	HitInfo hitInfo = MakeHitInfo(m_Forward, inHit);
	// If the target was seen at x = 10 and now stands at 12, a hit at 10.2 is reported at 12.2.
	// Only `hitInfo` is moved: `inHit` keeps the rewound point.
	hitInfo.m_Position += MovementSinceSeen(*inHit.transform);
	// Position and bone must be complete before the next two calls pass `hitInfo` on.
	SetBoneType(*status, hitInfo);
	ApplyDamage(*status, inHit, hitInfo);
	ApplyForce(*status, inHit, hitInfo);
	return true;
}

HitInfo Bullet::MakeHitInfo(engine::SceneObject* inSource, const Vector3& inPosition, const Vector3& inDirection,
                            const Vector3& inNormal) const
{
	HitInfo hit(m_OwnerBrain.Get(), inSource, inPosition, inDirection, inNormal, m_WeaponID);
	// A set level wins. At 0, an owner of level 7 gives 7, and without an owner it stays 0.
	hit.WeaponLevel = m_WeaponLevel != 0 || !m_OwnerBrain ? m_WeaponLevel : m_OwnerBrain->Level();
	return hit;
}

HitInfo Bullet::MakeHitInfo(const Vector3& inDirection, const RaycastHit& inHit) const
{
	engine::SceneObject* const owner = m_OwnerBrain ? m_OwnerBrain->Memory().RootTransform.Get() : nullptr;
	// A sentry gun's hits name its muzzle as the source, not the owner, who may stand elsewhere.
	const bool isTurret = m_WeaponID == WeaponDefs::WeaponID::SentryGun;
	return MakeHitInfo(isTurret ? m_ShootTransform.Get() : owner, inHit.point, inDirection, inHit.normal);
}

// Lag compensation hits characters where the shooter saw them. The effects of the hit belong where they are now.
Vector3 Bullet::MovementSinceSeen(engine::SceneObject& inPart) const
{
	const auto* body = inPart.Root().GetComponent<engine::HitboxBody>();
	const std::optional<Vector3> seenAt =
	    body != nullptr ? engine::HitboxHistory::FindBody(*body, m_RewindFrame) : std::nullopt;
	// Bodies without hitboxes or without a recorded position get no shift.
	return seenAt ? body->Holder().Position() - *seenAt : Vector3::Zero();
}

void Bullet::AttachProjectileToCollider(const RaycastHit& inHit, const Vector3& inDirection)
{
	// Kept 1 cm off the surface, so that the bullet doesn't end up inside it.
	Holder().SetPose(inHit.point + inHit.normal * DISTANCE_FROM_SURFACE, Quaternion::LookRotation(inDirection));
}

void Bullet::ApplyDamage(ObjectStatus& outStatus, const RaycastHit& inHit, const HitInfo& inHitInfo)
{
	const auto* part = dynamic_cast<const BodyPartStatus*>(&outStatus);
	// The distance runs from the muzzle: 24 m travelled and a hit 3 m into this step give 27 m.
	DealDamage(outStatus, m_DistanceTraveled + inHit.distance, part != nullptr && part->BoneType() == BodyBone::Head,
	           inHitInfo);
}

void Bullet::DealDamage(ObjectStatus& outStatus, float inDistance, bool inIsCritical, const HitInfo& inHitInfo) const
{
	const float multiplier = m_Properties.CriticalDamageMultiplier;
	const float damage = ComputeDamage(inDistance) * (inIsCritical ? multiplier : 1.0f);
	if (damage < 0.0f)
	{
		// The second number is the part of the distance that lies beyond the completed steps.
		engine::Log::Error("Bullet has damage < 0! " + std::to_string(m_DistanceTraveled) + "|" +
		                   std::to_string(inDistance - m_DistanceTraveled) + "|" + std::to_string(multiplier) + "|" +
		                   std::to_string(damage));
	}
	outStatus.DoDamage(damage, CurrentDamageType(), &inHitInfo);
}

float Bullet::ComputeDamage(float inDistance) const
{
	// With damage 40 to 20 and falloff from 10 to 30 m, a hit at 25 m has a share of 15 / 20 =
	// 0.75 and deals 25. Nearer than 10 m the share is clamped to 0, beyond 30 m to 1.
	const float band = m_Properties.FalloffDistanceMax - m_Properties.FalloffDistanceMin;
	const float way = inDistance - m_Properties.FalloffDistanceMin;
	// Without a falloff band, the damage drops in one step.
	const float share = band > 0.0f ? engine::Clamp01(way / band) : (way > 0.0f ? 1.0f : 0.0f);
	return engine::Lerp(m_Properties.DamageMax, m_Properties.DamageMin, share);
}

void Bullet::ApplyForce(ObjectStatus& outStatus, const RaycastHit& inHit, const HitInfo& inHitInfo) const
{
	if (m_Properties.Force == 0.0f)
	{
		return;
	}
	outStatus.ApplyForce(m_Properties.Force, &inHitInfo);
	engine::RigidBody* body = inHit.collider ? inHit.collider->Body() : nullptr;
	// Physics moves kinematic bodies by script, so a force would have no effect on them.
	if (body != nullptr && !body->IsKinematic())
	{
		body->AddForceAtPosition(m_Forward * m_Properties.Force, inHit.point);
	}
}

void Bullet::CountForOwner(ScoreDefs::EventType inEvent) const
{
	if (MatchStatsHolder* book = MatchStatsHolder::Instance())
	{
		// Needs an owner, which `HandleHit` has checked before it counts.
		book->UpdatePlayerCounters(m_OwnerBrain->PlayFabID(), inEvent);
	}
}

// --- Shared by all weapons ---

void Bullet::SendBulletEvent(const engine::SceneObject& inRoot, const Vector3& inPosition, const Quaternion& inRotation)
{
	const auto event = CreateBulletEvent::Create(engine::EventTargets::Others);
	event->SetPosition(inPosition);
	// Only the direction is sent, so any roll of the rotation is lost.
	event->SetDirection(inRotation.Forward());
	event->SetSource(NetworkingEventSupport::GetNetEntityFromTransform(&inRoot));
	event->SetFrame(engine::Network::ServerFrame());
	engine::Network::Send(event);
}

BaseBrain_Component* Bullet::GetTargetBrain(const ObjectStatus& inTarget)
{
	engine::SceneObject& root = inTarget.Holder().Root();
	// The initializer on the root knows its brain directly. Only bodies without one need the
	// search through the children.
	const auto* body = root.GetComponent<EnemyInitializer>();
	return body != nullptr ? body->BrainComponent() : root.GetComponentInChildren<BaseBrain_Component>(true);
}

bool Bullet::IsFriendlyFire(const BasicBrain& inOwnerBrain, const ObjectStatus& inTarget)
{
	const BaseBrain_Component* component = GetTargetBrain(inTarget);
	const BasicBrain* target = component != nullptr ? component->GetBrain() : nullptr;
	// Targets without a brain have no side, so they can always be damaged.
	if (target == nullptr || target->Type == GameDefs::EnemyType::TripMine)
	{
		return false;
	}
	return !TeamAIDefs::IsEnemy(inOwnerBrain.GetID().Side, target->GetID().Side);
}

bool Bullet::OverlapsShooter(const BasicBrain& inShooter, engine::SceneObject& inPart, std::optional<Vector3> inSeenAt)
{
	engine::SceneObject* shooter = inShooter.Memory().RootTransform.Get();
	engine::SceneObject& body = inPart.Root();
	// The shooter's own body is no teammate, so it returns false here. `IsOwnersBody` excludes its
	// hitboxes separately.
	if (shooter == nullptr || &body == &shooter->Root() ||
	    !OutlineMesh::IsNear(shooter->Position(), inSeenAt.value_or(body.Position())))
	{
		return false;
	}
	// Only characters are hidden this close to the shooter. Sentry guns stay visible, and stop bullets.
	const auto* status = body.GetComponentInChildren<HumanStatus>(true);
	return status != nullptr && IsFriendlyFire(inShooter, *status);
}

void Bullet::SetBoneType(const ObjectStatus& inTarget, HitInfo& outHit)
{
	const auto* part = dynamic_cast<const BodyPartStatus*>(&inTarget);
	// Shields can be body parts too, but a hit on one must not count as a hit on the bone behind
	// it, so the bone stays as it was.
	if (part != nullptr && part->Holder().Layer() != Physics::Shield)
	{
		outHit.m_BoneType = part->BoneType();
	}
}
