#pragma once

#include "engine/core/Task.h"
#include "engine/core/Trackable.h"
#include "engine/maths/Vector.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/weapons/WeaponDefs.h"

namespace engine
{
class Animator;
class SceneObject;
} // namespace engine

class PlayerGameData;

// What others see of a body's weapon: where it points, how fast it is reloaded, when it is put away.
namespace NetStateUtils
{

// Of the aim point; 100 without one.
float GetDistance(const PlayerGameData& inPlayer);
// What a third-person weapon shoots at.
engine::Vector3 GetTarget(const engine::SceneObject& inBody, const engine::Vector3& inAimOffset,
                          const engine::SceneObject& inWeapon);
// Empty hands and what an ability puts into them change nothing for others.
bool IsSeenInHands(WeaponDefs::WeaponID inWeapon);
// How the body holds it.
void AnimateWeapon(engine::Animator& outAnimator, WeaponDefs::WeaponID inWeapon);
engine::Task SwitchAnimatorIntegerProperty(engine::Ref<engine::Animator> inAnimator, int inParameter, int inValueNow,
                                           float inDelay, int inValueAfter);
engine::Task DisableWeaponAfter(engine::Ref<engine::SceneObject> inModel, float inDelay);
// Seconds; 0 or less: as long as the animation.
float GetReloadTime(WeaponDefs::WeaponID inWeapon, PlayerDefs::PlayerCharacter inCharacter, int inCharacterLevel);
// So that the third-person animation takes that time.
float GetReloadSpeedMultiplier(WeaponDefs::WeaponID inWeapon, PlayerDefs::PlayerCharacter inCharacter,
                               int inCharacterLevel);

} // namespace NetStateUtils
