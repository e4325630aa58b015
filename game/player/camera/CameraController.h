#pragma once

#include "engine/core/Subscriptions.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/input/actions/InputDefs.h"
#include "game/player/viewmodel/WeaponAnimatorBase.h"

class CameraAnimator;
class PlayerGameData;
class WeaponController;
class WeaponSelector;
struct HitInfo;

// On the first-person camera's rig: keeps player, camera and weapon in sync when the player aims down sights (ADS),
// crouches or sprints.
class CameraController final : public engine::Component
{
public:
	enum class ForceAimState
	{
		No = 0,
		ForceAim = 1,
		ForceUnAim = 2
	};

	// On the server: set by the player's commands.
	ForceAimState ForceAim() const { return m_ForceAim; }
	void SetForceAim(ForceAimState inState) { m_ForceAim = inState; }
	// Dead players only crouch or stand up if inForce is set.
	void ToggleCrouch(bool inWantCrouch, bool inForce);

	::PlayerGameData* PlayerGameData() const { return m_PlayerGameData.Get(); }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleStarted() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

private:
	using ButtonStateInfo = InputSystem::InputDefs::ButtonStateInfo;
	using Progress = WeaponAnimatorBase::Progress;

	void AdoptWeaponSelector();
	void HandleWeaponSelected(WeaponController* inController);
	void ListenToWeapon();
	void SetAimToAnimatorsAndController(bool inWantsAim);
	void SetRunToAnimators(bool inWantsRun);
	// Whether the weapon can be aimed at all.
	bool CanAim() const;
	// Whether the player does something that prevents aiming.
	bool IsBusy() const;

	void HandleAimState(Progress inProgress);
	void HandleHolsterState(Progress inProgress);
	void HandleShootState(Progress inProgress, WeaponAnimatorBase::ShootType inType);
	void HandleReloadState(Progress inProgress);
	void HandleSmallMelee(Progress inProgress, WeaponAnimatorBase::MeleeSmallType inType);
	void HandleBigMelee(Progress inProgress, WeaponAnimatorBase::MeleeBigType inType);
	void HandleAbilityUsed(Progress inProgress);

	void HandleCrouchButton(const ButtonStateInfo& inState);
	void HandleJumpButton(const ButtonStateInfo& inState);
	void HandleSprintButton(const ButtonStateInfo& inState);
	void HandleUseButton(const ButtonStateInfo& inState);

	void HandleSprintingChanged(bool inIsSprinting);
	void HandleDestruction(float inRemainingHP, DestructionDefs::DamageType inType, const HitInfo* inHit);
	void HandleReset();
	void HandleFieldOfViewMultiplier(float inMultiplier);

	engine::Ref<CameraAnimator> m_CameraAnimator;
	engine::Ref<WeaponAnimatorBase> m_WeaponAnimator;
	engine::Subscriptions m_WeaponSubscriptions;
	engine::Ref<WeaponController> m_WeaponController;
	engine::Ref<WeaponSelector> m_WeaponSelector;
	engine::Ref<::PlayerGameData> m_PlayerGameData;
	bool m_IsRegistered = false;
	ForceAimState m_ForceAim = ForceAimState::No;
};
