#include "game/ai/nodes/tutorial/TutorialNodes.h"

#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/match/tutorial/TutorialAIManager.h"

#include <algorithm>

using engine::Vector3;
using TutorialModeState = GameModeTutorial::TutorialModeState;

namespace
{

constexpr float INSIDE_BORDER = 0.1f; // metres

// Returns where the line from the character to inPoint meets the circle, just inside its border, or zero.
Vector3 HoldInCircle(const HumanMemory& inMemory, const Vector3& inPoint)
{
	return AITutorialUtils::GetTargetProjectedOnRange(RootPositionOf(inMemory),
	                                                  AITutorialUtils::GetActiveTutorialPivot(), inPoint,
	                                                  AITutorialUtils::GetActiveTutorialPivotRange() - INSIDE_BORDER);
}

bool IsInCircle(const Vector3& inPoint)
{
	return engine::Distance(inPoint, AITutorialUtils::GetActiveTutorialPivot()) <
	       AITutorialUtils::GetActiveTutorialPivotRange();
}

TutorialAIManager* ActiveStage()
{
	const TutorialAIManagerList* const stages = TutorialAIManagerList::Instance();
	return stages != nullptr ? stages->ActiveTutorialAIManager() : nullptr;
}

} // namespace

// --- Desires ---

void DesireIsInTutorial::OnTick(float)
{
	m_ActualDesirability = AITutorialUtils::IsTutorialActive() ? m_Desirability : 0;
}

void DesireIsSelectedGivenTutorialScene::SetState(int inScene)
{
	const bool isKnown = inScene >= 0 && inScene <= static_cast<int>(TutorialModeState::Scene4Heister);
	m_SelectedState = isKnown ? static_cast<TutorialModeState>(inScene) : TutorialModeState::Unknown;
}

std::string DesireIsSelectedGivenTutorialScene::ToString() const
{
	return "IsSelectedGivenTutorialScene" + std::to_string(static_cast<int>(m_SelectedState));
}

void DesireIsSelectedGivenTutorialScene::OnTick(float)
{
	const bool isSelected =
	    AITutorialUtils::IsTutorialActive() && AITutorialUtils::GetTutorialState() == static_cast<int>(m_SelectedState);
	m_ActualDesirability = isSelected ? m_Desirability : 0;
}

void DesireMoveBetweenPointsInTutorial::OnDesireWin()
{
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::ReallySlow);
	}
}

void DesireMoveBetweenPointsInTutorial::OnTick(float)
{
	m_ActualDesirability = AITutorialUtils::IsTutorialActive() ? m_Desirability : 0;
}

void DesireMoveToTutorialPivot::OnTick(float)
{
	const bool isOutside = AITutorialUtils::IsTutorialActive() &&
	                       AITutorialUtils::GetActiveTutorialPivotRange() >= 0.0f &&
	                       !IsInCircle(RootPositionOf(m_HumanMemory));
	m_ActualDesirability = isOutside ? m_Desirability : 0;
}

void DesireMoveToCoverInTutorial::FilterCovers(Results& ioResults)
{
	if (AITutorialUtils::GetActiveTutorialPivot() == Vector3::Zero() ||
	    AITutorialUtils::GetActiveTutorialPivotRange() < 0.0f)
	{
		return;
	}
	std::erase_if(ioResults, [](const auto& inResult) { return !IsInCircle(inResult.m_Cover->Holder().Position()); });
}

void DesireMoveToTargetInTutorial::MoveToStop()
{
	constexpr float WAY_TO_STOP = 1.25f; // metres
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->MovePosition,
		         HoldInCircle(m_HumanMemory, AIUtils::GetNewMoveToStopPosition(m_HumanMemory, WAY_TO_STOP)));
	}
}

// --- Behaviours ---

void BehaviorLookAtEnemy::OnTick(float)
{
	const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory);
	if (AITutorialUtils::IsTutorialActive() && Resources() != nullptr && enemy != nullptr)
	{
		TryWrite(Resources()->LookDirection, (RootPositionOf(*enemy) - RootPositionOf(m_HumanMemory)).Normalized());
	}
}

void BehaviorMoveBetweenPointsInTutorial::OnTick(float)
{
	constexpr float CLOSE_ENOUGH = 0.25f; // metres
	const TutorialAIManager* const stage = AITutorialUtils::IsTutorialActive() ? ActiveStage() : nullptr;
	if (stage == nullptr || Resources() == nullptr)
	{
		return;
	}
	if (m_MoveBetweenPoints.empty())
	{
		for (const engine::Ref<engine::SceneObject>& point : stage->MoveBetweenPoints())
		{
			m_MoveBetweenPoints.push_back(point->Position());
		}
	}
	if (m_MoveBetweenPoints.empty())
	{
		return;
	}
	auto& position = Resources()->MovePosition;
	if (engine::Distance(RootPositionOf(m_HumanMemory), m_MoveBetweenPoints[m_IndexOfCurrentTarget]) < CLOSE_ENOUGH)
	{
		m_IndexOfCurrentTarget = (m_IndexOfCurrentTarget + 1) % m_MoveBetweenPoints.size();
		TryWrite(position, m_MoveBetweenPoints[m_IndexOfCurrentTarget]);
	}
	if (position.GetValue() == Vector3::Zero())
	{
		TryWrite(position, m_MoveBetweenPoints[m_IndexOfCurrentTarget]);
	}
}

void BehaviorMoveToTutorialPivot::OnTick(float)
{
	if (AITutorialUtils::IsTutorialActive() && Resources() != nullptr)
	{
		TryWrite(Resources()->MovePosition, AITutorialUtils::GetActiveTutorialPivot());
	}
}

void BehaviorReturnToTutorialOrigin::OnTick(float)
{
	const TutorialAIManager* const stage = AITutorialUtils::IsTutorialActive() ? ActiveStage() : nullptr;
	if (stage == nullptr || stage->Pivot() == nullptr || Resources() == nullptr)
	{
		return;
	}
	if (!m_Pivot)
	{
		m_Pivot = stage->Pivot();
	}
	TryWrite(Resources()->MovePosition, m_Pivot->Position());
}

void BehaviorStopMovementInTutorial::OnTick(float)
{
	if (AITutorialUtils::IsTutorialActive() && Resources() != nullptr)
	{
		TryWrite(Resources()->MovePosition, Vector3::Zero());
	}
}

void BehaviorGoBackInTutorial::SetMovementPosition(Resource<Vector3>& ioMovePosition, const Vector3& inTarget)
{
	TryWrite(ioMovePosition, HoldInCircle(m_HumanMemory, inTarget));
}

void BehaviorMoveToTargetInTutorial::SetMovePosition(const HumanMemory* inEnemy)
{
	if (inEnemy == nullptr || AITutorialUtils::GetActiveTutorialPivotRange() < 0.0f ||
	    AITutorialUtils::GetActiveTutorialPivot() == Vector3::Zero())
	{
		return;
	}
	const Vector3 position = HoldInCircle(m_HumanMemory, RootPositionOf(*inEnemy));
	if (!(position == Vector3::Zero()))
	{
		TryWrite(Resources()->MovePosition, position);
	}
}
