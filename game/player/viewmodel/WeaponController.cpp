#include "game/player/viewmodel/WeaponController.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/input/actions/InputManager.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/player/shooters/FirearmShooters.h"
#include "game/settings/controls/Controlls.h"
#include "game/settings/options/GameSettings.h"

#include <algorithm>

using InputSystem::InputManager;
using Settings::Controlls;
using WeaponDefs::WeaponTypeCategory;
using Action = Settings::ActionControlType;

namespace
{

const engine::Registration<WeaponController> WEAPON_CONTROLLER_REGISTRATION("WeaponController");

constexpr float MAX_TILT = 0.25f;
constexpr float TILT_FACTOR = 5.0f;
constexpr float TILT_SECONDS = 1.0f / 30.0f; // of turning that count
constexpr double TURN_SECONDS = 0.2;
constexpr float STANDING_SPEED_SQUARED = 0.1f;

constexpr float MELEE_REACH = 5.0f;
constexpr float SHOTGUN_REACH = 15.0f;
constexpr float USUAL_REACH = 20.0f;
constexpr float AIMING_REACH_FACTOR = 1.3f;

// The team of the match to which players and bots of that side belong.
MultiplayerDefs::Team TeamOfSide(TeamAIDefs::Side inSide)
{
	switch (inSide)
	{
	case TeamAIDefs::Side::Team1:
	case TeamAIDefs::Side::Team1AI:
	case TeamAIDefs::Side::Team1SoloAI:
		return MultiplayerDefs::Team::Team1;
	case TeamAIDefs::Side::Team2:
	case TeamAIDefs::Side::Team2AI:
	case TeamAIDefs::Side::Team2SoloAI:
		return MultiplayerDefs::Team::Team2;
	default:
		return MultiplayerDefs::Team::NoTeam;
	}
}

} // namespace

WeaponController::WeaponController() = default;
WeaponController::~WeaponController() = default;

void WeaponController::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_WeaponID", &WeaponController::m_WeaponID);
}

// --- Creation and destruction ---

void WeaponController::HandleCreated()
{
	m_PlayerData = GetComponentInParents<::PlayerData>();
	m_PlayerGameData = m_PlayerData ? m_PlayerData->GetComponent<::PlayerGameData>() : nullptr;
	m_WeaponAnimator = GetComponent<WeaponAnimatorBase>();
	m_WeaponShooter = GetComponent<ShooterComponent>();
	SetupWeaponItem();
}

void WeaponController::SetupWeaponItem()
{
	m_WeaponItem = m_PlayerData ? m_PlayerData->FindWeapon(m_WeaponID) : nullptr;
	if (m_WeaponItem == nullptr)
	{
		engine::Log::Error("[" + std::string(engine::EnumName(m_WeaponID)) + "] Weapon is not in Inventory!");
		engine::Log::Error(
		    "<color=red><b>mozna se zbran prepsala == je mozne, ze se nahravaji 2+ zbrane stejneho typu</b></color>");
	}
}

void WeaponController::HandleStarted()
{
	m_CharacterController = GetComponentInParents<engine::CharacterController>();
}

void WeaponController::HandleEnabled()
{
	if (!NetworkingUtilities::IsController(*this) && !NetworkingUtilities::IsServer())
	{
		return;
	}
	ListenToInput();
	if (m_WeaponAnimator)
	{
		Listen(m_WeaponAnimator->OnShootStateChanged, &WeaponController::WeaponAnimatorOnShootStateChanged);
	}
	if (m_WeaponItem != nullptr)
	{
		Listen(m_WeaponItem->OnAmmoCountInWeaponChanged, &WeaponController::WeaponItemOnAmmoCountChanged);
		m_WeaponItem->OnSelectedWeapon();
		CallWhenDisabled([item = m_WeaponItem] { item->OnDeselectedWeapon(); });
	}
	// The view may have been turning when the weapon was put away.
	m_TiltUDSpring.m_TargetValue = m_TiltLRSpring.m_TargetValue = 0.0f;
	StartTask(UpdateWeaponTilt(++m_TiltTaskID));
	StartTask(HandleShooting(++m_ShootingTaskID));
	m_IsAutoFireEnabled = Settings::GameSettings::AutoFire();
	Listen(Controlls::m_ShootMode.OnValueChanged, &WeaponController::AutoFireOnValueChanged<Controlls::ShootMode>);
}

void WeaponController::HandleDisabled()
{
	SetIsHoldingFire(false);
	++m_TiltTaskID;
	++m_ShootingTaskID;
	if (m_PlayerGameData)
	{
		m_PlayerGameData->SetIsAiming(false);
	}
}

template <class ShootMode>
void WeaponController::AutoFireOnValueChanged(ShootMode)
{
	m_IsAutoFireEnabled = Settings::GameSettings::AutoFire();
}

// --- Forwarded to the shooter ---

bool WeaponController::IsAiming() const
{
	return m_WeaponShooter && m_WeaponShooter->IsAiming();
}

bool WeaponController::IsHoldingFire() const
{
	return m_WeaponShooter && m_WeaponShooter->IsHoldingFire();
}

void WeaponController::SetIsHoldingFire(bool inValue)
{
	if (m_WeaponShooter)
	{
		m_WeaponShooter->SetIsHoldingFire(inValue);
	}
}

bool WeaponController::CanBeWeaponUsed() const
{
	return m_WeaponShooter && m_WeaponShooter->CanBeWeaponUsed();
}

float WeaponController::GetActualImprecision() const
{
	return m_WeaponShooter ? m_WeaponShooter->ActualImprecision() : 0.0f;
}

// --- Input ---

void WeaponController::ListenToInput()
{
	InputManager::ListenToButton(this, Action::Fire, &WeaponController::OnFireButtonStateChanged);
	InputManager::ListenToButton(this, Action::Fire2, &WeaponController::OnFireButtonStateChanged);
	InputManager::ListenToButton(this, Action::Turn180Left, &WeaponController::OnTurnLeftButtonStateChange);
	InputManager::ListenToButton(this, Action::Turn180Right, &WeaponController::OnTurnRightButtonStateChange);
	if (InputManager* input = InputManager::Instance())
	{
		Listen(input->LookUDLR_DoubleAxisChanged, &WeaponController::InputManagerOnLookUDLRChanged);
	}
}

void WeaponController::OnFireButtonStateChanged(const ButtonStateInfo& inState)
{
	if (inState.m_Phase == engine::TouchPhase::Began || inState.m_Phase == engine::TouchPhase::Ended)
	{
		SetIsHoldingFire(inState.m_Phase == engine::TouchPhase::Began);
	}
}

void WeaponController::OnTurnLeftButtonStateChange(const ButtonStateInfo& inState)
{
	if (inState.m_Phase == engine::TouchPhase::Began)
	{
		StartTask(TurnWeapon(-1));
	}
}

void WeaponController::OnTurnRightButtonStateChange(const ButtonStateInfo& inState)
{
	if (inState.m_Phase == engine::TouchPhase::Began)
	{
		StartTask(TurnWeapon(1));
	}
}

engine::Task WeaponController::TurnWeapon(int inDirection)
{
	if (m_WeaponAnimator)
	{
		m_WeaponAnimator->SetTurn(inDirection);
	}
	co_await engine::Seconds(TURN_SECONDS);
	if (m_WeaponAnimator)
	{
		m_WeaponAnimator->SetTurn(0);
	}
}

void WeaponController::InputManagerOnLookUDLRChanged(const InputSystem::InputDefs::DoubleAxisInfo& inAxes)
{
	// The axes give the movement of one frame, whatever its length.
	const float share = TILT_SECONDS / std::max(engine::Time::Delta(), 0.001f);
	const auto tilt = [share](const InputSystem::InputDefs::AxisInfo& inAxis) {
		return std::clamp(share * inAxis.m_ActualValue, -MAX_TILT, MAX_TILT) * TILT_FACTOR;
	};
	m_TiltUDSpring.m_TargetValue = tilt(inAxes.m_AxisVertical);
	m_TiltLRSpring.m_TargetValue = tilt(inAxes.m_AxisHorizontal);
}

// Weapon sway: the weapon lags a little behind the view.
engine::Task WeaponController::UpdateWeaponTilt(int inId)
{
	while (inId == m_TiltTaskID && m_WeaponAnimator)
	{
		m_TiltUDSpring.Update(engine::Time::Delta());
		m_TiltLRSpring.Update(engine::Time::Delta());
		m_WeaponAnimator->SetWeaponTiltUD(-m_TiltUDSpring.m_ActualValue);
		m_WeaponAnimator->SetWeaponTiltLR(-m_TiltLRSpring.m_ActualValue);
		m_WeaponAnimator->SetLocomotion(m_CharacterController &&
		                                m_CharacterController->Velocity().SquaredLength() > STANDING_SPEED_SQUARED);
		co_await engine::NextFrame();
	}
}

// --- Firing ---

engine::Task WeaponController::HandleShooting(int inId)
{
	if (!m_WeaponShooter)
	{
		engine::Log::Warning("No shooter on " + Holder().Name());
		co_return;
	}
	if (dynamic_cast<const NoShotShooter*>(m_WeaponShooter.Get()) != nullptr)
	{
		co_return;
	}
	double holdUntil = 0.0;
	while (inId == m_ShootingTaskID)
	{
		const double now = engine::Time::Now();
		const bool isAutoFiring = IsAutoFiring();
		if (isAutoFiring)
		{
			holdUntil = now + GetAutoFireHoldDuration();
		}
		if (m_WeaponAnimator)
		{
			m_WeaponAnimator->SetWantAttack(MayAttack() && (IsHoldingFire() || isAutoFiring || now <= holdUntil));
		}
		co_await engine::NextFrame();
	}
}

bool WeaponController::IsAutoFiring() const
{
	if (!m_IsAutoFireEnabled || !m_PlayerGameData || !m_PlayerGameData->IsUsingTouch() ||
	    NetworkingUtilities::IsServer() || !CanShoot())
	{
		return false;
	}
	const AimPointUpdater& aim = *m_PlayerGameData->AimPointUpdater();
	if (aim.Distance() >= GetDistanceForCurrentWeapon())
	{
		return false;
	}
	const BasicBrain* brain = aim.EnemyInCrosshair();
	return brain == nullptr || IsMyEnemy(*brain);
}

bool WeaponController::MayAttack() const
{
	return (m_WeaponItem == nullptr || HasResources()) && m_PlayerGameData &&
	       m_PlayerGameData->HumanState() != nullptr && !m_PlayerGameData->HumanState()->IsDeath() &&
	       !m_PlayerGameData->IsTurning();
}

bool WeaponController::HasResources() const
{
	switch (m_WeaponItem->AmmoType)
	{
	case AmmoBaseType::None:
		return true;
	case AmmoBaseType::Paralyser:
		return m_WeaponItem->AmmoCount() >= 1 && m_WeaponShooter && m_WeaponShooter->HasPower();
	default:
		return m_WeaponItem->AmmoCount() > 0;
	}
}

bool WeaponController::CanShoot() const
{
	const AimPointUpdater* aim = m_PlayerGameData ? m_PlayerGameData->AimPointUpdater() : nullptr;
	if (aim == nullptr)
	{
		return false;
	}
	switch (m_PlayerGameData->CurrentWeaponType())
	{
	case WeaponTypeCategory::None:
	case WeaponTypeCategory::Bow:
		return false;
	case WeaponTypeCategory::Melee:
		return aim->IsAimingNearEnemy() || aim->IsAimingAtEnemy();
	default:
		return aim->IsAimingAtEnemy();
	}
}

float WeaponController::GetDistanceForCurrentWeapon() const
{
	const float aiming = m_PlayerGameData->IsAiming() ? AIMING_REACH_FACTOR : 1.0f;
	switch (m_PlayerGameData->CurrentWeaponType())
	{
	case WeaponTypeCategory::None:
		return 0.0f;
	case WeaponTypeCategory::Melee:
		return MELEE_REACH;
	case WeaponTypeCategory::Shotgun:
		return SHOTGUN_REACH * aiming;
	default:
		return USUAL_REACH * aiming;
	}
}

bool WeaponController::IsMyEnemy(const BasicBrain& inBrain) const
{
	const TeamAIDefs::Side side = inBrain.GetID().Side;
	const MultiplayerDefs::Team team = TeamOfSide(side);
	return team != MultiplayerDefs::Team::NoTeam ? team != m_PlayerGameData->MultiplayerTeam()
	                                             : side > TeamAIDefs::Side::Neutral;
}

void WeaponController::WeaponItemOnAmmoCountChanged(int inCount)
{
	if (inCount == 0 && m_WeaponAnimator)
	{
		m_WeaponAnimator->SetWantAttack(false);
	}
}

void WeaponController::WeaponAnimatorOnShootStateChanged(WeaponAnimatorBase::Progress inProgress,
                                                         WeaponAnimatorBase::ShootType inType)
{
	using Progress = WeaponAnimatorBase::Progress;
	if (!m_WeaponShooter)
	{
		return;
	}
	const auto mode = static_cast<ShooterComponent::FireMode>(inType);
	if (inProgress == Progress::Began)
	{
		m_WeaponShooter->BeginFire(mode);
	}
	else if (inProgress == Progress::Ended || inProgress == Progress::Interrupted)
	{
		m_WeaponShooter->StopFire(mode);
	}
}

void WeaponController::CreateBullet(const engine::Vector3& inPosition, const engine::Vector3& inDirection)
{
	if (auto* shooter = dynamic_cast<ShooterBase*>(m_WeaponShooter.Get()))
	{
		shooter->CreateBulletOnServer(inPosition, engine::Quaternion::LookRotation(inDirection));
	}
}

// --- Holstering ---

engine::Task WeaponController::HolsterWeapon(float inHolsterSpeed, bool inUnholsterAfter)
{
	if (m_WeaponAnimator)
	{
		m_WeaponAnimator->SetWantAttack(false);
		m_WeaponAnimator->SetHolsterWeapon(true);
		m_WeaponAnimator->SetHolsterSpeed(inHolsterSpeed);
		m_WeaponAnimator->SetWantAim(false);
	}
	if (m_WeaponShooter)
	{
		m_WeaponShooter->StopFireAll();
	}
	co_await engine::Seconds(1.0 / inHolsterSpeed);
	if (inUnholsterAfter && m_WeaponAnimator)
	{
		m_WeaponAnimator->SetHolsterWeapon(false);
	}
}
