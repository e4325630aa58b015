#pragma once

#include "engine/animation/Animator.h"

#include "tests/game/ai/Arena.h"

class LeapsTest : public ArenaTest
{
protected:
	void SetUp() override
	{
		ArenaTest::SetUp();
		m_Leaper = PutGuard();
		m_Enemy = Put("Visitor", {20.0f, 0.1f, 20.0f});
		Run(0.5);
	}

	HumanMemory& Memory() const { return MindOf(*m_Leaper).HumanMemory(); }
	HumanResources& Resources() const { return *Memory().HumanResources; }
	engine::Animator& Animator() const { return *m_Leaper->GetComponentInChildren<engine::Animator>(); }
	void PutEnemy(const engine::Vector3& inPosition)
	{
		m_Enemy->SetPosition(inPosition);
		Memory().Targets.RecommendedTarget = MindOf(*m_Enemy);
		Memory().Targets.SetRecommendedMovePosition(inPosition);
	}

	engine::Ref<engine::SceneObject> m_Leaper;
	engine::Ref<engine::SceneObject> m_Enemy;
};
