#pragma once

#include "engine/animation/AnimationId.h"
#include "engine/core/Task.h"

#include <string>
#include <utility>

namespace engine
{
class SceneObject;
class Template;
} // namespace engine
enum class Category : int;
struct TokenData;

// Helpers for menus that assemble characters from models: data/templates/FOLDER/Menu_NAME.
namespace MenuModelParts
{

inline constexpr const char* CHARACTERS = "MenuCharacters";
inline constexpr const char* WEAPONS = "MenuWeapons";
inline constexpr const char* MASKS = "MenuMasks";
inline constexpr const char* ARMOURS = "MenuArmor";
inline constexpr const char* ABILITIES = "MenuAbilities";

inline constexpr const char* HEAD = "Head";
inline constexpr const char* RIGHT_HAND = "a_weapon_right_front";
inline constexpr const char* LEFT_HAND = "a_weapon_left_front";

// Animator parameters of the characters.
inline constexpr engine::AnimationId MENU_IDLE("Menu_idle");
inline constexpr engine::AnimationId IS_FEMALE("Is_female");
inline constexpr engine::AnimationId WEAPON_ID("Weapon_ID");
inline constexpr engine::AnimationId WEAPON_ID_LEFT("Weapon_ID_Left");

// Returns, for example, "Menu_Man_FlakJacketCop".
std::string ArmourName(const std::string& inItem, bool inIsMale, bool inIsPolice);
bool IsNoArmour(const std::string& inItem);
// Returns the folder and the name of an item's model. An armour's depends on who wears it.
std::pair<std::string, std::string> ModelOf(const TokenData& inItem, const TokenData& inWearer);
bool HasSkins(Category inCategory);

// Loads a template in the background, within ten seconds. If that fails, logs an error and returns an empty one.
engine::TaskOf<engine::Template> Read(std::string inFolder, std::string inName);

// Removes the lower levels of detail, because menus show everything at close range.
void ForceSetLODto0(engine::SceneObject& outObject);

// Attaches the skinned mesh of an armour to the body's bones, and destroys the rest of the armour. Returns nullptr and
// logs an error if the body has no SkinnedMeshPointer or the armour no skinned mesh.
engine::SceneObject* AttachArmour(engine::SceneObject& outArmour, engine::SceneObject& outBody);

// Waits until all textures of the object are loaded.
engine::Task WaitForResources(engine::Ref<engine::SceneObject> inObject);

} // namespace MenuModelParts
