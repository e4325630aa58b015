#pragma once

#include "engine/core/SceneObject.h"
#include "game/core/scene/ComponentSingleton.h"

#include <vector>

// One stage of the tutorial: where its bots stay, and between which points they walk.
class TutorialAIManager final : public engine::Component
{
public:
	engine::SceneObject* Pivot() const { return m_Pivot.Get(); }
	float Range() const { return m_Range; }
	const std::vector<engine::Ref<engine::SceneObject>>& MoveBetweenPoints() const { return m_MoveBetweenPoints; }

	static void Describe(engine::TypeDescription& outType);
	// Disables its object outside the tutorial.
	void HandleCreated() override;

private:
	engine::Ref<engine::SceneObject> m_Pivot;
	float m_Range = -1.0f; // metres
	std::vector<engine::Ref<engine::SceneObject>> m_MoveBetweenPoints;
};

// The stages of the tutorial. One of them is active at a time.
class TutorialAIManagerList final : public Singletons::ComponentSingleton<TutorialAIManagerList>
{
public:
	TutorialAIManager* ActiveTutorialAIManager() const { return m_ActiveTutorialAIManager.Get(); }

	// An index beyond the list only disables all of them.
	void SetActiveManager(int inIndex);
	void SetStateToAllManagers(bool inIsActive);

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<engine::SceneObject>> m_TutorialAIManagers;
	engine::Ref<TutorialAIManager> m_ActiveTutorialAIManager;
};
