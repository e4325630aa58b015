/*
 * Turns requested speeds into smoothed animator parameters, and animator states into events for
 * locomotion, pose and ragdoll. SetSpeed and SetDirection only set the targets of two springs;
 * OnPartUpdate advances the springs, and their change events write the values to the animator. The
 * moving and running flags follow the spring values, not the requests, so they lag behind a
 * request. OnPartCreated must run before SetIsTurning can have an effect, and OnPartEnabled before
 * spring changes reach the animator.
 */
#include "game/characters/moves/PartMovement.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/defs/characters/EnemyAnimationDefs.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

using EnemyDefs::ActualHumanMoveSpeed;
using EnemyDefs::ActualHumanPosition;
using ReactionDefs::AnimatorStateProgress;
namespace ParametersID = EnemyDefs::ParametersID;
namespace StatesID = EnemyDefs::StatesID;

namespace
{

constexpr float CREEPING_SPEED = 0.4f;
constexpr float STANDING_SPEED = 0.05f; // animation speed below which the character stands
constexpr float SPRING_EVENT_THRESHOLD = 0.01f;
// Keeps the run flag up for a moment after the last fast update, so a speed wavering around
// WALK_TO_RUN_SPEED does not make it flicker.
constexpr double RUN_HOLD_SECONDS = 0.3;
constexpr double RUN_BLOCK_SECONDS = 0.5;

} // namespace

void PartMovement::Movement::Describe(engine::RecordDescription<Movement>& outRecord)
{
	outRecord.Field("m_HasLocomotion", &Movement::m_HasLocomotion);
	outRecord.Field("m_HasLocomotionInjury", &Movement::m_HasLocomotionInjury);
	outRecord.Field("m_CanStand", &Movement::m_CanStand);
	outRecord.Field("m_CanTurn", &Movement::m_CanTurn);
	outRecord.Field("m_CanCrouch", &Movement::m_CanCrouch);
	outRecord.Field("m_CanLieProne", &Movement::m_CanLieProne);
	outRecord.Field("m_CanRagdoll", &Movement::m_CanRagdoll);
	outRecord.Field("m_SpeedSpringAccelerationWalk", &Movement::m_SpeedSpringAccelerationWalk);
	outRecord.Field("m_SpeedSpringAccelerationRun", &Movement::m_SpeedSpringAccelerationRun);
	outRecord.Field("m_DirectionSpringAccelerationWalk", &Movement::m_DirectionSpringAccelerationWalk);
	outRecord.Field("m_DirectionSpringAccelerationRun", &Movement::m_DirectionSpringAccelerationRun);
	outRecord.Field("m_AnimationSpeedMultiplier", &Movement::m_AnimationSpeedMultiplier);
	outRecord.Field("m_CanSetRelativeHP", &Movement::m_CanSetRelativeHP);
}

// The springs start with the accelerations of a default Movement; OnPartEnabled replaces them with
// the walk values of inMovement. The part keeps a reference to inMovement, which must therefore
// outlive it.
PartMovement::PartMovement(const Movement& inMovement, HumanAnimator& inHumanAnimator)
    : PartBase(inHumanAnimator), m_Movement(inMovement),
      m_SpeedSpring(Movement().m_SpeedSpringAccelerationWalk, 0.0f, 0.0f, SPRING_EVENT_THRESHOLD),
      m_DirectionSpring(Movement().m_DirectionSpringAccelerationWalk, 0.0f, 0.0f, SPRING_EVENT_THRESHOLD)
{
}

float PartMovement::ClampValue(float inValue, float inLowLimit)
{
	// Cuts out small values instead of raising them to the limit, and keeps the sign of the rest.
	// With a limit of 0.4, 0.3 becomes 0, while 0.4 and -0.5 stay as they are.
	return std::abs(inValue) < inLowLimit ? 0.0f : inValue;
}

void PartMovement::SetSpeed(float inValue)
{
	// The multiplier applies before the cut-off: a speed of 0.3 with a multiplier of 2 gives 0.6
	// and passes, but with a multiplier of 1 it becomes 0.
	m_SpeedSpring.m_TargetValue = ClampValue(inValue * m_Movement.m_AnimationSpeedMultiplier, CREEPING_SPEED);
}

void PartMovement::SetDirection(float inValue)
{
	m_DirectionSpring.m_TargetValue = ClampValue(inValue * m_Movement.m_AnimationSpeedMultiplier, CREEPING_SPEED);
}

void PartMovement::SetIsTurning(bool inValue)
{
	// Needs both the ability from the template and a matching animator parameter, which
	// OnPartCreated looks up.
	if (m_Movement.m_CanTurn && m_HasTurning)
	{
		SetParameter(ParametersID::ID_TURNING, inValue);
	}
}

void PartMovement::SetIsMoving(bool inValue)
{
	// OnPartUpdate compares this with the spring values, so a value set from outside lasts only
	// until the next update that disagrees.
	m_IsMoving = inValue;
	SetParameter(ParametersID::ID_LOCOMOTION, inValue);
}

void PartMovement::SetIsCrouching(bool inValue)
{
	if (m_Movement.m_CanCrouch)
	{
		m_IsCrouching = inValue;
		SetParameter(ParametersID::ID_CROUCH, inValue);
	}
}

void PartMovement::SetPose(ActualHumanPosition inValue)
{
	if (m_Movement.m_CanLieProne)
	{
		m_Pose = inValue;
		// The parameter is already true while the human is moving to the ground; every other pose,
		// including MovingToStand, clears it.
		SetParameter(ParametersID::ID_PRONE,
		             inValue == ActualHumanPosition::LieProne || inValue == ActualHumanPosition::MovingToProne);
	}
}

void PartMovement::SetHumanMoveSpeed(ActualHumanMoveSpeed inValue)
{
	// Changes how quickly the springs approach their targets, not the targets themselves. Both
	// slow speeds share the walk values, and a value outside the enumeration throws.
	switch (inValue)
	{
	case ActualHumanMoveSpeed::Slow:
	case ActualHumanMoveSpeed::ReallySlow:
		m_SpeedSpring.SetAcceleration(m_Movement.m_SpeedSpringAccelerationWalk);
		m_DirectionSpring.SetAcceleration(m_Movement.m_DirectionSpringAccelerationWalk);
		return;
	case ActualHumanMoveSpeed::Fast:
		m_SpeedSpring.SetAcceleration(m_Movement.m_SpeedSpringAccelerationRun);
		m_DirectionSpring.SetAcceleration(m_Movement.m_DirectionSpringAccelerationRun);
		return;
	}
	throw std::out_of_range("inValue");
}

void PartMovement::ForceWalk()
{
	m_BlockRunTimestamp = engine::Time::Now() + RUN_BLOCK_SECONDS;
}

void PartMovement::FirePoseEvent(AnimatorStateProgress inProgress, ActualHumanPosition inPose)
{
	// Any progress other than Began reports the final pose. Only LieProne and Standing are
	// accepted as targets; the moving poses are derived here and throw if passed in. m_Pose is not
	// changed, that is left to SetPose.
	const bool isBeginning = inProgress == AnimatorStateProgress::Began;
	switch (inPose)
	{
	case ActualHumanPosition::LieProne:
		OnChangingPose(inProgress, isBeginning ? ActualHumanPosition::MovingToProne : ActualHumanPosition::LieProne);
		return;
	case ActualHumanPosition::Standing:
		OnChangingPose(inProgress, isBeginning ? ActualHumanPosition::MovingToStand : ActualHumanPosition::Standing);
		return;
	default:
		throw std::out_of_range("inActualHumanPosition");
	}
}

void PartMovement::FireStartRagdollEvent(AnimatorStateProgress inProgress)
{
	// Together with FireEndRagdollEvent this makes one span out of several states: Began when the
	// ragdoll state is entered, Ended when a state that leads out of it finishes.
	if (inProgress == AnimatorStateProgress::Began)
	{
		OnRagdollStateChanged(inProgress);
	}
}

void PartMovement::FireEndRagdollEvent(AnimatorStateProgress inProgress)
{
	if (inProgress == AnimatorStateProgress::Ended)
	{
		OnRagdollStateChanged(inProgress);
	}
	// Runs for every progress, so MovingToStand is reported as soon as getting up begins. At the
	// end, listeners hear that the ragdoll is over before they hear Standing.
	FirePoseEvent(inProgress, ActualHumanPosition::Standing);
}

void PartMovement::OnPartCreated(engine::Animator& inAnimator)
{
	PartBase::OnPartCreated(inAnimator);
	const std::vector<engine::AnimatorParameter>& parameters = inAnimator.Parameters();
	const auto turning = std::find_if(parameters.begin(), parameters.end(), [](const auto& inParameter) {
		return inParameter.Hash == ParametersID::ID_TURNING;
	});
	// A parameter of another type counts as missing, because SetIsTurning writes a bool.
	m_HasTurning = turning != parameters.end() && turning->Type == engine::AnimatorParameter::Kind::Bool;
}

void PartMovement::OnPartEnabled()
{
	SetIsMoving(false);
	// Subscribed before the resets, so that any change they report reaches the animator.
	m_Subscriptions.Add(m_SpeedSpring.OnValueChanged, this, &PartMovement::HandleSpeedChanged);
	m_Subscriptions.Add(m_DirectionSpring.OnValueChanged, this, &PartMovement::HandleDirectionChanged);
	m_SpeedSpring.Reset();
	m_DirectionSpring.Reset();
	SetHumanMoveSpeed(ActualHumanMoveSpeed::Slow);
	SetIsTurning(false);
	SetIsCrouching(false);
}

void PartMovement::OnPartDisabled()
{
	// Drops both spring subscriptions; otherwise enabling the part again would add them a second
	// time.
	m_Subscriptions.End();
}

void PartMovement::OnPartUpdate()
{
	const bool isMoving = std::abs(m_SpeedSpring.m_ActualValue) > STANDING_SPEED ||
	                      std::abs(m_DirectionSpring.m_ActualValue) > STANDING_SPEED;
	// Writes the parameter only when the state changes, not on each update.
	if (isMoving != m_IsMoving)
	{
		SetIsMoving(isMoving);
	}
	// Clients receive it from the server.
	if (NetworkingUtilities::HasAuthority())
	{
		const double now = engine::Time::Now();
		// Compares the signed forward speed, so moving backwards or sideways at 5 does not count
		// as running.
		const bool isFast = m_SpeedSpring.m_ActualValue > WALK_TO_RUN_SPEED;
		if (isFast)
		{
			m_HoldRunTimestamp = now + RUN_HOLD_SECONDS;
		}
		// Running at 4.5 at time 10.0 holds the flag until 10.3, so it is still set at 10.2 with a
		// speed of 3.9. ForceWalk at 10.0 clears it up to and including 10.5, whatever the speed,
		// because the block outranks the hold.
		SetParameter(ParametersID::ID_RUN, (isFast || now < m_HoldRunTimestamp) && now > m_BlockRunTimestamp);
	}
	// The springs advance last, so the flags above are based on the values of the previous update.
	m_SpeedSpring.Update(engine::Time::Delta());
	m_DirectionSpring.Update(engine::Time::Delta());
}

void PartMovement::HandleSpeedChanged(float inValue)
{
	SetParameter(ParametersID::ID_SPEED, inValue);
}

void PartMovement::HandleDirectionChanged(float inValue)
{
	SetParameter(ParametersID::ID_DIRECTION, inValue);
}

void PartMovement::GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks)
{
	// All locomotion states raise the same event, so listeners such as PartJump need not know
	// which way of walking began.
	const auto raiseLocomotion = [this](AnimatorStateProgress inProgress) { OnLocomotionStateChanged(inProgress); };
	if (m_Movement.m_HasLocomotion)
	{
		outCallbacks.Add(StatesID::ID_LOCOMOTION, raiseLocomotion);
		if (m_Movement.m_CanLieProne)
		{
			outCallbacks.Add(StatesID::ID_LOCOMOTION_PRONE, raiseLocomotion);
		}
	}
	if (m_Movement.m_HasLocomotionInjury)
	{
		outCallbacks.Add(StatesID::ID_LOCOMOTION_INJURY, raiseLocomotion);
	}
	if (m_Movement.m_CanStand && m_Movement.m_CanLieProne)
	{
		outCallbacks.Add(StatesID::ID_PRONE_TO_STAND_TRANSITION, [this](AnimatorStateProgress inProgress) {
			FirePoseEvent(inProgress, ActualHumanPosition::Standing);
		});
	}
	if (m_Movement.m_CanRagdoll)
	{
		outCallbacks.Add(StatesID::ID_RAGDOLL_IN, {this, &PartMovement::FireStartRagdollEvent});
		outCallbacks.Add(StatesID::ID_RAGDOLL_OUT1, {this, &PartMovement::FireEndRagdollEvent});
		outCallbacks.Add(StatesID::ID_RAGDOLL_OUT2, {this, &PartMovement::FireEndRagdollEvent});
	}
}
