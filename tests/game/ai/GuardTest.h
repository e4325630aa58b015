#pragma once

#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/memory/HumanResources.h"

#include "tests/game/ai/Arena.h"

// A guard in the middle, and an enemy far away.
class GuardTest : public ArenaTest
{
protected:
	void SetUp() override
	{
		ArenaTest::SetUp();
		m_Body = PutGuard();
		m_Visitor = Put("Visitor", {20.0f, 0.0f, 20.0f});
		TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(*m_Visitor), TeamAIDefs::Side::Team2);
		Run(0.5);
	}

	HumanMemory& Memory() const { return MindOf(*m_Body).HumanMemory(); }
	HumanResources& Resources() const { return *Memory().HumanResources; }
	void Target()
	{
		Memory().Targets.RecommendedTarget = MindOf(*m_Visitor);
		Memory().Targets.SetRecommendedMovePosition(m_Visitor->Position());
	}

	engine::Ref<engine::SceneObject> m_Body;
	engine::Ref<engine::SceneObject> m_Visitor;
};
