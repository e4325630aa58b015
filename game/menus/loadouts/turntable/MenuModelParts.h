#pragma once

#include "engine/animation/AnimationId.h"
#include "engine/core/Task.h"

#include <memory>
#include <string>
#include <utility>

namespace engine
{
class SceneObject;
class Template;
} // namespace engine
enum class Category : int;
struct TokenData;

// What all menus need that put a character together from models: data/templates/FOLDER/Menu_NAME.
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

// What tells the bodies' animators how to stand.
inline constexpr engine::AnimationId MENU_IDLE("Menu_idle");
inline constexpr engine::AnimationId IS_FEMALE("Is_female");
inline constexpr engine::AnimationId WEAPON_ID("Weapon_ID");
inline constexpr engine::AnimationId WEAPON_ID_LEFT("Weapon_ID_Left");

// The layer that the cameras of menus show.
inline constexpr int UI_LAYER = 5;

// "Menu_Man_FlakJacketCop"
std::string ArmourName(const std::string& inItem, bool inIsMale, bool inIsPolice);
bool IsNoArmour(const std::string& inItem);
// The folder and the name of what a card stands for. An armour's depends on who wears it.
std::pair<std::string, std::string> ModelOf(const TokenData& inItem, const TokenData& inWearer);
bool HasSkins(Category inCategory);

// Reads a template in one of the next frames, within ten seconds. One that is missing is logged, and reads as none.
engine::Task Read(std::string inFolder, std::string inName, std::shared_ptr<engine::Template> outTemplate);

// Menus show everything from nearby: coarser models are dropped.
void ForceSetLODto0(engine::SceneObject& outObject);

// Moves the skin of an armour onto the body, whose bones it follows from then on, and destroys the rest of the armour.
// None, and a logged error, for a body that does not say which skin is its own.
engine::SceneObject* PutArmour(engine::SceneObject& outArmour, engine::SceneObject& outBody);

// Until all pictures of the object have come; at once for none.
engine::Task WaitForResources(engine::Ref<engine::SceneObject> inObject);

} // namespace MenuModelParts
