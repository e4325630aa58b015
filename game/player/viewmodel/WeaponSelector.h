#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/input/actions/InputDefs.h"

#include <vector>

namespace Fetchwell::AssetLoading::AssetLoaders
{
class AssetLoader_Weapon;
}

class PlayerData;
class PlayerGameData;
class WeaponController;
class WeaponItem;
struct HitInfo;

// The first-person weapons of a player, and which of them is in his hands. Changes them one after the other; each goes
// down before the next comes up. Runs on the player's own client and on the server, which follows his commands.
class WeaponSelector final : public engine::Component
{
public:
	static constexpr float SELECT_SPEED = 2.0f;

	// None for empty hands.
	engine::Event<WeaponController*> OnWeaponSelected;

	// --- Changing ---
	void SelectWeapon(WeaponDefs::WeaponID inWeapon, bool inInstant);
	void SelectWeaponByCategory(WeaponDefs::WeaponSlot inSlot, bool inInstant);
	// The first that can be used, the big one before all others.
	void SelectBestWeapon(bool inInstant);
	void HolsterWeapon(bool inInstant = false);
	// Puts the mask on before a round, then takes the big weapon.
	void DoMaskAction();
	// Shows other hands; none for the player's own.
	void SwitchHands(engine::SceneObject* inHands);

	WeaponController* GetCurrentWeaponController() const;
	// None if he does not carry it.
	WeaponController* FindWeaponController(WeaponDefs::WeaponID inWeapon) const;
	bool IsChangingWeapon() const { return m_IsChangingWeapon; }
	// What a running change leads to.
	WeaponDefs::WeaponID WantedWeapon() const { return m_WantedWeapon; }
	void SetWantedWeapon(WeaponDefs::WeaponID inWeapon) { m_WantedWeapon = inWeapon; }
	engine::SceneObject* OriginalHands() const { return m_OriginalHands.Get(); }
	void SetOriginalHands(engine::SceneObject& inHands) { m_OriginalHands = inHands; }
	// While an ability needs the hands, neither the player's buttons nor a bag that he takes change anything.
	void ForceBlockInput(bool inBlock);
	bool IsCarryingBag() const;
	bool IsDead() const;

	// --- What there is to choose from ---
	// Throws for none, and for a weapon that is not there.
	void AddWeapon(engine::SceneObject& inWeaponObject, WeaponController* inController,
	               engine::SceneObject& inCameraHolder);
	void RemoveWeapon(WeaponController* inController);
	void PurgeAllWeapons();
	void FillExtraAmmoForPrimary(float inMultiplier);
	void FillExtraAmmoAndMagazineForPrimary(float inMultiplier);

	static void MoveCameraToHolder(engine::SceneObject& outCamera, engine::SceneObject& inHolder);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

private:
	using ButtonStateInfo = InputSystem::InputDefs::ButtonStateInfo;

	struct WeaponHolder
	{
		engine::Ref<WeaponController> m_WeaponController;
		engine::Ref<engine::SceneObject> m_CameraHolder;
		engine::Ref<engine::SceneObject> m_WeaponSceneObject;
	};

	// Weapons are known by their controllers: the list may change while a change is under way.
	WeaponHolder* Find(const WeaponController* inController);
	template <class Condition>
	WeaponController* FindFirst(Condition inCondition) const;
	WeaponController* FindInSlot(WeaponDefs::WeaponSlot inSlot, bool inOnlyUsable) const;

	bool IsValidWeapon(WeaponDefs::WeaponID inWeapon) const;
	bool IsValidWeaponAndHasAmmo(const WeaponItem* inItem) const;
	bool IsLocked() const { return m_IsChangingWeapon || m_Thrown || m_IsBlockedInput; }

	void SetIsChangingWeapon(bool inIsChanging);
	void SetActiveWeapon(WeaponController* inController);
	engine::Task SwitchWeapon(engine::Ref<WeaponController> inController, float inHolsterSpeed);
	void SelectWeaponInstant(WeaponController* inController);
	engine::Task DoExplosiveAction(WeaponController& inController);
	engine::Task PutMaskOn();
	engine::Task ChangeHands(engine::Ref<engine::SceneObject> inHands, bool inIsOriginal);
	engine::Task SetDeathToAnimator(bool inIsDead);

	void RegisterInput(bool inIsOn);
	void SelectSlot(const ButtonStateInfo& inState, WeaponDefs::WeaponSlot inSlot);
	void StepThrough(const ButtonStateInfo& inState, int inStep);
	void HandleParalyzerButton(const ButtonStateInfo& inState);
	void HandleSecondaryButton(const ButtonStateInfo& inState);
	void HandlePrimaryButton(const ButtonStateInfo& inState);
	void HandlePrevButton(const ButtonStateInfo& inState);
	void HandleNextButton(const ButtonStateInfo& inState);
	void HandleExplosionButton(const ButtonStateInfo& inState);
	void HandlePanicButton(const ButtonStateInfo& inState);

	void HandleCameraLoaded(engine::SceneObject& inCameraHolder, engine::SceneObject& inWeaponsHolder);
	void HandleDestruction(float inRemainingHP, DestructionDefs::DamageType inType, const HitInfo* inHit);
	void HandleReset();
	void HandleIsCarryingBag(bool inIsCarrying);

	engine::Ref<::PlayerData> m_PlayerData;
	engine::Ref<::PlayerGameData> m_PlayerGameData;
	engine::Ref<Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon> m_WeaponLoader;
	engine::Ref<engine::SceneObject> m_CameraTransform;
	engine::Ref<engine::SceneObject> m_OriginalHands;
	engine::Ref<engine::SceneObject> m_ActiveHands;

	std::vector<WeaponHolder> m_Weapons; // as they were loaded
	engine::Ref<WeaponController> m_ActiveWeapon;
	WeaponDefs::WeaponID m_WantedWeapon = WeaponDefs::WeaponID::Hands;
	bool m_IsChangingWeapon = false;
	int m_ChangeID = 0;                     // what is taken at once ends a running change
	engine::Ref<WeaponController> m_Thrown; // while a throw is under way, and until something else is chosen
	bool m_IsBlockedInput = false;
};
