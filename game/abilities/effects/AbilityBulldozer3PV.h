#pragma once

#include "engine/core/Event.h"
#include "game/abilities/effects/AbilityBase3PV.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/defs/weapons/WeaponDefs.h"

namespace engine
{
class Animator;
class CharacterController;
} // namespace engine

namespace Fetchwell::AssetLoading::AssetLoaders
{
class AssetLoader_3pvModel;
}

// Gives a character the body of a heavy unit. It is loaded with the first use. Whoever shows the character changes the
// bodies when the weapon in its hands changes, and from then on animates the one that it gets.
class AbilityBulldozer3PV final : public AbilityWithHandAnimation3PV
{
public:
	engine::Event<WeaponDefs::WeaponID, engine::SceneObject&> OnWeaponLoaded;

	void UseAbility(const AbilityUse& inUse) override;
	bool IsLoaded() const { return m_Weapon.Get() != nullptr; }

	// These give the new body's animator, or none when nothing changes. The first chooses by what the character holds.
	engine::Animator* SwitchFor(WeaponDefs::WeaponID inHeldWeapon, const engine::SceneObject& inCharacter);
	engine::Animator* SwitchToBulldozer(BasicBrain* inBrain, engine::CharacterController* inBody);
	engine::Animator* SwitchToNormalModel();

	static void Describe(engine::TypeDescription& outType);

private:
	using AssetLoader_3pvModel = Fetchwell::AssetLoading::AssetLoaders::AssetLoader_3pvModel;

	void HandleWeaponLoaded(WeaponDefs::WeaponID inWeapon, engine::SceneObject& inModel);
	void ShowChange();

	PlayerDefs::PlayerCharacter m_BulldozerCharacter = PlayerDefs::PlayerCharacter::Bulldozer;
	WeaponDefs::WeaponID m_BulldozerWeaponID = WeaponDefs::WeaponID::Bulldozer;
	engine::Template m_EffectTransform; // of the change

	engine::Ref<AssetLoader_3pvModel> m_AssetLoader;
	engine::Ref<engine::SceneObject> m_Weapon;
	bool m_IsBulldozerActive = false;
};
