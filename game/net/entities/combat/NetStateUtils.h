#pragma once

#include "engine/core/Task.h"
#include "engine/core/Trackable.h"
#include "engine/maths/Quaternion.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/fx/impacts/ImpactMaterial.h"

#include <string>
#include <vector>

namespace engine
{
class Animator;
class HitboxBody;
class NetEntity;
} // namespace engine

namespace MultiplayerDefs
{
enum class Team : int;
}

namespace TeamAIDefs
{
enum class Side : int;
}

class HumanStatus;
class IB_HumanState;
class MaskShotHandler;
class ObjectStatus;
class OutlineMesh;
class PlayerGameData;
class Player_DamageEvent;
struct HitInfo;
struct PlayerToken;

// What the entities of players, soldiers and deployed things share.
namespace NetStateUtils
{

// --- Making a body what its token says ---
// The side of the things that a team deploys.
TeamAIDefs::Side GetAISide(MultiplayerDefs::Team inTeam);
// Of the object alone: what is below keeps its own.
void SetLayer(engine::SceneObject& outObject, const PlayerToken& inToken);
// A full shield, when there is a status. Gives back what the armour does to the speed.
float SetSPByArmor(const PlayerToken& inToken, ObjectStatus* outStatus);
// What armour and character together do to the running speed.
float RunSpeedModifier(const PlayerToken& inToken, float inSpeedFactor);
// On the server: the body can be hit by shots of the past, and all its parts pass their damage on to the player.
engine::HitboxBody* UpdateNetHitBoxes(const engine::SceneObject& inBody);
// Heavy units are as large as others see them.
void FitHitboxes(engine::HitboxBody& outHitboxes, int inWeaponID);

// --- Damage, from the server to the eyes of the players ---
void SendDamageEvent(const engine::SceneObject& inTarget, engine::NetEntity* inTargetEntity, float inDamage,
                     DestructionDefs::DamageType inType, const HitInfo* inHit);
// For the attacker's own client.
void CreateDamageIndicator(engine::SceneObject& inTarget, const ObjectStatus& inStatus,
                           const Player_DamageEvent& inEvent, const engine::Vector3& inHitPoint, float inOffset);
void CreateEffects(const ObjectStatus& inStatus, const Player_DamageEvent& inEvent, const engine::Vector3& inHitPoint,
                   const engine::Quaternion& inHitRotation, bool inIsController);
// So that he is seen to die of it, if he does.
void NoteBlow(HumanStatus& outStatus, const Player_DamageEvent& inEvent);
SoundParticleTable::Material GetMaterial(const ObjectStatus& inStatus, bool inIsHead);
// Makes the body's status what the server says of it. The mask may be none.
void HandleSPHPChange(const IB_HumanState& inState, HumanStatus& outStatus, MaskShotHandler* inMask,
                      PlayerDefs::PlayerCharacter inCharacter, engine::SceneObject& inBody, bool inIsLocalPlayer);

// --- Aiming and moving ---
// Of the aim point; 100 without one.
float GetDistance(const PlayerGameData& inPlayer);
// Whether a body of that radius would bump into something on the way.
bool DoCapsuleCast(const engine::Vector3& inStart, const engine::Vector3& inDirection, float inDistance,
                   float inRadius);
// What a third-person weapon shoots at.
engine::Vector3 GetTarget(const engine::SceneObject& inBody, const engine::Vector3& inAimOffset,
                          const engine::SceneObject& inWeapon);

// --- Shows of a third-person model ---
engine::Task SwitchAnimatorIntegerProperty(engine::Ref<engine::Animator> inAnimator, int inParameter, int inValueNow,
                                           float inDelay, int inValueAfter);
engine::Task DisableWeaponAfter(engine::Ref<engine::SceneObject> inModel, float inDelay);
engine::Task HandleFlash(float inDuration, engine::Ref<engine::Animator> inAnimator);
// Adds the object's outlines to the list, each once.
void SetUpOutlineMeshes(const engine::SceneObject& inObject, std::vector<engine::Ref<OutlineMesh>>& outMeshes);
// Hides what is shown and remembers it, until it is shown again.
void DisableOutline(std::vector<engine::Ref<OutlineMesh>>& outRemembered,
                    const std::vector<engine::Ref<OutlineMesh>>& inAll);
void ActivateOutline(std::vector<engine::Ref<OutlineMesh>>& outRemembered);
// For so long, also those of what the body puts on meanwhile. Each call has a run of its own; the latest counts.
engine::Task HideOutlines(engine::Ref<engine::SceneObject> inBody, std::vector<engine::Ref<OutlineMesh>>& outRemembered,
                          float inSeconds, int& ioRun);

// --- Reloading ---
// Seconds; 0 or less: as long as the animation.
float GetReloadTime(WeaponDefs::WeaponID inWeapon, PlayerDefs::PlayerCharacter inCharacter, int inCharacterLevel);
// So that the third-person animation takes that time.
float GetReloadSpeedMultiplier(WeaponDefs::WeaponID inWeapon, PlayerDefs::PlayerCharacter inCharacter,
                               int inCharacterLevel);

// The local time as "HH:mm:ss".
std::string GetTimestampAsString();

} // namespace NetStateUtils
