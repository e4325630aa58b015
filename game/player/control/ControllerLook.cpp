#include "game/player/control/ControllerLook.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/tween/Tween.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/maths/Math.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/input/actions/InputManager.h"
#include "game/player/camera/AimPointUpdater.h"
#include "game/player/control/DeathCam.h"
#include "game/player/control/LookSmooth.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "game/settings/controls/Controlls.h"

#include <algorithm>
#include <cmath>

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;
using InputSystem::InputManager;
using Settings::Controlls;
using Springs::StiffnessAndDumping::SpringParameters;
using Springs::StiffnessAndDumping::TransformTypes;
using Action = Settings::ActionControlType;

namespace
{

constexpr int SMOOTH_STEPS_WITH_ANOTHER_DEVICE = 5;
constexpr float SNAP_END = 10.0f;
constexpr float MIN_SNAP = 0.2f;
constexpr float STEPS_PER_SECOND = 60.0f; // of the aim assist
constexpr float STICK_AT_REST = 0.05f;
constexpr float FAR_MOVE = 0.5f; // metres in one step
constexpr double COMPENSATION_SECONDS = 0.2;
constexpr float LEVEL_PITCH = 1.0f;
constexpr float PITCH_RESET_RATE = 5.0f;

// A NaN must not turn the player.
float ZeroIfNaN(float inValue)
{
	return std::isnan(inValue) ? 0.0f : inValue;
}

float WrapOnce(float inAngle)
{
	if (inAngle < -180.0f)
	{
		return inAngle + 360.0f;
	}
	return inAngle > 180.0f ? inAngle - 360.0f : inAngle;
}

} // namespace

void ControllerLook::Looking::Describe(engine::RecordDescription<Looking>& outRecord)
{
	outRecord.Field("m_MouseAcceleration", &Looking::m_MouseAcceleration);
	outRecord.Field("m_SmoothSteps", &Looking::m_SmoothSteps);
	outRecord.Field("m_SmoothWeight", &Looking::m_SmoothWeight);
}

ControllerLook::ControllerLook(PlayerGameData& inData, const Looking& inParameters, engine::SceneObject& inBody,
                               engine::SceneObject& inLook, PlayerStatus& inStatus)
    : m_PlayerGameData(inData), m_LookingParameters(inParameters), m_PlayerStatus(inStatus), m_TransformMove(inBody),
      m_TransformLook(inLook), m_EnableAutoAim(Controlls::m_AutoAim.Value()), m_OldPlayerPosition(inBody.Position())
{
	m_DeathCam = std::make_unique<DeathCam>(inStatus, inBody, m_TransformLook);
	m_YawPitch.m_Yaw = inBody.Euler().Y;
	UpdateAimSensitivity(Controlls::m_GamepadConnected.Value());
	UpdateAimAssistSensitivity(Controlls::m_GamepadConnected.Value());
	MakeLookSmooth(m_LookingParameters.m_SmoothSteps);
	MakeObservers();
	m_CameraKickSpring = std::make_unique<Springs::StiffnessAndDumping::AdvancedTransformSpring>(
	    inLook.Parent() != nullptr ? *inLook.Parent() : inLook, TransformTypes::Rotation,
	    std::make_shared<SpringParameters>(0.8f, 0.8f, 0.8f, 0.2f, 0.2f, 0.2f));
}

ControllerLook::~ControllerLook() = default;

// --- Settings ---

void ControllerLook::UpdateAimSensitivity(bool inHasGamepad)
{
	m_Sensitivity = inHasGamepad ? &Controlls::m_AimSensitivityGamePad : &Controlls::m_AimSensitivity;
	MakeLookSmooth(SMOOTH_STEPS_WITH_ANOTHER_DEVICE);
}

void ControllerLook::UpdateAimAssistSensitivity(bool inHasGamepad)
{
	m_SnapEnd = SNAP_END * (inHasGamepad ? Controlls::m_AimSensitivityGamePad.Value() : 1.0f);
}

void ControllerLook::HandleGamepadConnected(bool inIsConnected)
{
	UpdateAimSensitivity(inIsConnected);
	UpdateAimAssistSensitivity(inIsConnected);
}

void ControllerLook::MakeLookSmooth(int inSmoothSteps)
{
	m_LookSmooth = std::make_unique<LookSmooth>(
	    m_PlayerGameData, LookSmooth::Settings{.Sensitivity = m_Sensitivity->Value() * SENSITIVITY_MULTIPLIER,
	                                           .SmoothSteps = inSmoothSteps,
	                                           .SmoothWeight = Controlls::m_AimSmoothing.Value(),
	                                           .IsAccelerationEnabled = true,
	                                           .AccelerationMultiplier = Controlls::m_AimAcceleration.Value(),
	                                           .IsVerticalInverted = Controlls::m_InvertVertical.Value()});
}

void ControllerLook::MakeObservers()
{
	m_SensitivityObserver = std::make_unique<FloatObserver>(
	    *m_Sensitivity, [this](float inValue) { m_LookSmooth->m_MouseSensitivity = inValue * SENSITIVITY_MULTIPLIER; });
	m_InvertObserver = std::make_unique<BoolObserver>(Controlls::m_InvertVertical, [this](bool inIsInverted) {
		m_LookSmooth->m_YAxisMultiplier = inIsInverted ? -1.0f : 1.0f;
	});
	m_AccelerationObserver = std::make_unique<FloatObserver>(
	    Controlls::m_AimAcceleration, [this](float inValue) { m_LookSmooth->m_MouseAccelerationMultiplier = inValue; });
	m_SmoothingObserver = std::make_unique<FloatObserver>(
	    Controlls::m_AimSmoothing, [this](float inValue) { m_LookSmooth->m_MouseSmoothWeight = inValue; });
}

void ControllerLook::Enable()
{
	m_DeathCam->Enable();
	m_Subscriptions.Add(m_PlayerStatus.OnDestruction, this, &ControllerLook::HandleDestruction);
	m_Subscriptions.Add(Controlls::m_GamepadConnected.OnValueChanged, this, &ControllerLook::HandleGamepadConnected);
	m_SensitivityObserver->Enable();
	m_InvertObserver->Enable();
	m_AccelerationObserver->Enable();
	m_SmoothingObserver->Enable();
	if (InputManager* input = InputManager::Instance())
	{
		m_Subscriptions.Add(input->LookUDLR_DoubleAxisChanged, this, &ControllerLook::HandleLookAxes);
		input->RegisterButtonStateChanged(Action::Turn180Left, {this, &ControllerLook::HandleTurnLeft});
		input->RegisterButtonStateChanged(Action::Turn180Right, {this, &ControllerLook::HandleTurnRight});
	}
}

void ControllerLook::Disable()
{
	if (InputManager* input = InputManager::Instance())
	{
		input->SafelyUnregisterButtonStateChanged(Action::Turn180Left, {this, &ControllerLook::HandleTurnLeft});
		input->SafelyUnregisterButtonStateChanged(Action::Turn180Right, {this, &ControllerLook::HandleTurnRight});
	}
	m_DeathCam->Disable();
	m_Subscriptions.End();
	m_SensitivityObserver->Disable();
	m_InvertObserver->Disable();
	m_AccelerationObserver->Disable();
	m_SmoothingObserver->Disable();
	++m_TurnTaskID;
	m_PlayerGameData.SetIsTurning(false);
}

void ControllerLook::SetupCameraKickSpring(float inStiffness, float inDamping)
{
	m_CameraKickSpring->SpringParameters().m_Stiffness = Vector3::One() * inStiffness;
	m_CameraKickSpring->SpringParameters().m_Damping = Vector3::One() * inDamping;
}

// --- Looking ---

void ControllerLook::HandleLookAxes(const InputSystem::InputDefs::DoubleAxisInfo& inAxes)
{
	const bool isDead = m_PlayerStatus.IsDeath();
	m_MouseMove =
	    isDead ? Vector2{} : Vector2{inAxes.m_AxisHorizontal.m_ActualValue, inAxes.m_AxisVertical.m_ActualValue};
	m_JoystickMoveRaw =
	    isDead ? Vector2{}
	           : Vector2{inAxes.m_AxisHorizontal.m_JoystickRawValue, inAxes.m_AxisVertical.m_JoystickRawValue};
}

void ControllerLook::Update(float inDeltaTime)
{
	const RotationYawPitch angles = ComputeYawPitchBasedOnInput(inDeltaTime);
	ApplyYawPitchToTransforms(angles.m_Yaw, angles.m_Pitch);
}

void ControllerLook::ApplyYawPitchToTransforms(float inYaw, float inPitch)
{
	m_TransformMove.SetRotation(Quaternion::FromAxis(inYaw, Vector3::Up()));
	if (m_EnablePitch && m_TransformLook)
	{
		m_TransformLook->SetLocalRotation(Quaternion::FromAxis(m_DeathCam->Turn(), Vector3::Up()) *
		                                  Quaternion::FromAxis(inPitch, -Vector3::Right()));
	}
	m_YawPitch = {inYaw, inPitch};
}

void ControllerLook::SetAngle(float inYaw, float inPitch, bool inWrap)
{
	m_YawPitch.m_Yaw = Math::NormalizeAndClampAngleDeg(inWrap ? WrapOnce(inYaw) : inYaw, m_RotationYawLimit);
	m_YawPitch.m_Pitch = Math::NormalizeAndClampAngleDeg(inWrap ? WrapOnce(inPitch) : inPitch, m_RotationPitchLimit);
}

ControllerLook::RotationYawPitch ControllerLook::ComputeYawPitchBasedOnInput(float inDeltaTime)
{
	Vector2 delta = m_LookSmooth->ComputeSmoothedMousePosition(m_MouseMove, inDeltaTime);
	delta = {ZeroIfNaN(delta.X), ZeroIfNaN(delta.Y)};
	const engine::Camera* camera = CameraProfileManagerBase::PlayerCamera();
	if (camera == nullptr)
	{
		engine::Log::Warning("CameraProfileManager.PlayerCamera is NULL");
		return m_YawPitch;
	}
	const Vector3 position = m_TransformMove.Position();
	bool hasInput = false;
	const AutoAimMode mode = CanCompensate(*camera, m_JoystickMoveRaw, position - m_OldPlayerPosition, hasInput);
	const float yaw = m_YawPitch.m_Yaw + delta.X;
	SetAngle(mode == AutoAimMode::Disabled ? yaw : CompensateYaw(*camera, yaw, hasInput), m_YawPitch.m_Pitch + delta.Y,
	         false);
	m_OldPlayerPosition = position;
	return m_YawPitch;
}

// --- Aim assist ---

ControllerLook::AutoAimMode ControllerLook::CanCompensate(const engine::Camera&, const Vector2& inStick,
                                                          const Vector3& inMovement, bool& outHasInput) const
{
	outHasInput = false;
	const AimPointUpdater* aim = m_PlayerGameData.AimPointUpdater();
	const BasicBrain* enemy = aim != nullptr ? aim->EnemyInCrosshair() : nullptr;
	const MultiplayerDefs::Side side = m_PlayerGameData.MultiplayerSide();
	if (!m_EnableAutoAim || m_PlayerGameData.CurrentWeapon() == WeaponDefs::WeaponID::Kestrel77 || enemy == nullptr ||
	    side == enemy->Side || side == aim->SpecialTargetSide())
	{
		return AutoAimMode::Disabled;
	}
	outHasInput = std::abs(inStick.X) >= STICK_AT_REST || std::abs(inStick.Y) >= STICK_AT_REST;
	const bool isStillValid = engine::Time::Now() < m_ValidCompensationTimeStamp;
	const bool isBegun = outHasInput && (inMovement.SquaredLength() > FAR_MOVE * FAR_MOVE || aim->IsAimingAtEnemy());
	return isStillValid || isBegun ? AutoAimMode::Strong : AutoAimMode::Disabled;
}

// Returns a yaw between the direction of the enemy and what the input alone would give.
float ControllerLook::CompensateYaw(const engine::Camera& inCamera, float inYaw, bool inHasInput)
{
	const engine::SceneObject* enemy =
	    m_PlayerGameData.AimPointUpdater()->EnemyInCrosshair()->Memory().RootTransform.Get();
	if (enemy == nullptr)
	{
		return inYaw;
	}
	if (inHasInput)
	{
		m_ValidCompensationTimeStamp = engine::Time::Now() + COMPENSATION_SECONDS;
	}
	const Vector3 way = enemy->Position() - inCamera.Holder().Position();
	const float goal = Quaternion::LookRotation({way.X, 0.0f, way.Z}).Euler().Y;
	// Equals steps of 1/60 s, in which the input turns the view before the pull. Pulling once a frame would hold the
	// view more strongly at a high frame rate.
	const float steps = std::max(STEPS_PER_SECOND * static_cast<float>(engine::Time::Delta()), 0.01f);
	const float turn = (inYaw - m_YawPitch.m_Yaw) / steps;
	const float error = engine::DeltaAngle(goal, m_YawPitch.m_Yaw);
	const float share = std::clamp((std::abs(error + turn) - m_SnapStart) / (m_SnapEnd - m_SnapStart), MIN_SNAP, 1.0f);
	if (share == 1.0f)
	{
		return inYaw;
	}
	const float left = std::sqrt(share); // of the error, after a step
	const float leftOfFrame = std::pow(left, steps);
	return WrapOnce(ZeroIfNaN(goal + error * leftOfFrame + turn * left * (1.0f - leftOfFrame) / (1.0f - left)));
}

// --- Turning by 180 degrees ---

void ControllerLook::HandleTurnLeft(const ButtonStateInfo& inState)
{
	if (inState.m_Phase == engine::TouchPhase::Began)
	{
		m_PlayerStatus.StartTask(Turn180(-1.0f, ++m_TurnTaskID));
	}
}

void ControllerLook::HandleTurnRight(const ButtonStateInfo& inState)
{
	if (inState.m_Phase == engine::TouchPhase::Began)
	{
		m_PlayerStatus.StartTask(Turn180(1.0f, ++m_TurnTaskID));
	}
}

engine::Task ControllerLook::Turn180(float inDirection, int inId)
{
	m_PlayerGameData.SetIsTurning(true);
	const auto turn = [this](float inYaw) { SetAngle(inYaw, m_YawPitch.m_Pitch, true); };
	engine::Tween tween = engine::Tween::Number(Yaw(), Yaw() + 180.0f * inDirection, TurnTweenDuration, turn)
	                          .SetEase(engine::Ease::QuadInOut)
	                          .SetTarget(*this);
	const auto isAllowed = [] {
		InputManager* input = InputManager::Instance();
		return input != nullptr && input->InputLocking()->m_LookingEnabled.Value();
	};
	while (inId == m_TurnTaskID && tween.IsAlive() && isAllowed())
	{
		co_await engine::NextFrame();
	}
	tween.Stop();
	// Otherwise a newer turn is running.
	if (inId == m_TurnTaskID)
	{
		m_PlayerGameData.SetIsTurning(false);
	}
}

// --- Death ---

void ControllerLook::HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*)
{
	m_PlayerStatus.StartTask(ResetPitch());
}

engine::Task ControllerLook::ResetPitch()
{
	co_await engine::NextFrame();
	while (m_PlayerStatus.IsDeath() && std::abs(m_YawPitch.m_Pitch) > LEVEL_PITCH)
	{
		m_YawPitch.m_Pitch =
		    engine::Lerp(m_YawPitch.m_Pitch, 0.0f, std::min(1.0f, PITCH_RESET_RATE * engine::Time::Delta()));
		co_await engine::NextFrame();
	}
}
