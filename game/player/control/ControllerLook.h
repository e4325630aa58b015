#pragma once

#include "engine/core/Subscriptions.h"
#include "engine/core/Task.h"
#include "engine/maths/Vector.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/core/maths/StiffnessSprings.h"
#include "game/core/messages/SmartValue.h"
#include "game/input/actions/InputDefs.h"

#include <memory>

namespace engine
{
class Camera;
template <class Record>
class RecordDescription;
} // namespace engine

class DeathCam;
class LookSmooth;
class PlayerGameData;
class PlayerStatus;

// A player's view angles in degrees: yaw turns the body, pitch the head. Computes them from the input, with aim assist,
// quick turns by 180 degrees, and recoil.
class ControllerLook final : public engine::Trackable
{
public:
	static constexpr float SENSITIVITY_MULTIPLIER = 240.0f;
	static constexpr float TurnTweenDuration = 0.4f;

	struct RotationYawPitch
	{
		float m_Yaw = 0.0f;
		float m_Pitch = 0.0f; // positive is up
	};

	// Strength of the aim assist.
	enum class AutoAimMode
	{
		Disabled = 0,
		Weak = 1,
		Strong = 2
	};

	struct Looking
	{
		float m_MouseAcceleration = 2.0f;
		int m_SmoothSteps = 5;
		float m_SmoothWeight = 1.0f;

		static void Describe(engine::RecordDescription<Looking>& outRecord);
	};

	ControllerLook(PlayerGameData& inData, const Looking& inParameters, engine::SceneObject& inBody,
	               engine::SceneObject& inLook, PlayerStatus& inStatus);
	~ControllerLook() override;

	// Start and stop following the input.
	void Enable();
	void Disable();

	void Update(float inDeltaTime);
	void FixedUpdate(float inDeltaTime) { m_CameraKickSpring->FixedUpdate(inDeltaTime); }
	void ApplyYawPitchToTransforms(float inYaw, float inPitch);
	// Clamps the angles to their limits; the next update applies them. With inWrap, both are wrapped to -180..180
	// first.
	void SetAngle(float inYaw, float inPitch, bool inWrap);

	float Yaw() const { return m_YawPitch.m_Yaw; }
	float Pitch() const { return m_YawPitch.m_Pitch; }
	void SetTransformLook(engine::SceneObject& inLook) { m_TransformLook = inLook; }

	// --- Recoil ---
	void KickCamera(float inYaw, float inPitch) { SetAngle(Yaw() + inYaw, Pitch() + inPitch, false); }
	void AddVelocityKick(const engine::Vector3& inVelocity) { m_CameraKickSpring->AddVelocity(inVelocity); }
	void SetupCameraKickSpring(float inStiffness, float inDamping);

	// --- Not called yet ---
	// Minimum and maximum; zero means no limit.
	const engine::Vector2& PitchLimit() const { return m_RotationPitchLimit; }
	void SetPitchLimit(const engine::Vector2& inLimit) { m_RotationPitchLimit = inLimit; }
	const engine::Vector2& YawLimit() const { return m_RotationYawLimit; }
	void SetYawLimit(const engine::Vector2& inLimit) { m_RotationYawLimit = inLimit; }
	bool EnablePitch() const { return m_EnablePitch; }
	void SetEnablePitch(bool inIsEnabled) { m_EnablePitch = inIsEnabled; }
	engine::SceneObject* TransformLook() const { return m_TransformLook.Get(); }

private:
	using ButtonStateInfo = InputSystem::InputDefs::ButtonStateInfo;
	using FloatObserver = SmartData::Observed::SmartObserver<float>;
	using BoolObserver = SmartData::Observed::SmartObserver<bool>;

	RotationYawPitch ComputeYawPitchBasedOnInput(float inDeltaTime);
	AutoAimMode CanCompensate(const engine::Camera& inCamera, const engine::Vector2& inStick,
	                          const engine::Vector3& inMovement, bool& outHasInput) const;
	float CompensateYaw(const engine::Camera& inCamera, float inYaw, bool inHasInput);

	void UpdateAimSensitivity(bool inHasGamepad);
	void UpdateAimAssistSensitivity(bool inHasGamepad);
	void HandleGamepadConnected(bool inIsConnected);
	void MakeLookSmooth(int inSmoothSteps);
	void MakeObservers();

	void HandleLookAxes(const InputSystem::InputDefs::DoubleAxisInfo& inAxes);
	void HandleTurnLeft(const ButtonStateInfo& inState);
	void HandleTurnRight(const ButtonStateInfo& inState);
	engine::Task Turn180(float inDirection, int inId);
	void HandleDestruction(float inRemainingHP, DestructionDefs::DamageType inType, const HitInfo* inHit);
	engine::Task ResetPitch();

	PlayerGameData& m_PlayerGameData;
	const Looking& m_LookingParameters;
	PlayerStatus& m_PlayerStatus;          // runs the tasks, which end with it
	engine::Subscriptions m_Subscriptions; // while enabled
	engine::SceneObject& m_TransformMove;
	engine::Ref<engine::SceneObject> m_TransformLook;
	std::unique_ptr<Springs::StiffnessAndDumping::AdvancedTransformSpring> m_CameraKickSpring;

	bool m_EnableAutoAim;
	SmartData::Observed::SmartValue<float>* m_Sensitivity = nullptr; // the setting in use
	float m_SnapStart = 1.0f;                                        // aim assist pulls fully within these degrees
	float m_SnapEnd = 10.0f;                                         // no pull beyond these degrees off the enemy
	std::unique_ptr<LookSmooth> m_LookSmooth;
	std::unique_ptr<FloatObserver> m_SensitivityObserver;
	std::unique_ptr<BoolObserver> m_InvertObserver;
	std::unique_ptr<FloatObserver> m_AccelerationObserver;
	std::unique_ptr<FloatObserver> m_SmoothingObserver;

	engine::Vector2 m_RotationYawLimit;
	engine::Vector2 m_RotationPitchLimit{-80.0f, 80.0f};
	bool m_EnablePitch = true;

	RotationYawPitch m_YawPitch;
	std::unique_ptr<DeathCam> m_DeathCam;
	engine::Vector2 m_MouseMove;
	engine::Vector2 m_JoystickMoveRaw;
	engine::Vector3 m_OldPlayerPosition;
	double m_ValidCompensationTimeStamp = 0.0;
	int m_TurnTaskID = 0;
};
