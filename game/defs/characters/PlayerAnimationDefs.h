/*
 * Connects code to the players' animators through strings, hashes and numbers. Each parameter name
 * is one string constant, and its ID hashes that constant at compile time, so the spelling lives
 * in one place. States take a further step: layer, sub-state machine and state names are kept
 * apart, then combined into path hashes at the end. The names must therefore stand above the
 * hashes that use them. Nothing here compares a string with the animator data, so a misspelled
 * name compiles and simply gives a different hash.
 */
#pragma once

#include "engine/animation/AnimationPath.h"
#include "game/defs/weapons/WeaponDefs.h"

// Names of the parameters, layers and states of the players' animators. Odd spellings are those of the animator data.
// Some names have no parameter or state today.
namespace PlayerAnimationDefs
{

// Numbers of the left hand's gestures. They run from 1 to 6 like the `KEY_HAND_ANIMATION` states
// below, and 3 and 4 mean push and pull in both places. No code here ties the two together, so
// keep them in step by hand.
enum class FPVHandAnimation : int
{
	None = 0,
	LeftHandQuickOpen = 1,
	LeftHandCloseThenOpen = 2,
	LeftHandPush = 3,
	LeftHandPull = 4,
	LeftHandQuickClose = 5,
	// The state with the same number is "Ability_CloseHand".
	LeftHandXXX = 6
};

// Counted separately from `MeleeBigType`: a knife is 1 here, but 9, 12 or 15 there. A number means
// nothing without knowing which enumeration it came from.
enum class MeleeSmallType : int
{
	None = 0,
	Knife = 1
};

// One number holds both the weapon and the direction of the blow. Counting Katana as 1, Pickaxe as
// 2, Knife as 3 and Boxer as 4, a right blow is 4 times the weapon and a left blow 5 times:
// `RightPickaxe` is 4 * 2 = 8 and `LeftKnife` is 5 * 3 = 15. Up blows are 3 times the weapon,
// except for Boxer.
enum class MeleeBigType : int
{
	None = 0,
	UpKatana = 3,
	RightKatana = 4,
	LeftKatana = 5,
	UpPickaxe = 6,
	RightPickaxe = 8,
	UpKnife = 9,
	LeftPickaxe = 10,
	RightKnife = 12,
	// Three times 4 would be 12, which is already `RightKnife`, so this value breaks the pattern.
	// Don't compute these numbers from a formula.
	UpBoxer = 13,
	LeftKnife = 15,
	RightBoxer = 16,
	LeftBoxer = 20
};

// The values have gaps, so they can't serve as array indices or be looped over by counting.
enum class POI : int
{
	None = 0,
	UsingTarget = 1,
	MaskEquip = 3,
	CarryingBag = 10
};

// Returns the value of "Weapon_Type" for the weapon. Returns `None` and logs an error for an unknown weapon.
WeaponDefs::WeaponTypeCategory GetAimCategory(WeaponDefs::WeaponID inWeapon);

namespace Parameters
{
// The constant's name is for the code, and the string is what gets hashed. The two often differ,
// so search the animator data for the string.
inline constexpr const char* KEY_LOCOMOTION = "Locomotion";
inline constexpr const char* KEY_WALK = "Walk";
inline constexpr const char* KEY_RUN = "Run";
inline constexpr const char* KEY_DEATH = "Death";
inline constexpr const char* KEY_SPEED = "Speed";
inline constexpr const char* KEY_DIRECTION = "Direction";
// Big weapons use "Chop" and small ones "Melee", so the two kinds of attack have separate
// parameters.
inline constexpr const char* KEY_MELEE_ATTACK_BIG_WEAPON = "Chop";
inline constexpr const char* KEY_MELEE_ATTACK_SMALL_WEAPON = "Melee";
inline constexpr const char* KEY_SHOOT = "Shoot";
inline constexpr const char* KEY_RELOAD = "Reload";
// The string says nothing about interruption: look for "Full" in the animator.
inline constexpr const char* KEY_INTERRUPT_RELOADING = "Full";
inline constexpr const char* KEY_AIM = "Aim";
inline constexpr const char* KEY_CROUCH = "Crouch";
inline constexpr const char* KEY_HOLSTER = "Holster";
inline constexpr const char* KEY_HOLSTER_SPEED = "Holster_Speed";
// `GetAimCategory` gives the value for this parameter.
inline constexpr const char* KEY_WEAPON_TYPE = "Weapon_Type";
inline constexpr const char* KEY_SMALL_WEAPON = "Pistols";
inline constexpr const char* KEY_BIG_WEAPON = "Rifles";
inline constexpr const char* KEY_CAMERA_SCENE_FOV = "CameraSceneFOV";
inline constexpr const char* KEY_CAMERA_WEAPON_FOV = "CameraWeaponFOV";
inline constexpr const char* KEY_AIM_HANDLING = "Aim_Handling";
inline constexpr const char* KEY_SHOOT_HANDLING = "Shoot_Handling";
// Follows the "Chop" spelling of the big weapon attack, not the word melee in the constant's name.
inline constexpr const char* KEY_MELEE_HANDLING = "Chop_Handling";
inline constexpr const char* KEY_STEADY_AIM = "Steady_Aim";
// The parameter is called "Ability", like the prefix of the hand animation states.
inline constexpr const char* KEY_HAND_ANIMATION = "Ability";
} // namespace Parameters

namespace ParametersID
{
// Being `constexpr`, the hashes are computed during compilation and cost nothing at run time. Each
// takes the string constant above instead of a literal, so correcting a string corrects its ID
// too. A new parameter needs a line in both namespaces.
inline constexpr int ID_LOCOMOTION = engine::AnimationHash(Parameters::KEY_LOCOMOTION);
inline constexpr int ID_WALK = engine::AnimationHash(Parameters::KEY_WALK);
inline constexpr int ID_RUN = engine::AnimationHash(Parameters::KEY_RUN);
inline constexpr int ID_DEATH = engine::AnimationHash(Parameters::KEY_DEATH);
inline constexpr int ID_SPEED = engine::AnimationHash(Parameters::KEY_SPEED);
inline constexpr int ID_DIRECTION = engine::AnimationHash(Parameters::KEY_DIRECTION);
inline constexpr int ID_MELEE_ATTACK_BIG_WEAPON = engine::AnimationHash(Parameters::KEY_MELEE_ATTACK_BIG_WEAPON);
inline constexpr int ID_MELEE_ATTACK_SMALL_WEAPON = engine::AnimationHash(Parameters::KEY_MELEE_ATTACK_SMALL_WEAPON);
inline constexpr int ID_SHOOT = engine::AnimationHash(Parameters::KEY_SHOOT);
inline constexpr int ID_RELOAD = engine::AnimationHash(Parameters::KEY_RELOAD);
inline constexpr int ID_INTERRUPT_RELOADING = engine::AnimationHash(Parameters::KEY_INTERRUPT_RELOADING);
inline constexpr int ID_AIM = engine::AnimationHash(Parameters::KEY_AIM);
inline constexpr int ID_CROUCH = engine::AnimationHash(Parameters::KEY_CROUCH);
inline constexpr int ID_HOLSTER = engine::AnimationHash(Parameters::KEY_HOLSTER);
inline constexpr int ID_HOLSTER_SPEED = engine::AnimationHash(Parameters::KEY_HOLSTER_SPEED);
inline constexpr int ID_WEAPON_TYPE = engine::AnimationHash(Parameters::KEY_WEAPON_TYPE);
inline constexpr int ID_SMALL_WEAPON = engine::AnimationHash(Parameters::KEY_SMALL_WEAPON);
inline constexpr int ID_BIG_WEAPON = engine::AnimationHash(Parameters::KEY_BIG_WEAPON);
inline constexpr int ID_CAMERA_SCENE_FOV = engine::AnimationHash(Parameters::KEY_CAMERA_SCENE_FOV);
inline constexpr int ID_CAMERA_WEAPON_FOV = engine::AnimationHash(Parameters::KEY_CAMERA_WEAPON_FOV);
inline constexpr int ID_AIM_HANDLING = engine::AnimationHash(Parameters::KEY_AIM_HANDLING);
inline constexpr int ID_SHOOT_HANDLING = engine::AnimationHash(Parameters::KEY_SHOOT_HANDLING);
inline constexpr int ID_MELEE_HANDLING = engine::AnimationHash(Parameters::KEY_MELEE_HANDLING);
inline constexpr int ID_STEADY_AIM = engine::AnimationHash(Parameters::KEY_STEADY_AIM);
inline constexpr int ID_HAND_ANIMATION = engine::AnimationHash(Parameters::KEY_HAND_ANIMATION);
} // namespace ParametersID

namespace Layers
{
// First part of a state's path. The space belongs to the name, and removing it would change the
// hashes built from it.
inline constexpr const char* KEY_LAYER_BASE_LAYER = "Base Layer";
inline constexpr const char* KEY_LAYER_ACTIONS = "Actions";
inline constexpr const char* KEY_LAYER_UPPER_BODY = "UpperBody";
// Sub-state machines inside a layer.
inline constexpr const char* KEY_SHOOT = "Shoot Tree";
// `KEY_SHOOT` and `KEY_RELOAD` also exist in `Parameters` and `States` with other meanings, and
// the reload strings all differ: "Reload", "Reload Tree" and "Reload_empty". Always qualify these
// names.
inline constexpr const char* KEY_RELOAD = "Reload Tree";
// Groups the states for raising each type of weapon to aim. Its counterpart below groups those for
// lowering it.
inline constexpr const char* KEY_TO_AIM = "To_Aim_Weapon_Type";
inline constexpr const char* KEY_FROM_AIM = "From_Aim_Weapon_Type";
} // namespace Layers

namespace States
{
// The hashes below pass their parts as a list and don't use this constant.
inline constexpr const char* SEPARATOR = ".";
inline constexpr const char* KEY_SHOOT = "Shoot";
inline constexpr const char* KEY_RELOAD = "Reload_empty";
inline constexpr const char* KEY_RELOAD_IN = "ReloadIn";
inline constexpr const char* KEY_RELOAD_OUT = "ReloadOut";
// The aim states are spelled with spaces, while most others use underscores.
inline constexpr const char* KEY_AIM_IN = "Aim In Tree";
inline constexpr const char* KEY_AIM_IDLE = "Aim Idle";
inline constexpr const char* KEY_HOLSTER = "Holster";
inline constexpr const char* KEY_TO_AIM_SHOTGUN = "To_Aim_Shotguns";
inline constexpr const char* KEY_TO_AIM_RIFLE = "To_Aim_Rifles";
// Revolvers are "Colts" on the way into aim but "Revolvers" on the way out. Neither string can be
// derived from the other by swapping the prefix.
inline constexpr const char* KEY_TO_AIM_REVOLVER = "To_Aim_Colts";
inline constexpr const char* KEY_TO_AIM_PISTOL = "To_Aim_Pistols";
inline constexpr const char* KEY_TO_AIM_BOW = "To_Aim_Bow";
inline constexpr const char* KEY_TO_AIM_CROSSBOW = "To_Aim_Crossbow";
inline constexpr const char* KEY_TO_AIM_HEAVY = "To_Aim_Heavy";
inline constexpr const char* KEY_TO_NO_IRONSIGHT = "To_Aim_NoIronSight";
inline constexpr const char* KEY_FROM_AIM_SHOTGUN = "From_Aim_Shotguns";
inline constexpr const char* KEY_FROM_AIM_RIFLE = "From_Aim_Rifles";
inline constexpr const char* KEY_FROM_AIM_REVOLVER = "From_Aim_Revolvers";
inline constexpr const char* KEY_FROM_AIM_PISTOL = "From_Aim_Pistols";
inline constexpr const char* KEY_FROM_AIM_BOW = "From_Aim_Bow";
inline constexpr const char* KEY_FROM_AIM_CROSSBOW = "From_Aim_Crossbow";
inline constexpr const char* KEY_FROM_AIM_HEAVY = "From_Aim_Heavy";
inline constexpr const char* KEY_FROM_NO_IRONSIGHT = "From_Aim_NoIronSight";
inline constexpr const char* KEY_MELEE_BIG_LEFT = "Chop_Left_Katana_01";
inline constexpr const char* KEY_MELEE_BIG_RIGHT = "Chop_Right_Katana_01";
// The blow from above is split into a start and an end state, whereas the left and right blows
// have one state each.
inline constexpr const char* KEY_MELEE_BIG_UP_STARTED = "Chop_Front_Katana_01_Start";
inline constexpr const char* KEY_MELEE_BIG_UP_ENDED = "Chop_Front_Katana_01_End";
// The single "e" in "Mele" is part of the string that is hashed.
inline constexpr const char* KEY_MELEE_SMALL_KNIFE = "Mele_Knife_01";
inline constexpr const char* KEY_HAND_ANIMATION1 = "Ability_SlowTime";
inline constexpr const char* KEY_HAND_ANIMATION2 = "Ability_Devastation";
inline constexpr const char* KEY_HAND_ANIMATION3 = "Ability_Push";
inline constexpr const char* KEY_HAND_ANIMATION4 = "Ability_Pull";
inline constexpr const char* KEY_HAND_ANIMATION5 = "Ability_Teleport";
inline constexpr const char* KEY_HAND_ANIMATION6 = "Ability_CloseHand";
// A second set of the six states. The space and the zero belong to the name, so these hash
// differently from the set above.
inline constexpr const char* KEY_HAND_ANIMATION1_0 = "Ability_SlowTime 0";
inline constexpr const char* KEY_HAND_ANIMATION2_0 = "Ability_Devastation 0";
inline constexpr const char* KEY_HAND_ANIMATION3_0 = "Ability_Push 0";
inline constexpr const char* KEY_HAND_ANIMATION4_0 = "Ability_Pull 0";
inline constexpr const char* KEY_HAND_ANIMATION5_0 = "Ability_Teleport 0";
inline constexpr const char* KEY_HAND_ANIMATION6_0 = "Ability_CloseHand 0";
} // namespace States

// Hashes of the states' full paths.
namespace StatesID
{
// Three parts, from the outside in: layer "Actions", sub-state machine "Shoot Tree", state
// "Shoot". The order matters, since the hash stands for the whole path.
inline constexpr int ID_SHOOT =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, Layers::KEY_SHOOT, States::KEY_SHOOT});
inline constexpr int ID_RELOAD =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, Layers::KEY_RELOAD, States::KEY_RELOAD});
inline constexpr int ID_RELOAD_IN =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, Layers::KEY_RELOAD, States::KEY_RELOAD_IN});
inline constexpr int ID_RELOAD_OUT =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, Layers::KEY_RELOAD, States::KEY_RELOAD_OUT});
// These states sit directly in the layer, so their path has two parts. Moving one into a sub-state
// machine in the animator would require a third part here.
inline constexpr int ID_AIM_IN = engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_AIM_IN});
inline constexpr int ID_AIM_IDLE = engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_AIM_IDLE});
inline constexpr int ID_HOLSTER = engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HOLSTER});
// The aim transitions are on the "UpperBody" layer, unlike the aim states above, which are on
// "Actions". This path is "UpperBody", "To_Aim_Weapon_Type", "To_Aim_Shotguns".
inline constexpr int ID_TO_AIM_SHOTGUN =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_TO_AIM, States::KEY_TO_AIM_SHOTGUN});
inline constexpr int ID_TO_AIM_RIFLE =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_TO_AIM, States::KEY_TO_AIM_RIFLE});
inline constexpr int ID_TO_AIM_REVOLVER =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_TO_AIM, States::KEY_TO_AIM_REVOLVER});
inline constexpr int ID_TO_AIM_PISTOL =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_TO_AIM, States::KEY_TO_AIM_PISTOL});
inline constexpr int ID_TO_AIM_BOW =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_TO_AIM, States::KEY_TO_AIM_BOW});
inline constexpr int ID_TO_AIM_CROSSBOW =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_TO_AIM, States::KEY_TO_AIM_CROSSBOW});
inline constexpr int ID_TO_AIM_HEAVY =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_TO_AIM, States::KEY_TO_AIM_HEAVY});
inline constexpr int ID_TO_NO_IRONSIGHT =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_TO_AIM, States::KEY_TO_NO_IRONSIGHT});
// Leaving aim uses the other sub-state machine, so both the middle and the last part change.
// Pairing a "From" state with `KEY_TO_AIM` would compile but name a different path.
inline constexpr int ID_FROM_AIM_SHOTGUN =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_FROM_AIM, States::KEY_FROM_AIM_SHOTGUN});
inline constexpr int ID_FROM_AIM_RIFLE =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_FROM_AIM, States::KEY_FROM_AIM_RIFLE});
inline constexpr int ID_FROM_AIM_REVOLVER =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_FROM_AIM, States::KEY_FROM_AIM_REVOLVER});
inline constexpr int ID_FROM_AIM_PISTOL =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_FROM_AIM, States::KEY_FROM_AIM_PISTOL});
inline constexpr int ID_FROM_AIM_BOW =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_FROM_AIM, States::KEY_FROM_AIM_BOW});
inline constexpr int ID_FROM_AIM_CROSSBOW =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_FROM_AIM, States::KEY_FROM_AIM_CROSSBOW});
inline constexpr int ID_FROM_AIM_HEAVY =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_FROM_AIM, States::KEY_FROM_AIM_HEAVY});
inline constexpr int ID_FROM_NO_IRONSIGHT =
    engine::AnimationPathHash({Layers::KEY_LAYER_UPPER_BODY, Layers::KEY_FROM_AIM, States::KEY_FROM_NO_IRONSIGHT});
inline constexpr int ID_MELEE_BIG_LEFT =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_MELEE_BIG_LEFT});
inline constexpr int ID_MELEE_BIG_RIGHT =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_MELEE_BIG_RIGHT});
inline constexpr int ID_MELEE_BIG_UP_STARTED =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_MELEE_BIG_UP_STARTED});
inline constexpr int ID_MELEE_BIG_UP_ENDED =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_MELEE_BIG_UP_ENDED});
// The only state here on "Base Layer". The big weapon blows are on "Actions", so code that looks
// for melee states by layer must treat the knife separately.
inline constexpr int ID_MELEE_SMALL_KNIFE =
    engine::AnimationPathHash({Layers::KEY_LAYER_BASE_LAYER, States::KEY_MELEE_SMALL_KNIFE});
inline constexpr int ID_HAND_ANIMATION1 =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HAND_ANIMATION1});
inline constexpr int ID_HAND_ANIMATION2 =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HAND_ANIMATION2});
inline constexpr int ID_HAND_ANIMATION3 =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HAND_ANIMATION3});
inline constexpr int ID_HAND_ANIMATION4 =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HAND_ANIMATION4});
inline constexpr int ID_HAND_ANIMATION5 =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HAND_ANIMATION5});
inline constexpr int ID_HAND_ANIMATION6 =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HAND_ANIMATION6});
// Differs from `ID_HAND_ANIMATION1` only in the state's suffix. Code that checks whether a gesture
// is playing has to consider both hashes.
inline constexpr int ID_HAND_ANIMATION1_0 =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HAND_ANIMATION1_0});
inline constexpr int ID_HAND_ANIMATION2_0 =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HAND_ANIMATION2_0});
inline constexpr int ID_HAND_ANIMATION3_0 =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HAND_ANIMATION3_0});
inline constexpr int ID_HAND_ANIMATION4_0 =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HAND_ANIMATION4_0});
inline constexpr int ID_HAND_ANIMATION5_0 =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HAND_ANIMATION5_0});
inline constexpr int ID_HAND_ANIMATION6_0 =
    engine::AnimationPathHash({Layers::KEY_LAYER_ACTIONS, States::KEY_HAND_ANIMATION6_0});
} // namespace StatesID

} // namespace PlayerAnimationDefs
