#include "game/ai/paths/AIAgentPath.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/NavigationPath.h"
#include "engine/navigation/PathSeeker.h"
#include "game/ai/controllers/EnemyInitializer.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/paths/AnimatorLink.h"
#include "game/ai/paths/SoldierABPath.h"
#include "game/ai/paths/TransitionDetector.h"
#include "game/characters/records/BasicBrain.h"

namespace
{

const engine::Registration<AIAgentPath> AI_AGENT_PATH("AIAgentPath");
const engine::Registration<SoldierAIAgentPath> SOLDIER_AI_AGENT_PATH("SoldierAIAgentPath");

using engine::Vector3;

constexpr int REPORT_FAILED_PATH_COUNT = 3;
constexpr float SAME_TARGET2 = 0.0625f; // squared metres: no new search for less

} // namespace

void AIAgentPath::HandleCreated()
{
	PathFollower::HandleCreated();
	m_MovedTransform = Holder().Parent();
}

void AIAgentPath::HandleEnabled()
{
	PathFollower::HandleEnabled();
	m_UsePathFinding = true;
	m_LastTargetPosition = {};
	m_DiscardNextCompletedPath = false;
}

Vector3 AIAgentPath::GetFeetPosition() const
{
	return m_MovedTransform ? m_MovedTransform->Position() : Vector3::Zero();
}

float AIAgentPath::GetSpeedMultiplierFromDirection(const Vector3& inDirection, const Vector3& inForward) const
{
	return m_LimitSpeedByDirection ? engine::Dot(inDirection, inForward) : 1.0f;
}

void AIAgentPath::SetMaxSpeed(float inSpeed)
{
	m_Speed = inSpeed;
	OnMaxSpeedChanged(inSpeed);
}

std::optional<Vector3> AIAgentPath::PathEnd() const
{
	return m_Path != nullptr && !m_Path->Points.empty() ? std::optional(m_Path->Points.back()) : std::nullopt;
}

void AIAgentPath::SetTarget(const Vector3& inTarget)
{
	m_RequestedTarget = inTarget;
	OnTargetPositionChanged(inTarget);
}

void AIAgentPath::SearchAgain()
{
	m_LastTargetPosition = {};
	OnTargetPositionChanged(m_RequestedTarget);
}

void AIAgentPath::OnTargetPositionChanged(const Vector3& inTarget)
{
	// A target that is set during a crossing is applied afterwards.
	if (m_TraversingInfo != nullptr)
	{
		return;
	}
	m_Target = inTarget;
	m_CanSearch = m_UsePathFinding && (inTarget - m_LastTargetPosition).SquaredLength() > SAME_TARGET2;
	if (!m_UsePathFinding)
	{
		m_CustomVectorPath.assign(1, inTarget);
	}
	if (inTarget == Vector3::Zero() && m_Path != nullptr)
	{
		m_Path = nullptr;
		m_TargetDirection = m_TargetPoint = m_LastTargetPosition = {};
	}
}

void AIAgentPath::SearchPath()
{
	PathFollower::SearchPath();
	m_LastTargetPosition = m_Target;
	m_CanSearch = false;
}

void AIAgentPath::OnPathComplete(const PathHandle& inPath)
{
	if (m_TraversingInfo != nullptr || m_DiscardNextCompletedPath)
	{
		m_CanSearchAgain = true;
		m_DiscardNextCompletedPath = false;
		// The target still needs a path when the crossing is over.
		m_LastTargetPosition = m_TraversingInfo != nullptr ? Vector3::Zero() : m_LastTargetPosition;
		return;
	}
	PathFollower::OnPathComplete(inPath);
	OnPathCompleted(inPath->StartPoint, inPath->EndPoint, inPath->Points);
}

bool AIAgentPath::ClaimPath(const PathHandle& inPath)
{
	if (!PathFollower::ClaimPath(inPath))
	{
		// Searches again until the target changes.
		m_LastTargetPosition = {};
		m_CanSearch = m_UsePathFinding;
		if (++m_FailedSearchCounter >= REPORT_FAILED_PATH_COUNT)
		{
			OnPathFailed(m_FailedSearchCounter);
		}
		return false;
	}
	m_FailedSearchCounter = 0;
	RegisterTransitions(*inPath);
	return true;
}

// A link only takes agents across whose path uses it.
void AIAgentPath::RegisterTransitions(const engine::NavigationPath& inPath)
{
	for (const engine::Ref<AnimatorLink>& link : m_RegisteredTransitions)
	{
		if (link)
		{
			link->UnregisterAgentInTransitionDetectors(*this);
		}
	}
	m_RegisteredTransitions.clear();
	for (const engine::Ref<engine::NavigationLink>& link : inPath.Links)
	{
		if (auto* crossing = dynamic_cast<AnimatorLink*>(link.Get()))
		{
			m_RegisteredTransitions.emplace_back(*crossing);
			crossing->RegisterAgentInTransitionDetectors(*this);
		}
	}
}

void AIAgentPath::HandleUpdate()
{
	m_AgentVelocity = m_AgentDirection = {};
	if (m_TraversingInfo != nullptr)
	{
		if (m_TraversingInfo->m_CanMove)
		{
			m_AgentVelocity = m_TraversingInfo->m_Velocity;
			m_AgentDirection = m_TraversingInfo->m_Direction;
		}
		return;
	}
	m_CanMove = !(m_Target == Vector3::Zero());
	if (m_CanMove)
	{
		m_AgentVelocity = CalculateVelocity(GetFeetPosition());
		m_AgentDirection = m_TargetDirection.Normalized();
		if (!m_LimitSpeedByDirection)
		{
			// The body looks elsewhere, but still moves along its path.
			m_AgentVelocity = m_AgentDirection * m_AgentVelocity.Length();
		}
	}
}

void AIAgentPath::SetTraversingInfo(std::shared_ptr<TraversingInfoClient> inClient)
{
	m_TraversingInfo = std::move(inClient);
	m_CanSearch = m_TraversingInfo == nullptr;
	if (m_TraversingInfo == nullptr)
	{
		OnTargetPositionChanged(m_RequestedTarget);
	}
}

void AIAgentPath::GeneralStop()
{
	if (m_TraversingInfo != nullptr)
	{
		m_TraversingInfo->m_WantToRun = false;
	}
	SetTarget(Vector3::Zero());
}

void AIAgentPath::ForceSetPath(const std::shared_ptr<engine::NavigationPath>& inPath)
{
	if (inPath == nullptr)
	{
		engine::Log::Error("Path is null!");
		return;
	}
	if (inPath == m_Path || !ClaimPath(inPath))
	{
		return;
	}
	m_LastTargetPosition = inPath->Points.back();
	SetTarget(inPath->Points.back());
	m_CurrentWaypointIndex = 0;
	m_TargetReached = false;
	m_DiscardNextCompletedPath = !m_CanSearchAgain;
}

void AIAgentPath::ForceValidatePathPoint(float inRange)
{
	const auto index = static_cast<std::size_t>(m_CurrentWaypointIndex);
	if (m_Path != nullptr && index < m_Path->Points.size() &&
	    (m_Path->Points[index] - GetFeetPosition()).SquaredLength() <= inRange * inRange)
	{
		++m_CurrentWaypointIndex;
	}
}

void SoldierAIAgentPath::Describe(engine::TypeDescription& outType)
{
	AIAgentPath::Describe(outType);
	outType.Field("m_IdealEnemyDistance", &SoldierAIAgentPath::m_IdealEnemyDistance);
}

// Reads the side for each search, because it can change after the body was created.
PathFollower::PathHandle SoldierAIAgentPath::ConstructPath(const Vector3& inStart, const Vector3& inEnd)
{
	std::vector<BasicBrain*> enemies;
	const EnemyInitializer* const body = GetComponentInParents<EnemyInitializer>();
	const BasicBrain* const brain = body != nullptr ? body->Brain() : nullptr;
	if (const TeamAIManager* manager = TeamAIManager_Component::Instance(); manager != nullptr && brain != nullptr)
	{
		manager->GetMyEnemies(brain->GetID().Side, enemies);
	}
	return std::make_shared<SoldierABPath>(SceneObjectID(), inStart, inEnd, enemies, m_IdealEnemyDistance, false);
}
