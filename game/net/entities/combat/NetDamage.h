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

// How damage comes from the server to the eyes of the players.
namespace NetStateUtils
{

void SendDamageEvent(const engine::SceneObject& inTarget, engine::NetEntity* inTargetEntity, float inDamage,
                     DestructionDefs::DamageType inType, const HitInfo* inHit);
// For the attacker's own client.
void CreateDamageIndicator(engine::SceneObject& inTarget, const ObjectStatus& inStatus,
                           const Player_DamageEvent& inEvent, const engine::Vector3& inHitPoint, float inOffset);
void CreateEffects(const ObjectStatus& inStatus, const Player_DamageEvent& inEvent, const engine::Vector3& inHitPoint,
                   const engine::Quaternion& inHitRotation, bool inIsController);
// So that he is seen to die of it, if he does.
void RecordDamageEvent(HumanStatus& outStatus, const Player_DamageEvent& inEvent);
SoundParticleTable::Material GetMaterial(const ObjectStatus& inStatus, bool inIsHead);
// Makes the body's status what the server says of it. The mask may be none.
void HandleSPHPChange(const IB_HumanState& inState, HumanStatus& outStatus, MaskShotHandler* inMask,
                      PlayerDefs::PlayerCharacter inCharacter, engine::SceneObject& inBody, bool inIsLocalPlayer);
// Of a flash grenade, on a body as others see it.
engine::Task HandleFlash(float inDuration, engine::Ref<engine::Animator> inAnimator);

} // namespace NetStateUtils
