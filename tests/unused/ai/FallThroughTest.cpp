#include "game/characters/health/ObjectStatus.h"
#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"
#include "unused/ai/controllers/AttackActionsBase.h"

#include <gtest/gtest.h>

TEST(FallThroughDetectorTest, FallingOutOfTheLevelKillsButStairsDoNot)
{
	const engine::Template body = MakeTemplate("Faller", R"(<Object name="Faller">
		<ObjectStatusWrapper m_HP="100"/><FallThroughDetector m_ObjectStatus="." m_Hips="Hips"/><Object name="Hips"/>
	</Object>)");
	const struct
	{
		float Depth;
		float HipsHeight;
		bool Dies;
	} cases[] = {{299.0f, 0.9f, false}, {301.0f, 0.9f, true}, {0.0f, -4.5f, false}, {0.0f, -5.5f, true}};
	for (const auto& entry : cases)
	{
		engine::SceneObject& faller = *body.Instantiate({0.0f, 10.0f, 0.0f}, {});
		RunSeconds(0.5);
		faller.SetPosition({0.0f, 10.0f - entry.Depth, 0.0f});
		faller.Find("Hips")->SetLocalPosition({0.0f, entry.HipsHeight, 0.0f});
		RunSeconds(3.2);
		EXPECT_EQ(faller.GetComponent<ObjectStatus>()->IsDeath(), entry.Dies) << entry.Depth << " " << entry.HipsHeight;
	}
}
