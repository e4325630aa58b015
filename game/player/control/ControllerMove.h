#pragma once

#include "engine/core/Task.h"
#include "game/core/maths/Springs.h"
#include "game/input/actions/InputDefs.h"

namespace engine
{
class AudioSource;
class CharacterController;
class SceneObject;
template <class Record>
class RecordDescription;
} // namespace engine

class PlayerGameData;
class PlayerStatus;
struct HitInfo;

// Walks a player's body: the same steps on the client that steers it and on the server. The client's come from the
// player's controls, the server's from his commands.
class ControllerMove final : public engine::Trackable
{
public:
	using ButtonStateInfo = InputSystem::InputDefs::ButtonStateInfo;

	// Metres a second, unless it says otherwise.
	struct Moving
	{
		float m_WalkSpeed = 6.0f;
		float m_CrouchSpeed = 4.0f;
		float m_RunSpeed = 11.0f;
		float m_Acceleration = 5.0f;           // how much of the missing speed is gained in a second
		float m_JumpForce = 20.0f;             // the speed upward at the start of a jump
		float m_JumpSpeed = 5.0f;              // how much stronger gravity is off the ground
		float m_MinimalChargeToTurnOn = 10.0f; // stamina
		engine::Ref<engine::AudioSource> m_BreathingAudioSource;

		static void Describe(engine::RecordDescription<Moving>& outRecord);
	};

	struct InputState
	{
		engine::Vector2 m_InputVector; // x to the right, y forward
		bool m_IsJumpKeyDown = false;
		bool m_IsJumpKeyUp = true; // it may still make the player jump
		bool m_IsCrouchKeyDown = false;
	};

	struct ExecuteState
	{
		engine::Vector3 m_Position; // after the last step
		bool m_IsGrounded = false;
	};

	// The parameters may change later on.
	ControllerMove(PlayerGameData& inData, const Moving& inParameters, engine::SceneObject& inBody,
	               engine::CharacterController& inController, PlayerStatus& inStatus);

	// Follow the controls, or no longer.
	void Enable();
	void Disable();

	void Update(float inDeltaTime);
	// The extra velocity is in metres a second.
	void UpdateInternal(float inDeltaTime, const engine::Vector2& inInput, const engine::Vector3& inExtraVelocity);
	// A tired player does not begin to sprint.
	void ToggleSprint(bool inTurnOn);
	void ForceStop();

	// Metres a second that the legs make at most now.
	float GetMoveSpeed() const;
	bool IsSprintActive() const { return m_IsSprintActive; }
	// With the next step.
	bool IsAboutToJump() const
	{
		return m_InputState.m_IsJumpKeyDown && m_InputState.m_IsJumpKeyUp && m_ExecuteState.m_IsGrounded;
	}
	const ExecuteState& State() const { return m_ExecuteState; }
	// Whether something stood in the way of the last step.
	bool WasBlocked() const { return m_WasBlocked; }

	InputState m_InputState;

private:
	void ApplyGravity(float inDeltaTime);
	void ForceMove(const engine::Vector3& inVelocity, float inDeltaTime);
	void HandleSprint();
	bool CanSprint() const;
	void SetRunSensitivity(float inSetting);

	void HandleMoveAxes(const InputSystem::InputDefs::DoubleAxisInfo& inAxes);
	void HandleSprintButton(const ButtonStateInfo& inState);
	void HandleCrouchButton(const ButtonStateInfo& inState);
	void HandleJumpButton(const ButtonStateInfo& inState);
	void HandleFireButton(const ButtonStateInfo& inState);
	void HandleAimButton(const ButtonStateInfo& inState);
	void HandleMovingEnabled(bool inIsEnabled);
	void HandleForce(float inForce, const HitInfo* inHit, bool inIsTransferred);

	engine::Task SetKeyUp();
	engine::Task EnableController(bool inIsEnabled);
	engine::Task ApplyImpulse(float inForce, engine::Vector3 inDirection);

	void StartBreathingSound(bool inIsActive);
	engine::Task FadeInSound(int inId);
	engine::Task FadeOutSound(int inId);
	engine::Task FadeBreathing(int inId, float inTarget);

	PlayerGameData& m_PlayerGameData;
	const Moving& m_MovingParameters;
	engine::SceneObject& m_Transform;
	engine::CharacterController& m_Controller;
	PlayerStatus& m_PlayerStatus; // the tasks run on it, and end with it

	ExecuteState m_ExecuteState;
	Springs::Lerp::VectorSpring m_MovementVelocity;
	engine::Vector3 m_MoveDirectionSum; // of gravity and jumps
	engine::Vector3 m_GatheredVelocity; // for the next step alone
	bool m_IsMovingEnabled = true;
	bool m_WasBlocked = false;
	bool m_IsSprintActive = false; // wanted
	bool m_ActualSprinting = false;
	float m_SpeedMultiplier = 1.0f;
	float m_CrouchSpeedMultiplier = 0.6f;
	float m_SprintMultiplier = 1.0f;
	float m_RunSensitivity = 0.0f; // a gamepad's stick pushed further than that sprints
	// Nobody sprints while he fires or aims, nor shortly afterwards.
	double m_SuppressSprintFireTimeStamp = 0.0;
	double m_SuppressSprintAimTimeStamp = 0.0;
	int m_SprintSoundFadeTaskID = 0;
};
