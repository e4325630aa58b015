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

// Puts the body together that others see of a player: model, weapons, mask and armour, each as soon as it is loaded. It
// stands on the player's root.
class AssetLoader_3pvModel final : public engine::Component, public IMaskLoader
{
public:
	using OnPlayerModelLoaded = engine::Callback<void(PlayerDefs::PlayerCharacter, engine::SceneObject&)>;
	using OnWeaponModelLoaded = engine::Callback<void(WeaponDefs::WeaponID, engine::SceneObject&)>;

	// The model stands; the rest is under way.
	engine::Event<engine::SceneObject&> OnPlayerLoaded;
	// Another body takes the place of the last one.
	engine::Event<engine::SceneObject&> OnBodyShown;
	// Every piece.
	engine::Event<engine::SceneObject&> OnModelLoaded;

	engine::SceneObject* PlayerModel() const { return m_Model.Object.Get(); }
	engine::Animator* PlayerAnimator() const { return m_Model.Animator.Get(); }
	RagdollController* PlayerModelController() const { return m_Model.Controller.Get(); }
	// The other body that an ability gives.
	engine::SceneObject* PlayerModelAbility() const { return m_AbilityModel.Object.Get(); }
	engine::Animator* PlayerAbilityAnimator() const { return m_AbilityModel.Animator.Get(); }
	RagdollController* PlayerModelAbilityController() const { return m_AbilityModel.Controller.Get(); }
	// The body that everybody sees from now on, and that falls when he dies: the ability's, or his own again.
	void ShowBody(bool inIsOfAbility);
	// He has put this on only now. While he has the ability's body it stays out of sight, as all else on his own.
	void AddToOwnBody(const engine::SceneObject& inPart);
	HumanStatus* PlayerRootStatus() const { return m_PlayerRootStatus.Get(); }

	void Load3pvModel(PlayerDefs::PlayerCharacter inCharacter, std::vector<WeaponDataHolder> inWeapons,
	                  MaskDefs::MaskID inMask, ArmorDefs::ArmorID inArmor, const ClassBuild::Slots& inSkinIDs,
	                  OnPlayerModelLoaded inOnPlayerLoaded, OnWeaponModelLoaded inOnWeaponLoaded);
	// Nothing happens when there is one already. It stays switched off.
	void Load3pvModelAbility(PlayerDefs::PlayerCharacter inCharacter, std::vector<WeaponDataHolder> inWeapons,
	                         OnWeaponModelLoaded inOnWeaponLoaded);
	void LoadWeapons(const std::vector<WeaponDataHolder>& inWeapons, engine::SceneObject& inModel,
	                 const OnWeaponModelLoaded& inOnWeaponLoaded, const std::optional<ClassBuild::Slots>& inSkinIDs);

private:
	struct Body
	{
		engine::Ref<engine::SceneObject> Object;
		engine::Ref<engine::Animator> Animator;
		engine::Ref<RagdollController> Controller;
	};

	void ShowPlayerModel(bool inIsShown);
	void HideOwnRenderers(const engine::SceneObject& inPart);
	// Still switched off, with all its parts wired to the player's status.
	Body MakeBody(const engine::Template& inTemplate, bool inIsOwn);
	void LoadMask(MaskDefs::MaskID inMask, bool inIsMale);
	void LoadArmor(ArmorDefs::ArmorID inArmor, PlayerDefs::PlayerCharacter inCharacter, int inSkinID);

	Body m_Model; // a bot's is the character itself, and no object below it
	Body m_AbilityModel;
	std::vector<engine::Ref<engine::Renderer>> m_HiddenRenderers;
	engine::Ref<HumanStatus> m_PlayerRootStatus;
};

} // namespace Fetchwell::AssetLoading::AssetLoaders
