#pragma once

#include "engine/core/Template.h"
#include "game/characters/models/IMaskLoader.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/weapons/WeaponDataHolder.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/weapons/holders/Weapon3PVManipulator.h"

namespace Fetchwell::AssetLoading::AssetLoaders
{

// `Weapon3PVManipulator` of bots that load their own equipment: weapons come from `ArmoryManager`; mask, armour and
// grenade are loaded as assets. Set the values below before the bot is enabled for the first time.
class Weapon3PVManipulatorWithLoader final : public Weapon3PVManipulator, public IMaskLoader
{
public:
	using OnWeaponModelLoaded = engine::Callback<void(WeaponDefs::WeaponID, engine::SceneObject&)>;

	// Raised for each piece of equipment.
	engine::Event<engine::SceneObject&> OnModelLoaded;

	WeaponDefs::WeaponID m_MainWeaponToUse = WeaponDefs::WeaponID::Drummond60;
	WeaponDefs::WeaponID m_SecondaryWeaponToUse = WeaponDefs::WeaponID::Glock;
	WeaponDefs::WeaponID m_MeleeWeaponToLoad = WeaponDefs::WeaponID::M16; // selects the model of the grenade
	WeaponDefs::WeaponID m_ThrowableWeapon = WeaponDefs::WeaponID::FragGrenade;
	WeaponDefs::WeaponID m_SpecialWeaponToUse = WeaponDefs::WeaponID::Error;
	MaskDefs::MaskID m_Mask = MaskDefs::MaskID::Error;
	ArmorDefs::ArmorID m_Armor = ArmorDefs::ArmorID::NoArmour;
	PlayerDefs::PlayerCharacter m_Character = PlayerDefs::PlayerCharacter::Unknown;
	ClassBuild::Slots m_SkinIDs{};

	// The weapon that the animator is set to. Setting `Error` selects the main weapon.
	WeaponDefs::WeaponID WeaponToUse() const { return m_WeaponToUse; }
	void SetWeaponToUse(WeaponDefs::WeaponID inWeapon);
	void TakeMainWeapon() override { SetWeaponToUse(m_MainWeaponToUse); }

	void UseWeapon(WeaponDefs::WeaponID inWeapon) override { m_MainWeaponToUse = inWeapon; }
	bool SwitchToPrimaryWeapon() override;
	bool SwitchToSecondaryWeapon() override { return SwitchTo(m_Secondary, m_SecondaryWeaponToUse); }
	bool SwitchToSpecialWeapon() { return SwitchTo(m_Special, m_SpecialWeaponToUse); }
	// Switches to the weapon, or requests it if it hasn't been loaded yet.
	void ForceLoadSpecialWeapons();
	// Loads the items of an ability and attaches them to the model.
	void LoadWeapons(const std::vector<WeaponDataHolder>& inWeapons, const OnWeaponModelLoaded& inOnWeaponLoaded,
	                 engine::SceneObject& inModel);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void ForceLoadWeapons();

private:
	using TemplateHandle = std::shared_ptr<engine::Template>;

	void LoadGrenade();
	void LoadMask();
	void LoadArmor();
	void HandleGrenadeLoaded(TemplateHandle inTemplate);
	void HandleMaskLoaded(TemplateHandle inTemplate);
	void HandleArmorLoaded(TemplateHandle inTemplate);

	engine::Task GetWeaponDelayed(int inRequestID);
	engine::Task GetSpecialWeaponDelayed(int inRequestID);
	void HandlePrimaryWeapon(PooledRigidbody* inWeapon, int inRequestID);
	void HandleSecondaryWeapon(PooledRigidbody* inWeapon, int inRequestID);
	void HandleSpecialWeapon(PooledRigidbody* inWeapon, int inRequestID);
	// Puts the weapon into the slot. Returns false and logs an error if it came too late or not at all.
	bool TakeWeapon(PooledRigidbody* inWeapon, Slot& outSlot, bool inIsWanted, const std::string& inKind);

	WeaponDefs::WeaponID m_WeaponToUse = WeaponDefs::WeaponID::Error;
	int m_LoadRequestID = 0;
	int m_SpecialLoadRequestID = 0;
};

} // namespace Fetchwell::AssetLoading::AssetLoaders
