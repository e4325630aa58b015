/*
 * Carries a character along a chain of points by jumps, with a variant that moves along a wall
 * between take-off and landing. For one leg, HandlePreparing turns the character and asks the
 * animator for the jump, HandleStartBar waits for the animation and switches the character
 * controller off, and HandleBar moves the character's root along a computed arc and lands it.
 * HandleBar then either sets up the next leg or releases the character. Progress lives in a
 * JumpAnimationInfo and control is flagged in the character's Script memory, so the steps depend
 * on that order.
 */
#include "unused/ai/paths/JumpAnimationLink.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/physics/CharacterController.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/characters/animation/HumanAnimator.h"

namespace
{

const engine::Registration<JumpAnimationLink> JUMP_ANIMATION_LINK("JumpAnimationLink");
const engine::Registration<WallJumpAnimationLink> WALL_JUMP_ANIMATION_LINK("WallJumpAnimationLink");

using engine::Vector3;

constexpr float JUMP_OFF_DURATION = 0.15f;
constexpr float JUMP_LANDING_DURATION = 1.0f;
// In metres per second squared: slowing from 3 to 1 takes about 0.2 seconds.
constexpr float DECELERATION = -10.0f;
constexpr float FASTEST_APPROACH = 3.0f;
constexpr float SPEED_AFTER_LANDING = 0.33f; // of the speed before
constexpr float HEIGHT_ABOVE_ARC = 0.08f;

Vector3 Flat(const Vector3& inVector)
{
	return Vector3{inVector.X, 0.0f, inVector.Z}.Normalized();
}

} // namespace

struct JumpAnimationLink::JumpAnimationInfo final : TraversingInfo
{
	double m_StartJumpTimeStamp = -1.0;
	// Index of the point that the present jump leaves from, in both directions.
	int m_CurrentMidPoint = 0;
	float m_EnteringVelocity = 0.0f;
	bool m_JumpingFinished = false;
};

void JumpAnimationLink::JumpData::Describe(engine::RecordDescription<JumpData>& outRecord)
{
	outRecord.Field("m_Duration", &JumpData::m_Duration);
	outRecord.Field("m_Gravity", &JumpData::m_Gravity);
	outRecord.Field("m_WallPoints", &JumpData::m_WallPoints);
}

void JumpAnimationLink::MidPoint::Describe(engine::RecordDescription<MidPoint>& outRecord)
{
	outRecord.Field("m_TargetTransform", &MidPoint::m_TargetTransform);
	outRecord.Field("m_DataForward", &MidPoint::m_DataForward);
	outRecord.Field("m_DataBack", &MidPoint::m_DataBack);
	outRecord.Field("m_HardAngleTolerance", &MidPoint::m_HardAngleTolerance);
	outRecord.Field("m_SoftAngleTolerance", &MidPoint::m_SoftAngleTolerance);
	outRecord.Field("m_WallJumpDuration", &MidPoint::m_WallJumpDuration);
}

void JumpAnimationLink::Describe(engine::TypeDescription& outType)
{
	AnimationLink::Describe(outType);
	outType.Field("m_MidPoints", &JumpAnimationLink::m_MidPoints);
}

void JumpAnimationLink::HandleCreated()
{
	AnimationLink::HandleCreated();
	// Without points of its own the link is a single jump from its holder to its end. If there is
	// no end either, the list stays empty and HandleSetup refuses the traversal.
	if (m_MidPoints.empty() && End() != nullptr)
	{
		m_MidPoints.resize(2);
		m_MidPoints[0].m_TargetTransform = Holder();
		m_MidPoints[1].m_TargetTransform = End();
	}
}

AnimatorLink::InfoHandle JumpAnimationLink::CreateTraversingInfo()
{
	// The handlers cast to this type without a check, so they rely on getting an object made here.
	return std::make_shared<JumpAnimationInfo>();
}

// With three points the index goes 0, 1, 2, or 2, 1, 0 in the opposite direction. There is no
// range check: the present point must not be the last one on the way.
int JumpAnimationLink::NextOf(const JumpAnimationInfo& inInfo) const
{
	return inInfo.m_CurrentMidPoint + (inInfo.m_TraversingOppositeDirection ? -1 : 1);
}

// A jump takes its data from the point it leaves: from point 0 to 1 that is m_DataForward of point
// 0, and back again m_DataBack of point 1.
const JumpAnimationLink::JumpData& JumpAnimationLink::DataOf(const JumpAnimationInfo& inInfo) const
{
	const MidPoint& point = m_MidPoints[static_cast<std::size_t>(inInfo.m_CurrentMidPoint)];
	return inInfo.m_TraversingOppositeDirection ? point.m_DataBack : point.m_DataForward;
}

Vector3 JumpAnimationLink::GetJumpDirection(const JumpAnimationInfo& inInfo) const
{
	return Flat(m_MidPoints[static_cast<std::size_t>(NextOf(inInfo))].m_TargetTransform->Position() -
	            m_MidPoints[static_cast<std::size_t>(inInfo.m_CurrentMidPoint)].m_TargetTransform->Position());
}

void JumpAnimationLink::HandleSetup(TraversingInfo& ioInfo)
{
	auto& info = static_cast<JumpAnimationInfo&>(ioInfo);
	if (m_MidPoints.size() < 2)
	{
		info.m_WantToRun = false;
		return;
	}
	info.m_CurrentMidPoint = info.m_TraversingOppositeDirection ? static_cast<int>(m_MidPoints.size()) - 1 : 0;
	const float tolerance = m_MidPoints[static_cast<std::size_t>(info.m_CurrentMidPoint)].m_HardAngleTolerance;
	// A hard tolerance of zero or less turns this check off. Otherwise failing it ends the
	// traversal here, while the soft tolerance in HandlePreparing only makes the character wait.
	if (tolerance > 0.0f)
	{
		info.m_WantToRun = CanStartTraverse(info, GetJumpDirection(info), tolerance * engine::DEGREES_TO_RADIANS);
	}
}

void JumpAnimationLink::SlowDown(TraversingInfoClient& ioClient)
{
	if (ioClient.m_Velocity.Length() > 1.0f)
	{
		ioClient.m_Velocity += ioClient.m_Velocity.Normalized() * (DECELERATION * engine::Time::Delta());
	}
}

bool JumpAnimationLink::HandlePreparing(TraversingInfo& ioInfo)
{
	auto& info = static_cast<JumpAnimationInfo&>(ioInfo);
	TraversingInfoClient& client = *info.m_TraversingInfoClient;
	auto& script = info.m_HumanBrain->HumanMemory().Script;
	const float tolerance = m_MidPoints[static_cast<std::size_t>(info.m_CurrentMidPoint)].m_SoftAngleTolerance;
	const Vector3 direction = GetJumpDirection(info);
	const bool isReady = CanStartTraverse(info, direction, tolerance * engine::DEGREES_TO_RADIANS);
	script.LookDirection = direction;
	client.m_Direction = direction;
	// While ScriptOverride is off, a call takes control and starts from the present velocity,
	// limited to 3. With it on, a call only brakes. Restart leaves it on, so a further leg begins
	// by braking.
	if (script.ScriptOverride)
	{
		SlowDown(client);
	}
	else
	{
		script.ScriptOverride = true;
		script.BarEndPosition = {};
		client.m_Velocity = engine::ClampLength(info.m_CharacterController->Velocity(), FASTEST_APPROACH);
		info.m_JumpingFinished = false;
	}
	if (isReady && IsReadyForStartTraversing())
	{
		PartScript& animation = *info.m_HumanAnimator->PartScript();
		animation.SetJump(static_cast<int>(GetJumpType(info)));
		animation.SetJumpDuration(DataOf(info).m_Duration - JUMP_OFF_DURATION);
		// Kept for HandleLanding, because the controller is off during the flight.
		info.m_EnteringVelocity = info.m_CharacterController->Velocity().Length();
	}
	return isReady;
}

bool JumpAnimationLink::HandleStartBar(TraversingInfo& ioInfo)
{
	auto& info = static_cast<JumpAnimationInfo&>(ioInfo);
	TraversingInfoClient& client = *info.m_TraversingInfoClient;
	SlowDown(client);
	if (info.m_HumanAnimator->PartScript()->JumpProgress() <= 0.01f)
	{
		return false;
	}
	auto& script = info.m_HumanBrain->HumanMemory().Script;
	client.m_CanMove = false;
	const bool isLast = info.m_CurrentMidPoint >= static_cast<int>(m_MidPoints.size()) - 2;
	script.BarEndPosition = isLast ? info.m_EndPosition : Vector3::Zero();
	script.IsBarAnimationRunning = true;
	script.LookDirection = {};
	info.m_StartPosition = info.m_BrainRootTransform->Position();
	// From here on HandleMovement sets the root's position itself, so the controller is kept out
	// until landing.
	info.m_CharacterController->SetEnabled(false);
	info.m_StartJumpTimeStamp = engine::Time::Now();
	return true;
}

bool JumpAnimationLink::HandleBar(TraversingInfo& ioInfo)
{
	auto& info = static_cast<JumpAnimationInfo&>(ioInfo);
	if (!info.m_JumpingFinished)
	{
		info.m_JumpingFinished = HandleMovement(info);
		return false;
	}
	const int next = NextOf(info);
	// Covers both directions: with three points, the last leg has next 2 going forward and next 0
	// going back, while next 1 leads to Restart.
	const bool isLast = next < 1 || next >= static_cast<int>(m_MidPoints.size()) - 1;
	if (!HandleLanding(info, isLast))
	{
		return false;
	}
	if (isLast)
	{
		Release(info);
	}
	else
	{
		Restart(info, next);
	}
	return true;
}

bool JumpAnimationLink::HandleMovement(JumpAnimationInfo& ioInfo) const
{
	const JumpData& data = DataOf(ioInfo);
	const double elapsed = (engine::Time::Now() - ioInfo.m_StartJumpTimeStamp) / data.m_Duration;
	// The arc follows the animation's progress. If that falls behind, the jump is forced to its
	// end after 1.2 times its duration, such as 0.96 seconds for a jump of 0.8, so that it can't
	// hang.
	const float time = elapsed > 1.2 ? 1.0f : engine::Clamp01(ioInfo.m_HumanAnimator->PartScript()->JumpProgress());
	const int count = static_cast<int>(m_MidPoints.size());
	const bool isFirst = ioInfo.m_CurrentMidPoint == (ioInfo.m_TraversingOppositeDirection ? count - 1 : 0);
	const MidPoint& point = m_MidPoints[static_cast<std::size_t>(ioInfo.m_CurrentMidPoint)];
	const Vector3 start = isFirst ? ioInfo.m_StartPosition : point.m_TargetTransform->Position();
	const Vector3 end = m_MidPoints[static_cast<std::size_t>(NextOf(ioInfo))].m_TargetTransform->Position();
	ioInfo.m_BrainRootTransform->SetPosition(GetPositionInTime(ioInfo, start, end, point, data, time) +
	                                         Vector3::Up() * HEIGHT_ABOVE_ARC);
	return time >= 0.99f;
}

bool JumpAnimationLink::HandleLanding(JumpAnimationInfo& ioInfo, bool inIsLast) const
{
	PartScript& animation = *ioInfo.m_HumanAnimator->PartScript();
	animation.SetJump(static_cast<int>(EnemyDefs::JumpType::None));
	// Done once, as the controller is on afterwards: movement resumes at 0.33 of the entering
	// speed, so 3 becomes 0.99. Before a further leg the controller stays off.
	if (inIsLast && !ioInfo.m_CharacterController->IsEnabled())
	{
		TraversingInfoClient& client = *ioInfo.m_TraversingInfoClient;
		client.m_Direction = ioInfo.m_BrainRootTransform->Forward();
		client.m_Velocity = client.m_Direction * (ioInfo.m_EnteringVelocity * SPEED_AFTER_LANDING);
		client.m_CanMove = true;
		ioInfo.m_CharacterController->SetEnabled(true);
	}
	// Ends when the animator has left the jump, or failing that 1 second after the jump's
	// duration: 1.8 seconds after the start for a jump of 0.8.
	return animation.JumpProgress() < 0.1f ||
	       engine::Time::Now() - ioInfo.m_StartJumpTimeStamp - DataOf(ioInfo).m_Duration > JUMP_LANDING_DURATION;
}

void JumpAnimationLink::Restart(JumpAnimationInfo& ioInfo, int inNext) const
{
	ioInfo.m_WantRestart = true;
	ioInfo.m_CurrentMidPoint = inNext;
	// HandlePreparing resets this only when it takes control, which doesn't happen again between
	// legs.
	ioInfo.m_JumpingFinished = false;
	ioInfo.m_StartJumpTimeStamp = -1.0;
	auto& script = ioInfo.m_HumanBrain->HumanMemory().Script;
	// GetJumpDirection reads m_CurrentMidPoint, so the index must have moved on before this.
	script.LookDirection = ioInfo.m_TraversingInfoClient->m_Direction = GetJumpDirection(ioInfo);
	script.BarEndPosition = {};
	ioInfo.m_TraversingInfoClient->m_CanMove = true;
}

void JumpAnimationLink::Release(TraversingInfo& ioInfo)
{
	ioInfo.m_CharacterController->SetEnabled(true);
	auto& script = ioInfo.m_HumanBrain->HumanMemory().Script;
	script.ScriptOverride = false;
	script.IsBarAnimationRunning = false;
	script.LookDirection = {};
	ioInfo.m_TraversingInfoClient->m_CanMove = false;
	if (ioInfo.m_HumanAnimator)
	{
		ioInfo.m_HumanAnimator->PartScript()->SetJump(static_cast<int>(EnemyDefs::JumpType::None));
	}
}

// Height is start + v * t + g * t * t / 2, with v chosen so that the end is met exactly after
// inDuration. A level jump of 1 second with gravity -10 gets v = 5 and is 1.25 m up at inTime 0.5.
// inTime runs from 0 to 1, and inDuration must not be zero.
Vector3 JumpAnimationLink::GetPositionInTimeBasedOnGravity(const Vector3& inStart, const Vector3& inEnd,
                                                           float inDuration, float inGravity, float inTime)
{
	const float seconds = inDuration * inTime;
	Vector3 position = engine::Lerp(inStart, inEnd, inTime);
	position.Y = inStart.Y + seconds * ((inEnd.Y - inStart.Y) / inDuration - inGravity * inDuration * 0.5f) +
	             inGravity * 0.5f * seconds * seconds;
	return position;
}

Vector3 JumpAnimationLink::GetPositionInTime(const TraversingInfo&, const Vector3& inStart, const Vector3& inEnd,
                                             const MidPoint&, const JumpData& inData, float inTime) const
{
	return GetPositionInTimeBasedOnGravity(inStart, inEnd, inData.m_Duration, inData.m_Gravity, inTime);
}

void WallJumpAnimationLink::Describe(engine::TypeDescription& outType)
{
	JumpAnimationLink::Describe(outType);
	outType.Field("m_JumpType", &WallJumpAnimationLink::m_JumpType);
}

void WallJumpAnimationLink::HandleCreated()
{
	// Comes first because it may fill in m_MidPoints, which RotateWallPoints reads.
	JumpAnimationLink::HandleCreated();
	RotateWallPoints();
}

// Also finds out on which side the wall is, from the position of its points.
void WallJumpAnimationLink::RotateWallPoints()
{
	if (m_MidPoints.empty() || m_MidPoints.front().m_DataForward.m_WallPoints.empty())
	{
		return;
	}
	const engine::SceneObject& first = *m_MidPoints.front().m_TargetTransform;
	const Vector3 way = m_MidPoints.front().m_DataForward.m_WallPoints.front()->Position() - first.Position();
	// A wall point 2 m along the first point's Right gives a dot product of 2, so the jump is a
	// right one; zero or less means left. This replaces the value of the described field.
	m_JumpType =
	    engine::Dot(first.Right(), way) > 0.0f ? EnemyDefs::JumpType::WallJumpRight : EnemyDefs::JumpType::WallJumpLeft;
	const engine::Quaternion rotation = engine::Quaternion::LookRotation(-first.Right());
	for (MidPoint& point : m_MidPoints)
	{
		for (JumpData* data : {&point.m_DataForward, &point.m_DataBack})
		{
			for (const engine::Ref<engine::SceneObject>& wallPoint : data->m_WallPoints)
			{
				wallPoint->SetRotation(rotation);
			}
		}
	}
}

EnemyDefs::JumpType WallJumpAnimationLink::GetJumpType(const TraversingInfo& inInfo) const
{
	// Going back, the wall is on the other side, so left and right swap. Types before WallJumpLeft
	// in the enum are returned unchanged, so its order matters.
	if (!inInfo.m_TraversingOppositeDirection || m_JumpType < EnemyDefs::JumpType::WallJumpLeft)
	{
		return m_JumpType;
	}
	return m_JumpType == EnemyDefs::JumpType::WallJumpLeft ? EnemyDefs::JumpType::WallJumpRight
	                                                       : EnemyDefs::JumpType::WallJumpLeft;
}

Vector3 WallJumpAnimationLink::GetPositionInTime(const TraversingInfo& inInfo, const Vector3& inStart,
                                                 const Vector3& inEnd, const MidPoint& inPoint, const JumpData& inData,
                                                 float inTime) const
{
	if (inData.m_WallPoints.size() < 2)
	{
		return inEnd;
	}
	const auto wallPosition = [&](const engine::SceneObject& inPoint3D) {
		// Shifts the path from the wall point along its Forward, by 0.6 m for a radius of 0.4.
		const float distance = inInfo.m_CharacterController ? inInfo.m_CharacterController->Radius() * 1.5f : 0.0f;
		return inPoint3D.Position() + inPoint3D.Forward() * distance;
	};
	const Vector3 onto = wallPosition(*inData.m_WallPoints[0]);
	const Vector3 off = wallPosition(*inData.m_WallPoints[1]);
	// Two equal flights surround the stretch along the wall. With a duration of 1 and 0.4 on the
	// wall, each flight takes 0.3: the first arc lasts until inTime 0.3, the wall until 0.7, the
	// second arc until 1. The wall time must be shorter than the whole, since the flight's share
	// is a divisor.
	const float flight = (inData.m_Duration - inPoint.m_WallJumpDuration) * 0.5f;
	const float flightShare = flight / inData.m_Duration;
	const float wallShare = inPoint.m_WallJumpDuration / inData.m_Duration;
	if (inTime <= flightShare)
	{
		return GetPositionInTimeBasedOnGravity(inStart, onto, flight, inData.m_Gravity, inTime / flightShare);
	}
	if (inTime <= flightShare + wallShare)
	{
		return engine::Lerp(onto, off, (inTime - flightShare) / wallShare);
	}
	return GetPositionInTimeBasedOnGravity(off, inEnd, flight, inData.m_Gravity,
	                                       (inTime - flightShare - wallShare) / flightShare);
}
