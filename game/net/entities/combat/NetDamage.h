#pragma once

#include "engine/core/Task.h"
#include "engine/core/Trackable.h"
#include "engine/maths/Quaternion.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/fx/impacts/ImpactMaterial.h"

namespace engine
{
class Animator;
class NetEntity;
class SceneObject;
} // namespace engine

class HumanStatus;
class IB_HumanState;
class MaskShotHandler;
class ObjectStatus;
class Player_DamageEvent;
struct HitInfo;

// Damage feedback: the server sends damage events, the clients show them.
namespace NetStateUtils
{

void SendDamageEvent(const engine::SceneObject& inTarget, engine::NetEntity* inTargetEntity, float inDamage,
                     DestructionDefs::DamageType inType, const HitInfo* inHit);
// Shows the damage number and the hit marker, on the attacker's client only.
void CreateDamageIndicator(engine::SceneObject& inTarget, const Player_DamageEvent& inEvent,
                           const engine::Vector3& inHitPoint, float inOffset);
void CreateEffects(const ObjectStatus& inStatus, const Player_DamageEvent& inEvent, const engine::Vector3& inHitPoint,
                   const engine::Quaternion& inHitRotation, bool inIsController);
// Records the hit, which decides how the character dies, and in which direction it falls.
void RecordDamageEvent(HumanStatus& outStatus, const Player_DamageEvent& inEvent);
SoundParticleTable::Material GetMaterial(const ObjectStatus& inStatus, bool inIsHead);
// Applies the replicated health and shield to the body's status. inMask may be nullptr.
void HandleSPHPChange(const IB_HumanState& inState, HumanStatus& outStatus, MaskShotHandler* inMask,
                      PlayerDefs::PlayerCharacter inCharacter, engine::SceneObject& inBody, bool inIsLocalPlayer);
// Plays the reaction to a flash grenade on a third-person body, until all of the character's flashes are over.
// ioFlashes counts them.
engine::Task HandleFlash(float inDuration, engine::Ref<engine::Animator> inAnimator, int& ioFlashes);

} // namespace NetStateUtils
