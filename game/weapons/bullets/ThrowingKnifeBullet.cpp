#include "game/weapons/bullets/ThrowingKnifeBullet.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/net/Hitbox.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/LodGroup.h"
#include "engine/render/ParticleSystem.h"
#include "game/characters/health/BodyPartStatus.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/records/BasicBrain.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/scene/PseudoObjectLinker.h"
#include "game/fx/impacts/SoundParticleManager.h"

#include <algorithm>
#include <string_view>

using engine::BodyBone;
using engine::Hitbox;
using engine::Quaternion;
using engine::Vector3;
using SoundParticleTable::Material;

namespace
{

const engine::Registration<ThrowingKnifeBullet> KNIFE_BULLET_REGISTRATION("ThrowingKnifeBullet");

constexpr float SECONDS_UNTIL_GONE = 4.0f;
constexpr float MIN_LOOK_AHEAD = 0.001f;
constexpr float MAX_ANGULAR_VELOCITY = 500.0f;
constexpr Vector3 SPIN{-1800.0f, 0.0f, 0.0f};
constexpr float MIN_TILT = -25.0f;
constexpr float MAX_TILT = 5.0f;
// How deep in the body it sticks.
constexpr float STICKING_DEPTH = 0.1f;

// Scripted bodies can only be hit through their colliders, not through hitboxes.
bool IsScripted(const engine::SceneObject& inRoot)
{
	constexpr std::string_view PREFIX = "Scripted_";
	const std::string_view name = inRoot.Name();
	const std::size_t length = std::min(name.size(), PREFIX.size());
	return name.substr(0, length) == PREFIX.substr(0, length);
}

BodyBone LegBone(const Vector3& inLocalPoint)
{
	if (inLocalPoint.Y >= 0.0f)
	{
		return inLocalPoint.X >= 0.0f ? BodyBone::RightUpperLeg : BodyBone::LeftUpperLeg;
	}
	return inLocalPoint.X >= 0.0f ? BodyBone::RightLowerLeg : BodyBone::LeftLowerLeg;
}

} // namespace

void ThrowingKnifeBullet::Describe(engine::TypeDescription& outType)
{
	BulletWithEffect::Describe(outType);
	outType.Field("m_VelocityToForward", &ThrowingKnifeBullet::m_VelocityToForward);
	outType.Field("m_ThrowImpulseMultiplier", &ThrowingKnifeBullet::m_ThrowImpulseMultiplier);
	outType.Field("m_SoundWhileMoving", &ThrowingKnifeBullet::m_SoundWhileMoving);
	outType.Field("m_ParticleWhileMoving", &ThrowingKnifeBullet::m_ParticleWhileMoving);
	outType.Field("m_PseudoObjectLinker", &ThrowingKnifeBullet::m_PseudoObjectLinker);
	outType.Field("m_TriggerCollider", &ThrowingKnifeBullet::m_TriggerCollider);
}

// --- Lifetime ---

void ThrowingKnifeBullet::HandleCreated()
{
	BulletWithEffect::HandleCreated();
	for (engine::Renderer* renderer : Holder().GetComponentsInChildren<engine::Renderer>(true))
	{
		m_Renderers.emplace_back(renderer);
	}
	m_LODGroup = GetComponentInChildren<engine::LodGroup>(true);
	EnableRenderers(false);
}

void ThrowingKnifeBullet::HandleEnabled()
{
	EnableRenderers(true);
	if (m_HandleCollisionWhileEnabled)
	{
		EnablePhysics(true);
	}
	if (m_VelocityToForward)
	{
		StartTask(TurnAlongVelocity());
	}
	if (m_TriggerCollider)
	{
		m_TriggerCollider->SetEnabled(true);
	}
}

void ThrowingKnifeBullet::HandleDisabled()
{
	EnablePhysics(false);
	if (m_TriggerCollider)
	{
		m_TriggerCollider->SetEnabled(false);
	}
}

void ThrowingKnifeBullet::EnableRenderers(bool inIsEnabled)
{
	for (const engine::Ref<engine::Renderer>& renderer : m_Renderers)
	{
		if (renderer)
		{
			renderer->SetEnabled(inIsEnabled);
		}
	}
	if (m_LODGroup)
	{
		m_LODGroup->SetEnabled(inIsEnabled);
	}
}

void ThrowingKnifeBullet::DeactivateRenderers()
{
	EnableRenderers(false);
	OnRenderersDeactivated();
}

void ThrowingKnifeBullet::TryDestroy()
{
	StartTask(DeactivateAfter(SECONDS_UNTIL_GONE));
}

// --- The throw ---

void ThrowingKnifeBullet::SetOwnerBrain(engine::Ref<BasicBrain> inBrain)
{
	BulletWithEffect::SetOwnerBrain(std::move(inBrain));
	OnOwnerChanged();
}

void ThrowingKnifeBullet::SetProperties(float inSpeed, float inMaxDistance, float inDamage, float inFalloffDistanceMin,
                                        float inFalloffDistanceMax, float inForce, float inSecondaryDamage,
                                        float inSecondaryForce, float inCriticalDamageMultiplier)
{
	SetBulletProperties({inSpeed, inMaxDistance, inDamage, inDamage, inFalloffDistanceMin, inFalloffDistanceMax,
	                     inForce, inSecondaryDamage, inSecondaryForce, inCriticalDamageMultiplier});
}

void ThrowingKnifeBullet::Throw(const Vector3& inStart, const Quaternion& inRotation, const Vector3& inVelocity)
{
	SetBulletPosition(inStart, inRotation);
	m_Velocity = inVelocity;
	Activate();
	OnOwnerChanged(); // its listeners ignore changes before the activation
	if (engine::RigidBody* body = Rigidbody())
	{
		body->AddForce(inVelocity, engine::ForceMode::VelocityChange);
	}
	AddRelativeTorque();
}

engine::RigidBody* ThrowingKnifeBullet::Rigidbody() const
{
	return GetComponent<engine::RigidBody>();
}

void ThrowingKnifeBullet::EnablePhysics(bool inIsEnabled)
{
	if (engine::RigidBody* body = Rigidbody())
	{
		body->SetKinematic(!inIsEnabled);
	}
}

void ThrowingKnifeBullet::AddRelativeTorque()
{
	if (engine::RigidBody* body = Rigidbody())
	{
		body->SetMaxAngularVelocity(MAX_ANGULAR_VELOCITY);
		body->AddRelativeTorque(SPIN, engine::ForceMode::VelocityChange);
	}
}

float ThrowingKnifeBullet::GetSuggestedImpulseInner(float inDistance)
{
	return engine::Lerp(8.0f, 28.0f, engine::Clamp01(inDistance / 5.0f));
}

float ThrowingKnifeBullet::GetSuggestedImpulseMultiplied(float inDistance) const
{
	return GetSuggestedImpulseInner(inDistance) * m_ThrowImpulseMultiplier;
}

engine::Task ThrowingKnifeBullet::TurnAlongVelocity()
{
	while (IsEnabled())
	{
		const engine::RigidBody* body = Rigidbody();
		if (body != nullptr && !body->IsKinematic() && body->Velocity() != Vector3::Zero())
		{
			Holder().SetRotation(Quaternion::LookRotation(body->Velocity().Normalized()));
		}
		co_await engine::NextFrame();
	}
}

// --- The flight ---

float ThrowingKnifeBullet::GetRaySize() const
{
	return std::max(engine::Time::Delta() * m_Properties.Speed, MIN_LOOK_AHEAD);
}

Vector3 ThrowingKnifeBullet::FlightDirection() const
{
	const engine::RigidBody* body = Rigidbody();
	const Vector3 velocity = body != nullptr ? body->Velocity() : Vector3::Zero();
	return (velocity != Vector3::Zero() ? velocity : m_Velocity).Normalized();
}

engine::Task ThrowingKnifeBullet::HandleBulletMovement(int inTaskID)
{
	if (!m_IsOwner)
	{
		co_return;
	}
	Vector3 seenUpTo = Holder().Position();
	while (m_BulletTaskID == inTaskID && m_DistanceTraveled < m_Properties.MaxDistance)
	{
		// The knife may have flown farther than the last ray reached, and rays ignore what they start in. So each ray
		// starts where the last one ended.
		const Vector3 direction = FlightDirection();
		const float unseen = std::max(engine::Dot(Holder().Position() - seenUpTo, direction), 0.0f);
		const engine::Ray ray{Holder().Position() - direction * unseen, direction};
		float size = GetRaySize();
		seenUpTo = Holder().Position() + direction * size;
		if (const std::optional<RaycastHit> hit = LookAhead(ray, unseen + StepReach(size)))
		{
			HandleHit(ray, *hit, false, size);
			StickKnife(hit->point, false);
			PseudoLink(hit->transform.Get());
			break;
		}
		m_DistanceTraveled += size;
		co_await engine::NextFrame();
	}
	TryDestroy();
}

std::optional<Bullet::RaycastHit> ThrowingKnifeBullet::LookAhead(const engine::Ray& inRay, float inReach)
{
	std::optional<HitboxRaycastHit> hitbox = DoAuthoritativeRayCast(inRay, inReach);
	if (hitbox && IsScripted(hitbox->Hit.transform->Root()))
	{
		hitbox.reset();
	}
	m_Hitbox = hitbox ? hitbox->Box : nullptr;
	// Knives fly through shields, and through the thrower's own body.
	const engine::SceneObject* thrower = OwnerBrain() != nullptr ? OwnerBrain()->Memory().RootTransform.Get() : nullptr;
	std::optional<RaycastHit> collider;
	for (const engine::RayHit& hit :
	     engine::PhysicsWorld::RaycastAll(inRay, inReach, m_HitLayerMask & ~Physics::Bit(Physics::Shield)))
	{
		if (&hit.Collider->Holder().Root() != thrower)
		{
			collider.emplace(hit);
			break;
		}
	}
	return PrepareHit(collider, hitbox ? std::optional(hitbox->Hit) : std::nullopt);
}

bool ThrowingKnifeBullet::HandleHit(const engine::Ray& inRay, const RaycastHit& inHit, bool inFliesOn, float&)
{
	if (!inFliesOn)
	{
		AttachProjectileToCollider(inHit, inRay.Direction);
	}
	const Surface surface = GetMaterial(inHit.transform.Get());
	BulletWithEffect::CreateParticle(surface.Material, surface.DoDecal, inHit);
	m_KnifeHitInfo = {};
	if (OwnerBrain() == nullptr || !inHit.transform)
	{
		return true;
	}
	m_KnifeHitInfo.m_HitPoint = inHit.point;
	m_KnifeHitInfo.m_Material = surface.Material;
	if (const auto* status = inHit.transform->GetComponent<ObjectStatus>())
	{
		HitInfo hitInfo = MakeHitInfo(m_Forward, inHit);
		SetBoneType(*status, hitInfo);
		m_KnifeHitInfo.m_TargetTransform = inHit.transform->Root();
		m_KnifeHitInfo.m_BoneType = hitInfo.m_BoneType;
		if (m_Hitbox && NetworkingUtilities::IsServer())
		{
			PlayerHitOnServer(*status, inHit.point);
		}
	}
	return true;
}

// On the server, players have no bones to stick to: the position is derived from the hitbox.
void ThrowingKnifeBullet::PlayerHitOnServer(const ObjectStatus& inStatus, const Vector3& inPoint)
{
	const Hitbox& box = *m_Hitbox;
	const engine::SceneObject& bone = box.Holder();
	const auto* part = dynamic_cast<const BodyPartStatus*>(&inStatus);
	const ObjectStatus* whole = part != nullptr ? part->RootBodyPartStatus() : nullptr;
	m_KnifeHitInfo.m_Material =
	    (whole != nullptr ? *whole : inStatus).ActualSP() > 0.0f ? Material::Mechanical : Material::Flesh;

	const Vector3 local = bone.InverseTransformPoint(inPoint) - box.Center();
	const Vector3 up = Vector3::Up() * (box.BoxSize().Y * (local.Y >= 0.0f ? 0.25f : -0.25f));
	Vector3 aim = bone.TransformPoint(box.Center());
	Vector3 shift;
	switch (box.Part())
	{
	case Hitbox::BodyPart::Head:
		m_KnifeHitInfo.m_BoneType = BodyBone::Head;
		break;
	case Hitbox::BodyPart::Chest:
		m_KnifeHitInfo.m_BoneType = local.Y >= 0.0f ? BodyBone::Chest : BodyBone::Hips;
		aim += up;
		shift = bone.Forward() * STICKING_DEPTH;
		break;
	case Hitbox::BodyPart::Other:
		m_KnifeHitInfo.m_BoneType = LegBone(local);
		aim += up + bone.Right() * (box.BoxSize().X * (local.X >= 0.0f ? 0.25f : -0.25f));
		break;
	}
	m_KnifeHitInfo.m_HitPoint = inPoint + (aim - inPoint).Normalized() * STICKING_DEPTH + shift;
	m_Hitbox = nullptr;
}

// --- Impact ---

void ThrowingKnifeBullet::StickKnife(const Vector3& inContactPoint, bool inIsSynchronized)
{
	if (IsNonOwnerAndSynchronized && !inIsSynchronized)
	{
		return;
	}
	if (m_SoundWhileMoving)
	{
		m_SoundWhileMoving->Stop();
	}
	if (m_ParticleWhileMoving)
	{
		m_ParticleWhileMoving->StopEmitting();
	}
	FireKnifeHitEvent();
	TryDestroy();
	PositionKnife(inContactPoint, inIsSynchronized);
}

void ThrowingKnifeBullet::PositionKnife(const Vector3& inContactPoint, bool inIsSynchronized)
{
	EnablePhysics(false);
	if (inIsSynchronized)
	{
		Holder().SetPosition(inContactPoint);
	}
	const Vector3 axis = engine::Cross(m_Velocity, Vector3::Up());
	const Vector3 tilted = Quaternion::FromAxis(engine::Random::Range(MIN_TILT, MAX_TILT), axis) * m_Velocity;
	Holder().SetRotation(Quaternion::FromTo(Holder().Up(), tilted) * Holder().Rotation());
}

void ThrowingKnifeBullet::PseudoLink(engine::SceneObject* inParent)
{
	if (m_PseudoObjectLinker)
	{
		m_PseudoObjectLinker->LinkToObject(inParent);
	}
}

void ThrowingKnifeBullet::CreateParticle(Material inMaterial, const Vector3& inPosition)
{
	SoundParticleManager::CreateSoundAndParticle(inMaterial, m_DamageType, inPosition,
	                                             Quaternion::LookRotation(-Holder().Up()));
}

void ThrowingKnifeBullet::ApplyDamage(ObjectStatus& outStatus, const Vector3& inPosition, BodyBone inBone,
                                      float inDistance, engine::SceneObject* inOwnerRoot)
{
	if (OwnerBrain() == nullptr || IsFriendlyFire(*OwnerBrain(), outStatus))
	{
		return;
	}
	const Vector3 direction = Holder().Up();
	HitInfo hit = MakeHitInfo(inOwnerRoot, inPosition, direction, -direction);
	hit.m_BoneType = inBone;
	const bool isPart = dynamic_cast<const BodyPartStatus*>(&outStatus) != nullptr;
	DealDamage(outStatus, inDistance, isPart && inBone == BodyBone::Head, hit);
}
