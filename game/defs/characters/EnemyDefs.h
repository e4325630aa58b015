#pragma once

#include "engine/maths/Vector.h"

namespace engine
{
class SceneObject;
}

// Enumerations for the bodies of bots and their animators. Odd spellings are those of the animator data. Several names
// of an enumeration may share a number, because the numbers are values of animator parameters.
namespace EnemyDefs
{

// `AttackPower` values of melee attacks with a weapon in hand start here; animators count them from 0.
inline constexpr int SOLDIER_ATTACK_POSER_OFFSET = 10;
// Share of the maximum health. Below it, characters move as if injured.
inline constexpr float LOW_HP_THRESHOLD = 0.3f;

enum class WeightCategories : int
{
	Normal = 1,
	Heavy = 2,
	UltraHeavy = 3
};

enum class TargetHumanPosition : int
{
	LetAIDecideStartStanding = 1,
	LetAIDecideStartLieProne = 2,
	Standing = 3,
	LieProne = 4
};

enum class ActualHumanPosition : int
{
	MovingToStand = 1,
	MovingToProne = 2,
	Standing = 3,
	LieProne = 4
};

enum class TargetHumanMoveSpeed : int
{
	LetAIDecide = 0,
	Slow = 1,
	Fast = 2
};

enum class ActualHumanMoveSpeed : int
{
	Slow = 1,
	Fast = 2,
	ReallySlow = 3
};

enum class ActualCrouch : int
{
	MovingToStand = 1,
	MovingToCrouch = 2,
	Standing = 3,
	Crouching = 4
};

enum class AttackSide : int
{
	Left = -1,
	Center = 0,
	Right = 1,
	Unknown = 2
};

enum class AttackPower : int
{
	Light = 0,
	Heavy = 1,
	Scream = 0,
	Kick = 1,
	AttackDown = 2,
	Vomit = 3,
	SoldierNone = 0,
	SoldierDown = 10,
	SoldierWeapon = 11,
	SoldierKick = 12,
	Unknown = 13
};

enum class HitFromSide : int
{
	None = 0,
	RightArm = 1,
	LeftArm = 2,
	Head = 3,
	FullBodyLeft = 4,
	FullBodyRight = 5,
	FullBodyBack = 6,
	RightLeg = 7,
	LeftLeg = 8,
	FullBodyLegs = 9
};

enum class LeanPose : int
{
	None = 0,
	Right = 1,
	Left = 2,
	MovingToNone = 10,
	MovingToRight = 11,
	MovingToLeft = 12
};

enum class AttackType : int
{
	None = 0,
	Melee = 1,
	Shoot = 2
};

enum class GrenadeAttackType : int
{
	None = 0,
	Prepare = 1,
	Throw = 2
};

enum class JumpType : int
{
	None = 0,
	Standart = 1,
	WallJumpLeft = 4,
	WallJumpRight = 5
};

enum class CloakStatus : int
{
	Unknown = -1,
	Off = 0,
	On = 1,
	GoingOff = 2,
	GoingOn = 3
};

enum class WeaponType : int
{
	Unknown = 0,
	Primary = 1,
	Secondary = 2
};

enum class ScriptEventType : int
{
	None = 0,
	Eat = 1,
	HangLeft = 4,
	HangRight = 5,
	Talk = 10,
	Panel = 11,
	Stasis1 = 21,
	Stasis2 = 22,
	Stasis3 = 23,
	Stasis4 = 24,
	Stasis5 = 25,
	Stasis6 = 26,
	Stasis7 = 27,
	Stasis8 = 28,
	Stasis9 = 29,
	Stasis10 = 30
};

enum class Ability : int
{
	None = 0,
	Ability1 = 2
};

// Returns the position of the weapon for a character with this aim reference.
engine::Vector3 GetShootPositionFromShootAtTransform(const engine::SceneObject& inTransform);
// Returns the direction from the weapon to the target.
engine::Vector3 GetAimDirection(const engine::SceneObject& inShootAt, const engine::Vector3& inPosition);
engine::Vector3 GetAimDirection(const engine::SceneObject& inShootAt, const engine::SceneObject& inLookAt);

} // namespace EnemyDefs
