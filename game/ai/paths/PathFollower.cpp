/*
 * Searches a path at intervals and turns it into movement. A task started on enabling requests
 * searches from the seeker, whose completion event hands over the path and resets the waypoint
 * index. Each update then picks a point ahead on the path, derives a velocity from it, turns the
 * body towards it and moves the body. A searched path with points takes precedence over the custom
 * one, and both share the same waypoint index.
 */
#include "game/ai/paths/PathFollower.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/navigation/NavigationPath.h"
#include "engine/navigation/PathSeeker.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/RigidBody.h"

#include <algorithm>
#include <stdexcept>

namespace
{

const engine::Registration<PathFollower> PATH_FOLLOWER("PathFollower");

using engine::Vector3;

constexpr double FRESH_WAYPOINT = 0.3; // seconds

// Ignores height, so a waypoint above or below the feet can still count as reached.
float FlatDistance2(const Vector3& inA, const Vector3& inB)
{
	return (inA.X - inB.X) * (inA.X - inB.X) + (inA.Z - inB.Z) * (inA.Z - inB.Z);
}

} // namespace

void PathFollower::Describe(engine::TypeDescription& outType)
{
	outType.Field("repathRate", &PathFollower::m_RepathRate);
	outType.Field("speed", &PathFollower::m_Speed);
	outType.Field("turningSpeed", &PathFollower::m_TurningSpeed);
	outType.Field("slowdownDistance", &PathFollower::m_SlowdownDistance);
	outType.Field("pickNextWaypointDist", &PathFollower::m_PickNextWaypointDist);
	outType.Field("forwardLook", &PathFollower::m_ForwardLook);
	outType.Field("endReachedDistance", &PathFollower::m_EndReachedDistance);
	outType.Field("closestOnPathCheck", &PathFollower::m_ClosestOnPathCheck);
	outType.Field("minMoveScale", &PathFollower::m_MinMoveScale);
}

void PathFollower::HandleCreated()
{
	m_SceneObjectID = Holder().InstanceId();
	m_MovedTransform = Holder();
	m_Seeker = GetComponent<engine::PathSeeker>();
	m_Controller = GetComponent<engine::CharacterController>();
	m_Rigid = GetComponent<engine::RigidBody>();
}

void PathFollower::HandleStarted()
{
	m_StartHasRun = true;
	HandleEnabled();
}

// Before HandleStarted has run, this only resets the state. HandleStarted then calls it again to
// subscribe and start the task.
void PathFollower::HandleEnabled()
{
	m_LastRepath = -9999.0;
	m_CanSearchAgain = true;
	m_LastFoundWaypointPosition = GetFeetPosition();
	if (m_StartHasRun && m_Seeker)
	{
		// Ending the old subscription first keeps a second call from handling each path twice.
		m_SeekerSubscription.End();
		m_SeekerSubscription.Add(m_Seeker->OnPathCompleted, this, &PathFollower::OnPathComplete);
		StartTask(RepeatTrySearchPath(++m_SearchTaskID));
	}
}

void PathFollower::HandleDisabled()
{
	// A waiting task isn't stopped at once: it sees the changed ID when its wait is over, and
	// leaves without another search.
	++m_SearchTaskID;
	m_Path = nullptr;
	if (m_Seeker)
	{
		m_Seeker->Abort();
	}
	m_SeekerSubscription.End();
}

engine::Task PathFollower::RepeatTrySearchPath(int inTaskID)
{
	while (inTaskID == m_SearchTaskID)
	{
		co_await engine::Seconds(TrySearchPath());
	}
}

// Returns the seconds to wait before the next attempt.
float PathFollower::TrySearchPath()
{
	const auto waited = static_cast<float>(engine::Time::Now() - m_LastRepath);
	if (waited >= m_RepathRate && m_CanSearchAgain && m_CanSearch && !(m_Target == Vector3::Zero()))
	{
		SearchPath();
		return m_RepathRate;
	}
	// With a rate of 0.5 and 0.2 seconds gone, the next attempt comes after 0.3 seconds. Once the
	// rate is over but a search is still running, the wait is 0.
	return std::max(0.0f, m_RepathRate - waited);
}

void PathFollower::SearchPath()
{
	if (m_Target == Vector3::Zero())
	{
		throw std::logic_error("Can't search a path: the target is the zero vector");
	}
	m_LastRepath = engine::Time::Now();
	// Stays true if no search was started, because no completion event would set it again.
	m_CanSearchAgain = !m_Seeker || !m_Seeker->StartPath(ConstructPath(GetFeetPosition(), m_Target));
}

PathFollower::PathHandle PathFollower::ConstructPath(const Vector3& inStart, const Vector3& inEnd)
{
	return std::make_shared<engine::NavigationPath>(m_SceneObjectID, inStart, inEnd);
}

void PathFollower::OnPathComplete(const PathHandle& inPath)
{
	// A failed search also permits the next one. The body then keeps following the path it has.
	m_CanSearchAgain = true;
	if (ClaimPath(inPath))
	{
		m_CurrentWaypointIndex = 0;
		m_TargetReached = false;
		CheckClosestOnPath(inPath->StartPoint);
	}
}

bool PathFollower::ClaimPath(const PathHandle& inPath)
{
	if (inPath->HasError)
	{
		return false;
	}
	m_Path = inPath;
	m_CustomVectorPath.clear();
	return true;
}

// Skips the waypoints that the body has passed during the search.
void PathFollower::CheckClosestOnPath(Vector3 inFrom)
{
	if (!m_ClosestOnPathCheck)
	{
		return;
	}
	// If a waypoint was reached a moment ago, the replay starts where the body was then, not at
	// the start of the path.
	if (engine::Time::Now() - m_LastFoundWaypointTime < FRESH_WAYPOINT)
	{
		inFrom = m_LastFoundWaypointPosition;
	}
	const Vector3 way = GetFeetPosition() - inFrom;
	const int steps = static_cast<int>(way.Length() / m_PickNextWaypointDist);
	// Replays the way in steps of one metre. The velocity is discarded; what counts is that the
	// call advances the waypoint index. With a pick distance of 1 and a way of 2.5 metres, it
	// samples 0, 1 and 2 metres.
	for (int i = 0; i <= steps; ++i)
	{
		CalculateVelocity(inFrom);
		inFrom += way.Normalized();
	}
}

Vector3 PathFollower::GetFeetPosition() const
{
	const Vector3 position = m_MovedTransform ? m_MovedTransform->Position() : Vector3::Zero();
	return m_Controller ? position - Vector3::Up() * (m_Controller->Height() * 0.5f) : position;
}

Vector3 PathFollower::CalculateVelocity(const Vector3& inPosition)
{
	if (m_Path != nullptr && !m_Path->Points.empty())
	{
		return Follow(m_Path->Points, inPosition);
	}
	return m_CustomVectorPath.empty() ? Vector3::Zero() : Follow(m_CustomVectorPath, inPosition);
}

Vector3 PathFollower::Follow(std::vector<Vector3>& ioPoints, const Vector3& inPosition)
{
	// A segment needs two ends, so a single point gets the current position in front of it. This
	// changes the stored path.
	if (ioPoints.size() == 1)
	{
		ioPoints.insert(ioPoints.begin(), inPosition);
	}
	const int last = static_cast<int>(ioPoints.size()) - 1;
	const auto point = [&](int inIndex) -> const Vector3& { return ioPoints[static_cast<std::size_t>(inIndex)]; };
	// The index names the end of the current segment. It must be at least 1, because the point
	// before it is read too.
	m_CurrentWaypointIndex = std::clamp(m_CurrentWaypointIndex, 1, last);
	// The last waypoint is never skipped here; m_EndReachedDistance decides about the arrival
	// there.
	while (m_CurrentWaypointIndex < last &&
	       FlatDistance2(inPosition, point(m_CurrentWaypointIndex)) < m_PickNextWaypointDist * m_PickNextWaypointDist)
	{
		m_LastFoundWaypointPosition = inPosition;
		m_LastFoundWaypointTime = engine::Time::Now();
		++m_CurrentWaypointIndex;
	}
	m_TargetPoint = CalculateTargetPoint(inPosition, point(m_CurrentWaypointIndex - 1), point(m_CurrentWaypointIndex));
	m_TargetDirection = m_TargetPoint - inPosition;
	m_TargetDirection.Y = 0.0f;
	const float distance = m_TargetDirection.Length();
	if (m_CurrentWaypointIndex == last && distance <= m_EndReachedDistance)
	{
		if (!m_TargetReached)
		{
			m_TargetReached = true;
			OnTargetReached();
		}
		return Vector3::Zero();
	}
	const Vector3 forward = m_MovedTransform->Forward();
	const float turned = GetSpeedMultiplierFromDirection(m_TargetDirection.Normalized(), forward);
	// At speed 3, facing 60 degrees off (0.5) and 0.3 metres from the point with a slowdown
	// distance of 0.6 (0.5), the result is 0.75. The minimum scale keeps a body moving while it
	// still faces away.
	float speed = m_Speed * std::max(turned, m_MinMoveScale) * engine::Clamp01(distance / m_SlowdownDistance);
	if (engine::Time::Delta() > 0.0f)
	{
		// Covers at most half the remaining distance in a frame, so the body can't overshoot: 0.1
		// metres at 0.02 seconds a frame allow a speed of 2.5.
		speed = std::clamp(speed, 0.0f, distance / (engine::Time::Delta() * 2.0f));
	}
	return forward * speed;
}

// Pure pursuit: returns a point some way ahead on the segment from inA to inB. It is closer the farther the body has
// strayed from the segment.
Vector3 PathFollower::CalculateTargetPoint(const Vector3& inPosition, Vector3 inA, Vector3 inB) const
{
	inA.Y = inB.Y = inPosition.Y;
	const Vector3 way = inB - inA;
	const float length = way.Length();
	// Both ends can coincide on the ground, and the divisions below need a length.
	if (length == 0.0f)
	{
		return inA;
	}
	const float closest = engine::Clamp01(engine::Dot(inPosition - inA, way) / (length * length));
	const float strayed = engine::Distance(inA + way * closest, inPosition);
	// With a look of 1 and a body 0.4 off the segment, 0.6 metres remain. On a segment of 3 metres
	// this moves the fraction from 0.5 to 0.7.
	const float ahead = std::clamp(m_ForwardLook - strayed, 0.0f, m_ForwardLook);
	return inA + way * engine::Clamp01(closest + ahead / length);
}

float PathFollower::GetSpeedMultiplierFromDirection(const Vector3& inDirection, const Vector3& inForward) const
{
	return engine::Dot(inDirection, inForward);
}

void PathFollower::HandleUpdate()
{
	if (!m_CanMove)
	{
		return;
	}
	// Must come before the turn, because it sets m_TargetDirection.
	const Vector3 velocity = CalculateVelocity(GetFeetPosition());
	RotateTowards(m_TargetDirection);
	if (m_Controller)
	{
		m_Controller->SimpleMove(velocity);
	}
	else if (m_Rigid)
	{
		m_Rigid->AddForce(velocity);
	}
	else
	{
		m_MovedTransform->SetPosition(m_MovedTransform->Position() + velocity * engine::Time::Delta());
	}
}

void PathFollower::RotateTowards(const Vector3& inDirection)
{
	if (inDirection == Vector3::Zero())
	{
		return;
	}
	const engine::Quaternion rotation =
	    engine::Slerp(m_MovedTransform->Rotation(), engine::Quaternion::LookRotation(inDirection),
	                  m_TurningSpeed * engine::Time::Delta());
	// Keeps only the turn around the vertical axis, so the body stays upright.
	m_MovedTransform->SetEuler({0.0f, rotation.Euler().Y, 0.0f});
}
