#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/defs/characters/ReactionDefs.h"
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

// A player's first-person weapons, and the selected one. Changes are queued: each weapon is put away before the next
// one is drawn. Runs on the player's own client, and on the server, which follows the player's commands.
class WeaponSelector final : public engine::Component
{
public:
	static constexpr float SELECT_SPEED = 2.0f;

	// The controller is nullptr for empty hands.
	engine::Event<WeaponController*> OnWeaponSelected;

	// --- Changing ---
	void SelectWeapon(WeaponDefs::WeaponID inWeapon, bool inInstant);
	void SelectWeaponByCategory(WeaponDefs::WeaponSlot inSlot, bool inInstant);
	// Selects the first usable weapon, preferring primary weapons.
	void SelectBestWeapon(bool inInstant);
	void HolsterWeapon(bool inInstant = false);
	// Puts the mask on when the round begins, then draws the primary weapon.
	void DoMaskAction();
	// Shows other hands; nullptr for the player's own.
	void SwitchHands(engine::SceneObject* inHands);

	WeaponController* GetCurrentWeaponController() const;
	// Returns nullptr if the player doesn't carry it.
	WeaponController* FindWeaponController(WeaponDefs::WeaponID inWeapon) const;
	bool IsChangingWeapon() const { return m_IsChangingWeapon; }
	// The target of a running change. The client's commands name it.
	WeaponDefs::WeaponID WantedWeapon() const { return m_WantedWeapon; }
	void SetOriginalHands(engine::SceneObject& inHands) { m_OriginalHands = inHands; }
	// While an ability needs the hands, neither the player's buttons nor picking up a bag can change the weapon.
	void ForceBlockInput(bool inBlock);
	bool IsCarryingBag() const;
	bool IsDead() const;

	// --- The carried weapons ---
	// Throws if inController is nullptr.
	void AddWeapon(engine::SceneObject& inWeaponObject, WeaponController* inController,
	               engine::SceneObject& inCameraHolder);
	void PurgeAllWeapons();
	void FillExtraAmmoForPrimary(float inMultiplier);
	void FillExtraAmmoAndMagazineForPrimary(float inMultiplier);

	static void MoveCameraToHolder(engine::SceneObject& outCamera, engine::SceneObject& inHolder);

	void HandleCreated() override;
	void HandleEnabled() override;

	// --- Not called yet ---
	void SetWantedWeapon(WeaponDefs::WeaponID inWeapon) { m_WantedWeapon = inWeapon; }
	engine::SceneObject* OriginalHands() const { return m_OriginalHands.Get(); }
	// Throws if inController is nullptr or not in the list.
	void RemoveWeapon(WeaponController* inController);

private:
	using ButtonStateInfo = InputSystem::InputDefs::ButtonStateInfo;

	struct WeaponHolder
	{
		engine::Ref<WeaponController> m_WeaponController;
		engine::Ref<engine::SceneObject> m_CameraHolder;
		engine::Ref<engine::SceneObject> m_WeaponSceneObject;
	};

	// Weapons are identified by their controllers, because the list may be modified while a change is running.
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
	void HandleThrowState(ReactionDefs::AnimatorStateProgress inProgress);
	engine::Task PutMaskOn();
	void BlockShooting(bool inBlock);
	engine::Task ChangeHands(engine::Ref<engine::SceneObject> inHands, bool inIsOriginal);

	void ListenToButtons();
	bool CanSwitch(const ButtonStateInfo& inState) const;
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

	std::vector<WeaponHolder> m_Weapons; // in the order of loading
	engine::Ref<WeaponController> m_ActiveWeapon;
	WeaponDefs::WeaponID m_WantedWeapon = WeaponDefs::BARE_HANDS;
	bool m_IsChangingWeapon = false;
	int m_ChangeID = 0;                     // instant selections cancel a running change by it
	engine::Ref<WeaponController> m_Thrown; // set during a throw, until another selection
	bool m_IsThrowOver = false;
	bool m_IsBlockedInput = false;
};
