/*
 * Switches between the tutorial's bot stages by enabling the scene object of one and disabling the
 * others. The lists, pivots and ranges come from the scene through the described fields. Outside
 * the tutorial each stage disables itself when it is created.
 */
#include "game/match/tutorial/TutorialAIManager.h"

#include "engine/core/Fields.h"
#include "game/defs/match/GameMode.h"

namespace
{

const engine::Registration<TutorialAIManager> TUTORIAL_AI_MANAGER_REGISTRATION("TutorialAIManager");
const engine::Registration<TutorialAIManagerList> TUTORIAL_AI_MANAGER_LIST_REGISTRATION("TutorialAIManagerList");

} // namespace

void TutorialAIManager::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Pivot", &TutorialAIManager::m_Pivot);
	outType.Field("m_Range", &TutorialAIManager::m_Range);
	outType.Field("m_MoveBetweenPoints", &TutorialAIManager::m_MoveBetweenPoints);
}

void TutorialAIManager::HandleCreated()
{
	if (!GameDefs::GameMode::IsTutorial())
	{
		Holder().SetActive(false);
	}
}

void TutorialAIManagerList::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_TutorialAIManagers", &TutorialAIManagerList::m_TutorialAIManagers);
}

void TutorialAIManagerList::SetActiveManager(int inIndex)
{
	SetStateToAllManagers(false);
	// A negative index becomes a huge unsigned one, so -1 fails the bounds check just as an index
	// past the end does.
	const auto index = static_cast<std::size_t>(inIndex);
	if (index < m_TutorialAIManagers.size() && m_TutorialAIManagers[index])
	{
		// An entry without the component clears the active manager and stays disabled.
		m_ActiveTutorialAIManager = m_TutorialAIManagers[index]->GetComponent<TutorialAIManager>();
		if (m_ActiveTutorialAIManager)
		{
			m_TutorialAIManagers[index]->SetActive(true);
		}
	}
}

void TutorialAIManagerList::SetStateToAllManagers(bool inIsActive)
{
	for (const engine::Ref<engine::SceneObject>& manager : m_TutorialAIManagers)
	{
		if (manager)
		{
			manager->SetActive(inIsActive);
		}
	}
}
