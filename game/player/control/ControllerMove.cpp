#include "game/player/control/ControllerMove.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/maths/StiffnessSprings.h"
#include "game/core/scene/TimedObject.h"
#include "game/input/actions/InputManager.h"
#include "game/settings/controls/Controlls.h"

#include <cmath>
#include <limits>

using engine::Vector2;
using engine::Vector3;
using InputSystem::InputManager;
using Settings::Controlls;
using Action = Settings::ActionControlType;

namespace
{

constexpr float AIMING_SPEED_FACTOR = 0.5f;
constexpr float SLOWEST_SPRINT = 0.5f;
constexpr double SPRINT_PAUSE = 0.5;
constexpr float LOST_SPEED = 0.5f; // minimum loss in m/s that counts as blocked
constexpr double FOREVER = std::numeric_limits<float>::max();
constexpr float IMPULSE_DOWNWARD = -0.2f;
constexpr float IMPULSE_END = 0.01f;
constexpr double JUMP_BUFFER_SECONDS = 1.0 / 15.0;
constexpr double BREATHING_DELAY = 1.0;
constexpr float BREATHING_FADE = 2.0f;

bool IsPress(const InputSystem::InputDefs::ButtonStateInfo& inState)
{
	return inState.m_Phase == engine::TouchPhase::Began;
}

double SprintPause(const InputSystem::InputDefs::ButtonStateInfo& inState)
{
	return IsPress(inState) ? FOREVER : engine::Time::Now() + SPRINT_PAUSE;
}

} // namespace

void ControllerMove::Moving::Describe(engine::RecordDescription<Moving>& outRecord)
{
	outRecord.Field("m_WalkSpeed", &Moving::m_WalkSpeed);
	outRecord.Field("m_CrouchSpeed", &Moving::m_CrouchSpeed);
	outRecord.Field("m_RunSpeed", &Moving::m_RunSpeed);
	outRecord.Field("m_Acceleration", &Moving::m_Acceleration);
	outRecord.Field("m_JumpForce", &Moving::m_JumpForce);
	outRecord.Field("m_JumpSpeed", &Moving::m_JumpSpeed);
	outRecord.Field("m_MinimalChargeToTurnOn", &Moving::m_MinimalChargeToTurnOn);
	outRecord.Field("m_BreathingAudioSource", &Moving::m_BreathingAudioSource);
}

ControllerMove::ControllerMove(PlayerGameData& inData, const Moving& inParameters, engine::SceneObject& inBody,
                               engine::CharacterController& inController, PlayerStatus& inStatus)
    : m_PlayerGameData(inData), m_MovingParameters(inParameters), m_Transform(inBody), m_Controller(inController),
      m_PlayerStatus(inStatus), m_MovementVelocity(inParameters.m_Acceleration, Vector3::Zero(), Vector3::Zero(), -1.0f)
{
}

void ControllerMove::Enable()
{
	m_Subscriptions.Add(m_PlayerStatus.OnForceReceived, this, &ControllerMove::HandleForce);
	m_IsSprintActive = false;
	SetRunSensitivity(Controlls::m_RunSensitivityGamePad.Value());
	InputManager* input = InputManager::Instance();
	if (input == nullptr)
	{
		return; // on the server, commands control the player
	}
	m_Subscriptions.Add(input->MoveFBLR_DoubleAxisChanged, this, &ControllerMove::HandleMoveAxes);
	input->RegisterButtonStateChanged(Action::Sprint, {this, &ControllerMove::HandleSprintButton});
	input->RegisterButtonStateChanged(Action::Crouch, {this, &ControllerMove::HandleCrouchButton});
	input->RegisterButtonStateChanged(Action::Jump, {this, &ControllerMove::HandleJumpButton});
	input->RegisterButtonStateChanged(Action::Fire, {this, &ControllerMove::HandleFireButton});
	input->RegisterButtonStateChanged(Action::Fire2, {this, &ControllerMove::HandleFireButton});
	input->RegisterButtonStateChanged(Action::Aim, {this, &ControllerMove::HandleAimButton});
	m_Subscriptions.Add(input->InputLocking()->m_MovingEnabled.OnValueChanged, this,
	                    &ControllerMove::HandleMovingEnabled);
	m_IsMovingEnabled = input->InputLocking()->m_MovingEnabled.Value();
}

void ControllerMove::Disable()
{
	++m_SprintSoundFadeTaskID;
	m_Subscriptions.End();
	InputManager* input = InputManager::Instance();
	if (input == nullptr)
	{
		return;
	}
	input->SafelyUnregisterButtonStateChanged(Action::Sprint, {this, &ControllerMove::HandleSprintButton});
	input->SafelyUnregisterButtonStateChanged(Action::Crouch, {this, &ControllerMove::HandleCrouchButton});
	input->SafelyUnregisterButtonStateChanged(Action::Jump, {this, &ControllerMove::HandleJumpButton});
	input->SafelyUnregisterButtonStateChanged(Action::Fire, {this, &ControllerMove::HandleFireButton});
	input->SafelyUnregisterButtonStateChanged(Action::Fire2, {this, &ControllerMove::HandleFireButton});
	input->SafelyUnregisterButtonStateChanged(Action::Aim, {this, &ControllerMove::HandleAimButton});
}

// --- A simulation step ---

void ControllerMove::Update(float inDeltaTime)
{
	const float share = m_PlayerGameData.IsTurning() ? 0.0f : 1.0f;
	UpdateInternal(inDeltaTime, m_InputState.m_InputVector * share, Vector3::Zero());
}

void ControllerMove::UpdateInternal(float inDeltaTime, const Vector2& inInput, const Vector3& inExtraVelocity)
{
	if (IsAboutToJump())
	{
		m_GatheredVelocity.Y = m_MovingParameters.m_JumpForce;
	}
	m_MovementVelocity.m_TargetValue = m_Transform.TransformDirection({inInput.X, 0.0f, inInput.Y}) * GetMoveSpeed();
	// Implicit Euler method, so that players stop within the same distance at every frame rate.
	m_MovementVelocity.Update(inDeltaTime / (1.0f + m_MovingParameters.m_Acceleration * inDeltaTime));
	const Vector3 fall = ApplyGravity(inDeltaTime);
	ForceMove(m_MovementVelocity.m_ActualValue + fall + inExtraVelocity, inDeltaTime);
	HandleSprint();
	if (m_PlayerStatus.ActualStamina() <= 0.0f || m_PlayerGameData.IsCarryingBag())
	{
		ToggleSprint(false);
	}
}

float ControllerMove::GetMoveSpeed() const
{
	const float aiming = m_PlayerGameData.IsAiming() ? AIMING_SPEED_FACTOR : 1.0f;
	if (m_ActualSprinting)
	{
		return aiming * m_MovingParameters.m_RunSpeed * m_SprintMultiplier;
	}
	if (m_PlayerGameData.IsCrouching() || m_PlayerGameData.IsMovementReduced())
	{
		return aiming * m_MovingParameters.m_CrouchSpeed * m_CrouchSpeedMultiplier * m_SpeedMultiplier;
	}
	return aiming * m_MovingParameters.m_WalkSpeed * m_SpeedMultiplier;
}

// Returns the mean velocity of the step (trapezoidal rule), so that jumps are equally high at every frame rate.
Vector3 ControllerMove::ApplyGravity(float inDeltaTime)
{
	const Vector3 jump = std::exchange(m_GatheredVelocity, Vector3::Zero());
	if (m_ExecuteState.m_IsGrounded && jump == Vector3::Zero())
	{
		// Keeps the player on the ground. Otherwise each step downwards would lift them off.
		return m_MoveDirectionSum = engine::PhysicsWorld::GRAVITY * inDeltaTime;
	}
	const Vector3 start = m_ExecuteState.m_IsGrounded ? jump : m_MoveDirectionSum;
	m_MoveDirectionSum = start + engine::PhysicsWorld::GRAVITY * (inDeltaTime * m_MovingParameters.m_JumpSpeed);
	return 0.5f * (start + m_MoveDirectionSum);
}

void ControllerMove::ForceMove(const Vector3& inVelocity, float inDeltaTime)
{
	if (m_Controller.IsEnabled())
	{
		if (m_IsMovingEnabled)
		{
			m_ExecuteState.m_IsGrounded = m_Controller.Move(inVelocity * inDeltaTime);
			const Vector3 lost = inVelocity - m_Controller.Velocity();
			m_WasBlocked = std::hypot(lost.X, lost.Z) > LOST_SPEED;
			m_PlayerGameData.SetIsJumping(!m_ExecuteState.m_IsGrounded);
		}
		else if (m_Controller.Velocity() != Vector3::Zero())
		{
			m_Controller.Move(Vector3::Zero());
		}
	}
	m_ExecuteState.m_Position = m_Transform.Position();
}

void ControllerMove::ForceStop()
{
	m_MovementVelocity.m_TargetValue = m_MovementVelocity.m_ActualValue = Vector3::Zero();
	m_Controller.Move(Vector3::Zero());
}

// --- Sprinting ---

bool ControllerMove::CanSprint() const
{
	const double now = engine::Time::Now();
	return m_SuppressSprintFireTimeStamp < now && m_SuppressSprintAimTimeStamp < now &&
	       !m_PlayerGameData.IsChangingWeapon() && !m_PlayerGameData.IsReloading() &&
	       !m_PlayerGameData.IsCarryingBag() && !m_PlayerGameData.IsMovementReduced();
}

void ControllerMove::HandleSprint()
{
	const bool isWanted = m_IsSprintActive && m_Controller.Velocity().Length() > SLOWEST_SPRINT;
	const bool isStickFar = Controlls::m_GamepadConnected.Value() && m_InputState.m_InputVector.Y > m_RunSensitivity;
	const bool isSprinting = (isWanted || isStickFar) && CanSprint();
	if (isSprinting != m_ActualSprinting)
	{
		StartBreathingSound(isSprinting);
	}
	m_ActualSprinting = isSprinting;
	m_PlayerGameData.SetIsSprinting(isSprinting);
}

void ControllerMove::ToggleSprint(bool inTurnOn)
{
	const bool isTooTired = m_PlayerStatus.ActualStamina() < m_MovingParameters.m_MinimalChargeToTurnOn;
	if (!inTurnOn || !isTooTired)
	{
		m_IsSprintActive = inTurnOn;
	}
}

void ControllerMove::SetRunSensitivity(float inSetting)
{
	// Between 0.5 and 0.6 the threshold stays as it was.
	constexpr std::pair<float, float> THRESHOLDS[] = {{0.9f, 0.5f}, {0.8f, 0.6f}, {0.6f, 0.8f}};
	for (const auto& [least, threshold] : THRESHOLDS)
	{
		if (inSetting >= least)
		{
			m_RunSensitivity = threshold;
			return;
		}
	}
	if (inSetting <= 0.5f)
	{
		m_RunSensitivity = 0.9f;
	}
}

// --- Input ---

void ControllerMove::HandleMoveAxes(const InputSystem::InputDefs::DoubleAxisInfo& inAxes)
{
	m_InputState.m_InputVector =
	    m_PlayerStatus.IsDeath() ? Vector2{}
	                             : Vector2{inAxes.m_AxisHorizontal.m_ActualValue, inAxes.m_AxisVertical.m_ActualValue};
}

void ControllerMove::HandleSprintButton(const ButtonStateInfo& inState)
{
	ToggleSprint(IsPress(inState));
}

void ControllerMove::HandleCrouchButton(const ButtonStateInfo& inState)
{
	m_InputState.m_IsCrouchKeyDown = IsPress(inState);
	ToggleSprint(false);
}

void ControllerMove::HandleJumpButton(const ButtonStateInfo& inState)
{
	m_InputState.m_IsJumpKeyDown = IsPress(inState) && !m_PlayerStatus.IsDeath();
	m_InputState.m_IsCrouchKeyDown = false;
	if (IsPress(inState))
	{
		m_PlayerStatus.StartTask(SetKeyUp());
	}
	else
	{
		m_InputState.m_IsJumpKeyUp = true;
	}
}

// Jump buffering: a press shortly before the landing still triggers a jump. After that, a held key doesn't jump again.
engine::Task ControllerMove::SetKeyUp()
{
	co_await engine::Seconds(JUMP_BUFFER_SECONDS);
	// After a short tap the key is up again, and may trigger the next jump.
	m_InputState.m_IsJumpKeyUp &= !m_InputState.m_IsJumpKeyDown;
}

void ControllerMove::HandleFireButton(const ButtonStateInfo& inState)
{
	m_SuppressSprintFireTimeStamp = SprintPause(inState);
}

void ControllerMove::HandleAimButton(const ButtonStateInfo& inState)
{
	m_SuppressSprintAimTimeStamp = SprintPause(inState);
}

void ControllerMove::HandleMovingEnabled(bool inIsEnabled)
{
	m_IsMovingEnabled = inIsEnabled;
	if (!inIsEnabled)
	{
		m_Controller.Move(Vector3::Zero());
	}
	m_PlayerStatus.StartTask(EnableController(inIsEnabled));
}

engine::Task ControllerMove::EnableController(bool inIsEnabled)
{
	co_await engine::NextFrame();
	m_Controller.SetEnabled(true);
	co_await engine::NextFrame();
	m_Controller.SetEnabled(inIsEnabled);
}

// --- Pushes ---

void ControllerMove::HandleForce(float inForce, const HitInfo* inHit, bool)
{
	if (inHit != nullptr)
	{
		m_PlayerStatus.StartTask(ApplyImpulse(inForce, inHit->m_Direction));
	}
}

engine::Task ControllerMove::ApplyImpulse(float inForce, Vector3 inDirection)
{
	using namespace Springs::StiffnessAndDumping;
	VectorSpring push(std::make_shared<SpringParameters>(0.2f, 0.2f, 0.2f, 0.7f, 0.7f, 0.7f));
	push.m_ActualValue = Vector3{inDirection.X, IMPULSE_DOWNWARD, inDirection.Z} * inForce;
	constexpr auto STEP = static_cast<float>(engine::Time::PHYSICS_STEP);
	do
	{
		push.FixedUpdate(STEP);
		m_Controller.Move(push.m_ActualValue * STEP);
		co_await engine::NextPhysicsStep();
	} while (m_Controller.IsEnabled() && push.m_ActualValue.Length() > IMPULSE_END);
}

// --- Breathing ---

void ControllerMove::StartBreathingSound(bool inIsActive)
{
	++m_SprintSoundFadeTaskID;
	m_PlayerStatus.StartTask(inIsActive ? FadeInSound(m_SprintSoundFadeTaskID) : FadeOutSound(m_SprintSoundFadeTaskID));
}

engine::Task ControllerMove::FadeInSound(int inId)
{
	co_await engine::NextFrame();
	co_await engine::Seconds(BREATHING_DELAY);
	if (inId != m_SprintSoundFadeTaskID || !m_MovingParameters.m_BreathingAudioSource)
	{
		co_return;
	}
	if (!m_MovingParameters.m_BreathingAudioSource->IsPlaying())
	{
		m_MovingParameters.m_BreathingAudioSource->Play();
	}
	co_await FadeBreathing(inId, 1.0f);
}

engine::Task ControllerMove::FadeOutSound(int inId)
{
	co_await engine::NextFrame();
	co_await FadeBreathing(inId, 0.0f);
	if (inId == m_SprintSoundFadeTaskID && m_MovingParameters.m_BreathingAudioSource)
	{
		m_MovingParameters.m_BreathingAudioSource->SetVolume(0.0f);
		m_MovingParameters.m_BreathingAudioSource->Stop();
	}
}

engine::Task ControllerMove::FadeBreathing(int inId, float inTarget)
{
	const engine::Ref<engine::AudioSource> source = m_MovingParameters.m_BreathingAudioSource;
	if (!source)
	{
		co_return;
	}
	const TimeManipulation::TimedObjectNotCompensate fade(BREATHING_FADE);
	const float start = source->Volume();
	while (inId == m_SprintSoundFadeTaskID && source && fade > engine::Time::Now() && !m_PlayerStatus.IsDeath())
	{
		source->SetVolume(engine::Lerp(start, inTarget, fade.Normalized01()));
		co_await engine::NextFrame();
	}
}
