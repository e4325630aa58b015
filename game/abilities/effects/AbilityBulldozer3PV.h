#pragma once

#include "engine/core/Event.h"
#include "game/abilities/effects/AbilityBase3PV.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/defs/weapons/WeaponID.h"

namespace engine
{
class Animator;
class CharacterController;
} // namespace engine

namespace Fetchwell::AssetLoading::AssetLoaders
{
class AssetLoader_3pvModel;
}

// Gives a character the third-person body of a heavy unit, which is loaded with the first use. The component that
// displays the character switches the bodies when the held weapon changes, and animates the one whose animator is
// returned.
class AbilityBulldozer3PV : public AbilityWithHandAnimation3PV
{
public:
	engine::Event<WeaponDefs::WeaponID, engine::SceneObject&> OnWeaponLoaded;

	AbilityBulldozer3PV() = default;

	void UseAbility(const AbilityUse& inUse) override;
	// Loads the body without any gesture or sound.
	void LoadBody(const engine::SceneObject& inCharacter);
	bool IsLoaded() const { return m_Weapon.Get() != nullptr; }

	// Return the new body's animator, or nullptr if nothing changes. The first function chooses the body by the held
	// weapon.
	engine::Animator* SwitchBodyForWeapon(WeaponDefs::WeaponID inHeldWeapon, const engine::SceneObject& inCharacter);
	engine::Animator* SwitchToBulldozer(BasicBrain* inBrain, engine::CharacterController* inBody);
	engine::Animator* SwitchToNormalModel();

	static void Describe(engine::TypeDescription& outType);

protected:
	AbilityBulldozer3PV(PlayerDefs::PlayerCharacter inCharacter, WeaponDefs::WeaponID inWeapon)
	    : m_BulldozerCharacter(inCharacter), m_BulldozerWeaponID(inWeapon)
	{
	}

private:
	using AssetLoader_3pvModel = Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;

	void HandleWeaponLoaded(WeaponDefs::WeaponID inWeapon, engine::SceneObject& inModel);
	void PlayChangeEffect();

	const PlayerDefs::PlayerCharacter m_BulldozerCharacter = PlayerDefs::PlayerCharacter::Bulldozer;
	const WeaponDefs::WeaponID m_BulldozerWeaponID = WeaponDefs::WeaponID::Bulldozer;
	engine::Template m_EffectTransform; // effect for the change of bodies

	engine::Ref<AssetLoader_3pvModel> m_AssetLoader;
	engine::Ref<engine::SceneObject> m_Weapon;
	bool m_IsBulldozerActive = false;
};

class AbilityGravebreaker3PV final : public AbilityBulldozer3PV
{
public:
	AbilityGravebreaker3PV()
	    : AbilityBulldozer3PV(PlayerDefs::PlayerCharacter::Gravebreaker, WeaponDefs::WeaponID::Gravebreaker)
	{
	}
};
