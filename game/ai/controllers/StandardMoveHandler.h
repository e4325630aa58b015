#pragma once

#include "engine/core/Subscriptions.h"
#include "game/ai/controllers/MoveHandlerBase.h"
#include "game/ai/controllers/TeammateSeparation.h"
#include "game/defs/characters/EnemyDefs.h"
#include "game/defs/characters/ReactionDefs.h"

namespace engine
{
template <class Record>
class RecordDescription;
}

class AIAgentPath;

// Moves and turns a body as its brain and its path require, and updates the animator. A body that has been stuck for
// ten seconds is killed, so that it respawns elsewhere.
class StandardMoveHandler : public MoveHandlerBase
{
public:
	// Turning speeds are in units of 200 degrees per second, the others in metres per second.
	struct MoveParameters
	{
		float m_StandingTurningSpeed = 3.0f;
		float m_StandingWalkSpeed = 1.0f;
		float m_StandingRunSpeed = 3.0f;
		float m_ProneTurningSpeed = 0.7f;
		float m_ProneWalkSpeed = 1.0f;
		float m_ProneRunSpeed = 2.0f;
		float m_InjuredTurningSpeed = 1.0f;
		float m_InjuredWalkSpeed = 1.0f;
		float m_InjuredRunSpeed = 3.0f;

		static void Describe(engine::RecordDescription<MoveParameters>& outRecord);
	};

	StandardMoveHandler(HumanAnimator& inAnimator, AIAgentPath& inAIAgentPath,
	                    engine::CharacterController& inCharacterController, HumanMemory& inMemory,
	                    const MoveParameters& inMoveParameters);

	void Update(const engine::Vector3& inVelocity, const engine::Vector3& inDirection) override;
	void Activate() override;
	void Deactivate() override;

	void SetIsInjured(bool inIsInjured);
	// Passes the body's maximum speed to the path agent.
	void SetupMoveSpeed();

	// --- Not called yet ---
	static void TeleportOnPlayer(const HumanMemory& inMemory);
	void TeleportOnStartingPosition();

protected:
	struct Rotation
	{
		engine::Vector3 Direction; // that the body turns to
		float DirectionAddition = 0.0f;
	};

	Rotation UpdateRotation(const engine::Vector3& inPathDirection) const;
	void UpdateMovement(const engine::Vector3& inVelocity, const Rotation& inRotation);

	float m_RotationSpeedMultiplier = 1.0f;
	engine::Subscriptions m_Subscriptions; // while active

private:
	float GetMaximalSpeed() const;
	float GetTurningSpeed() const;
	static float GetDirectionAddition(const engine::Vector3& inFrom, const engine::Vector3& inTo);
	float GetTurnRate();
	void HandleStuck(const engine::Vector3& inRequested, const engine::Vector3& inActual);

	void HandleMoveSpeed(EnemyDefs::ActualHumanMoveSpeed) { SetupMoveSpeed(); }
	void HandleChangingPose(ReactionDefs::AnimatorStateProgress inProgress, EnemyDefs::ActualHumanPosition);

	AIAgentPath& m_AIAgentPath;
	const MoveParameters& m_MoveParameters; // owned by the controller
	float m_SpeedMod;                       // random factor, so that walking speeds differ
	TeammateSeparation m_Separation;
	engine::Vector3 m_LastForward;
	bool m_TransitionInProgress = false; // lying down or standing up
	bool m_IsInjured = false;
	double m_HoldTurningTimeStamp = 0.0;
	double m_StuckTimeStamp = -1.0; // when a stuck body is killed, else -1
};

// Keeps the body in place and only turns it. A jump still moves it forward.
class DontMoveHandler : public StandardMoveHandler
{
public:
	using StandardMoveHandler::StandardMoveHandler;

	void Update(const engine::Vector3& inVelocity, const engine::Vector3& inDirection) override;
	void Activate() override;

protected:
	bool m_BlockRotation = false;
};

// Soldiers turn slowly in place, for example while they lean, and not at all while they kick or strike downwards.
class SoldierDontMovehandler final : public DontMoveHandler
{
public:
	using DontMoveHandler::DontMoveHandler;

	void Activate() override;

private:
	void HandleLeanState(EnemyDefs::LeanPose, ReactionDefs::AnimatorStateProgress inProgress);
	void HandleMeleeState(EnemyDefs::AttackPower inPower, ReactionDefs::AnimatorStateProgress inProgress);
};
