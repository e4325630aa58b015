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

// The third-person weapon of a character: aim, reload time and switching.
namespace NetStateUtils
{

// Distance of the aim point in metres; 100 without an aim point.
float GetDistance(const PlayerGameData& inPlayer);
// The point at which a third-person weapon shoots.
engine::Vector3 GetTarget(const engine::SceneObject& inBody, const engine::Vector3& inAimOffset,
                          const engine::SceneObject& inWeapon);
// False for empty hands and for what an ability puts into them: other players keep seeing the previous weapon.
bool IsSeenInHands(WeaponDefs::WeaponID inWeapon);
// Sets the animation that suits the weapon.
void AnimateWeapon(engine::Animator& outAnimator, WeaponDefs::WeaponID inWeapon);
engine::Task SwitchAnimatorIntegerProperty(engine::Ref<engine::Animator> inAnimator, int inParameter, int inValueNow,
                                           float inDelay, int inValueAfter);
engine::Task DisableWeaponAfter(engine::Ref<engine::SceneObject> inModel, float inDelay);
// In seconds; 0 or less means as long as the animation.
float GetReloadTime(WeaponDefs::WeaponID inWeapon, PlayerDefs::PlayerCharacter inCharacter, int inCharacterLevel);
// Playback speed with which the third-person animation takes GetReloadTime.
float GetReloadSpeedMultiplier(WeaponDefs::WeaponID inWeapon, PlayerDefs::PlayerCharacter inCharacter,
                               int inCharacterLevel);

} // namespace NetStateUtils
