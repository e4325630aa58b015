/*
 * Holds the logic of melee hits and of a watch for characters that drop out of the level. For
 * attacks, the brain's level sets a base damage, a multiplier scales it, and a short ray finds the
 * target that receives damage, effects and force. The watch is a repeating task that compares the
 * current height with a stored one and kills the character if the drop is too large. Raising its
 * m_TaskID ends the previous watch, so only the newest keeps running.
 */
#include "unused/ai/controllers/AttackActionsBase.h"

#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/ai/controllers/AIController.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/core/scene/Physics.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/fx/impacts/SoundParticleManager.h"
#include "game/fx/impacts/SoundParticleMaterial.h"
#include "game/match/respawn/PlayerRespawnPoint.h"
#include "game/match/respawn/PlayerRespawnPointManager.h"
#include "game/player/control/PlayerController.h"

#include <algorithm>

namespace
{

const engine::Registration<AttackActionsBase> ATTACK_ACTIONS_BASE("AttackActionsBase");
const engine::Registration<FallThroughDetector> FALL_THROUGH_DETECTOR("FallThroughDetector");
const engine::Registration<AIScanBlocker> AI_SCAN_BLOCKER("AIScanBlocker");

using engine::Vector3;

constexpr float DAMAGE_TO_FORCE_MULTIPLIER = 4.0f;
constexpr float LARGEST_FORCE = 8.0f;
constexpr float REACH = 1.5f;

constexpr float MAX_FALL = 300.0f;
constexpr float LOWEST_HIPS = -5.0f;
constexpr float CHECK_INTERVAL = 3.0f;

} // namespace

BasicBrain* AttackActionsBase::GetBrain() const
{
	const AIController* const controller = GetComponent<AIController>();
	return controller != nullptr ? controller->GetBrain() : nullptr;
}

void AttackActionsBase::HandleStarted()
{
	if (BasicBrain* brain = GetBrain())
	{
		// Sets the damage for the level the brain already has, without waiting for a level change.
		// Before that, m_BaseDamage is 0.
		HandleLevelChanged(*brain, brain->Level());
	}
}

void AttackActionsBase::HandleEnabled()
{
	if (BasicBrain* brain = GetBrain())
	{
		Listen(brain->OnLevelChanged, &AttackActionsBase::HandleLevelChanged);
	}
}

void AttackActionsBase::HandleLevelChanged(BasicBrain&, int inLevel)
{
	m_BaseDamage = LevelStats::GetWeaponDmg(inLevel, 1, Rarity::Standard);
}

engine::SceneObject* AttackActionsBase::TryRegularHitDamageMultiplier(BasicBrain& inBrain, engine::SceneObject& inRoot,
                                                                      float inDamageMultiplier, bool inApplyForce,
                                                                      float inHeightOffset) const
{
	// A multiplier of 1.5 gives a force of 6; a multiplier of 3 would give 12 and is capped at 8.
	const float force = inApplyForce ? std::min(inDamageMultiplier * DAMAGE_TO_FORCE_MULTIPLIER, LARGEST_FORCE) : 0.0f;
	return TryRegularHitDamage(inBrain, inRoot, m_BaseDamage * inDamageMultiplier, force, inHeightOffset);
}

engine::SceneObject* AttackActionsBase::TryRegularHitDamage(BasicBrain& inBrain, engine::SceneObject& inRoot,
                                                            float inDamage, float inForce, float inHeightOffset)
{
	const Vector3 forward = inRoot.Forward();
	// The reach grows with the root's size: at a world scale of 2 the ray is 3 units long.
	const auto hit = engine::PhysicsWorld::Raycast({inRoot.Position() + Vector3::Up() * inHeightOffset, forward},
	                                               REACH * inRoot.WorldScale().X, Physics::Characters);
	if (!hit)
	{
		return nullptr;
	}
	engine::SceneObject& target = hit->Collider->Holder();
	// A hit object without a status takes no damage but is still returned, so a result other than
	// nullptr doesn't prove that damage was done.
	if (ObjectStatus* status = target.GetComponent<ObjectStatus>())
	{
		// The direction of the blow and its reverse are passed on; the surface's own normal isn't
		// used.
		const HitInfo info(&inBrain, &inRoot, hit->Point, forward, -forward, WeaponDefs::WeaponID::Error);
		status->DoDamage(inDamage, DestructionDefs::DamageType::Melee, &info);
		const auto* surface = target.GetComponent<SoundParticleMaterial>();
		// Objects without a SoundParticleMaterial count as flesh. The effect faces back along the
		// ray, towards the attacker.
		SoundParticleManager::CreateSoundAndParticle(
		    surface != nullptr ? surface->GetMaterial() : SoundParticleTable::Material::Flesh,
		    DestructionDefs::DamageType::ShotBig, hit->Point, engine::Quaternion::LookRotation(-forward));
		if (inForce > 0.0f)
		{
			status->ApplyForce(inForce, &info);
		}
	}
	return &target;
}

void FallThroughDetector::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_ObjectStatus", &FallThroughDetector::m_ObjectStatus);
	outType.Field("m_Hips", &FallThroughDetector::m_Hips);
}

void FallThroughDetector::HandleEnabled()
{
	// The reference height has to be current before the watch starts, or an old height could look
	// like a fall.
	HandleRevival();
	if (auto* player = dynamic_cast<PlayerStatus*>(m_ObjectStatus.Get()))
	{
		Listen(player->OnReset, &FallThroughDetector::HandleRevival);
	}
	// The new ID ends a watch that is still waiting from before.
	StartTask(Watch(++m_TaskID));
}

void FallThroughDetector::HandleRevival()
{
	// The present height becomes the reference, so being placed lower down on a reset doesn't
	// count as falling.
	m_OriginalY = Holder().Position().Y;
}

bool FallThroughDetector::HasFallen() const
{
	// From a starting height of 20, the limit is passed below -280. The hips are measured relative
	// to their parent, which also catches a body that sinks while its root stays in place.
	return m_OriginalY - Holder().Position().Y > MAX_FALL || (m_Hips && m_Hips->LocalPosition().Y < LOWEST_HIPS);
}

// Checks every three seconds, so a fall may be noticed that much later. The task ends on death, on
// a newer task ID or after killing the character.
engine::Task FallThroughDetector::Watch(int inTaskID)
{
	co_await engine::NextFrame();
	while (inTaskID == m_TaskID && m_ObjectStatus && !m_ObjectStatus->IsDeath())
	{
		if (HasFallen())
		{
			KillSelf();
			co_return;
		}
		co_await engine::Seconds(CHECK_INTERVAL);
	}
}

void FallThroughDetector::KillSelf()
{
	// m_ObjectStatus must be set here; Watch checks it before calling.
	m_ObjectStatus->ForceDeath(-1.0f, DestructionDefs::DamageType::Script, nullptr);
}

void FallThroughDetector::TeleportOnPlayer()
{
	if (const PlayerController* player = engine::FindComponent<PlayerController>())
	{
		Holder().SetPosition(player->Holder().Position() + Vector3::Up() * 0.5f);
	}
}

void FallThroughDetector::TeleportToRecover()
{
	const PlayerRespawnPoint* point =
	    PlayerRespawnPointManager::GetPlayerRespawner(MultiplayerDefs::Team::Team1, MultiplayerDefs::Side::NoSide);
	if (point == nullptr)
	{
		KillSelf();
		return;
	}
	Holder().SetPosition(point->Holder().Position() + Vector3::Up());
	// The earlier watch may have ended, so a new one is started; the raised ID keeps two from
	// running side by side.
	StartTask(Watch(++m_TaskID));
}
