#include "game/ai/controllers/StandardMoveHandler.h"

#include "engine/core/Fields.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/HumanMemory.h"
#include "game/ai/memory/HumanResources.h"
#include "game/ai/paths/AIAgentPath.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/characters/moves/SoldierAnimator.h"
#include "game/characters/records/HumanGameData.h"
#include "game/player/control/PlayerController.h"

#include <algorithm>
#include <cmath>

namespace
{

using engine::Vector3;
using Progress = ReactionDefs::AnimatorStateProgress;

// Metres per second, on either horizontal axis.
constexpr float MINIMAL_REQUESTED_VELOCITY_TO_HANDLE_STUCK = 0.3f;
constexpr float MINIMAL_ACTUAL_VELOCITY_TO_HANDLE_STUCK = 0.1f;
constexpr double RESOLVE_STUCK_AFTER = 10.0;

constexpr float DEGREES_PER_SECOND = 200.0f;
constexpr float REALLY_SLOW_SPEED = 2.0f;
constexpr float REDUCED_SHARE = 0.6f;
constexpr float DEAD_ZONE = 0.07f;

Vector3 Flatten(const Vector3& inVector)
{
	return {inVector.X, 0.0f, inVector.Z};
}

} // namespace

MoveHandlerBase::MoveHandlerBase(HumanAnimator& inAnimator, engine::CharacterController& inCharacterController,
                                 HumanMemory& inMemory)
    : m_Animator(inAnimator), m_CharacterController(inCharacterController), m_Memory(inMemory),
      m_Transform(inCharacterController.Holder())
{
}

void MoveHandlerBase::RotateTowards(const Vector3& inDirection, float inTurningSpeed) const
{
	const Vector3 direction = Flatten(inDirection);
	if (!(direction == Vector3::Zero()))
	{
		m_Transform.SetRotation(engine::RotateTowards(m_Transform.Rotation(),
		                                              engine::Quaternion::LookRotation(direction),
		                                              inTurningSpeed * DEGREES_PER_SECOND * engine::Time::Delta()));
	}
}

void StandardMoveHandler::MoveParameters::Describe(engine::RecordDescription<MoveParameters>& outRecord)
{
	outRecord.Field("m_StandingTurningSpeed", &MoveParameters::m_StandingTurningSpeed);
	outRecord.Field("m_StandingWalkSpeed", &MoveParameters::m_StandingWalkSpeed);
	outRecord.Field("m_StandingRunSpeed", &MoveParameters::m_StandingRunSpeed);
	outRecord.Field("m_ProneTurningSpeed", &MoveParameters::m_ProneTurningSpeed);
	outRecord.Field("m_ProneWalkSpeed", &MoveParameters::m_ProneWalkSpeed);
	outRecord.Field("m_ProneRunSpeed", &MoveParameters::m_ProneRunSpeed);
	outRecord.Field("m_InjuredTurningSpeed", &MoveParameters::m_InjuredTurningSpeed);
	outRecord.Field("m_InjuredWalkSpeed", &MoveParameters::m_InjuredWalkSpeed);
	outRecord.Field("m_InjuredRunSpeed", &MoveParameters::m_InjuredRunSpeed);
}

StandardMoveHandler::StandardMoveHandler(HumanAnimator& inAnimator, AIAgentPath& inAIAgentPath,
                                         engine::CharacterController& inCharacterController, HumanMemory& inMemory,
                                         const MoveParameters& inMoveParameters)
    : MoveHandlerBase(inAnimator, inCharacterController, inMemory), m_AIAgentPath(inAIAgentPath),
      m_MoveParameters(inMoveParameters), m_SpeedMod(engine::Random::Range(0.9f, 1.1f)),
      m_Separation(inMemory, inAIAgentPath)
{
}

void StandardMoveHandler::Activate()
{
	m_StuckTimeStamp = -1.0;
	m_TransitionInProgress = false;
	m_LastForward = m_Transform.Forward();
	SetupMoveSpeed();
	m_Subscriptions.Add(m_Memory.HumanResources->MoveSpeed.OnValueChanged, this, &StandardMoveHandler::HandleMoveSpeed);
	m_Subscriptions.Add(m_Animator.PartMovement()->OnChangingPose, this, &StandardMoveHandler::HandleChangingPose);
}

void StandardMoveHandler::Deactivate()
{
	m_Subscriptions.End();
}

void StandardMoveHandler::HandleChangingPose(Progress inProgress, EnemyDefs::ActualHumanPosition)
{
	if (inProgress == Progress::Began || inProgress == Progress::Ended)
	{
		m_TransitionInProgress = inProgress == Progress::Began;
	}
}

void StandardMoveHandler::SetIsInjured(bool inIsInjured)
{
	m_IsInjured = inIsInjured;
	SetupMoveSpeed();
}

void StandardMoveHandler::SetupMoveSpeed()
{
	m_AIAgentPath.SetMaxSpeed(GetMaximalSpeed() * m_SpeedMod);
}

float StandardMoveHandler::GetMaximalSpeed() const
{
	const HumanGameData* const data = m_CharacterController.GetComponentInParents<HumanGameData>();
	if (data != nullptr && data->IsMovementReduced())
	{
		return m_MoveParameters.m_InjuredWalkSpeed * REDUCED_SHARE;
	}
	using enum EnemyDefs::ActualHumanMoveSpeed;
	const auto pose = m_Memory.HumanResources->ActualPose.GetValue();
	const bool isStanding = pose == EnemyDefs::ActualHumanPosition::Standing;
	switch (m_Memory.HumanResources->MoveSpeed.GetValue())
	{
	case Slow:
		return isStanding ? m_MoveParameters.m_StandingWalkSpeed : m_MoveParameters.m_ProneWalkSpeed;
	case ReallySlow:
		return REALLY_SLOW_SPEED;
	case Fast:
		break;
	}
	// Characters neither start at a run nor run backwards.
	if (engine::Dot(m_CharacterController.Velocity().Normalized(), m_Transform.Forward()) < 0.5f)
	{
		return m_MoveParameters.m_StandingWalkSpeed;
	}
	return isStanding || pose == EnemyDefs::ActualHumanPosition::MovingToStand ? m_MoveParameters.m_StandingRunSpeed
	                                                                           : m_MoveParameters.m_ProneRunSpeed;
}

float StandardMoveHandler::GetTurningSpeed() const
{
	const HumanResources& resources = *m_Memory.HumanResources;
	const float factor = resources.MoveSpeed.GetValue() == EnemyDefs::ActualHumanMoveSpeed::Fast ? 2.0f : 1.0f;
	if (m_IsInjured)
	{
		return factor * m_MoveParameters.m_InjuredTurningSpeed;
	}
	const bool isStanding = resources.ActualPose.GetValue() == EnemyDefs::ActualHumanPosition::Standing;
	return factor * m_RotationSpeedMultiplier *
	       (isStanding ? m_MoveParameters.m_StandingTurningSpeed : m_MoveParameters.m_ProneTurningSpeed);
}

void StandardMoveHandler::Update(const Vector3& inVelocity, const Vector3& inDirection)
{
	const Vector3 velocity = m_Separation.Adjust(inVelocity);
	UpdateMovement(velocity, UpdateRotation(m_Separation.IsAside() ? Vector3::Zero() : inDirection));
}

// Turns to the look direction of a script, otherwise to the look target, the requested look direction or along the
// path.
StandardMoveHandler::Rotation StandardMoveHandler::UpdateRotation(const Vector3& inPathDirection) const
{
	const auto& script = m_Memory.Script;
	const bool isScripted = script.ScriptOverride && !(script.LookDirection == Vector3::Zero());
	const engine::SceneObject* const lookAt = m_Memory.HumanResources->LookTransform.GetValue().Get();
	Vector3 look = m_Memory.HumanResources->LookDirection.GetValue();
	if (isScripted)
	{
		look = script.LookDirection;
	}
	else if (lookAt != nullptr)
	{
		look = (lookAt->Position() - m_Transform.Position()).Normalized();
	}
	const bool followsPath = look == Vector3::Zero();
	look = followsPath ? inPathDirection : look;
	if (look == Vector3::Zero())
	{
		return {};
	}
	m_AIAgentPath.SetLimitSpeedByDirection(followsPath || isScripted);
	RotateTowards(look, GetTurningSpeed());
	return {look, GetDirectionAddition(m_Transform.Forward(), look)};
}

float StandardMoveHandler::GetDirectionAddition(const Vector3& inFrom, const Vector3& inTo)
{
	const float size = 1.0f - engine::Dot(inFrom, inTo);
	if (std::abs(size) < DEAD_ZONE)
	{
		return 0.0f;
	}
	return engine::Cross(inFrom, inTo).Y >= 0.0f ? size : -size;
}

void StandardMoveHandler::UpdateMovement(const Vector3& inVelocity, const Rotation& inRotation)
{
	const bool isHeld = m_TransitionInProgress ||
	                    m_Memory.HumanResources->IsCrouching.GetValue() == EnemyDefs::ActualCrouch::MovingToStand;
	if (m_CharacterController.IsEnabled())
	{
		m_CharacterController.SimpleMove(isHeld ? Vector3::Zero() : inVelocity);
	}
	float speed = 0.0f;
	float side = 0.0f;
	if (!(inVelocity == Vector3::Zero()))
	{
		const Vector3 velocity = m_CharacterController.Velocity();
		HandleStuck(inVelocity, velocity);
		speed = engine::Dot(m_Transform.Forward(), Flatten(velocity));
		side = engine::Dot(m_Transform.Right(), Flatten(velocity));
	}
	const Vector3& direction = inRotation.Direction;
	const bool isTurning = m_Animator.MovementData().m_CanTurn && std::abs(speed) < 0.3f &&
	                       !(direction == Vector3::Zero()) && engine::Dot(m_Transform.Forward(), direction) < 0.95f;
	PartMovement& animation = *m_Animator.PartMovement();
	if (isTurning)
	{
		animation.SetDirection(GetTurnRate());
		m_HoldTurningTimeStamp = engine::Time::Now() + 0.1;
	}
	else
	{
		animation.SetDirection(side + inRotation.DirectionAddition);
	}
	animation.SetIsTurning(isTurning || engine::Time::Now() < m_HoldTurningTimeStamp);
	animation.SetSpeed(speed);
}

// Radians per second, positive to the left.
float StandardMoveHandler::GetTurnRate()
{
	const Vector3 forward = m_Transform.Forward();
	const float angle = engine::Angle(forward, m_LastForward) * engine::DEGREES_TO_RADIANS;
	float rate = engine::Cross(forward, m_LastForward).Y > 0.0f ? angle : -angle;
	if (engine::Time::Delta() > 0.0f)
	{
		rate /= std::max(engine::Time::Delta(), 0.001f);
	}
	m_LastForward = forward;
	return std::abs(rate) <= 0.1f ? 0.0f : rate;
}

void StandardMoveHandler::HandleStuck(const Vector3& inRequested, const Vector3& inActual)
{
	const bool wantsToMove = std::abs(inRequested.X) >= MINIMAL_REQUESTED_VELOCITY_TO_HANDLE_STUCK ||
	                         std::abs(inRequested.Z) >= MINIMAL_REQUESTED_VELOCITY_TO_HANDLE_STUCK;
	const bool moves = std::abs(inActual.X) > MINIMAL_ACTUAL_VELOCITY_TO_HANDLE_STUCK ||
	                   std::abs(inActual.Z) > MINIMAL_ACTUAL_VELOCITY_TO_HANDLE_STUCK;
	if (!wantsToMove || moves)
	{
		m_StuckTimeStamp = -1.0;
		return;
	}
	if (m_StuckTimeStamp < 0.0)
	{
		m_StuckTimeStamp = engine::Time::Now() + RESOLVE_STUCK_AFTER;
	}
	if (engine::Time::Now() > m_StuckTimeStamp)
	{
		m_StuckTimeStamp = -1.0;
		if (ObjectStatus* status = m_Memory.ObjectStatus.Get())
		{
			status->ForceDeath(-1.0f, DestructionDefs::DamageType::Script, nullptr);
		}
	}
}

void StandardMoveHandler::TeleportOnStartingPosition()
{
	m_Transform.SetPosition(m_Memory.Script.StartingPosition + Vector3::Up() * 0.1f);
	m_AIAgentPath.SearchAgain();
}

void StandardMoveHandler::TeleportOnPlayer(const HumanMemory& inMemory)
{
	const PlayerController* const player = engine::FindComponent<PlayerController>();
	if (player != nullptr && inMemory.RootTransform)
	{
		inMemory.RootTransform->SetPosition(player->Holder().Position() + Vector3::Up() * 0.5f);
	}
}

void DontMoveHandler::Activate()
{
	StandardMoveHandler::Activate();
	m_BlockRotation = false;
}

void DontMoveHandler::Update(const Vector3&, const Vector3& inDirection)
{
	const Vector3 direction = m_BlockRotation ? inDirection : UpdateRotation(inDirection).Direction;
	UpdateMovement(Vector3::Zero(), {direction, 0.0f});
	const PartJump* const jump = m_Memory.Status.CanJumpStandart ? m_Animator.PartJump() : nullptr;
	if (jump != nullptr && jump->JumpingSpeed() > 0.1f)
	{
		m_CharacterController.SimpleMove(m_Transform.Forward() * jump->JumpingSpeed());
	}
}

void SoldierDontMovehandler::Activate()
{
	DontMoveHandler::Activate();
	m_Subscriptions.Add(static_cast<SoldierAnimator&>(m_Animator).PartMovement()->OnLeanStateChanged, this,
	                    &SoldierDontMovehandler::HandleLeanState);
	m_Subscriptions.Add(m_Animator.PartAttackMelee()->OnAttackStateChanged, this,
	                    &SoldierDontMovehandler::HandleMeleeState);
	m_RotationSpeedMultiplier = 0.1f;
}

void SoldierDontMovehandler::HandleLeanState(EnemyDefs::LeanPose, Progress inProgress)
{
	m_RotationSpeedMultiplier = inProgress == Progress::Began ? 0.1f : 1.0f;
}

void SoldierDontMovehandler::HandleMeleeState(EnemyDefs::AttackPower inPower, Progress inProgress)
{
	m_BlockRotation = inProgress == Progress::Began && (inPower == EnemyDefs::AttackPower::SoldierKick ||
	                                                    inPower == EnemyDefs::AttackPower::SoldierDown);
}
