#pragma once

#include "game/defs/characters/MaskDefs.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/items/ArmorDefs.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <memory>
#include <optional>
#include <string>

namespace engine
{
class SceneObject;
class Template;
} // namespace engine

class SkinnedMeshPointer;

// What the loaders of players and of bots do alike: how the pieces of a body are called, and where they go. A piece
// that is missing, or finds no place, is logged and gives none. Without a skin a weapon keeps its own looks.
namespace CharacterAttachments
{

inline constexpr const char* WEAPON_SOCKET = "a_weapon_right_front";
inline constexpr const char* MASK_SOCKET = "Head";

std::string WeaponAsset(WeaponDefs::WeaponID inWeapon);
std::string MaskAsset(MaskDefs::MaskID inMask);
// Armours are made for men and women, and for both sides.
std::string ArmorAsset(ArmorDefs::ArmorID inArmor, PlayerDefs::PlayerCharacter inCharacter);
bool HasModel(MaskDefs::MaskID inMask);
bool HasModel(ArmorDefs::ArmorID inArmor);

engine::SceneObject* PutWeapon(const std::shared_ptr<engine::Template>& inWeapon, engine::SceneObject& inModel,
                               std::optional<int> inSkinID);
engine::SceneObject* PutMask(const std::shared_ptr<engine::Template>& inMask, const engine::SceneObject& inModel,
                             bool inIsMale);
// False without the armour or the pointer. The model is where messages say that the fault lies.
bool PutArmor(const std::shared_ptr<engine::Template>& inArmor, const SkinnedMeshPointer* inPointer,
              const engine::SceneObject& inModel, int inSkinID);

} // namespace CharacterAttachments
