/*
 * Gives code compile-time handles to the bots' animators: plain text names, and ints hashed from
 * them. Parameters hold text that ParametersID hashes name by name. Layers and States hold the
 * pieces of a state's address, and StatesID hashes them together in the order layer, sub-state
 * machine if there is one, then state. Since the ints are computed from the text by the compiler,
 * changing a string changes the IDs built from it on the next build, with no table to update. The
 * namespaces must stay in this order, because the ID blocks read constants declared above them.
 */
#pragma once

#include "engine/animation/AnimationPath.h"

// Names of the parameters, layers and states of the bots' animators. Odd spellings are those of the animator data. Some
// names have no parameter or state today.
namespace EnemyDefs
{

namespace Parameters
{
// Parameter names, kept as text so that the same literal feeds the hash in ParametersID. They are
// const char* pointers, so == compares addresses and not letters; compare the text with strcmp or
// a string view. The same word can also name a state: "Locomotion" is both this parameter and
// States::KEY_LOCOMOTION, and the two are hashed in different ways.
inline constexpr const char* KEY_LOCOMOTION = "Locomotion";
inline constexpr const char* KEY_RUN = "Run";
inline constexpr const char* KEY_ATTACK = "Attack";
inline constexpr const char* KEY_ATTACK_POWER = "AttackPower";
inline constexpr const char* KEY_ATTACK_SIDE = "AttackSide";
inline constexpr const char* KEY_PRONE = "Prone";
// The constant's name and its text differ here, as for several others below: the parameter is
// "Fall", not "Falling". Search the animator data for the quoted text, not for the C++ name.
inline constexpr const char* KEY_FALLING = "Fall";
inline constexpr const char* KEY_DEATH = "Death";
// The same word is the text of Layers::KEY_SUBSTATE_GRENADE. This one is a parameter name hashed
// alone, while the other is a middle part of a state path, so renaming one in the animator gives
// no reason to change the other.
inline constexpr const char* KEY_GRENADE = "Grenade";
inline constexpr const char* KEY_POI = "POI";
inline constexpr const char* KEY_POI_JUMP_HEIGHT = "Jump_Height";
inline constexpr const char* KEY_RANDOM_WALK = "Random_Walk";
// The text must keep this spelling with one t. Correcting it here alone would give
// ID_RANDOM_ATTACK a hash that no longer belongs to the animator's parameter.
inline constexpr const char* KEY_RANDOM_ATTACK = "Random_Atack";
inline constexpr const char* KEY_RANDOM_DEATH = "Random_Death";
inline constexpr const char* KEY_RANDOM_EAT = "Random_Eat";
// The text is plural while the constant is singular, unlike the other Random_ names around it.
inline constexpr const char* KEY_RANDOM_IDLE = "Random_Idles";
inline constexpr const char* KEY_SPEED = "Speed";
inline constexpr const char* KEY_DIRECTION = "Direction";
inline constexpr const char* KEY_SHOOT = "Shoot";
inline constexpr const char* KEY_SHOOT_BLIND = "Blind_Shoot";
inline constexpr const char* KEY_RELOAD = "Reload";
// The text is just "Full"; the link to ammunition exists only in the constant's name, so look for
// "Full" when tracing it in the animator data.
inline constexpr const char* KEY_AMMO_FULL = "Full";
inline constexpr const char* KEY_AIM = "Aim";
inline constexpr const char* KEY_CROUCH = "Crouch";
inline constexpr const char* KEY_LEAN_POSE = "Lean";
inline constexpr const char* KEY_WEAPON_TYPE = "Weapon_Type";
inline constexpr const char* KEY_WEAPON_ID = "Weapon_ID";
inline constexpr const char* KEY_DISTANCE = "Distance";
inline constexpr const char* KEY_JUMPING_SPEED = "JumpingSpeed";
// Text "Hit", with its companion below spelled "Hit_Power". Neither contains the word "Take" from
// the constants' names.
inline constexpr const char* KEY_TAKE_HIT = "Hit";
inline constexpr const char* KEY_TAKE_HIT_POWER = "Hit_Power";
inline constexpr const char* KEY_TURNING = "Turn";
inline constexpr const char* KEY_OBSTACLE = "Obstacle";
inline constexpr const char* KEY_TRAVERSE_PROGRESS = "TraverseProgress";
// The animator knows this parameter as "Health". The constant's name says that the value is
// relative, which the text does not show.
inline constexpr const char* KEY_RELATIVE_HP = "Health";
inline constexpr const char* KEY_JUMP = "Jump";
inline constexpr const char* KEY_JUMP_DURATION = "Jump_Duration";
// Written without an underscore, although its neighbour is "Jump_Duration". The separators are not
// uniform across these names, so copy the text exactly and don't derive one name from another.
inline constexpr const char* KEY_JUMP_PROGRESS = "JumpProgress";
inline constexpr const char* KEY_ABILITY = "Ability";
inline constexpr const char* KEY_UNARMED = "Unarmed";
} // namespace Parameters

namespace ParametersID
{
// One int for each name in Parameters, in the same order. A parameter is hashed from its bare
// name, with no layer in front: this is the hash of "Locomotion" alone, whereas
// StatesID::ID_LOCOMOTION is built from "Base Layer" and "Locomotion". Both are plain ints with
// the same identifier, so the compiler won't notice one passed in place of the other; keep the
// namespace in view at the call. When adding a parameter, add its text above and its hash here.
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
// Hashes "Random_Atack" as spelled in Parameters. Going through the KEY constant keeps the odd
// spelling in a single place, which a second literal here would not.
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
// This is the hash of "Health", so searching for "Relative" in the animator data won't lead to it.
inline constexpr int ID_RELATIVE_HP = engine::AnimationHash(Parameters::KEY_RELATIVE_HP);
inline constexpr int ID_JUMP = engine::AnimationHash(Parameters::KEY_JUMP);
inline constexpr int ID_JUMP_DURATION = engine::AnimationHash(Parameters::KEY_JUMP_DURATION);
inline constexpr int ID_JUMP_PROGRESS = engine::AnimationHash(Parameters::KEY_JUMP_PROGRESS);
inline constexpr int ID_ABILITY = engine::AnimationHash(Parameters::KEY_ABILITY);
inline constexpr int ID_UNARMED = engine::AnimationHash(Parameters::KEY_UNARMED);
} // namespace ParametersID

// Layers, and the sub-state machines inside them.
namespace Layers
{
// The first part of a state path is one of these six layer names. A state with the same name in
// two layers therefore gets two separate IDs, which the hit reactions below depend on. The text
// contains a space, which is part of the name.
inline constexpr const char* KEY_LAYER_BASE_LAYER = "Base Layer";
// The upper body has two layers, this override one and the additive one below. StatesID places
// reloads and the grenade-holding pose here, and firing states in the additive one, so choosing
// the wrong layer constant yields an ID for a different path.
inline constexpr const char* KEY_LAYER_UPBODY_OVERRIDE_LAYER = "UpBody_Override";
inline constexpr const char* KEY_LAYER_FULLBODY_OVERRIDE_LAYER = "Full_Body_Override";
inline constexpr const char* KEY_LAYER_UPBODY_ADDITIVE_LAYER = "UpBody_Additive";
// The constant drops the "Full_Body" that the text has. In StatesID this layer holds the hit that
// leads to prone, and the MAX layer below holds the ragdoll states.
inline constexpr const char* KEY_LAYER_MID_PRIORITY_LAYER = "Full_Body_MidPriority";
inline constexpr const char* KEY_LAYER_MAX_PRIORITY_LAYER = "Full_Body_MAXPriority";
// From here on the names are sub-state machines, the middle part of a three-part path. They are
// not layers, so they can't stand first in a path. Their separators vary: this one has a space,
// while "Attacks_Close_Sword" has underscores.
inline constexpr const char* KEY_SUBSTATE_ATTACK_CLOSE = "Attacks Close";
inline constexpr const char* KEY_SUBSTATE_ATTACK_DISTANCE = "Attacks Distance";
inline constexpr const char* KEY_SUBSTATE_ATTACK_PRONE = "Attacks Prone";
inline constexpr const char* KEY_SUBSTATE_ATTACK_SWORD = "Attacks_Close_Sword";
// The text says "Translation" where the constant says TRANSITION. The path of the prone-to-stand
// state needs the text as it is written here.
inline constexpr const char* KEY_SUBSTATE_TRANSITION_PRONE_IDLE = "Translation Prone Idle";
inline constexpr const char* KEY_SUBSTATE_GRENADE = "Grenade";
// Holds the two arm hits, while the other body parts use "Hits_FullBody" below. The two texts
// differ only by the "_Step" ending, so check which one a new hit state sits in before building
// its path.
inline constexpr const char* KEY_SUBSTATE_HITS_STEP_BACK = "Hits_FullBody_Step";
inline constexpr const char* KEY_SUBSTATE_HITS_FULLBODY = "Hits_FullBody";
inline constexpr const char* KEY_SUBSTATE_EATING = "Eating";
// The same text also names a state inside this machine, States::KEY_RAGDOLL_IN, so the word
// appears twice in a row in that state's path.
inline constexpr const char* KEY_SUBSTATE_RAGDOLL = "RagDoll";
} // namespace Layers

// Names of the states inside their sub-state machines.
namespace States
{
// Has the same text as KEY_ATTACK_CLOSE_STOPPED further down. The two are separate literals, so
// editing one leaves the other as it was. StatesID hashes the other one, under the full-body
// override layer.
inline constexpr const char* KEY_EMPTY = "Empty";
// A state name alone does not identify a state, because names repeat between layers and sub-state
// machines. Use the matching StatesID value when a particular state is meant, and these texts as
// building pieces.
inline constexpr const char* KEY_LOCOMOTION = "Locomotion";
inline constexpr const char* KEY_LOCOMOTION_INJURY = "Locomotion_Injury";
// Here "Prone" comes first and a space separates the words, unlike "Locomotion_Injury" just above.
inline constexpr const char* KEY_LOCOMOTION_PRONE = "Prone Locomotion";
// The distance attacks are told apart by a letter in their text: c is the jump to prone, d the far
// jump, a the near side jump and b the far side jump. The constants carry the meaning that the
// letters don't show.
inline constexpr const char* KEY_JUMP_TO_PRONE = "attack_distance_c";
inline constexpr const char* KEY_JUMP_FAR = "attack_distance_d";
// Used in two paths: under "Attacks Distance" for ID_ATTACK_SPIT_DISTANCE and under "Attacks
// Close" for ID_ATTACK_VOMIT. Changing this text moves both IDs.
inline constexpr const char* KEY_ATTACK_SPIT_DISTANCE = "Spit";
inline constexpr const char* KEY_JUMP_LEFT_NEAR = "attack_distance_a";
inline constexpr const char* KEY_JUMP_LEFT_FAR = "attack_distance_b";
// The right-hand jumps carry the left-hand names plus "_mirror": "attack_distance_a" is left near
// and "attack_distance_a_mirror" is right near. The same rule gives the far pair from the letter
// b.
inline constexpr const char* KEY_JUMP_RIGHT_NEAR = "attack_distance_a_mirror";
inline constexpr const char* KEY_JUMP_RIGHT_FAR = "attack_distance_b_mirror";
// These four side and strength names serve two sets of attacks. StatesID combines them with
// "Attacks Close" in the base layer, and again with "Attacks_Close_Sword" in the full-body
// override layer, so a rename has to hold in both places.
inline constexpr const char* KEY_ATTACK_LEFT_LIGHT = "Left Light";
inline constexpr const char* KEY_ATTACK_LEFT_HEAVY = "Left Heavy";
inline constexpr const char* KEY_ATTACK_RIGHT_LIGHT = "Right Light";
inline constexpr const char* KEY_ATTACK_RIGHT_HEAVY = "Right Heavy";
// The prone attacks have "Light" in their text but not in their constants, and there is no heavy
// counterpart among these names.
inline constexpr const char* KEY_ATTACK_PRONE_LEFT = "Left Light Prone";
inline constexpr const char* KEY_ATTACK_PRONE_RIGHT = "Right Light Prone";
inline constexpr const char* KEY_ATTACK_KICK = "kick";
inline constexpr const char* KEY_ATTACK_DOWN = "Attack_Down";
inline constexpr const char* KEY_SCREAM = "Scream";
// The trailing " 0" is part of the name and sets it apart from KEY_RAGDOLL_OUT1,
// "LieFaceDown_CombatIdle". The two also lie in different layers, so dropping the suffix would
// make a path that is neither of them.
inline constexpr const char* KEY_PRONE_TO_STAND_TRANSITION = "LieFaceDown_CombatIdle 0";
inline constexpr const char* KEY_SHOOT_MINIGUN_BEGIN = "Firing_In";
inline constexpr const char* KEY_SHOOT_MINIGUN_END = "Firing_Out";
// BIG stands for the "Rifles_Shotguns" texts and SMALL for the "Pistols" ones. Within BIG, 1 marks
// the states that start from "Idle_Aim" and 2 those from "Idle_Injury".
inline constexpr const char* KEY_MOVE_TO_CROUCH_BIG1 = "Idle_Aim_Rifles_Shotguns_to_Crouch_Rifles_Shotguns";
// Differs from KEY_MOVE_TO_STAND_BIG2 only by the " 0" at its end. Here the suffix is on the
// crouching state, and the plain text belongs to standing up. For the lean states it is the other
// way round, where " 0" marks the way back, so the suffix can't be read as a direction.
inline constexpr const char* KEY_MOVE_TO_CROUCH_BIG2 = "Idle_Injury_Rifles_Shotguns_to_Crouch_Rifles_Shotguns 0";
// The text still reads "to_Crouch" although the constant is for standing up; the word "Mirror"
// after a space is what separates it from KEY_MOVE_TO_CROUCH_BIG1. The pistol pair below follows
// the same pattern.
inline constexpr const char* KEY_MOVE_TO_STAND_BIG1 = "Idle_Aim_Rifles_Shotguns_to_Crouch_Rifles_Shotguns Mirror";
inline constexpr const char* KEY_MOVE_TO_STAND_BIG2 = "Idle_Injury_Rifles_Shotguns_to_Crouch_Rifles_Shotguns";
inline constexpr const char* KEY_MOVE_TO_CROUCH_SMALL = "Idle_Aim_Pistols_to_Crouch_Pistols";
inline constexpr const char* KEY_MOVE_TO_STAND_SMALL = "Idle_Aim_Pistols_to_Crouch_Pistols Mirror";
// The digit in the constant is an index and not a height: 1 is the 100cm state and 2 is the 150cm
// state.
inline constexpr const char* KEY_OBSTACLE_1 = "Obstacle_100cm";
inline constexpr const char* KEY_OBSTACLE_2 = "Obstacle_150cm";
// Index 1 is the left wall and 2 the right wall. The BEGIN state has the "_Idle" ending, and the
// END state is the same text without it, so a lost suffix silently turns one into the other.
inline constexpr const char* KEY_POI_ACTION_BEGIN_WALL_1 = "Jump_Down_LeftWall_Idle";
inline constexpr const char* KEY_POI_ACTION_END_WALL_1 = "Jump_Down_LeftWall";
inline constexpr const char* KEY_POI_ACTION_BEGIN_WALL_2 = "Jump_Down_RightWall_Idle";
inline constexpr const char* KEY_POI_ACTION_END_WALL_2 = "Jump_Down_RightWall";
// The arm hits use a different naming style, lower case with a hyphen, from the "Hits_FullBody"
// names that follow. They also belong to another sub-state machine, "Hits_FullBody_Step".
inline constexpr const char* KEY_FB_TAKING_HITS_LEFT_ARM = "dm_normal-hitarmleft";
inline constexpr const char* KEY_FB_TAKING_HITS_RIGHT_ARM = "dm_normal-hitarmright";
// Front hits have an "F" in their text and side hits do not: "Hits_FullBody_F_Left" against
// "Hits_FullBody_Left". The names from here to the head are used twice in StatesID, for the FB and
// the UB IDs, despite the FB in the constants.
inline constexpr const char* KEY_FB_TAKING_HITS_LEFT_FRONT = "Hits_FullBody_F_Left";
inline constexpr const char* KEY_FB_TAKING_HITS_RIGHT_FRONT = "Hits_FullBody_F_Right";
inline constexpr const char* KEY_FB_TAKING_HITS_LEFT_SIDE = "Hits_FullBody_Left";
inline constexpr const char* KEY_FB_TAKING_HITS_RIGHT_SIDE = "Hits_FullBody_Right";
inline constexpr const char* KEY_FB_TAKING_HITS_LEFT_LEG = "Hits_FullBody_Left_Leg";
inline constexpr const char* KEY_FB_TAKING_HITS_RIGHT_LEG = "Hits_FullBody_Right_Leg";
inline constexpr const char* KEY_FB_TAKING_HITS_BACK = "Hits_FullBody_Back";
inline constexpr const char* KEY_FB_TAKING_HITS_HEAD = "Hits_FullBody_F_Head";
// The begin and end of eating differ only by the " 0" suffix on the end state. The "#" is an
// ordinary character of the name and has to stay.
inline constexpr const char* KEY_POI_ACTION_BEGIN_EAT = "sp_eating#normal";
inline constexpr const char* KEY_POI_ACTION_END_EAT = "sp_eating#normal 0";
inline constexpr const char* KEY_POI_ACTION_KNEEL_EAT = "Knee_Eating";
// The close attack counts as stopped when the layer is in its "Empty" state, so the idle state's
// name doubles as an end marker.
inline constexpr const char* KEY_ATTACK_CLOSE_STOPPED = "Empty";
// The digit in the text selects the kind of blow: 2 is the plain attack, 3 the kick and 1 the
// downward attack. The pistol names below and the sword literals in StatesID use the same
// numbering.
inline constexpr const char* KEY_ATTACK_CLOSE_WEAPON_BIG = "Attack_Close_2_Rifles_Shotguns";
inline constexpr const char* KEY_ATTACK_CLOSE_KICK_WEAPON_BIG = "Attack_Close_3_Rifles_Shotguns";
inline constexpr const char* KEY_ATTACK_CLOSE_DOWN_WEAPON_BIG = "Attack_Close_1_Rifles_Shotguns";
inline constexpr const char* KEY_ATTACK_CLOSE_WEAPON_SMALL = "Attack_Close_2_Pistols";
inline constexpr const char* KEY_ATTACK_CLOSE_KICK_WEAPON_SMALL = "Attack_Close_3_Pistols";
inline constexpr const char* KEY_ATTACK_CLOSE_DOWN_WEAPON_SMALL = "Attack_Close_1_Pistols";
// The throw without a weapon has its own name and, in StatesID, its own sub-state machine. The
// throws with a weapon lie directly in the layer, so their paths have one part fewer.
inline constexpr const char* KEY_THROW_GRENADE_NO_WEAPON = "Throw_1x";
inline constexpr const char* KEY_THROW_GRENADE_PISTOLS = "Grenade_Pistols";
inline constexpr const char* KEY_THROW_GRENADE_PISTOLS_CROUCH = "Grenade_Crouch_Pistols";
inline constexpr const char* KEY_THROW_GRENADE_RIFLES = "Grenade_Rifles_Shotguns";
inline constexpr const char* KEY_THROW_GRENADE_RIFLES_CROUCH = "Grenade_Crouch_Rifles_Shotguns";
inline constexpr const char* KEY_THROW_GRENADE_PISTOLS_LEAN_LEFT = "Grenade_LeanLeft_Pistols";
inline constexpr const char* KEY_THROW_GRENADE_PISTOLS_LEAN_RIGHT = "Grenade_LeanRight_Pistols";
inline constexpr const char* KEY_THROW_GRENADE_RIFLES_LEAN_LEFT = "Grenade_LeanLeft_Rifles_Shotguns";
inline constexpr const char* KEY_THROW_GRENADE_RIFLES_LEAN_RIGHT = "Grenade_LeanRight_Rifles_Shotguns";
// As with crouching, BIG1 starts from aiming and BIG2 from the injured pose, while the small
// weapons have one state per side. The side is in the constant's name before the size here, but
// after it in the LEAN_BACK names.
inline constexpr const char* KEY_LEAN_LEFT_BIG1 = "Aim_Rifles_Shotguns_to_LeanLeft";
inline constexpr const char* KEY_LEAN_LEFT_BIG2 = "Injury_Rifles_Shotguns_to_LeanLeft";
inline constexpr const char* KEY_LEAN_RIGHT_BIG1 = "Aim_Rifles_Shotguns_to_LeanRight";
inline constexpr const char* KEY_LEAN_RIGHT_BIG2 = "Injury_Rifles_Shotguns_to_LeanRight";
inline constexpr const char* KEY_LEAN_LEFT_SMALL = "Aim_Pistols_to_LeanLeft";
inline constexpr const char* KEY_LEAN_RIGHT_SMALL = "Aim_Pistols_to_LeanRight";
// Coming back from a lean uses the text of the lean itself plus " Mirror". R and L name the side
// being left, so R1 belongs to KEY_LEAN_RIGHT_SMALL.
inline constexpr const char* KEY_LEAN_BACK_SMALL_R1 = "Aim_Pistols_to_LeanRight Mirror";
inline constexpr const char* KEY_LEAN_BACK_SMALL_L1 = "Aim_Pistols_to_LeanLeft Mirror";
inline constexpr const char* KEY_LEAN_BACK_BIG_R1 = "Aim_Rifles_Shotguns_to_LeanRight Mirror";
// The injured variants mark the way back with " 0" and not with " Mirror" as the aiming ones do.
// Without the suffix this would equal KEY_LEAN_RIGHT_BIG2, and the two directions could no longer
// be told apart.
inline constexpr const char* KEY_LEAN_BACK_BIG_R2 = "Injury_Rifles_Shotguns_to_LeanRight 0";
inline constexpr const char* KEY_LEAN_BACK_BIG_L1 = "Aim_Rifles_Shotguns_to_LeanLeft Mirror";
inline constexpr const char* KEY_LEAN_BACK_BIG_L2 = "Injury_Rifles_Shotguns_to_LeanLeft 0";
// The firing states are chosen by weapon group, and the first word of the text differs between
// "Single", "Burst" and "Heavy". For some groups the text names a specific weapon, so the constant
// is the better guide to which group is meant.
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
// The "_2" ending is only in the constants; the texts have no such suffix, and neither does the
// constant KEY_RELOAD_DRUMMOND.
inline constexpr const char* KEY_RELOAD_SHOTGUNS_2 = "Reload_Shotguns";
inline constexpr const char* KEY_RELOAD_RIFLES_2 = "Reload_Rifles";
inline constexpr const char* KEY_RELOAD_PISTOLS_2 = "Reload_Pistols";
inline constexpr const char* KEY_RELOAD_COLTS_2 = "Reload_Colts";
inline constexpr const char* KEY_RELOAD_DRUMMOND = "Reload_Drummond";
inline constexpr const char* KEY_RELOAD_KESTREL_2 = "Reload_Kestrel";
inline constexpr const char* KEY_RELOAD_VALVERDE_2 = "Reload_Valverde";
// Shotguns have separate states for the start and stop of a reload besides the main one. Their
// texts differ in case, "ReloadIn" against "Reloadout", so one can't be formed from the other by
// swapping a word.
inline constexpr const char* KEY_RELOAD_SHOTGUNS_START_2 = "ReloadIn_Shotguns";
inline constexpr const char* KEY_RELOAD_SHOTGUNS_STOP_2 = "Reloadout_Shotguns";
inline constexpr const char* KEY_RAGDOLL_IN = "RagDoll";
// Two ways out of the ragdoll, one from lying face down and one from lying face up. A listener
// that waits for the end of a ragdoll has to take both into account.
inline constexpr const char* KEY_RAGDOLL_OUT1 = "LieFaceDown_CombatIdle";
inline constexpr const char* KEY_RAGDOLL_OUT2 = "LieFaceUp_CombatIdle";
} // namespace States

// Hashes of the full paths of states that listeners may subscribe to.
namespace StatesID
{
inline constexpr const char* SEPARATOR = ".";
// A state directly in its layer has a two-part path: {"Base Layer", "Locomotion"}. A state in a
// sub-state machine has three, as in {"Base Layer", "Attacks Distance", "attack_distance_c"} for
// ID_JUMP_TO_PRONE. If a state is moved in the animator, its parts here must follow, since the
// code compiles just as well with an outdated path. The values are constant expressions, so they
// can be used as case labels.
inline constexpr int ID_LOCOMOTION = engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_LOCOMOTION});
inline constexpr int ID_LOCOMOTION_INJURY =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_LOCOMOTION_INJURY});
inline constexpr int ID_LOCOMOTION_PRONE =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_LOCOMOTION_PRONE});
// The distance attacks are in the base layer, in the same layer as locomotion.
inline constexpr int ID_JUMP_TO_PRONE = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_DISTANCE, States::KEY_JUMP_TO_PRONE});
inline constexpr int ID_JUMP_FAR = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_DISTANCE, States::KEY_JUMP_FAR});
inline constexpr int ID_ATTACK_SPIT_DISTANCE = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_DISTANCE, States::KEY_ATTACK_SPIT_DISTANCE});
inline constexpr int ID_JUMP_LEFT_NEAR = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_DISTANCE, States::KEY_JUMP_LEFT_NEAR});
inline constexpr int ID_JUMP_LEFT_FAR = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_DISTANCE, States::KEY_JUMP_LEFT_FAR});
inline constexpr int ID_JUMP_RIGHT_NEAR = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_DISTANCE, States::KEY_JUMP_RIGHT_NEAR});
inline constexpr int ID_JUMP_RIGHT_FAR = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_DISTANCE, States::KEY_JUMP_RIGHT_FAR});
// Attack of the base layer's "Attacks Close" machine. The sword attack with the same state name is
// KEY_ATTACK_CLOSE_WEAPON_MELEE_L1, so a listener to this ID alone does not cover the sword
// version.
inline constexpr int ID_ATTACK_LEFT_LIGHT = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_CLOSE, States::KEY_ATTACK_LEFT_LIGHT});
inline constexpr int ID_ATTACK_LEFT_HEAVY = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_CLOSE, States::KEY_ATTACK_LEFT_HEAVY});
inline constexpr int ID_ATTACK_RIGHT_LIGHT = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_CLOSE, States::KEY_ATTACK_RIGHT_LIGHT});
inline constexpr int ID_ATTACK_RIGHT_HEAVY = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_CLOSE, States::KEY_ATTACK_RIGHT_HEAVY});
inline constexpr int ID_ATTACK_PRONE_LEFT = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_PRONE, States::KEY_ATTACK_PRONE_LEFT});
inline constexpr int ID_ATTACK_PRONE_RIGHT = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_PRONE, States::KEY_ATTACK_PRONE_RIGHT});
inline constexpr int ID_ATTACK_KICK = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_CLOSE, States::KEY_ATTACK_KICK});
inline constexpr int ID_ATTACK_DOWN = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_CLOSE, States::KEY_ATTACK_DOWN});
// Built from the text "Spit", the same as ID_ATTACK_SPIT_DISTANCE, but under "Attacks Close". The
// middle part is the whole difference between the two, and it is what lets a listener tell the
// close attack from the distant one.
inline constexpr int ID_ATTACK_VOMIT = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_CLOSE, States::KEY_ATTACK_SPIT_DISTANCE});
// The scream is filed with the close attacks, so its path needs that sub-state machine even though
// its name does not suggest an attack.
inline constexpr int ID_SCREAM =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_CLOSE, States::KEY_SCREAM});
inline constexpr int ID_PRONE_TO_STAND_TRANSITION = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_TRANSITION_PRONE_IDLE, States::KEY_PRONE_TO_STAND_TRANSITION});
// The minigun's begin and end states are in the base layer among the distance attacks, whereas the
// firing states of the other weapons are in the additive upper-body layer.
inline constexpr int ID_SHOOT_MINIGUN_BEGIN = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_DISTANCE, States::KEY_SHOOT_MINIGUN_BEGIN});
inline constexpr int ID_SHOOT_MINIGUN_END = engine::AnimationPathHash(
    {Layers::KEY_LAYER_BASE_LAYER, Layers::KEY_SUBSTATE_ATTACK_DISTANCE, States::KEY_SHOOT_MINIGUN_END});
// The crouch and stand changes lie directly in the base layer. Several of their texts differ by a
// suffix alone, so let the constant's name, and not the text, decide which direction an ID means.
inline constexpr int ID_MOVE_TO_CROUCH_BIG1 =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_MOVE_TO_CROUCH_BIG1});
inline constexpr int ID_MOVE_TO_CROUCH_BIG2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_MOVE_TO_CROUCH_BIG2});
inline constexpr int ID_MOVE_TO_STAND_BIG1 =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_MOVE_TO_STAND_BIG1});
inline constexpr int ID_MOVE_TO_STAND_BIG2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_MOVE_TO_STAND_BIG2});
inline constexpr int ID_MOVE_TO_CROUCH_SMALL =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_MOVE_TO_CROUCH_SMALL});
inline constexpr int ID_MOVE_TO_STAND_SMALL =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_MOVE_TO_STAND_SMALL});
inline constexpr int ID_OBSTACLE_1 = engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_OBSTACLE_1});
inline constexpr int ID_OBSTACLE_2 = engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_OBSTACLE_2});
inline constexpr int ID_POI_ACTION_BEGIN_WALL_1 =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_POI_ACTION_BEGIN_WALL_1});
inline constexpr int ID_POI_ACTION_END_WALL_1 =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_POI_ACTION_END_WALL_1});
inline constexpr int ID_POI_ACTION_BEGIN_WALL_2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_POI_ACTION_BEGIN_WALL_2});
inline constexpr int ID_POI_ACTION_END_WALL_2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_POI_ACTION_END_WALL_2});
// Arm hits go through "Hits_FullBody_Step", the hits after them through "Hits_FullBody". The UB
// group further down has no arm entries, so arm hits are covered by these two IDs alone.
inline constexpr int ID_FB_TAKING_HITS_LEFT_ARM =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_HITS_STEP_BACK,
                               States::KEY_FB_TAKING_HITS_LEFT_ARM});
inline constexpr int ID_FB_TAKING_HITS_RIGHT_ARM =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_HITS_STEP_BACK,
                               States::KEY_FB_TAKING_HITS_RIGHT_ARM});
// FB is the full-body override version of a hit. Its UB twin uses the same sub-state machine and
// state names in the additive upper-body layer; code that must react to a hit in either layer
// needs both IDs.
inline constexpr int ID_FB_TAKING_HITS_LEFT_FRONT =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY,
                               States::KEY_FB_TAKING_HITS_LEFT_FRONT});
inline constexpr int ID_FB_TAKING_HITS_RIGHT_FRONT =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY,
                               States::KEY_FB_TAKING_HITS_RIGHT_FRONT});
inline constexpr int ID_FB_TAKING_HITS_LEFT_SIDE =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY,
                               States::KEY_FB_TAKING_HITS_LEFT_SIDE});
inline constexpr int ID_FB_TAKING_HITS_RIGHT_SIDE =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY,
                               States::KEY_FB_TAKING_HITS_RIGHT_SIDE});
inline constexpr int ID_FB_TAKING_HITS_LEFT_LEG =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY,
                               States::KEY_FB_TAKING_HITS_LEFT_LEG});
inline constexpr int ID_FB_TAKING_HITS_RIGHT_LEG =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY,
                               States::KEY_FB_TAKING_HITS_RIGHT_LEG});
inline constexpr int ID_FB_TAKING_HITS_BACK = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY, States::KEY_FB_TAKING_HITS_BACK});
inline constexpr int ID_FB_TAKING_HITS_HEAD = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY, States::KEY_FB_TAKING_HITS_HEAD});
// The eating states are in the full-body override layer, unlike the wall actions with the same
// POI_ACTION prefix, which are in the base layer.
inline constexpr int ID_POI_ACTION_BEGIN_EAT = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_EATING, States::KEY_POI_ACTION_BEGIN_EAT});
inline constexpr int ID_POI_ACTION_END_EAT = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_EATING, States::KEY_POI_ACTION_END_EAT});
inline constexpr int ID_POI_ACTION_KNEEL_EAT = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_EATING, States::KEY_POI_ACTION_KNEEL_EAT});
// The path is {"Full_Body_Override", "Empty"}, so it refers to the empty state of this layer and
// to no other layer's. Since that state is not tied to one kind of move, it tells that the layer
// is there, and not which move ended.
inline constexpr int ID_ATTACK_CLOSE_STOPPED =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_ATTACK_CLOSE_STOPPED});
inline constexpr int ID_ATTACK_CLOSE_WEAPON_BIG =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_ATTACK_CLOSE_WEAPON_BIG});
inline constexpr int ID_ATTACK_CLOSE_KICK_WEAPON_BIG =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_ATTACK_CLOSE_KICK_WEAPON_BIG});
inline constexpr int ID_ATTACK_CLOSE_DOWN_WEAPON_BIG =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_ATTACK_CLOSE_DOWN_WEAPON_BIG});
inline constexpr int ID_ATTACK_CLOSE_WEAPON_SMALL =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_ATTACK_CLOSE_WEAPON_SMALL});
inline constexpr int ID_ATTACK_CLOSE_KICK_WEAPON_SMALL =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_ATTACK_CLOSE_KICK_WEAPON_SMALL});
inline constexpr int ID_ATTACK_CLOSE_DOWN_WEAPON_SMALL =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_ATTACK_CLOSE_DOWN_WEAPON_SMALL});
// Despite the KEY_ prefix, these seven melee entries are int hashes like the ID_ values around
// them, not text. R and L are the side, with 1 for the light attack and 2 for the heavy: R2 is
// built from "Right Heavy".
inline constexpr int KEY_ATTACK_CLOSE_WEAPON_MELEE_R1 = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_ATTACK_SWORD, States::KEY_ATTACK_RIGHT_LIGHT});
inline constexpr int KEY_ATTACK_CLOSE_WEAPON_MELEE_R2 = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_ATTACK_SWORD, States::KEY_ATTACK_RIGHT_HEAVY});
inline constexpr int KEY_ATTACK_CLOSE_WEAPON_MELEE_L1 = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_ATTACK_SWORD, States::KEY_ATTACK_LEFT_LIGHT});
inline constexpr int KEY_ATTACK_CLOSE_WEAPON_MELEE_L2 = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_ATTACK_SWORD, States::KEY_ATTACK_LEFT_HEAVY});
// The last part is a literal here because States has no constant for the sword names, so a rename
// must be made in this block. The digit follows the rule of the other weapons: 2 plain, 3 kick, 1
// downward.
inline constexpr int KEY_ATTACK_CLOSE_WEAPON_MELEE_C1 = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_ATTACK_SWORD, "Attack_Close_2_Sword"});
inline constexpr int KEY_ATTACK_CLOSE_KICK_WEAPON_MELEE = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_ATTACK_SWORD, "Attack_Close_3_Sword"});
inline constexpr int KEY_ATTACK_CLOSE_DOWN_WEAPON_MELEE = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_ATTACK_SWORD, "Attack_Close_1_Sword"});
// This throw has three parts, passing through the "Grenade" machine; the armed throws below go
// straight from the layer to the state. Adding that machine to their paths would hash different
// paths.
inline constexpr int ID_THROW_GRENADE_NO_WEAPON = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, Layers::KEY_SUBSTATE_GRENADE, States::KEY_THROW_GRENADE_NO_WEAPON});
inline constexpr int ID_THROW_GRENADE_PISTOLS =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_THROW_GRENADE_PISTOLS});
inline constexpr int ID_THROW_GRENADE_PISTOLS_CROUCH =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_THROW_GRENADE_PISTOLS_CROUCH});
inline constexpr int ID_THROW_GRENADE_RIFLES =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_THROW_GRENADE_RIFLES});
inline constexpr int ID_THROW_GRENADE_RIFLES_CROUCH =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_THROW_GRENADE_RIFLES_CROUCH});
inline constexpr int ID_THROW_GRENADE_PISTOLS_LEAN_LEFT =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_THROW_GRENADE_PISTOLS_LEAN_LEFT});
inline constexpr int ID_THROW_GRENADE_PISTOLS_LEAN_RIGHT = engine::AnimationPathHash(
    {Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_THROW_GRENADE_PISTOLS_LEAN_RIGHT});
inline constexpr int ID_THROW_GRENADE_RIFLES_LEAN_LEFT =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_THROW_GRENADE_RIFLES_LEAN_LEFT});
inline constexpr int ID_THROW_GRENADE_RIFLES_LEAN_RIGHT =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_THROW_GRENADE_RIFLES_LEAN_RIGHT});
// Leaning, throwing while leaning and returning from a lean share the full-body override layer, so
// these IDs differ by state name alone.
inline constexpr int ID_LEAN_LEFT_BIG1 =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_LEAN_LEFT_BIG1});
inline constexpr int ID_LEAN_LEFT_BIG2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_LEAN_LEFT_BIG2});
inline constexpr int ID_LEAN_RIGHT_BIG1 =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_LEAN_RIGHT_BIG1});
inline constexpr int ID_LEAN_RIGHT_BIG2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_LEAN_RIGHT_BIG2});
inline constexpr int ID_LEAN_LEFT_SMALL =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_LEAN_LEFT_SMALL});
inline constexpr int ID_LEAN_RIGHT_SMALL =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_LEAN_RIGHT_SMALL});
inline constexpr int ID_LEAN_BACK_SMALL_R1 =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_LEAN_BACK_SMALL_R1});
inline constexpr int ID_LEAN_BACK_SMALL_L1 =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_LEAN_BACK_SMALL_L1});
inline constexpr int ID_LEAN_BACK_BIG_R1 =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_LEAN_BACK_BIG_R1});
inline constexpr int ID_LEAN_BACK_BIG_R2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_LEAN_BACK_BIG_R2});
inline constexpr int ID_LEAN_BACK_BIG_L1 =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_LEAN_BACK_BIG_L1});
inline constexpr int ID_LEAN_BACK_BIG_L2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_FULLBODY_OVERRIDE_LAYER, States::KEY_LEAN_BACK_BIG_L2});
// UB hits reuse the FB state names, and the first part makes the difference: "UpBody_Additive"
// here, "Full_Body_Override" there. The machine keeps its "Hits_FullBody" name even in this
// upper-body layer.
inline constexpr int ID_UB_TAKING_HITS_LEFT_FRONT =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY,
                               States::KEY_FB_TAKING_HITS_LEFT_FRONT});
inline constexpr int ID_UB_TAKING_HITS_RIGHT_FRONT =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY,
                               States::KEY_FB_TAKING_HITS_RIGHT_FRONT});
inline constexpr int ID_UB_TAKING_HITS_LEFT_SIDE =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY,
                               States::KEY_FB_TAKING_HITS_LEFT_SIDE});
inline constexpr int ID_UB_TAKING_HITS_RIGHT_SIDE =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY,
                               States::KEY_FB_TAKING_HITS_RIGHT_SIDE});
inline constexpr int ID_UB_TAKING_HITS_LEFT_LEG = engine::AnimationPathHash(
    {Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY, States::KEY_FB_TAKING_HITS_LEFT_LEG});
inline constexpr int ID_UB_TAKING_HITS_RIGHT_LEG =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY,
                               States::KEY_FB_TAKING_HITS_RIGHT_LEG});
inline constexpr int ID_UB_TAKING_HITS_BACK = engine::AnimationPathHash(
    {Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY, States::KEY_FB_TAKING_HITS_BACK});
inline constexpr int ID_UB_TAKING_HITS_HEAD = engine::AnimationPathHash(
    {Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, Layers::KEY_SUBSTATE_HITS_FULLBODY, States::KEY_FB_TAKING_HITS_HEAD});
// The firing states lie directly in the additive layer, next to the hit machine above and with no
// sub-state machine of their own.
inline constexpr int ID_SHOOT_PISTOLS =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, States::KEY_SHOOT_PISTOLS});
inline constexpr int ID_SHOOT_RIFLES =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, States::KEY_SHOOT_RIFLES});
inline constexpr int ID_SHOOT_PISTOLS_HEAVY =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, States::KEY_SHOOT_PISTOLS_HEAVY});
inline constexpr int ID_SHOOT_MACHINE_GUN =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, States::KEY_SHOOT_MACHINE_GUN});
inline constexpr int ID_SHOOT_SUB_MACHINE_GUN =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, States::KEY_SHOOT_SUB_MACHINE_GUN});
inline constexpr int ID_SHOOT_HEAVY_SHOTGUN =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, States::KEY_SHOOT_HEAVY_SHOTGUN});
inline constexpr int ID_SHOOT_DOUBLE_SHOTGUN =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, States::KEY_SHOOT_DOUBLE_SHOTGUN});
inline constexpr int ID_SHOOT_SNIPER_RIGLE =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_ADDITIVE_LAYER, States::KEY_SHOOT_SNIPER_RIGLE});
// The one ID here that is built on the mid-priority layer, so a listener to the FB or UB hits
// won't match it.
inline constexpr int ID_TAKING_HITS_TO_PRONE =
    engine::AnimationPathHash({Layers::KEY_LAYER_MID_PRIORITY_LAYER, States::KEY_TAKING_HITS_TO_PRONE});
// Holding a grenade is an upper-body override state, while throwing it without a weapon,
// ID_THROW_GRENADE_NO_WEAPON, is in the full-body layer. The two steps are therefore found in
// different layers.
inline constexpr int ID_HOLD_GRENADE_NO_WEAPON =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_OVERRIDE_LAYER, States::KEY_HOLD_GRENADE_NO_WEAPON});
inline constexpr int ID_RELOAD_SHOTGUNS_2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_OVERRIDE_LAYER, States::KEY_RELOAD_SHOTGUNS_2});
inline constexpr int ID_RELOAD_RIFLES_2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_OVERRIDE_LAYER, States::KEY_RELOAD_RIFLES_2});
inline constexpr int ID_RELOAD_PISTOLS_2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_OVERRIDE_LAYER, States::KEY_RELOAD_PISTOLS_2});
inline constexpr int ID_RELOAD_COLTS_2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_OVERRIDE_LAYER, States::KEY_RELOAD_COLTS_2});
// The ID has the "_2" ending although the state constant it reads does not; the path has the same
// shape as the other reloads.
inline constexpr int ID_RELOAD_DRUMMOND_2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_OVERRIDE_LAYER, States::KEY_RELOAD_DRUMMOND});
inline constexpr int ID_RELOAD_KESTREL_2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_OVERRIDE_LAYER, States::KEY_RELOAD_KESTREL_2});
inline constexpr int ID_RELOAD_VALVERDE_2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_OVERRIDE_LAYER, States::KEY_RELOAD_VALVERDE_2});
// A shotgun reload spans this state, ID_RELOAD_SHOTGUNS_2 and the stop state below, so one ID does
// not stand for the whole reload.
inline constexpr int ID_RELOAD_SHOTGUNS_START_2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_OVERRIDE_LAYER, States::KEY_RELOAD_SHOTGUNS_START_2});
inline constexpr int ID_RELOAD_SHOTGUNS_STOP_2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPBODY_OVERRIDE_LAYER, States::KEY_RELOAD_SHOTGUNS_STOP_2});
// The parts are {"Full_Body_MAXPriority", "RagDoll", "RagDoll"}: the first "RagDoll" is the
// machine and the second is the state in it. The repetition is intended, and removing one would
// give a two-part path to something else.
inline constexpr int ID_RAGDOLL_IN = engine::AnimationPathHash(
    {Layers::KEY_LAYER_MAX_PRIORITY_LAYER, Layers::KEY_SUBSTATE_RAGDOLL, States::KEY_RAGDOLL_IN});
// Close in text to ID_PRONE_TO_STAND_TRANSITION, but that one has the " 0" suffix and is in the
// base layer, so getting up from a ragdoll and getting up from prone are reported under different
// IDs.
inline constexpr int ID_RAGDOLL_OUT1 = engine::AnimationPathHash(
    {Layers::KEY_LAYER_MAX_PRIORITY_LAYER, Layers::KEY_SUBSTATE_RAGDOLL, States::KEY_RAGDOLL_OUT1});
inline constexpr int ID_RAGDOLL_OUT2 = engine::AnimationPathHash(
    {Layers::KEY_LAYER_MAX_PRIORITY_LAYER, Layers::KEY_SUBSTATE_RAGDOLL, States::KEY_RAGDOLL_OUT2});
} // namespace StatesID

} // namespace EnemyDefs
