#pragma once

#include "engine/core/Subscriptions.h"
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

// Moves a player's body. For client-side prediction, the player's client and the server run the same steps: the client
// with the player's input, the server with the commands.
class ControllerMove final : public engine::Trackable
{
public:
	using ButtonStateInfo = InputSystem::InputDefs::ButtonStateInfo;

	// Movement settings, in metres per second unless a comment says otherwise.
	struct Moving
	{
		float m_WalkSpeed = 6.0f;
		float m_CrouchSpeed = 4.0f;
		float m_RunSpeed = 11.0f;
		float m_Acceleration = 5.0f;           // rate per second of the exponential approach
		float m_JumpForce = 20.0f;             // upward speed at the start of a jump
		float m_JumpSpeed = 5.0f;              // gravity factor while off the ground
		float m_MinimalChargeToTurnOn = 10.0f; // stamina needed to begin a sprint
		engine::Ref<engine::AudioSource> m_BreathingAudioSource;

		static void Describe(engine::RecordDescription<Moving>& outRecord);
	};

	struct InputState
	{
		engine::Vector2 m_InputVector; // x to the right, y forward
		bool m_IsJumpKeyDown = false;
		bool m_IsJumpKeyUp = true; // the key may still trigger a jump
		bool m_IsCrouchKeyDown = false;
	};

	struct ExecuteState
	{
		engine::Vector3 m_Position; // after the last step
		bool m_IsGrounded = false;
	};

	// Keeps a reference to inParameters, which may change later.
	ControllerMove(PlayerGameData& inData, const Moving& inParameters, engine::SceneObject& inBody,
	               engine::CharacterController& inController, PlayerStatus& inStatus);

	// Start and stop following the input.
	void Enable();
	void Disable();

	void Update(float inDeltaTime);
	// inExtraVelocity is in metres per second.
	void UpdateInternal(float inDeltaTime, const engine::Vector2& inInput, const engine::Vector3& inExtraVelocity);
	// Doesn't begin a sprint if the stamina is too low.
	void ToggleSprint(bool inTurnOn);
	void ForceStop();

	// The player's maximum speed in their current state, in metres per second.
	float GetMoveSpeed() const;
	// Whether the next step begins a jump.
	bool IsAboutToJump() const
	{
		return m_InputState.m_IsJumpKeyDown && m_InputState.m_IsJumpKeyUp && m_ExecuteState.m_IsGrounded;
	}
	const ExecuteState& State() const { return m_ExecuteState; }
	// Whether an obstacle blocked the last step.
	bool WasBlocked() const { return m_WasBlocked; }

	InputState m_InputState;

	// --- Not called yet ---
	bool IsSprintActive() const { return m_IsSprintActive; }

private:
	engine::Vector3 ApplyGravity(float inDeltaTime);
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
	PlayerStatus& m_PlayerStatus;          // runs the tasks, which end with it
	engine::Subscriptions m_Subscriptions; // while enabled

	ExecuteState m_ExecuteState;
	Springs::Lerp::VectorSpring m_MovementVelocity;
	engine::Vector3 m_MoveDirectionSum; // velocity from gravity and jumps
	engine::Vector3 m_GatheredVelocity; // for the next step only
	bool m_IsMovingEnabled = true;
	bool m_WasBlocked = false;
	bool m_IsSprintActive = false; // requested by the player
	bool m_ActualSprinting = false;
	float m_SpeedMultiplier = 1.0f;
	float m_CrouchSpeedMultiplier = 0.6f;
	float m_SprintMultiplier = 1.0f;
	float m_RunSensitivity = 0.0f; // forward stick deflection beyond which gamepads sprint
	// Players can't sprint while they fire or aim, nor shortly afterwards.
	double m_SuppressSprintFireTimeStamp = 0.0;
	double m_SuppressSprintAimTimeStamp = 0.0;
	int m_SprintSoundFadeTaskID = 0;
};
