#include "game/player/camera/CameraController.h"

#include "engine/core/Fields.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/input/actions/InputManager.h"
#include "game/player/camera/CameraAnimator.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/settings/controls/Controlls.h"
#include "game/settings/options/VideoSettings.h"

using InputSystem::InputManager;
using Settings::VideoSettings;
using Action = Settings::ActionControlType;

namespace
{

const engine::Registration<CameraController> CAMERA_CONTROLLER_REGISTRATION("CameraController");

bool IsAimHeld()
{
	InputManager* input = InputManager::Instance();
	return input != nullptr && input->IsButtonPressed(Action::Aim);
}

} // namespace

void CameraController::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_WeaponSelector", &CameraController::m_WeaponSelector);
}

// --- Creation and destruction ---

void CameraController::HandleCreated()
{
	m_CameraAnimator = GetComponent<CameraAnimator>();
	m_PlayerGameData = GetComponentInParents<::PlayerGameData>();
}

void CameraController::HandleStarted()
{
	if (!m_WeaponSelector)
	{
		m_WeaponSelector = GetComponentInParents<WeaponSelector>();
	}
	AdoptWeaponSelector();
}

void CameraController::AdoptWeaponSelector()
{
	if (m_IsRegistered || !m_WeaponSelector)
	{
		return;
	}
	m_IsRegistered = true;
	HandleWeaponSelected(m_WeaponSelector->GetCurrentWeaponController());
	m_WeaponSelector->OnWeaponSelected.Add(this, &CameraController::HandleWeaponSelected);
}

void CameraController::HandleEnabled()
{
	InputManager::ListenToButton(this, Action::Crouch, &CameraController::HandleCrouchButton);
	InputManager::ListenToButton(this, Action::Jump, &CameraController::HandleJumpButton);
	InputManager::ListenToButton(this, Action::Sprint, &CameraController::HandleSprintButton);
	InputManager::ListenToButton(this, Action::UseInteraction, &CameraController::HandleUseButton);
	if (m_PlayerGameData)
	{
		Listen(m_PlayerGameData->OnIsSprintingChanged, &CameraController::HandleSprintingChanged);
		if (HumanStatus* status = m_PlayerGameData->HumanState())
		{
			Listen(status->OnDestruction, &CameraController::HandleDestruction);
			Listen(status->OnReset, &CameraController::HandleReset);
		}
	}
	Listen(m_CameraAnimator->OnAimStateChanged, &CameraController::HandleAimState);
	m_CameraAnimator->SetIsDeath(false);
	HandleFieldOfViewMultiplier(VideoSettings::m_FieldOfViewMultiplier.Value());
	Listen(VideoSettings::m_FieldOfViewMultiplier.OnValueChanged, &CameraController::HandleFieldOfViewMultiplier);
	AdoptWeaponSelector();
}

void CameraController::HandleDisabled()
{
	m_WeaponSubscriptions.End();
}

// --- The selected weapon ---

void CameraController::HandleWeaponSelected(WeaponController* inController)
{
	m_WeaponController = inController;
	if (inController == nullptr)
	{
		return;
	}
	m_WeaponAnimator = inController->WeaponAnimator();
	ListenToWeapon();
	m_CameraAnimator->SetWeaponID(inController->m_WeaponID);
	if (m_WeaponAnimator)
	{
		m_WeaponAnimator->SetWantRun(m_PlayerGameData->IsSprinting());
		m_CameraAnimator->SetFieldOfViewScene(m_WeaponAnimator->FieldOfViewScene());
	}
	m_CameraAnimator->SetCurrentWeaponAnimator(m_WeaponAnimator.Get());
	m_CameraAnimator->ResetAnimator();
}

void CameraController::ListenToWeapon()
{
	m_WeaponSubscriptions.End();
	if (!m_WeaponAnimator)
	{
		return;
	}
	const auto listen = [this](auto& outEvent, auto inHandler) {
		m_WeaponSubscriptions.Add(outEvent, this, inHandler);
	};
	listen(m_WeaponAnimator->OnShootStateChanged, &CameraController::HandleShootState);
	listen(m_WeaponAnimator->OnReloadStateChanged, &CameraController::HandleReloadState);
	listen(m_WeaponAnimator->OnHolsterStateChanged, &CameraController::HandleHolsterState);
	listen(m_WeaponAnimator->OnBigMeleeStateChanged, &CameraController::HandleBigMelee);
	listen(m_WeaponAnimator->OnSmallMeleeStateChanged, &CameraController::HandleSmallMelee);
	listen(m_WeaponAnimator->OnAbilityusedStateChanged, &CameraController::HandleAbilityUsed);
}

void CameraController::HandleHolsterState(Progress)
{
	m_CameraAnimator->SetWantShoot(false);
	m_PlayerGameData->SetIsShooting(false);
	SetAimToAnimatorsAndController(false);
}

void CameraController::HandleShootState(Progress inProgress, WeaponAnimatorBase::ShootType)
{
	m_CameraAnimator->SetWantShoot(inProgress == Progress::Began && m_PlayerGameData->IsAiming());
}

void CameraController::HandleReloadState(Progress inProgress)
{
	if (inProgress != Progress::Ended)
	{
		SetAimToAnimatorsAndController(false);
	}
	else if (CanAim())
	{
		SetAimToAnimatorsAndController(IsAimHeld());
	}
}

void CameraController::HandleSmallMelee(Progress inProgress, WeaponAnimatorBase::MeleeSmallType inType)
{
	m_CameraAnimator->SetMeleeSmall(inProgress == Progress::Began ? static_cast<int>(inType) : 0);
}

void CameraController::HandleBigMelee(Progress inProgress, WeaponAnimatorBase::MeleeBigType inType)
{
	m_CameraAnimator->SetMeleeBig(inProgress == Progress::Began ? static_cast<int>(inType) : 0);
}

void CameraController::HandleAbilityUsed(Progress)
{
	m_CameraAnimator->SetWantAim(false);
}

// --- Aiming ---

bool CameraController::CanAim() const
{
	return m_WeaponController && WeaponDefs::CanWeaponAim(m_WeaponController->m_WeaponID);
}

bool CameraController::IsBusy() const
{
	const bool isPutAway = m_WeaponSelector && m_WeaponSelector->IsChangingWeapon() &&
	                       m_WeaponSelector->WantedWeapon() != m_WeaponController->m_WeaponID;
	const bool isGesturing = m_WeaponAnimator && !m_WeaponAnimator->CanAct();
	return m_PlayerGameData->IsReloading() || m_PlayerGameData->IsSprinting() || isPutAway || isGesturing;
}

void CameraController::HandleUpdate()
{
	// In every frame, because weapons ignore the request during a gesture, and each new weapon resets the camera.
	SetRunToAnimators(m_PlayerGameData->IsSprinting());
	if (CanAim())
	{
		SetAimToAnimatorsAndController(!IsBusy() && (IsAimHeld() || m_ForceAim == ForceAimState::ForceAim));
	}
}

void CameraController::SetRunToAnimators(bool inWantsRun)
{
	m_CameraAnimator->SetWantRun(inWantsRun);
	if (m_WeaponAnimator)
	{
		m_WeaponAnimator->SetWantRun(inWantsRun);
	}
}

void CameraController::SetAimToAnimatorsAndController(bool inWantsAim)
{
	m_CameraAnimator->SetWantAim(inWantsAim);
	if (m_WeaponAnimator)
	{
		m_WeaponAnimator->SetWantAim(inWantsAim);
	}
}

void CameraController::HandleAimState(Progress inProgress)
{
	m_PlayerGameData->SetIsAiming(inProgress == Progress::Began);
}

// --- Crouching ---

void CameraController::ToggleCrouch(bool inWantCrouch, bool inForce)
{
	const HumanStatus* status = m_PlayerGameData->HumanState();
	if (!inForce && status != nullptr && status->IsDeath())
	{
		return;
	}
	m_PlayerGameData->SetIsCrouching(inWantCrouch);
	m_CameraAnimator->SetWantCrouch(inWantCrouch);
}

// --- Input ---

void CameraController::HandleCrouchButton(const ButtonStateInfo& inState)
{
	const bool isPress = inState.m_Phase == engine::TouchPhase::Began;
	if (!Settings::Controlls::m_ToggleCrouch.Value())
	{
		ToggleCrouch(isPress, false);
	}
	else if (isPress)
	{
		ToggleCrouch(!m_PlayerGameData->IsCrouching(), false);
	}
}

void CameraController::HandleJumpButton(const ButtonStateInfo&)
{
	ToggleCrouch(false, false);
}

void CameraController::HandleSprintButton(const ButtonStateInfo& inState)
{
	if (inState.m_Phase == engine::TouchPhase::Began && m_PlayerGameData->IsCrouching())
	{
		ToggleCrouch(false, false);
	}
}

void CameraController::HandleUseButton(const ButtonStateInfo& inState)
{
	m_PlayerGameData->SetIsUsing(inState.m_Phase == engine::TouchPhase::Began);
}

// --- Changes of the player's state ---

void CameraController::HandleSprintingChanged(bool inIsSprinting)
{
	SetRunToAnimators(inIsSprinting);
	SetAimToAnimatorsAndController(false);
}

void CameraController::HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*)
{
	m_CameraAnimator->SetIsDeath(true);
	ToggleCrouch(false, true);
}

void CameraController::HandleReset()
{
	m_CameraAnimator->SetIsDeath(false);
}

void CameraController::HandleFieldOfViewMultiplier(float inMultiplier)
{
	m_CameraAnimator->SetGlobalCameraFOVMultiplier(inMultiplier);
}
