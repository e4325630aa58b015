#include "game/weapons/explosives/ExplosiveObject.h"

#include "engine/core/Fields.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Light.h"
#include "engine/render/LodGroup.h"
#include "engine/render/ParticleSystem.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/perception/HearEngine.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/GameModeData.h"

#include <algorithm>

using engine::SceneObject;
using engine::Vector3;

namespace
{

const engine::Registration<ExplosiveObject> EXPLOSIVE_REGISTRATION("ExplosiveObject");

constexpr float MIN_RADIUS = 1.0f;
constexpr float MAX_EXPLOSION_RADIUS = 10.0f;
constexpr float MIN_EFFECT = 4.0f;

// Explosions check the line of sight from this height, so that a kerb doesn't block those on the ground.
constexpr float SIGHT_HEIGHT = 1.5f;
constexpr float BELOW_CEILING = 0.05f;
constexpr float CHAIN_HEIGHT = 0.5f;

// All enabled ones.
std::vector<engine::Ref<ExplosiveObject>>& AllExplosiveObjects()
{
	static std::vector<engine::Ref<ExplosiveObject>> objects;
	return objects;
}

// In PvP matches, only the server deals damage.
bool CanDealExplosionDamage()
{
	return NetworkingUtilities::HasAuthority() || !GameModeData::IsPvpMultiplayer();
}

std::vector<DistanceInfo> BrainsAround(const SceneObject& inSource, float inRadius)
{
	std::vector<DistanceInfo> found;
	if (const TeamAIManager* manager = TeamAIManager_Component::Instance())
	{
		manager->GetBrainsInRange(inSource, inRadius, found);
	}
	return found;
}

// Line of sight from a thrown explosive to its target. Under a ceiling it starts right below it: SIGHT_HEIGHT would be
// in the ceiling or on the floor above.
std::optional<ExplosiveObject::Sight> FindTarget(const Vector3& inSourcePosition, const BaseMemory& inTarget)
{
	const SceneObject* const aim = inTarget.GetShootAtTransform();
	const SceneObject* const feet = inTarget.GetReferenceTransform();
	const auto cover =
	    engine::PhysicsWorld::Raycast({inSourcePosition, Vector3::Up()}, SIGHT_HEIGHT, Physics::Obstacles);
	if (cover && aim != nullptr && feet != nullptr)
	{
		const auto sight =
		    ExplosiveObject::CanSeeTarget(inSourcePosition, aim, std::max(cover->Distance - BELOW_CEILING, 0.0f));
		// A car or a table beside the target is no ceiling: it is above the target's feet and below the chest.
		const bool isCeiling = cover->Point.Y <= feet->Position().Y || cover->Point.Y >= aim->Position().Y;
		if (sight || isCeiling)
		{
			return sight;
		}
	}
	return ExplosiveObject::CanSeeTarget(inSourcePosition, aim, SIGHT_HEIGHT);
}

void ApplyExplosionDamage(ObjectStatus& outStatus, const ExplosionProperties& inExplosion, float inPower,
                          const HitInfo& inHit)
{
	outStatus.DoDamage(inPower * inExplosion.Damage, inExplosion.DamageType, &inHit);
	if (inExplosion.Force > 0.0f && dynamic_cast<HumanStatus*>(&outStatus) != nullptr)
	{
		outStatus.ApplyForce(inPower * inExplosion.Force, &inHit);
	}
}

float ComputeFalloff(float inDistance, float inRadius, float inFalloffMax, float inFalloffMin)
{
	if (inFalloffMax <= 0.0f || inFalloffMin <= 0.0f)
	{
		return engine::Clamp01(1.0f - inDistance / inRadius);
	}
	const float band = inFalloffMax - inFalloffMin;
	return band <= 0.0f || inDistance < inFalloffMin ? 1.0f
	                                                 : engine::Clamp01(1.0f - (inDistance - inFalloffMin) / band);
}

} // namespace

void ExplosiveObject::Describe(engine::TypeDescription& outType)
{
	Bullet::Describe(outType);
	outType.Field("m_ExplosionTemplate", &ExplosiveObject::m_ExplosionTemplate);
	outType.Field("m_Radius", &ExplosiveObject::m_Radius);
	outType.Field("m_ObjectStatus", &ExplosiveObject::m_ObjectStatus);
}

// --- Lifetime ---

void ExplosiveObject::HandleCreated()
{
	for (engine::Renderer* renderer : Holder().GetComponentsInChildren<engine::Renderer>(true))
	{
		m_Visible.emplace_back(renderer);
	}
	for (engine::Light* lamp : Holder().GetComponentsInChildren<engine::Light>(true))
	{
		m_Visible.emplace_back(lamp);
	}
	m_LODGroup = GetComponentInChildren<engine::LodGroup>(true);
	EnableRenderer(false);
	if (m_ExplosionTemplate)
	{
		SceneObject& explosion = *m_ExplosionTemplate.Instantiate();
		Extensions::LinkAndResetTransform(explosion, &Holder());
		if (const auto* particles = explosion.GetComponentInChildren<engine::ParticleSystem>(true))
		{
			m_DeactivateAfter = std::max(MIN_EFFECT, 1.2f * particles->Duration());
		}
		explosion.SetActive(false);
		m_ExplosionSceneObject = explosion;
	}
}

void ExplosiveObject::HandleEnabled()
{
	EnableRenderer(true);
	AllExplosiveObjects().emplace_back(this);
	if (m_ObjectStatus)
	{
		m_ObjectStatus->Restart();
		Listen(m_ObjectStatus->OnDestruction, &ExplosiveObject::ObjectStatusOnDestruction);
	}
}

void ExplosiveObject::HandleDisabled()
{
	std::erase_if(AllExplosiveObjects(),
	              [this](const engine::Ref<ExplosiveObject>& inEach) { return !inEach || inEach.Get() == this; });
	if (m_ExplosionSceneObject)
	{
		m_ExplosionSceneObject->SetActive(false);
	}
}

void ExplosiveObject::EnableRenderer(bool inIsEnabled)
{
	for (const engine::Ref<engine::Component>& part : m_Visible)
	{
		if (part)
		{
			part->SetEnabled(inIsEnabled);
		}
	}
	if (m_LODGroup)
	{
		m_LODGroup->SetEnabled(inIsEnabled);
	}
}

void ExplosiveObject::TryDestroy()
{
	StartTask(DeactivateAfter(m_DeactivateAfter));
}

// --- The explosion ---

void ExplosiveObject::ObjectStatusOnDestruction(float, DamageType, const HitInfo*)
{
	Explode(Holder().Position(), false);
}

void ExplosiveObject::Explode(const Vector3&, bool inIsSynchronizedExplosion)
{
	if (!IsNonOwnerAndSynchronized || inIsSynchronizedExplosion)
	{
		ExecuteExplosion({m_Radius, m_Properties.SecondaryDamage, CurrentDamageType(), m_Properties.SecondaryForce},
		                 -1.0f, -1.0f);
	}
}

void ExplosiveObject::Explode(const Vector3&, float inFalloffMax, float inFalloffMin, bool inIsSynchronizedExplosion)
{
	if (!IsNonOwnerAndSynchronized || inIsSynchronizedExplosion)
	{
		const float radius =
		    inFalloffMax > 0.0f ? std::clamp(inFalloffMax, MIN_RADIUS, MAX_EXPLOSION_RADIUS) : m_Radius;
		ExecuteExplosion({radius, m_Properties.SecondaryDamage, CurrentDamageType(), m_Properties.SecondaryForce},
		                 inFalloffMax, inFalloffMin);
	}
}

void ExplosiveObject::ExecuteExplosion(const ExplosionProperties& inExplosion, float inFalloffMax, float inFalloffMin)
{
	ShowExplosion();
	DamageSurroundings(*this, Holder(), inExplosion, inFalloffMax, inFalloffMin);
	ReportExplosion();
	FireExplosionEvent();
	EnableRenderer(false);
	TryDestroy();
}

void ExplosiveObject::ShowExplosion()
{
	if (m_ExplosionSceneObject)
	{
		m_ExplosionSceneObject->SetPose(Holder().Position(), {});
		m_ExplosionSceneObject->SetActive(true);
	}
}

void ExplosiveObject::ReportExplosion()
{
	HearEngine* ear = HearEngine::Instance();
	if (OwnerBrain() != nullptr && ear != nullptr)
	{
		ear->CreateSoundEvent(OwnerBrain(), HearEngine::EventType::Explosion);
	}
}

// --- Explosions of all kinds ---

std::optional<ExplosiveObject::Sight>
ExplosiveObject::CanSeeTarget(const Vector3& inSourcePosition, const SceneObject* inAimTransform, float inHeightOffset)
{
	if (inAimTransform == nullptr)
	{
		return std::nullopt;
	}
	const Vector3 probe = inSourcePosition + Vector3::Up() * inHeightOffset;
	const Vector3 way = inAimTransform->Position() - probe;
	const Sight sight{way.Normalized(), way.Length()};
	const bool isHidden =
	    engine::PhysicsWorld::Raycast({probe, sight.Direction}, sight.Distance, Physics::Obstacles).has_value();
	return isHidden ? std::nullopt : std::optional(sight);
}

void ExplosiveObject::DamageObjects(BasicBrain* inSourceBrain, SceneObject& inSource,
                                    const ExplosionProperties& inExplosion)
{
	const Vector3 from = inSource.Position() + Vector3::Up() * CHAIN_HEIGHT;
	// A copy, because explosives that explode in turn leave the list.
	const std::vector<engine::Ref<ExplosiveObject>> objects = AllExplosiveObjects();
	for (const engine::Ref<ExplosiveObject>& object : objects)
	{
		ObjectStatus* status = object ? object->m_ObjectStatus.Get() : nullptr;
		if (status == nullptr || &object->Holder() == &inSource)
		{
			continue;
		}
		const Vector3 way = from - object->Holder().Position();
		if (way.SquaredLength() >= inExplosion.Radius * inExplosion.Radius)
		{
			continue;
		}
		const Vector3 direction = way.Normalized();
		const HitInfo hit(inSourceBrain, &inSource, from, direction, -direction, WeaponDefs::WeaponID::Error);
		ApplyExplosionDamage(*status, inExplosion, engine::Clamp01(1.0f - way.Length() / inExplosion.Radius), hit);
	}
}

void ExplosiveObject::DamageSurroundings(const Bullet& inBullet, SceneObject& inSource,
                                         const ExplosionProperties& inExplosion, float inFalloffMax, float inFalloffMin)
{
	if (!CanDealExplosionDamage())
	{
		return;
	}
	for (const DistanceInfo& found : BrainsAround(inSource, inExplosion.Radius))
	{
		const BasicBrain* target = found.Brain();
		ObjectStatus* status = target != nullptr ? target->Memory().ObjectStatus.Get() : nullptr;
		const SceneObject* aim = target != nullptr ? target->Memory().GetShootAtTransform() : nullptr;
		const std::optional<Sight> sight =
		    target != nullptr ? FindTarget(inSource.Position(), target->Memory()) : std::nullopt;
		if (status == nullptr || !sight)
		{
			continue;
		}
		const HitInfo hit = inBullet.MakeHitInfo(&inSource, aim->Position(), sight->Direction, -sight->Direction);
		ApplyExplosionDamage(*status, inExplosion,
		                     ComputeFalloff(sight->Distance, inExplosion.Radius, inFalloffMax, inFalloffMin), hit);
	}
	DamageObjects(inBullet.OwnerBrain(), inSource, inExplosion);
}

void ExplosiveObject::DamageSurroundings(BasicBrain* inSourceBrain, SceneObject& inSource,
                                         const ExplosionProperties& inExplosion, bool inDamageSelf,
                                         bool inDamageFriends, WeaponDefs::WeaponID inWeapon)
{
	if (inSourceBrain == nullptr || !CanDealExplosionDamage())
	{
		return;
	}
	const Vector3 position = inSource.Position();
	for (const DistanceInfo& found : BrainsAround(inSource, inExplosion.Radius))
	{
		const BasicBrain* target = found.Brain();
		if (target == nullptr)
		{
			continue;
		}
		const bool isMeant =
		    target == inSourceBrain
		        ? inDamageSelf
		        : inDamageFriends || TeamAIDefs::IsEnemy(inSourceBrain->GetID().Side, target->GetID().Side);
		if (isMeant)
		{
			DamageBrain(inSourceBrain, inSource, position, *target, inExplosion, inWeapon);
		}
	}
	DamageObjects(inSourceBrain, inSource, inExplosion);
}

void ExplosiveObject::DamageBrain(BasicBrain* inSourceBrain, SceneObject& inSource, const Vector3& inSourcePosition,
                                  const BasicBrain& inTarget, const ExplosionProperties& inExplosion,
                                  WeaponDefs::WeaponID inWeapon)
{
	ObjectStatus* status = inTarget.Memory().ObjectStatus.Get();
	const SceneObject* aim = inTarget.Memory().GetShootAtTransform();
	const std::optional<Sight> sight = CanSeeTarget(inSourcePosition, aim, SIGHT_HEIGHT);
	if (inSourceBrain == nullptr || status == nullptr || !sight)
	{
		return;
	}
	const HitInfo hit(inSourceBrain, &inSource, aim->Position(), sight->Direction, -sight->Direction, inWeapon);
	ApplyExplosionDamage(*status, inExplosion, engine::Clamp01(2.0f * (1.0f - sight->Distance / inExplosion.Radius)),
	                     hit);
}
