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

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void SetReloadSpeed(float inSpeed) { m_ActualReloadSpeed = inSpeed; }
	// For `ShootTreeEvents` and `ReloadTreeEvents` on the states of a weapon that has no others.
	void ShootTreeEventsOnStateMachineEntered() { FireOnShootStateChangedEvent(Progress::Began, ShootType::Standart); }
	void ShootTreeEventsOnStateMachineExited() { FireOnShootStateChangedEvent(Progress::Ended, ShootType::Standart); }
	void ReloadTreeEventsOnStateEnteredTyped(ReloadTreeEventType) { FireOnReloadStateChangedEvent(Progress::Began); }
	void ReloadTreeEventsOnStateExitTyped(ReloadTreeEventType) { FireOnReloadStateChangedEvent(Progress::Ended); }
	void ReloadTreeEventsOnStateChangedTyped(ReloadTreeEventType, Progress inProgress)
	{
		FireOnReloadStateChangedEvent(inProgress);
	}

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
