#include "game/player/viewmodel/WeaponAnimators.h"

#include "engine/core/Fields.h"

namespace ParametersID = PlayerAnimationDefs::ParametersID;
namespace StatesID = PlayerAnimationDefs::StatesID;

namespace
{

const engine::Registration<FirearmWeaponAnimator> FIREARM_ANIMATOR_REGISTRATION("FirearmWeaponAnimator");
const engine::Registration<DummyWeaponAnimator> DUMMY_ANIMATOR_REGISTRATION("DummyWeaponAnimator");

} // namespace

void FirearmWeaponAnimator::Describe(engine::TypeDescription& outType)
{
	WeaponAnimatorBase::Describe(outType);
	outType.Field("m_CanShoot", &FirearmWeaponAnimator::m_CanShoot);
	outType.Field("m_CanReload", &FirearmWeaponAnimator::m_CanReload);
	outType.Field("m_HasReloadInOut", &FirearmWeaponAnimator::m_HasReloadInOut);
	outType.Operation("OnReloadIn", &FirearmWeaponAnimator::OnReloadIn);
	outType.Operation("OnReloadOut", &FirearmWeaponAnimator::OnReloadOut);
	outType.Operation("OnReloadLoopBegin", &FirearmWeaponAnimator::OnReloadLoopBegin);
	outType.Operation("OnReloadLoopEnded", &FirearmWeaponAnimator::OnReloadLoopEnded);
	outType.Operation("OnExplosiveActionBegin", &FirearmWeaponAnimator::OnExplosiveActionBegin);
	outType.Operation("OnExplosiveActionEnd", &FirearmWeaponAnimator::OnExplosiveActionEnd);
	outType.Operation("OnReloadAnimationFinished", &FirearmWeaponAnimator::OnReloadAnimationFinished);
	outType.Operation("FireShootingInterruptEvent", &FirearmWeaponAnimator::FireShootingInterruptEvent);
}

AnimatorCallbacks FirearmWeaponAnimator::GetAnimatorCallbackConfiguration()
{
	AnimatorCallbacks callbacks = WeaponAnimatorBase::GetAnimatorCallbackConfiguration();
	if (m_CanShoot)
	{
		callbacks.Add(StatesID::ID_SHOOT,
		              [this](Progress inProgress) { FireOnShootStateChangedEvent(inProgress, ShootType::Standart); });
	}
	if (m_CanReload && m_HasReloadInOut)
	{
		callbacks.Add(StatesID::ID_RELOAD_IN, [this](Progress inProgress) { HandleReloadIn(inProgress); });
		callbacks.Add(StatesID::ID_RELOAD_OUT, [this](Progress inProgress) { HandleReloadOut(inProgress); });
	}
	else if (m_CanReload)
	{
		callbacks.Add(StatesID::ID_RELOAD, [this](Progress inProgress) { FireOnReloadStateChangedEvent(inProgress); });
	}
	return callbacks;
}

void FirearmWeaponAnimator::HandleReloadIn(Progress inProgress)
{
	if (inProgress == Progress::Began)
	{
		FireOnReloadStateChangedEvent(inProgress);
	}
}

void FirearmWeaponAnimator::HandleReloadOut(Progress inProgress)
{
	if (inProgress == Progress::Ended)
	{
		FireOnReloadStateChangedEvent(inProgress);
	}
}

void FirearmWeaponAnimator::SetWantReload(bool inWants)
{
	if (IsUsedOriginalAnimator())
	{
		SetParameter(ParametersID::ID_RELOAD, inWants);
	}
}

void FirearmWeaponAnimator::SetActualReloadSpeed(float inSpeed)
{
	if (IsUsedOriginalAnimator())
	{
		m_ActualReloadSpeed = inSpeed;
	}
}

void FirearmWeaponAnimator::SetInterruptReloading(bool inWants)
{
	if (IsUsedOriginalAnimator())
	{
		SetParameter(ParametersID::ID_INTERRUPT_RELOADING, inWants);
		m_WantInterruptReloading = inWants;
	}
}

void FirearmWeaponAnimator::ResetAnimator()
{
	WeaponAnimatorBase::ResetAnimator();
	SetWantReload(false);
	SetActualReloadSpeed(1.0f);
	SetAnimatorsSpeed(1.0f);
	m_IsShooting = false;
	HandleWantAttack(false);
}

void FirearmWeaponAnimator::HandleWantAttack(bool inWants)
{
	SetParameter(ParametersID::ID_SHOOT, inWants);
	if (std::exchange(m_IsShooting, inWants) && !inWants)
	{
		// Silences the gun at once, while its animation still plays to the end.
		FireOnShootStateChangedEvent(Progress::Interrupted, ShootType::Standart);
	}
}

void FirearmWeaponAnimator::HandleWantAim(bool inWants)
{
	SetParameter(ParametersID::ID_AIM, inWants);
}

void FirearmWeaponAnimator::HandleWeaponHandling(float inSpeed)
{
	SetParameter(ParametersID::ID_SHOOT_HANDLING, inSpeed);
}
