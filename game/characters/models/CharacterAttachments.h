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

// Shared by the model loaders of players and bots: asset names, and attaching equipment to its sockets. If an asset or
// a socket is missing, logs an error and returns nullptr. Without a skin ID, a weapon keeps its own material.
namespace CharacterAttachments
{

inline constexpr const char* WEAPON_SOCKET = "a_weapon_right_front";
inline constexpr const char* MASK_SOCKET = "Head";

std::string WeaponAsset(WeaponDefs::WeaponID inWeapon);
std::string MaskAsset(MaskDefs::MaskID inMask);
// Armour has separate models for men and women, and for both sides.
std::string ArmorAsset(ArmorDefs::ArmorID inArmor, PlayerDefs::PlayerCharacter inCharacter);
bool HasModel(MaskDefs::MaskID inMask);
bool HasModel(ArmorDefs::ArmorID inArmor);

engine::SceneObject* PutWeapon(const std::shared_ptr<engine::Template>& inWeapon, engine::SceneObject& inModel,
                               std::optional<int> inSkinID);
engine::SceneObject* PutMask(const std::shared_ptr<engine::Template>& inMask, const engine::SceneObject& inModel,
                             bool inIsMale);
// Returns false without the armour or the pointer. inModel is named in the error messages.
bool PutArmor(const std::shared_ptr<engine::Template>& inArmor, const SkinnedMeshPointer* inPointer,
              const engine::SceneObject& inModel, int inSkinID);

} // namespace CharacterAttachments
