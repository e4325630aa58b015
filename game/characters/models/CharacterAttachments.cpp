/*
 * Builds the asset names for weapons, masks and armour, and attaches the loaded templates to a
 * character model. A loader first asks for a name, loads that asset elsewhere and then passes the
 * template to the matching function here. Weapons and masks are instantiated and linked to a named
 * socket found somewhere below the model, while armour is handed to ArmorLinker together with the
 * body's skinned mesh. Nothing is remembered between calls, so the caller keeps the returned
 * objects.
 */
#include "game/characters/models/CharacterAttachments.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Template.h"
#include "engine/physics/RigidBody.h"
#include "game/characters/appearance/ArmorLinker.h"
#include "game/characters/appearance/EquipSkin.h"
#include "game/core/pools/PooledRigidbody.h"
#include "game/core/scene/Extensions.h"
#include "game/defs/characters/PlayerDefs.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponID.h"

using engine::SceneObject;

namespace CharacterAttachments
{

namespace
{

// The enum names are part of the asset names, so renaming an ID requires renaming its asset too.
template <class Id>
std::string NameOf(Id inId)
{
	return std::string(engine::EnumName(inId));
}

} // namespace

std::string WeaponAsset(WeaponDefs::WeaponID inWeapon)
{
	return WeaponDefs::T3PV_WEAPON_PREFIX + NameOf(inWeapon);
}

std::string MaskAsset(MaskDefs::MaskID inMask)
{
	return MaskDefs::T3PV_MASK_PREFIX + NameOf(inMask);
}

// Joins the armour prefix, the man or woman prefix, the armour name and, for SideBlue, "Cop". A
// woman on that side wearing X gets T3PV_ARMOR_PREFIX + WOMAN_PREFIX + "XCop"; on another side the
// name ends in "X".
std::string ArmorAsset(ArmorDefs::ArmorID inArmor, PlayerDefs::PlayerCharacter inCharacter)
{
	const bool isPolice = MultiplayerDefs::GetSideFromCharacter(inCharacter) == MultiplayerDefs::Side::SideBlue;
	const bool isMale = PlayerDefs::GetIsMaleForCharacter(inCharacter);
	return ArmorDefs::T3PV_ARMOR_PREFIX + std::string(isMale ? PlayerDefs::MAN_PREFIX : PlayerDefs::WOMAN_PREFIX) +
	       NameOf(inArmor) + (isPolice ? "Cop" : "");
}

bool HasModel(MaskDefs::MaskID inMask)
{
	return inMask != MaskDefs::MaskID::Error && inMask != MaskDefs::MaskID::None;
}

// "No armour" has two values, one with the Cop ending, and neither has a model to load.
bool HasModel(ArmorDefs::ArmorID inArmor)
{
	return inArmor != ArmorDefs::ArmorID::Error && inArmor != ArmorDefs::ArmorID::NoArmour &&
	       inArmor != ArmorDefs::ArmorID::NoArmourCop;
}

SceneObject* PutWeapon(const std::shared_ptr<engine::Template>& inWeapon, SceneObject& inModel,
                       std::optional<int> inSkinID)
{
	if (inWeapon == nullptr)
	{
		engine::Log::Error("Could not load Weapon.");
		return nullptr;
	}
	SceneObject* weapon = inWeapon->Instantiate();
	// Tests whether an ID was given, not its value, so skin 0 is applied as well.
	if (inSkinID)
	{
		EquipSkin::SetSkinMaterial(weapon, *inSkinID);
	}
	SceneObject* place = TransformUtilities::FindDeepChild(inModel, WEAPON_SOCKET);
	if (place == nullptr)
	{
		engine::Log::Error("weapon_place not found.");
		return nullptr;
	}
	Extensions::LinkAndResetTransform(*weapon, place);
	weapon->SetActive(true);
	// Also if the body is hidden: a pooled weapon that wasn't activated would switch itself off when the body is shown.
	if (auto* pooled = weapon->GetComponent<PooledRigidbody_Wrapper>())
	{
		// Kinematic, so that physics doesn't move the weapon out of the hand.
		pooled->Rigidbody()->SetKinematic(true);
		pooled->Activate();
	}
	return weapon;
}

SceneObject* PutMask(const std::shared_ptr<engine::Template>& inMask, const SceneObject& inModel, bool inIsMale)
{
	if (inMask == nullptr)
	{
		engine::Log::Error("Could not load Mask.");
		return nullptr;
	}
	SceneObject* mask = inMask->Instantiate();
	SceneObject* place = TransformUtilities::FindDeepChild(inModel, MASK_SOCKET);
	if (place == nullptr)
	{
		engine::Log::Error("mask_place not found.");
		return nullptr;
	}
	Extensions::LinkAndResetTransform(*mask, place);
	// Set after the transform was reset, so that the scale for women is the last one written.
	mask->SetLocalScale(engine::Vector3::One() * (inIsMale ? 1.0f : MaskDefs::WOMAN_MASK_SCALE));
	return mask;
}

bool PutArmor(const std::shared_ptr<engine::Template>& inArmor, const SkinnedMeshPointer* inPointer,
              const SceneObject& inModel, int inSkinID)
{
	if (inArmor == nullptr)
	{
		engine::Log::Error("Could not load Armor asset for " + inModel.Name());
		return false;
	}
	if (inPointer == nullptr || inPointer->SkinnedMesheRenderer() == nullptr)
	{
		engine::Log::Error("Could not find SkinnedMeshPointer on " + inModel.Name());
		return false;
	}
	// The result isn't checked: true means that the template and the renderer were there and the
	// part was handed over.
	ArmorLinker::CreateArmorPart(*inPointer->SkinnedMesheRenderer(), inPointer->Holder(), *inArmor, inSkinID);
	return true;
}

} // namespace CharacterAttachments
