#pragma once

#include "engine/animation/AnimationId.h"
#include "engine/maths/Vector.h"

namespace engine
{
class SceneObject;
}

// The words in which the bodies of computer-controlled humans and their animators speak. Odd spellings are theirs.
// Several names of an enumeration may share a number: the numbers go into the animators' parameters.
namespace EnemyDefs
{

// Blows of people with a weapon in their hands begin here; animators count them from 0.
inline constexpr int SOLDIER_ATTACK_POSER_OFFSET = 10;
// Whoever has less of his health left moves as an injured one.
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

// Where somebody who aims with the help of this object holds his weapon.
engine::Vector3 GetShootPositionFromShootAtTransform(const engine::SceneObject& inTransform);
// From there to what he aims at.
engine::Vector3 GetAimDirection(const engine::SceneObject& inShootAt, const engine::Vector3& inPosition);
engine::Vector3 GetAimDirection(const engine::SceneObject& inShootAt, const engine::SceneObject& inLookAt);

namespace Parameters
{
inline constexpr const char* KEY_LOCOMOTION = "Locomotion";
inline constexpr const char* KEY_RUN = "Run";
inline constexpr const char* KEY_ATTACK = "Attack";
inline constexpr const char* KEY_ATTACK_POWER = "AttackPower";
inline constexpr const char* KEY_ATTACK_SIDE = "AttackSide";
inline constexpr const char* KEY_PRONE = "Prone";
inline constexpr const char* KEY_FALLING = "Fall";
inline constexpr const char* KEY_DEATH = "Death";
inline constexpr const char* KEY_GRENADE = "Grenade";
inline constexpr const char* KEY_POI = "POI";
inline constexpr const char* KEY_POI_JUMP_HEIGHT = "Jump_Height";
inline constexpr const char* KEY_RANDOM_WALK = "Random_Walk";
inline constexpr const char* KEY_RANDOM_ATTACK = "Random_Atack";
inline constexpr const char* KEY_RANDOM_DEATH = "Random_Death";
inline constexpr const char* KEY_RANDOM_EAT = "Random_Eat";
inline constexpr const char* KEY_RANDOM_IDLE = "Random_Idles";
inline constexpr const char* KEY_SPEED = "Speed";
inline constexpr const char* KEY_DIRECTION = "Direction";
inline constexpr const char* KEY_SHOOT = "Shoot";
inline constexpr const char* KEY_SHOOT_BLIND = "Blind_Shoot";
inline constexpr const char* KEY_RELOAD = "Reload";
inline constexpr const char* KEY_AMMO_FULL = "Full";
inline constexpr const char* KEY_AIM = "Aim";
inline constexpr const char* KEY_CROUCH = "Crouch";
inline constexpr const char* KEY_LEAN_POSE = "Lean";
inline constexpr const char* KEY_WEAPON_TYPE = "Weapon_Type";
inline constexpr const char* KEY_WEAPON_ID = "Weapon_ID";
inline constexpr const char* KEY_DISTANCE = "Distance";
inline constexpr const char* KEY_JUMPING_SPEED = "JumpingSpeed";
inline constexpr const char* KEY_TAKE_HIT = "Hit";
inline constexpr const char* KEY_TAKE_HIT_POWER = "Hit_Power";
inline constexpr const char* KEY_TURNING = "Turn";
inline constexpr const char* KEY_OBSTACLE = "Obstacle";
inline constexpr const char* KEY_TRAVERSE_PROGRESS = "TraverseProgress";
inline constexpr const char* KEY_RELATIVE_HP = "Health";
inline constexpr const char* KEY_JUMP = "Jump";
inline constexpr const char* KEY_JUMP_DURATION = "Jump_Duration";
inline constexpr const char* KEY_JUMP_PROGRESS = "JumpProgress";
inline constexpr const char* KEY_ABILITY = "Ability";
} // namespace Parameters

namespace ParametersID
{
inline constexpr int ID_LOCOMOTION = engine::AnimationHash(Parameters::KEY_LOCOMOTION);
inline constexpr int ID_RUN = engine::AnimationHash(Parameters::KEY_RUN);
inline constexpr int ID_ATTACK = engine::AnimationHash(Parameters::KEY_ATTACK);
inline constexpr int ID_ATTACK_POWER = engine::AnimationHash(Parameters::KEY_ATTACK_POWER);
inline constexpr int ID_ATTACK_SIDE = engine::AnimationHash(Parameters::KEY_ATTACK_SIDE);
inline constexpr int ID_PRONE = engine::AnimationHash(Parameters::KEY_PRONE);
inline constexpr int ID_FALLING = engine::AnimationHash(Parameters::KEY_FALLING);
inline constexpr int ID_DEATH = engine::AnimationHash(Parameters::KEY_DEATH);
inline constexpr int ID_GRENADE = engine::AnimationHash(Parameters::KEY_GRENADE);
inline constexpr int ID_POI = engine::AnimationHash(Parameters::KEY_POI);
inline constexpr int ID_POI_JUMP_HEIGHT = engine::AnimationHash(Parameters::KEY_POI_JUMP_HEIGHT);
inline constexpr int ID_RANDOM_WALK = engine::AnimationHash(Parameters::KEY_RANDOM_WALK);
inline constexpr int ID_RANDOM_ATTACK = engine::AnimationHash(Parameters::KEY_RANDOM_ATTACK);
inline constexpr int ID_RANDOM_DEATH = engine::AnimationHash(Parameters::KEY_RANDOM_DEATH);
inline constexpr int ID_RANDOM_EAT = engine::AnimationHash(Parameters::KEY_RANDOM_EAT);
inline constexpr int ID_RANDOM_IDLE = engine::AnimationHash(Parameters::KEY_RANDOM_IDLE);
inline constexpr int ID_SPEED = engine::AnimationHash(Parameters::KEY_SPEED);
inline constexpr int ID_DIRECTION = engine::AnimationHash(Parameters::KEY_DIRECTION);
inline constexpr int ID_SHOOT = engine::AnimationHash(Parameters::KEY_SHOOT);
inline constexpr int ID_SHOOT_BLIND = engine::AnimationHash(Parameters::KEY_SHOOT_BLIND);
inline constexpr int ID_RELOAD = engine::AnimationHash(Parameters::KEY_RELOAD);
inline constexpr int ID_AMMO_FULL = engine::AnimationHash(Parameters::KEY_AMMO_FULL);
inline constexpr int ID_AIM = engine::AnimationHash(Parameters::KEY_AIM);
inline constexpr int ID_CROUCH = engine::AnimationHash(Parameters::KEY_CROUCH);
inline constexpr int ID_LEAN_POSE = engine::AnimationHash(Parameters::KEY_LEAN_POSE);
inline constexpr int ID_WEAPON_TYPE = engine::AnimationHash(Parameters::KEY_WEAPON_TYPE);
inline constexpr int ID_WEAPON_ID = engine::AnimationHash(Parameters::KEY_WEAPON_ID);
inline constexpr int ID_DISTANCE = engine::AnimationHash(Parameters::KEY_DISTANCE);
inline constexpr int ID_JUMPING_SPEED = engine::AnimationHash(Parameters::KEY_JUMPING_SPEED);
inline constexpr int ID_TAKE_HIT = engine::AnimationHash(Parameters::KEY_TAKE_HIT);
inline constexpr int ID_TAKE_HIT_POWER = engine::AnimationHash(Parameters::KEY_TAKE_HIT_POWER);
inline constexpr int ID_TURNING = engine::AnimationHash(Parameters::KEY_TURNING);
inline constexpr int ID_OBSTACLE = engine::AnimationHash(Parameters::KEY_OBSTACLE);
inline constexpr int ID_TRAVERSE_PROGRESS = engine::AnimationHash(Parameters::KEY_TRAVERSE_PROGRESS);
inline constexpr int ID_RELATIVE_HP = engine::AnimationHash(Parameters::KEY_RELATIVE_HP);
inline constexpr int ID_JUMP = engine::AnimationHash(Parameters::KEY_JUMP);
inline constexpr int ID_JUMP_DURATION = engine::AnimationHash(Parameters::KEY_JUMP_DURATION);
inline constexpr int ID_JUMP_PROGRESS = engine::AnimationHash(Parameters::KEY_JUMP_PROGRESS);
inline constexpr int ID_ABILITY = engine::AnimationHash(Parameters::KEY_ABILITY);
} // namespace ParametersID

// Layers, and the trees of states inside them.
namespace Layers
{
inline constexpr const char* KEY_LAYER_BASE_LAYER = "Base Layer";
inline constexpr const char* KEY_LAYER_UPBODY_OVERRIDE_LAYER = "UpBody_Override";
inline constexpr const char* KEY_LAYER_FULLBODY_OVERRIDE_LAYER = "Full_Body_Override";
inline constexpr const char* KEY_LAYER_UPBODY_ADDITIVE_LAYER = "UpBody_Additive";
inline constexpr const char* KEY_LAYER_MID_PRIORITY_LAYER = "Full_Body_MidPriority";
inline constexpr const char* KEY_LAYER_MAX_PRIORITY_LAYER = "Full_Body_MAXPriority";
inline constexpr const char* KEY_SUBSTATE_ATTACK_CLOSE = "Attacks Close";
inline constexpr const char* KEY_SUBSTATE_ATTACK_DISTANCE = "Attacks Distance";
inline constexpr const char* KEY_SUBSTATE_ATTACK_PRONE = "Attacks Prone";
inline constexpr const char* KEY_SUBSTATE_ATTACK_SWORD = "Attacks_Close_Sword";
inline constexpr const char* KEY_SUBSTATE_TRANSITION_PRONE_IDLE = "Translation Prone Idle";
inline constexpr const char* KEY_SUBSTATE_GRENADE = "Grenade";
inline constexpr const char* KEY_SUBSTATE_HITS_STEP_BACK = "Hits_FullBody_Step";
inline constexpr const char* KEY_SUBSTATE_HITS_FULLBODY = "Hits_FullBody";
inline constexpr const char* KEY_SUBSTATE_EATING = "Eating";
inline constexpr const char* KEY_SUBSTATE_RAGDOLL = "RagDoll";
} // namespace Layers

// What the states are called inside their trees.
namespace States
{
inline constexpr const char* KEY_EMPTY = "Empty";
inline constexpr const char* KEY_LOCOMOTION = "Locomotion";
inline constexpr const char* KEY_LOCOMOTION_INJURY = "Locomotion_Injury";
inline constexpr const char* KEY_LOCOMOTION_PRONE = "Prone Locomotion";
inline constexpr const char* KEY_JUMP_TO_PRONE = "attack_distance_c";
inline constexpr const char* KEY_JUMP_FAR = "attack_distance_d";
inline constexpr const char* KEY_ATTACK_SPIT_DISTANCE = "Spit";
inline constexpr const char* KEY_JUMP_LEFT_NEAR = "attack_distance_a";
inline constexpr const char* KEY_JUMP_LEFT_FAR = "attack_distance_b";
inline constexpr const char* KEY_JUMP_RIGHT_NEAR = "attack_distance_a_mirror";
inline constexpr const char* KEY_JUMP_RIGHT_FAR = "attack_distance_b_mirror";
inline constexpr const char* KEY_ATTACK_LEFT_LIGHT = "Left Light";
inline constexpr const char* KEY_ATTACK_LEFT_HEAVY = "Left Heavy";
inline constexpr const char* KEY_ATTACK_RIGHT_LIGHT = "Right Light";
inline constexpr const char* KEY_ATTACK_RIGHT_HEAVY = "Right Heavy";
inline constexpr const char* KEY_ATTACK_PRONE_LEFT = "Left Light Prone";
inline constexpr const char* KEY_ATTACK_PRONE_RIGHT = "Right Light Prone";
inline constexpr const char* KEY_ATTACK_KICK = "kick";
inline constexpr const char* KEY_ATTACK_DOWN = "Attack_Down";
inline constexpr const char* KEY_SCREAM = "Scream";
inline constexpr const char* KEY_PRONE_TO_STAND_TRANSITION = "LieFaceDown_CombatIdle 0";
inline constexpr const char* KEY_SHOOT_MINIGUN_BEGIN = "Firing_In";
inline constexpr const char* KEY_SHOOT_MINIGUN_END = "Firing_Out";
inline constexpr const char* KEY_MOVE_TO_CROUCH_BIG1 = "Idle_Aim_Rifles_Shotguns_to_Crouch_Rifles_Shotguns";
inline constexpr const char* KEY_MOVE_TO_CROUCH_BIG2 = "Idle_Injury_Rifles_Shotguns_to_Crouch_Rifles_Shotguns 0";
inline constexpr const char* KEY_MOVE_TO_STAND_BIG1 = "Idle_Aim_Rifles_Shotguns_to_Crouch_Rifles_Shotguns Mirror";
inline constexpr const char* KEY_MOVE_TO_STAND_BIG2 = "Idle_Injury_Rifles_Shotguns_to_Crouch_Rifles_Shotguns";
inline constexpr const char* KEY_MOVE_TO_CROUCH_SMALL = "Idle_Aim_Pistols_to_Crouch_Pistols";
inline constexpr const char* KEY_MOVE_TO_STAND_SMALL = "Idle_Aim_Pistols_to_Crouch_Pistols Mirror";
inline constexpr const char* KEY_OBSTACLE_1 = "Obstacle_100cm";
inline constexpr const char* KEY_OBSTACLE_2 = "Obstacle_150cm";
inline constexpr const char* KEY_POI_ACTION_BEGIN_WALL_1 = "Jump_Down_LeftWall_Idle";
inline constexpr const char* KEY_POI_ACTION_END_WALL_1 = "Jump_Down_LeftWall";
inline constexpr const char* KEY_POI_ACTION_BEGIN_WALL_2 = "Jump_Down_RightWall_Idle";
inline constexpr const char* KEY_POI_ACTION_END_WALL_2 = "Jump_Down_RightWall";
inline constexpr const char* KEY_FB_TAKING_HITS_LEFT_ARM = "dm_normal-hitarmleft";
inline constexpr const char* KEY_FB_TAKING_HITS_RIGHT_ARM = "dm_normal-hitarmright";
inline constexpr const char* KEY_FB_TAKING_HITS_LEFT_FRONT = "Hits_FullBody_F_Left";
inline constexpr const char* KEY_FB_TAKING_HITS_RIGHT_FRONT = "Hits_FullBody_F_Right";
inline constexpr const char* KEY_FB_TAKING_HITS_LEFT_SIDE = "Hits_FullBody_Left";
inline constexpr const char* KEY_FB_TAKING_HITS_RIGHT_SIDE = "Hits_FullBody_Right";
inline constexpr const char* KEY_FB_TAKING_HITS_LEFT_LEG = "Hits_FullBody_Left_Leg";
inline constexpr const char* KEY_FB_TAKING_HITS_RIGHT_LEG = "Hits_FullBody_Right_Leg";
inline constexpr const char* KEY_FB_TAKING_HITS_BACK = "Hits_FullBody_Back";
inline constexpr const char* KEY_FB_TAKING_HITS_HEAD = "Hits_FullBody_F_Head";
inline constexpr const char* KEY_POI_ACTION_BEGIN_EAT = "sp_eating#normal";
inline constexpr const char* KEY_POI_ACTION_END_EAT = "sp_eating#normal 0";
inline constexpr const char* KEY_POI_ACTION_KNEEL_EAT = "Knee_Eating";
inline constexpr const char* KEY_ATTACK_CLOSE_STOPPED = "Empty";
inline constexpr const char* KEY_ATTACK_CLOSE_WEAPON_BIG = "Attack_Close_2_Rifles_Shotguns";
inline constexpr const char* KEY_ATTACK_CLOSE_KICK_WEAPON_BIG = "Attack_Close_3_Rifles_Shotguns";
inline constexpr const char* KEY_ATTACK_CLOSE_DOWN_WEAPON_BIG = "Attack_Close_1_Rifles_Shotguns";
inline constexpr const char* KEY_ATTACK_CLOSE_WEAPON_SMALL = "Attack_Close_2_Pistols";
inline constexpr const char* KEY_ATTACK_CLOSE_KICK_WEAPON_SMALL = "Attack_Close_3_Pistols";
inline constexpr const char* KEY_ATTACK_CLOSE_DOWN_WEAPON_SMALL = "Attack_Close_1_Pistols";
inline constexpr const char* KEY_THROW_GRENADE_NO_WEAPON = "Throw_1x";
inline constexpr const char* KEY_THROW_GRENADE_PISTOLS = "Grenade_Pistols";
inline constexpr const char* KEY_THROW_GRENADE_PISTOLS_CROUCH = "Grenade_Crouch_Pistols";
inline constexpr const char* KEY_THROW_GRENADE_RIFLES = "Grenade_Rifles_Shotguns";
inline constexpr const char* KEY_THROW_GRENADE_RIFLES_CROUCH = "Grenade_Crouch_Rifles_Shotguns";
inline constexpr const char* KEY_THROW_GRENADE_PISTOLS_LEAN_LEFT = "Grenade_LeanLeft_Pistols";
inline constexpr const char* KEY_THROW_GRENADE_PISTOLS_LEAN_RIGHT = "Grenade_LeanRight_Pistols";
inline constexpr const char* KEY_THROW_GRENADE_RIFLES_LEAN_LEFT = "Grenade_LeanLeft_Rifles_Shotguns";
inline constexpr const char* KEY_THROW_GRENADE_RIFLES_LEAN_RIGHT = "Grenade_LeanRight_Rifles_Shotguns";
inline constexpr const char* KEY_LEAN_LEFT_BIG1 = "Aim_Rifles_Shotguns_to_LeanLeft";
inline constexpr const char* KEY_LEAN_LEFT_BIG2 = "Injury_Rifles_Shotguns_to_LeanLeft";
inline constexpr const char* KEY_LEAN_RIGHT_BIG1 = "Aim_Rifles_Shotguns_to_LeanRight";
inline constexpr const char* KEY_LEAN_RIGHT_BIG2 = "Injury_Rifles_Shotguns_to_LeanRight";
inline constexpr const char* KEY_LEAN_LEFT_SMALL = "Aim_Pistols_to_LeanLeft";
inline constexpr const char* KEY_LEAN_RIGHT_SMALL = "Aim_Pistols_to_LeanRight";
inline constexpr const char* KEY_LEAN_BACK_SMALL_R1 = "Aim_Pistols_to_LeanRight Mirror";
inline constexpr const char* KEY_LEAN_BACK_SMALL_L1 = "Aim_Pistols_to_LeanLeft Mirror";
inline constexpr const char* KEY_LEAN_BACK_BIG_R1 = "Aim_Rifles_Shotguns_to_LeanRight Mirror";
inline constexpr const char* KEY_LEAN_BACK_BIG_R2 = "Injury_Rifles_Shotguns_to_LeanRight 0";
inline constexpr const char* KEY_LEAN_BACK_BIG_L1 = "Aim_Rifles_Shotguns_to_LeanLeft Mirror";
inline constexpr const char* KEY_LEAN_BACK_BIG_L2 = "Injury_Rifles_Shotguns_to_LeanLeft 0";
inline constexpr const char* KEY_SHOOT_PISTOLS = "Single_Pistols";
inline constexpr const char* KEY_SHOOT_RIFLES = "Burst_Rifles";
inline constexpr const char* KEY_SHOOT_PISTOLS_HEAVY = "Heavy_Pistols";
inline constexpr const char* KEY_SHOOT_MACHINE_GUN = "Burst_Drummond";
inline constexpr const char* KEY_SHOOT_SUB_MACHINE_GUN = "Burst_Vesper11";
inline constexpr const char* KEY_SHOOT_HEAVY_SHOTGUN = "Heavy_Shotguns";
inline constexpr const char* KEY_SHOOT_DOUBLE_SHOTGUN = "Burst_Valverde";
inline constexpr const char* KEY_SHOOT_SNIPER_RIGLE = "Burst_Kestrel";
inline constexpr const char* KEY_TAKING_HITS_TO_PRONE = "Idle_Hit_Prone";
inline constexpr const char* KEY_HOLD_GRENADE_NO_WEAPON = "Grenade_pose";
inline constexpr const char* KEY_RELOAD_SHOTGUNS_2 = "Reload_Shotguns";
inline constexpr const char* KEY_RELOAD_RIFLES_2 = "Reload_Rifles";
inline constexpr const char* KEY_RELOAD_PISTOLS_2 = "Reload_Pistols";
inline constexpr const char* KEY_RELOAD_COLTS_2 = "Reload_Colts";
inline constexpr const char* KEY_RELOAD_DRUMMOND = "Reload_Drummond";
inline constexpr const char* KEY_RELOAD_KESTREL_2 = "Reload_Kestrel";
inline constexpr const char* KEY_RELOAD_VALVERDE_2 = "Reload_Valverde";
inline constexpr const char* KEY_RELOAD_SHOTGUNS_START_2 = "ReloadIn_Shotguns";
inline constexpr const char* KEY_RELOAD_SHOTGUNS_STOP_2 = "Reloadout_Shotguns";
inline constexpr const char* KEY_RAGDOLL_IN = "RagDoll";
inline constexpr const char* KEY_RAGDOLL_OUT1 = "LieFaceDown_CombatIdle";
inline constexpr const char* KEY_RAGDOLL_OUT2 = "LieFaceUp_CombatIdle";
} // namespace States

// The states that somebody may listen to, by their full paths.
namespace StatesID
{
inline constexpr const char* SEPARATOR = ".";
inline constexpr int ID_LOCOMOTION = engine::AnimationHash("Base Layer.Locomotion");
inline constexpr int ID_LOCOMOTION_INJURY = engine::AnimationHash("Base Layer.Locomotion_Injury");
inline constexpr int ID_LOCOMOTION_PRONE = engine::AnimationHash("Base Layer.Prone Locomotion");
inline constexpr int ID_JUMP_TO_PRONE = engine::AnimationHash("Base Layer.Attacks Distance.attack_distance_c");
inline constexpr int ID_JUMP_FAR = engine::AnimationHash("Base Layer.Attacks Distance.attack_distance_d");
inline constexpr int ID_ATTACK_SPIT_DISTANCE = engine::AnimationHash("Base Layer.Attacks Distance.Spit");
inline constexpr int ID_JUMP_LEFT_NEAR = engine::AnimationHash("Base Layer.Attacks Distance.attack_distance_a");
inline constexpr int ID_JUMP_LEFT_FAR = engine::AnimationHash("Base Layer.Attacks Distance.attack_distance_b");
inline constexpr int ID_JUMP_RIGHT_NEAR = engine::AnimationHash("Base Layer.Attacks Distance.attack_distance_a_mirror");
inline constexpr int ID_JUMP_RIGHT_FAR = engine::AnimationHash("Base Layer.Attacks Distance.attack_distance_b_mirror");
inline constexpr int ID_ATTACK_LEFT_LIGHT = engine::AnimationHash("Base Layer.Attacks Close.Left Light");
inline constexpr int ID_ATTACK_LEFT_HEAVY = engine::AnimationHash("Base Layer.Attacks Close.Left Heavy");
inline constexpr int ID_ATTACK_RIGHT_LIGHT = engine::AnimationHash("Base Layer.Attacks Close.Right Light");
inline constexpr int ID_ATTACK_RIGHT_HEAVY = engine::AnimationHash("Base Layer.Attacks Close.Right Heavy");
inline constexpr int ID_ATTACK_PRONE_LEFT = engine::AnimationHash("Base Layer.Attacks Prone.Left Light Prone");
inline constexpr int ID_ATTACK_PRONE_RIGHT = engine::AnimationHash("Base Layer.Attacks Prone.Right Light Prone");
inline constexpr int ID_ATTACK_KICK = engine::AnimationHash("Base Layer.Attacks Close.kick");
inline constexpr int ID_ATTACK_DOWN = engine::AnimationHash("Base Layer.Attacks Close.Attack_Down");
inline constexpr int ID_ATTACK_VOMIT = engine::AnimationHash("Base Layer.Attacks Close.Spit");
inline constexpr int ID_SCREAM = engine::AnimationHash("Base Layer.Attacks Close.Scream");
inline constexpr int ID_PRONE_TO_STAND_TRANSITION =
    engine::AnimationHash("Base Layer.Translation Prone Idle.LieFaceDown_CombatIdle 0");
inline constexpr int ID_SHOOT_MINIGUN_BEGIN = engine::AnimationHash("Base Layer.Attacks Distance.Firing_In");
inline constexpr int ID_SHOOT_MINIGUN_END = engine::AnimationHash("Base Layer.Attacks Distance.Firing_Out");
inline constexpr int ID_MOVE_TO_CROUCH_BIG1 =
    engine::AnimationHash("Base Layer.Idle_Aim_Rifles_Shotguns_to_Crouch_Rifles_Shotguns");
inline constexpr int ID_MOVE_TO_CROUCH_BIG2 =
    engine::AnimationHash("Base Layer.Idle_Injury_Rifles_Shotguns_to_Crouch_Rifles_Shotguns 0");
inline constexpr int ID_MOVE_TO_STAND_BIG1 =
    engine::AnimationHash("Base Layer.Idle_Aim_Rifles_Shotguns_to_Crouch_Rifles_Shotguns Mirror");
inline constexpr int ID_MOVE_TO_STAND_BIG2 =
    engine::AnimationHash("Base Layer.Idle_Injury_Rifles_Shotguns_to_Crouch_Rifles_Shotguns");
inline constexpr int ID_MOVE_TO_CROUCH_SMALL = engine::AnimationHash("Base Layer.Idle_Aim_Pistols_to_Crouch_Pistols");
inline constexpr int ID_MOVE_TO_STAND_SMALL =
    engine::AnimationHash("Base Layer.Idle_Aim_Pistols_to_Crouch_Pistols Mirror");
inline constexpr int ID_OBSTACLE_1 = engine::AnimationHash("Base Layer.Obstacle_100cm");
inline constexpr int ID_OBSTACLE_2 = engine::AnimationHash("Base Layer.Obstacle_150cm");
inline constexpr int ID_POI_ACTION_BEGIN_WALL_1 = engine::AnimationHash("Base Layer.Jump_Down_LeftWall_Idle");
inline constexpr int ID_POI_ACTION_END_WALL_1 = engine::AnimationHash("Base Layer.Jump_Down_LeftWall");
inline constexpr int ID_POI_ACTION_BEGIN_WALL_2 = engine::AnimationHash("Base Layer.Jump_Down_RightWall_Idle");
inline constexpr int ID_POI_ACTION_END_WALL_2 = engine::AnimationHash("Base Layer.Jump_Down_RightWall");
inline constexpr int ID_FB_TAKING_HITS_LEFT_ARM =
    engine::AnimationHash("Full_Body_Override.Hits_FullBody_Step.dm_normal-hitarmleft");
inline constexpr int ID_FB_TAKING_HITS_RIGHT_ARM =
    engine::AnimationHash("Full_Body_Override.Hits_FullBody_Step.dm_normal-hitarmright");
inline constexpr int ID_FB_TAKING_HITS_LEFT_FRONT =
    engine::AnimationHash("Full_Body_Override.Hits_FullBody.Hits_FullBody_F_Left");
inline constexpr int ID_FB_TAKING_HITS_RIGHT_FRONT =
    engine::AnimationHash("Full_Body_Override.Hits_FullBody.Hits_FullBody_F_Right");
inline constexpr int ID_FB_TAKING_HITS_LEFT_SIDE =
    engine::AnimationHash("Full_Body_Override.Hits_FullBody.Hits_FullBody_Left");
inline constexpr int ID_FB_TAKING_HITS_RIGHT_SIDE =
    engine::AnimationHash("Full_Body_Override.Hits_FullBody.Hits_FullBody_Right");
inline constexpr int ID_FB_TAKING_HITS_LEFT_LEG =
    engine::AnimationHash("Full_Body_Override.Hits_FullBody.Hits_FullBody_Left_Leg");
inline constexpr int ID_FB_TAKING_HITS_RIGHT_LEG =
    engine::AnimationHash("Full_Body_Override.Hits_FullBody.Hits_FullBody_Right_Leg");
inline constexpr int ID_FB_TAKING_HITS_BACK =
    engine::AnimationHash("Full_Body_Override.Hits_FullBody.Hits_FullBody_Back");
inline constexpr int ID_FB_TAKING_HITS_HEAD =
    engine::AnimationHash("Full_Body_Override.Hits_FullBody.Hits_FullBody_F_Head");
inline constexpr int ID_POI_ACTION_BEGIN_EAT = engine::AnimationHash("Full_Body_Override.Eating.sp_eating#normal");
inline constexpr int ID_POI_ACTION_END_EAT = engine::AnimationHash("Full_Body_Override.Eating.sp_eating#normal 0");
inline constexpr int ID_POI_ACTION_KNEEL_EAT = engine::AnimationHash("Full_Body_Override.Eating.Knee_Eating");
inline constexpr int ID_ATTACK_CLOSE_STOPPED = engine::AnimationHash("Full_Body_Override.Empty");
inline constexpr int ID_ATTACK_CLOSE_WEAPON_BIG =
    engine::AnimationHash("Full_Body_Override.Attack_Close_2_Rifles_Shotguns");
inline constexpr int ID_ATTACK_CLOSE_KICK_WEAPON_BIG =
    engine::AnimationHash("Full_Body_Override.Attack_Close_3_Rifles_Shotguns");
inline constexpr int ID_ATTACK_CLOSE_DOWN_WEAPON_BIG =
    engine::AnimationHash("Full_Body_Override.Attack_Close_1_Rifles_Shotguns");
inline constexpr int ID_ATTACK_CLOSE_WEAPON_SMALL = engine::AnimationHash("Full_Body_Override.Attack_Close_2_Pistols");
inline constexpr int ID_ATTACK_CLOSE_KICK_WEAPON_SMALL =
    engine::AnimationHash("Full_Body_Override.Attack_Close_3_Pistols");
inline constexpr int ID_ATTACK_CLOSE_DOWN_WEAPON_SMALL =
    engine::AnimationHash("Full_Body_Override.Attack_Close_1_Pistols");
inline constexpr int KEY_ATTACK_CLOSE_WEAPON_MELEE_R1 =
    engine::AnimationHash("Full_Body_Override.Attacks_Close_Sword.Right Light");
inline constexpr int KEY_ATTACK_CLOSE_WEAPON_MELEE_R2 =
    engine::AnimationHash("Full_Body_Override.Attacks_Close_Sword.Right Heavy");
inline constexpr int KEY_ATTACK_CLOSE_WEAPON_MELEE_L1 =
    engine::AnimationHash("Full_Body_Override.Attacks_Close_Sword.Left Light");
inline constexpr int KEY_ATTACK_CLOSE_WEAPON_MELEE_L2 =
    engine::AnimationHash("Full_Body_Override.Attacks_Close_Sword.Left Heavy");
inline constexpr int KEY_ATTACK_CLOSE_WEAPON_MELEE_C1 =
    engine::AnimationHash("Full_Body_Override.Attacks_Close_Sword.Attack_Close_2_Sword");
inline constexpr int KEY_ATTACK_CLOSE_KICK_WEAPON_MELEE =
    engine::AnimationHash("Full_Body_Override.Attacks_Close_Sword.Attack_Close_3_Sword");
inline constexpr int KEY_ATTACK_CLOSE_DOWN_WEAPON_MELEE =
    engine::AnimationHash("Full_Body_Override.Attacks_Close_Sword.Attack_Close_1_Sword");
inline constexpr int ID_THROW_GRENADE_NO_WEAPON = engine::AnimationHash("Full_Body_Override.Grenade.Throw_1x");
inline constexpr int ID_THROW_GRENADE_PISTOLS = engine::AnimationHash("Full_Body_Override.Grenade_Pistols");
inline constexpr int ID_THROW_GRENADE_PISTOLS_CROUCH =
    engine::AnimationHash("Full_Body_Override.Grenade_Crouch_Pistols");
inline constexpr int ID_THROW_GRENADE_RIFLES = engine::AnimationHash("Full_Body_Override.Grenade_Rifles_Shotguns");
inline constexpr int ID_THROW_GRENADE_RIFLES_CROUCH =
    engine::AnimationHash("Full_Body_Override.Grenade_Crouch_Rifles_Shotguns");
inline constexpr int ID_THROW_GRENADE_PISTOLS_LEAN_LEFT =
    engine::AnimationHash("Full_Body_Override.Grenade_LeanLeft_Pistols");
inline constexpr int ID_THROW_GRENADE_PISTOLS_LEAN_RIGHT =
    engine::AnimationHash("Full_Body_Override.Grenade_LeanRight_Pistols");
inline constexpr int ID_THROW_GRENADE_RIFLES_LEAN_LEFT =
    engine::AnimationHash("Full_Body_Override.Grenade_LeanLeft_Rifles_Shotguns");
inline constexpr int ID_THROW_GRENADE_RIFLES_LEAN_RIGHT =
    engine::AnimationHash("Full_Body_Override.Grenade_LeanRight_Rifles_Shotguns");
inline constexpr int ID_LEAN_LEFT_BIG1 = engine::AnimationHash("Full_Body_Override.Aim_Rifles_Shotguns_to_LeanLeft");
inline constexpr int ID_LEAN_LEFT_BIG2 = engine::AnimationHash("Full_Body_Override.Injury_Rifles_Shotguns_to_LeanLeft");
inline constexpr int ID_LEAN_RIGHT_BIG1 = engine::AnimationHash("Full_Body_Override.Aim_Rifles_Shotguns_to_LeanRight");
inline constexpr int ID_LEAN_RIGHT_BIG2 =
    engine::AnimationHash("Full_Body_Override.Injury_Rifles_Shotguns_to_LeanRight");
inline constexpr int ID_LEAN_LEFT_SMALL = engine::AnimationHash("Full_Body_Override.Aim_Pistols_to_LeanLeft");
inline constexpr int ID_LEAN_RIGHT_SMALL = engine::AnimationHash("Full_Body_Override.Aim_Pistols_to_LeanRight");
inline constexpr int ID_LEAN_BACK_SMALL_R1 =
    engine::AnimationHash("Full_Body_Override.Aim_Pistols_to_LeanRight Mirror");
inline constexpr int ID_LEAN_BACK_SMALL_L1 = engine::AnimationHash("Full_Body_Override.Aim_Pistols_to_LeanLeft Mirror");
inline constexpr int ID_LEAN_BACK_BIG_R1 =
    engine::AnimationHash("Full_Body_Override.Aim_Rifles_Shotguns_to_LeanRight Mirror");
inline constexpr int ID_LEAN_BACK_BIG_R2 =
    engine::AnimationHash("Full_Body_Override.Injury_Rifles_Shotguns_to_LeanRight 0");
inline constexpr int ID_LEAN_BACK_BIG_L1 =
    engine::AnimationHash("Full_Body_Override.Aim_Rifles_Shotguns_to_LeanLeft Mirror");
inline constexpr int ID_LEAN_BACK_BIG_L2 =
    engine::AnimationHash("Full_Body_Override.Injury_Rifles_Shotguns_to_LeanLeft 0");
inline constexpr int ID_UB_TAKING_HITS_LEFT_FRONT =
    engine::AnimationHash("UpBody_Additive.Hits_FullBody.Hits_FullBody_F_Left");
inline constexpr int ID_UB_TAKING_HITS_RIGHT_FRONT =
    engine::AnimationHash("UpBody_Additive.Hits_FullBody.Hits_FullBody_F_Right");
inline constexpr int ID_UB_TAKING_HITS_LEFT_SIDE =
    engine::AnimationHash("UpBody_Additive.Hits_FullBody.Hits_FullBody_Left");
inline constexpr int ID_UB_TAKING_HITS_RIGHT_SIDE =
    engine::AnimationHash("UpBody_Additive.Hits_FullBody.Hits_FullBody_Right");
inline constexpr int ID_UB_TAKING_HITS_LEFT_LEG =
    engine::AnimationHash("UpBody_Additive.Hits_FullBody.Hits_FullBody_Left_Leg");
inline constexpr int ID_UB_TAKING_HITS_RIGHT_LEG =
    engine::AnimationHash("UpBody_Additive.Hits_FullBody.Hits_FullBody_Right_Leg");
inline constexpr int ID_UB_TAKING_HITS_BACK = engine::AnimationHash("UpBody_Additive.Hits_FullBody.Hits_FullBody_Back");
inline constexpr int ID_UB_TAKING_HITS_HEAD =
    engine::AnimationHash("UpBody_Additive.Hits_FullBody.Hits_FullBody_F_Head");
inline constexpr int ID_SHOOT_PISTOLS = engine::AnimationHash("UpBody_Additive.Single_Pistols");
inline constexpr int ID_SHOOT_RIFLES = engine::AnimationHash("UpBody_Additive.Burst_Rifles");
inline constexpr int ID_SHOOT_PISTOLS_HEAVY = engine::AnimationHash("UpBody_Additive.Heavy_Pistols");
inline constexpr int ID_SHOOT_MACHINE_GUN = engine::AnimationHash("UpBody_Additive.Burst_Drummond");
inline constexpr int ID_SHOOT_SUB_MACHINE_GUN = engine::AnimationHash("UpBody_Additive.Burst_Vesper11");
inline constexpr int ID_SHOOT_HEAVY_SHOTGUN = engine::AnimationHash("UpBody_Additive.Heavy_Shotguns");
inline constexpr int ID_SHOOT_DOUBLE_SHOTGUN = engine::AnimationHash("UpBody_Additive.Burst_Valverde");
inline constexpr int ID_SHOOT_SNIPER_RIGLE = engine::AnimationHash("UpBody_Additive.Burst_Kestrel");
inline constexpr int ID_TAKING_HITS_TO_PRONE = engine::AnimationHash("Full_Body_MidPriority.Idle_Hit_Prone");
inline constexpr int ID_HOLD_GRENADE_NO_WEAPON = engine::AnimationHash("UpBody_Override.Grenade_pose");
inline constexpr int ID_RELOAD_SHOTGUNS_2 = engine::AnimationHash("UpBody_Override.Reload_Shotguns");
inline constexpr int ID_RELOAD_RIFLES_2 = engine::AnimationHash("UpBody_Override.Reload_Rifles");
inline constexpr int ID_RELOAD_PISTOLS_2 = engine::AnimationHash("UpBody_Override.Reload_Pistols");
inline constexpr int ID_RELOAD_COLTS_2 = engine::AnimationHash("UpBody_Override.Reload_Colts");
inline constexpr int ID_RELOAD_DRUMMOND_2 = engine::AnimationHash("UpBody_Override.Reload_Drummond");
inline constexpr int ID_RELOAD_KESTREL_2 = engine::AnimationHash("UpBody_Override.Reload_Kestrel");
inline constexpr int ID_RELOAD_VALVERDE_2 = engine::AnimationHash("UpBody_Override.Reload_Valverde");
inline constexpr int ID_RELOAD_SHOTGUNS_START_2 = engine::AnimationHash("UpBody_Override.ReloadIn_Shotguns");
inline constexpr int ID_RELOAD_SHOTGUNS_STOP_2 = engine::AnimationHash("UpBody_Override.Reloadout_Shotguns");
inline constexpr int ID_RAGDOLL_IN = engine::AnimationHash("Full_Body_MAXPriority.RagDoll.RagDoll");
inline constexpr int ID_RAGDOLL_OUT1 = engine::AnimationHash("Full_Body_MAXPriority.RagDoll.LieFaceDown_CombatIdle");
inline constexpr int ID_RAGDOLL_OUT2 = engine::AnimationHash("Full_Body_MAXPriority.RagDoll.LieFaceUp_CombatIdle");
} // namespace StatesID

} // namespace EnemyDefs
