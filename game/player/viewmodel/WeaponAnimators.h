#pragma once

#include "game/input/actions/InputDefs.h"
#include "game/player/viewmodel/WeaponAnimatorBase.h"

enum class ReloadTreeEventType;

// Animator of firearms, and of everything that is thrown or placed.
class FirearmWeaponAnimator : public WeaponAnimatorBase
{
public:
	engine::Event<Progress> OnReloadOutStateChanged;
	engine::Event<Progress> OnReloadLoopStateChanged; // animation that loads one shell
	engine::Event<Progress> OnGrenadeThrowStateChanged;
	engine::Event<> OnReloadFinished;

	void SetWantReload(bool inWants);
	// Playback speed of the reload animation. SetActualReloadSpeed is ignored while another animator controller is in
	// use.
	void SetActualReloadSpeed(float inSpeed);
	void SetReloadSpeed(float inSpeed) { m_ActualReloadSpeed = inSpeed; }
	bool InterruptReloading() const { return m_WantInterruptReloading; }
	void SetInterruptReloading(bool inWants);
	// Call it if the outro is skipped. Its end normally ends the reload.
	void EndReload() { FireOnReloadStateChangedEvent(Progress::Ended); }

	void ResetAnimator() override;
	void RestoreAnimatorValues() override {}

	// --- Called by clips ---
	void OnReloadIn() {}
	void OnReloadOut() { OnReloadOutStateChanged(Progress::InProgress); }
	void OnReloadLoopBegin() { OnReloadLoopStateChanged(Progress::Began); }
	void OnReloadLoopEnded() { OnReloadLoopStateChanged(Progress::Ended); }
	void OnExplosiveActionBegin() { OnGrenadeThrowStateChanged(Progress::Began); }
	void OnExplosiveActionEnd() { OnGrenadeThrowStateChanged(Progress::Ended); }
	void OnReloadAnimationFinished() { OnReloadFinished(); }
	void FireShootingInterruptEvent() { FireOnShootStateChangedEvent(Progress::Interrupted, ShootType::Standart); }

	// --- Unused. For `ShootTreeEvents` and `ReloadTreeEvents` on the states of a weapon that has no others ---
	void ShootTreeEventsOnStateMachineEntered() { FireOnShootStateChangedEvent(Progress::Began, ShootType::Standart); }
	void ShootTreeEventsOnStateMachineExited() { FireOnShootStateChangedEvent(Progress::Ended, ShootType::Standart); }
	void ReloadTreeEventsOnStateEnteredTyped(ReloadTreeEventType) { FireOnReloadStateChangedEvent(Progress::Began); }
	void ReloadTreeEventsOnStateExitTyped(ReloadTreeEventType) { FireOnReloadStateChangedEvent(Progress::Ended); }
	void ReloadTreeEventsOnStateChangedTyped(ReloadTreeEventType, Progress inProgress)
	{
		FireOnReloadStateChangedEvent(inProgress);
	}

	static void Describe(engine::TypeDescription& outType);

protected:
	AnimatorCallbacks GetAnimatorCallbackConfiguration() override;
	void HandleWantAttack(bool inWants) override;
	void HandleWantAim(bool inWants) override;
	void HandleWeaponHandling(float inSpeed) override;

private:
	void HandleReloadIn(Progress inProgress);
	void HandleReloadOut(Progress inProgress);

	bool m_CanShoot = true;
	bool m_CanReload = true;
	bool m_HasReloadInOut = false; // the reload has an intro and an outro
	bool m_WantInterruptReloading = false;
	bool m_IsShooting = false;
};

// Draws a bow for as long as the player holds the button.
class BowAnimator final : public FirearmWeaponAnimator
{
public:
	engine::Event<Progress> OnBeginBowInStateChanged;
	engine::Event<Progress> OnAimStateChanged;

	static void Describe(engine::TypeDescription& outType) { FirearmWeaponAnimator::Describe(outType); }

protected:
	AnimatorCallbacks GetAnimatorCallbackConfiguration() override;
};

// Swings to the side to which the player moves, and from above while the player aims.
class MeleeWeaponAnimator final : public WeaponAnimatorBase
{
public:
	enum class SwingType
	{
		VersionKatana = 1,
		VersionPickaxe = 2,
		VersionKnife = 3,
		VersionBoxer = 4
	};

	enum class MeleeSwing
	{
		None = 0,
		Center = 3,
		Right = 4,
		Left = 5
	};

	void OnMeleeBigStateChanged(Progress inProgress, MeleeBigType inType)
	{
		FireOnBigMeleeStateChangedEvent(inProgress, inType);
	}
	void RestoreAnimatorValues() override {}

	// --- Called by clips, with a damage factor that is not used ---
	void OnAttackBegan(float) { FireOnShootStateChangedEvent(Progress::Began, ShootType::Standart); }
	void OnAttackEnded() { FireOnShootStateChangedEvent(Progress::Ended, ShootType::Standart); }
	void OnAttackA1Began(float) { FireOnShootStateChangedEvent(Progress::Began, ShootType::Alternative1); }
	void OnAttackA1Ended() { FireOnShootStateChangedEvent(Progress::Ended, ShootType::Alternative1); }
	void OnAttackA2Began(float) { FireOnShootStateChangedEvent(Progress::Began, ShootType::Alternative2); }
	void OnAttackA2Ended() { FireOnShootStateChangedEvent(Progress::Ended, ShootType::Alternative2); }

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	AnimatorCallbacks GetAnimatorCallbackConfiguration() override;
	void HandleWantAttack(bool inWants) override;
	void HandleWantAim(bool) override {}
	void HandleWeaponHandling(float inSpeed) override;

private:
	enum class Direction
	{
		Up,
		Right,
		Left
	};

	MeleeBigType TypeOf(Direction inDirection) const;
	void SetSwing(MeleeSwing inSwing);
	void HandleAimButton(const InputSystem::InputDefs::ButtonStateInfo& inState);

	bool m_IsChoppingFromUp = false;
	SwingType m_SwingType = SwingType::VersionKatana;
};

// Animator of items that are only shown: masks and gestures.
class DummyWeaponAnimator final : public WeaponAnimatorBase
{
public:
	static void Describe(engine::TypeDescription& outType) { WeaponAnimatorBase::Describe(outType); }
	void RestoreAnimatorValues() override {}

protected:
	void HandleWantAttack(bool) override {}
	void HandleWantAim(bool) override {}
	void HandleWeaponHandling(float) override {}
};
