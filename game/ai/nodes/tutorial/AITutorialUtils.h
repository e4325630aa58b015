#pragma once

#include "engine/core/SceneObject.h"
#include "game/core/scene/ComponentSingleton.h"

#include <vector>

// Where the bots of one stage of the tutorial stay, and between which points they walk.
class TutorialAIManager final : public engine::Component
{
public:
	engine::SceneObject* Pivot() const { return m_Pivot.Get(); }
	float Range() const { return m_Range; }
	const std::vector<engine::Ref<engine::SceneObject>>& MoveBetweenPoints() const { return m_MoveBetweenPoints; }

	static void Describe(engine::TypeDescription& outType);
	// Only the tutorial needs it.
	void HandleCreated() override;

private:
	engine::Ref<engine::SceneObject> m_Pivot;
	float m_Range = -1.0f; // metres
	std::vector<engine::Ref<engine::SceneObject>> m_MoveBetweenPoints;
};

// One for each stage; the tutorial switches one on at a time.
class TutorialAIManagerList final : public Singletons::ComponentSingleton<TutorialAIManagerList>
{
public:
	TutorialAIManager* ActiveTutorialAIManager() const { return m_ActiveTutorialAIManager.Get(); }

	// An index beyond the list only switches all of them off.
	void SetActiveManager(int inIndex);
	void SetStateToAllManagers(bool inIsActive);

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<engine::SceneObject>> m_TutorialAIManagers;
	engine::Ref<TutorialAIManager> m_ActiveTutorialAIManager;
};

// What nodes ask about the tutorial.
namespace AITutorialUtils
{

// The bots are to be gentle with a learner.
bool IsTutorialActive();
engine::Vector3 GetActiveTutorialPivot();
// -1: none.
float GetActiveTutorialPivotRange();
int GetTutorialState();
// Where the way from the origin to the target crosses the circle around the pivot; zero when it misses it.
engine::Vector3 GetTargetProjectedOnRange(const engine::Vector3& inOrigin, const engine::Vector3& inPivot,
                                          const engine::Vector3& inTarget, float inRange);

} // namespace AITutorialUtils
