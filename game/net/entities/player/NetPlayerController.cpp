#include "game/net/entities/player/NetPlayerController.h"

#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/hud/status/MetricsHUD.h"
#include "game/input/actions/InputManager.h"
#include "game/net/entities/combat/ThirdPersonWeapon.h"
#include "game/net/entities/player/NetPlayerState.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/player/control/PlayerController.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponMaterialFOVSetter.h"
#include "game/player/viewmodel/WeaponSelector.h"

#include <algorithm>

using engine::Vector3;
using InputSystem::InputManager;
using Action = Settings::ActionControlType;

namespace
{
constexpr double PAUSE_AFTER_REFUSED_COMMAND = 0.1;
constexpr int MIN_COMMANDS_OF_WEAPON = 6;
} // namespace

void NetPlayerController::SetUp()
{
	m_Owner.StartTask(RegisterInput());
}

engine::Task NetPlayerController::RegisterInput()
{
	while (InputManager::Instance() == nullptr)
	{
		co_await engine::NextFrame();
	}
	InputManager::Instance()->RegisterButtonStateChanged(Action::Turn180Left,
	                                                     {this, &NetPlayerController::OnTurnLeftButtonStateChange});
	InputManager::Instance()->RegisterButtonStateChanged(Action::Turn180Right,
	                                                     {this, &NetPlayerController::OnTurnRightButtonStateChange});
}

void NetPlayerController::End()
{
	++m_ResetTaskID;
	if (InputManager* input = InputManager::Instance())
	{
		input->SafelyUnregisterButtonStateChanged(Action::Turn180Left,
		                                          {this, &NetPlayerController::OnTurnLeftButtonStateChange});
		input->SafelyUnregisterButtonStateChanged(Action::Turn180Right,
		                                          {this, &NetPlayerController::OnTurnRightButtonStateChange});
	}
}

void NetPlayerController::HandleWeaponsLoaded()
{
	for (WeaponMaterialFOVSetter* setter : Body().Root->GetComponentsInChildren<WeaponMaterialFOVSetter>(true))
	{
		if (std::find(m_WeaponMaterialFOVSetters.begin(), m_WeaponMaterialFOVSetters.end(), setter) ==
		    m_WeaponMaterialFOVSetters.end())
		{
			m_WeaponMaterialFOVSetters.emplace_back(setter);
		}
	}
	const auto loaded = Player_LoadedEvent::Create(engine::EventTargets::OnlyServer);
	loaded->SetSource(&Entity());
	engine::Network::Send(loaded);
}

void NetPlayerController::SetInvulnerability(bool inIsActive)
{
	for (const engine::Ref<WeaponMaterialFOVSetter>& setter : m_WeaponMaterialFOVSetters)
	{
		if (setter)
		{
			setter->SetInvulnerability(inIsActive);
		}
	}
}

// --- Commands ---

Vector3 NetPlayerController::GetShootOffset() const
{
	const AimPointUpdater* aim = Body().GameData->AimPointUpdater();
	return aim != nullptr ? aim->HitPosition() - Body().Root->Position() : Vector3::Zero();
}

bool NetPlayerController::WantsToShoot() const
{
	const WeaponController* weapon = Body().Weapon.WeaponController();
	const PlayerGameData& data = *Body().GameData;
	return weapon != nullptr && weapon->IsHoldingFire() && !data.IsTurning() && !data.IsReloading() &&
	       !Body().Weapon.IsReloading() && weapon->WeaponItem() != nullptr && weapon->WeaponItem()->AmmoCount() > 0;
}

// Names each weapon in several commands, because some get lost. Otherwise the server could miss the gun that is held
// for a moment between two throws, and would count them as one.
WeaponDefs::WeaponID NetPlayerController::NextCommandedWeapon()
{
	const WeaponDefs::WeaponID wanted = Body().Selector ? Body().Selector->WantedWeapon() : WeaponDefs::WeaponID::Hands;
	const bool isHeard =
	    m_CommandedWeapon == WeaponDefs::WeaponID::Hands || m_CommandsOfWeapon >= MIN_COMMANDS_OF_WEAPON;
	if (wanted != m_CommandedWeapon && isHeard)
	{
		m_CommandedWeapon = wanted;
		m_CommandsOfWeapon = 0;
	}
	++m_CommandsOfWeapon;
	return m_CommandedWeapon;
}

void NetPlayerController::QueueCommand()
{
	const double now = engine::Time::Now();
	if (now < m_BlockInputTimeStamp)
	{
		return;
	}
	const PlayerController& player = *Body().Controller;
	const PlayerGameData& data = *Body().GameData;
	const engine::Vector2 move =
	    data.IsTurning() ? engine::Vector2{} : player.ControllerMove()->m_InputState.m_InputVector;
	const WeaponController* weapon = Body().Weapon.WeaponController();
	m_TimeStampController = static_cast<float>(now);

	const auto input = B_PlayerMoveCommand::Create();
	input->SetMoveAxisVertical(move.Y);
	input->SetMoveAxisHorizontal(move.X);
	input->SetYaw(player.GetYaw());
	input->SetPitch(player.GetPitch());
	input->SetJump(player.m_IsJumpKeyDown);
	input->SetCrouch(data.IsCrouching());
	input->SetSprint(data.IsSprinting());
	input->SetShoot(WantsToShoot());
	input->SetAim(weapon != nullptr && weapon->IsAiming());
	input->SetControllerPosition(Body().Root->Position());
	input->SetShootOffset(GetShootOffset());
	input->SetDistance(NetStateUtils::GetDistance(data));
	input->SetWeaponID(static_cast<int>(NextCommandedWeapon()));
	input->SetUsing(data.IsUsing());
	input->SetTimeStamp(m_TimeStampController);
	if (!Entity().QueueInput(*input))
	{
		m_BlockInputTimeStamp = now + PAUSE_AFTER_REFUSED_COMMAND;
	}
}

void NetPlayerController::HandleResult(B_PlayerMoveCommand& inCommand)
{
	m_TimeStampFromServer = inCommand.Result().TimeStamp();
}

void NetPlayerController::HandleUpdate()
{
	MetricsHUD::CommandDiff = static_cast<float>(engine::Time::Now()) - m_TimeStampFromServer;
}

// --- Corrections by the server ---

void NetPlayerController::HandleResetEvent(Player_ResetEvent& inEvent)
{
	if (inEvent.Position() == Vector3::Zero() && inEvent.Yaw() == 0.0f)
	{
		return;
	}
	m_Owner.StartTask(
	    SetPositionAndRotation(inEvent.Position(), inEvent.ResetRotation(), inEvent.Yaw(), ++m_ResetTaskID));
}

engine::Task NetPlayerController::SetPositionAndRotation(Vector3 inPosition, bool inResetRotation, float inYaw,
                                                         int inId)
{
	const auto isReady = [this] {
		return Body().Root && Body().Controller && Body().Controller->ControllerMove() != nullptr &&
		       Body().Controller->ControllerLook() != nullptr;
	};
	while (!isReady() && inId == m_ResetTaskID)
	{
		co_await engine::NextFrame();
	}
	if (inId != m_ResetTaskID)
	{
		co_return;
	}
	Body().Controller->ControllerMove()->ForceStop();
	Body().Root->SetPosition(inPosition);
	if (inResetRotation)
	{
		Body().Root->SetRotation({});
		Body().Controller->SetAngle(inYaw, 0.0f);
	}
}

// --- Turning by 180 degrees ---

void NetPlayerController::OnTurnLeftButtonStateChange(const ButtonStateInfo& inState)
{
	if (inState.m_Phase == engine::TouchPhase::Began)
	{
		Turn180(-1);
	}
}

void NetPlayerController::OnTurnRightButtonStateChange(const ButtonStateInfo& inState)
{
	if (inState.m_Phase == engine::TouchPhase::Began)
	{
		Turn180(1);
	}
}

void NetPlayerController::Turn180(int inDirection)
{
	const auto event = Player_TurnEvent::Create(&Entity(), engine::EventTargets::EntityEveryoneExceptOwner);
	event->SetDirection(inDirection);
	engine::Network::Send(event);
}
