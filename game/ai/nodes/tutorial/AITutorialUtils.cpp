#include "game/ai/nodes/tutorial/AITutorialUtils.h"

#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/defs/match/GameMode.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/match/tutorial/GameModeTutorial.h"
#include "game/match/tutorial/TutorialAIManager.h"

using engine::Vector3;

namespace
{

const TutorialAIManager* ActiveTutorialAIManager()
{
	const TutorialAIManagerList* const list = TutorialAIManagerList::Instance();
	return list != nullptr ? list->ActiveTutorialAIManager() : nullptr;
}

} // namespace

bool AITutorialUtils::IsTutorialActive()
{
	const TutorialAIManager* const manager = GameDefs::GameMode::IsTutorial() ? ActiveTutorialAIManager() : nullptr;
	return manager != nullptr && manager->Holder().IsActive();
}

Vector3 AITutorialUtils::GetActiveTutorialPivot()
{
	const TutorialAIManager* const manager = ActiveTutorialAIManager();
	return manager != nullptr && manager->Pivot() != nullptr ? manager->Pivot()->Position() : Vector3::Zero();
}

float AITutorialUtils::GetActiveTutorialPivotRange()
{
	const TutorialAIManager* const manager = ActiveTutorialAIManager();
	return manager != nullptr && manager->Pivot() != nullptr ? manager->Range() : -1.0f;
}

int AITutorialUtils::GetTutorialState()
{
	const auto* const mode = dynamic_cast<const GameModeTutorial*>(GameManager::CurrentGameMode());
	return IsTutorialActive() && mode != nullptr ? static_cast<int>(mode->TutorialState()) : -1;
}

Vector3 AITutorialUtils::GetTargetProjectedOnRange(const Vector3& inOrigin, const Vector3& inPivot,
                                                   const Vector3& inTarget, float inRange)
{
	const std::vector<Vector3> points = AIMathUtils::GetCircleLine2DIntersection(inPivot, inOrigin, inTarget, inRange);
	if (points.empty())
	{
		return Vector3::Zero();
	}
	const Vector3 way = (inTarget - inOrigin).Normalized();
	const auto alignment = [&](const Vector3& inPoint) { return engine::Dot((inPoint - inOrigin).Normalized(), way); };
	return alignment(points.front()) > alignment(points.back()) ? points.front() : points.back();
}
