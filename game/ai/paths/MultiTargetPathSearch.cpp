#include "game/ai/paths/MultiTargetPathSearch.h"

#include "engine/core/Log.h"
#include "engine/navigation/PathSeeker.h"
#include "game/ai/paths/SoldierABPath.h"
#include "game/characters/records/BasicBrain.h"

MultiTargetPathSearch::MultiTargetPathSearch(engine::SceneObject& inBrainTransform, int inSeekerCount,
                                             float inIdealEnemyDistance, std::uint32_t inTagMask,
                                             const std::array<int, 32>& inTagPenalties)
    : m_BrainTransform(inBrainTransform), m_Container(engine::SceneObject::Create("Seekers", &inBrainTransform)),
      m_IdealEnemyDistance(inIdealEnemyDistance)
{
	for (int i = 0; i < inSeekerCount; ++i)
	{
		engine::SceneObject& object = engine::SceneObject::Create("Seeker " + std::to_string(i), m_Container.Get());
		m_Seekers.emplace_back(object.AddComponent<engine::PathSeeker>());
		m_Seekers.back()->SetTraversableTags(inTagMask);
		m_Seekers.back()->SetTagPenalties(inTagPenalties);
	}
}

bool MultiTargetPathSearch::SearchPath(const std::vector<engine::Vector3>& inTargets,
                                       const std::vector<BasicBrain*>& inEnemies, bool inComputeDistanceCost)
{
	if (!m_CanSearchAgain)
	{
		return false;
	}
	if (inTargets.size() > m_Seekers.size())
	{
		engine::Log::Error("More targets [" + std::to_string(inTargets.size()) + "] than seekers [" +
		                   std::to_string(m_Seekers.size()) + "]!");
		return false;
	}
	m_PathCache.clear();
	m_PathsToComplete = 0;
	for (std::size_t i = 0; i < inTargets.size() && m_BrainTransform; ++i)
	{
		constexpr int NOBODY = -1;
		m_PathCache.push_back(std::make_shared<SoldierABPath>(NOBODY, m_BrainTransform->Position(), inTargets[i],
		                                                      inEnemies, m_IdealEnemyDistance, inComputeDistanceCost));
		const engine::Ref<MultiTargetPathSearch> self(this);
		const bool hasBegun = m_Seekers[i] && m_Seekers[i]->StartPath(m_PathCache.back(), [self](const auto&) {
			if (self)
			{
				self->HandlePathFinished();
			}
		});
		m_PathsToComplete += hasBegun ? 1 : 0;
	}
	m_CanSearchAgain = m_PathsToComplete == 0;
	return m_PathsToComplete > 0;
}

void MultiTargetPathSearch::HandlePathFinished()
{
	if (--m_PathsToComplete == 0)
	{
		m_CanSearchAgain = true;
		OnPathCompleted(m_PathCache);
	}
}

void MultiTargetPathSearch::Release()
{
	m_PathCache.clear();
	m_Seekers.clear();
	if (m_Container)
	{
		m_Container->Destroy();
	}
}
