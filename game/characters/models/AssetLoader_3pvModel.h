#pragma once

#include "game/assets/loading/AssetManager.h"
#include "game/characters/models/IMaskLoader.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/weapons/WeaponDataHolder.h"

#include <optional>

namespace engine
{
class Animator;
class Renderer;
class Template;
} // namespace engine

class HumanStatus;
class RagdollController;

namespace Fetchwell::AssetLoading::AssetLoaders
{

// Assembles a player's third-person model: body, weapons, mask and armour, each attached as soon as it is loaded. On
// the player's root object.
class AssetLoader_3pvModel final : public engine::Component, public IMaskLoader
{
public:
	using OnPlayerModelLoaded = engine::Callback<void(PlayerDefs::PlayerCharacter, engine::SceneObject&)>;
	using OnWeaponModelLoaded = engine::Callback<void(WeaponDefs::WeaponID, engine::SceneObject&)>;

	// The body exists; its equipment is still loading.
	engine::Event<engine::SceneObject&> OnPlayerLoaded;
	// The visible body has changed.
	engine::Event<engine::SceneObject&> OnBodyShown;
	// Raised for every piece.
	engine::Event<engine::SceneObject&> OnModelLoaded;

	engine::SceneObject* PlayerModel() const { return m_Model.Object.Get(); }
	engine::Animator* PlayerAnimator() const { return m_Model.Animator.Get(); }
	RagdollController* PlayerModelController() const { return m_Model.Controller.Get(); }
	// Second body, used by an ability.
	engine::SceneObject* PlayerModelAbility() const { return m_AbilityModel.Object.Get(); }
	engine::Animator* PlayerAbilityAnimator() const { return m_AbilityModel.Animator.Get(); }
	// Shows the ability's body or the character's own one. The visible body is also the one that becomes a ragdoll.
	void ShowBody(bool inIsOfAbility);
	// Call it after attaching equipment to the character's own body: hides the equipment while the ability's body is
	// shown.
	void AddToOwnBody(const engine::SceneObject& inPart);

	void Load3pvModel(PlayerDefs::PlayerCharacter inCharacter, std::vector<WeaponDataHolder> inWeapons,
	                  MaskDefs::MaskID inMask, ArmorDefs::ArmorID inArmor, const ClassBuild::Slots& inSkinIDs,
	                  OnPlayerModelLoaded inOnPlayerLoaded, OnWeaponModelLoaded inOnWeaponLoaded);
	// Does nothing if there is one already. The new body stays hidden.
	void Load3pvModelAbility(PlayerDefs::PlayerCharacter inCharacter, std::vector<WeaponDataHolder> inWeapons,
	                         OnWeaponModelLoaded inOnWeaponLoaded);
	void LoadWeapons(const std::vector<WeaponDataHolder>& inWeapons, engine::SceneObject& inModel,
	                 const OnWeaponModelLoaded& inOnWeaponLoaded, const std::optional<ClassBuild::Slots>& inSkinIDs);

	// --- Not called yet ---
	RagdollController* PlayerModelAbilityController() const { return m_AbilityModel.Controller.Get(); }
	HumanStatus* PlayerRootStatus() const { return m_PlayerRootStatus.Get(); }

private:
	struct Body
	{
		engine::Ref<engine::SceneObject> Object;
		engine::Ref<engine::Animator> Animator;
		engine::Ref<RagdollController> Controller;
	};

	void ShowPlayerModel(bool inIsShown);
	void HideOwnRenderers(const engine::SceneObject& inPart);
	// Creates a body and links its hit zones to the player's status.
	Body MakeBody(const engine::Template& inTemplate, bool inIsOwn);
	void LoadMask(MaskDefs::MaskID inMask, bool inIsMale);
	void LoadArmor(ArmorDefs::ArmorID inArmor, PlayerDefs::PlayerCharacter inCharacter, int inSkinID);

	Body m_Model; // no Object for bots, which need none
	Body m_AbilityModel;
	std::vector<engine::Ref<engine::Renderer>> m_HiddenRenderers;
	engine::Ref<HumanStatus> m_PlayerRootStatus;
};

} // namespace Fetchwell::AssetLoading::AssetLoaders
