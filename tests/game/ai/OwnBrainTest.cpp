// Nodes that the game knows by name, though no tree of its own names them or few of its places let them win, in the
// heads of the bots.

#include "engine/core/Scene.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/memory/HumanResources.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/defs/match/GameMode.h"
#include "tests/game/ai/Arena.h"

using engine::Vector3;

namespace
{

class OwnBrainTest : public ArenaTest
{
protected:
	void SetUp() override {} // each begins with its brain

	// In the place of the one that bots have.
	void Begin(const std::string& inBrain)
	{
		AddTestData();
		ReplaceData("Brains/Soldier.xml", inBrain);
		Open();
	}
	void PutBot()
	{
		m_Bot = engine::Template::Load("Characters/Scripted_VictorHale").Instantiate(Vector3(0.0f, 0.1f, 0.0f), {});
		m_Bot->SetActive(true);
		Run(0.5);
		BrainManager_Component::Instance()->StartBrainTicking();
	}

	engine::Ref<engine::SceneObject> m_Bot;
};

} // namespace

TEST_F(OwnBrainTest, ABotShootsAtTheWindowBeforeItUntilThatIsBroken)
{
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="ShootOnWindows" ParameterDesireValue="20" ParameterDesireValueWhileShooting="25"><Behavior Type="ShootOnWindows"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Empty"/></Desire>
	</Behavior>)");
	const engine::Template glass = engine::Template::Load("Level/Pane");
	const engine::SceneObject& pane = *glass.Instantiate(Vector3(0.0f, 1.4f, 2.2f), {});
	glass.Instantiate(Vector3(0.0f, 1.4f, -2.2f), {});
	PutBot();
	const HumanResources& resources = *MindOf(*m_Bot).HumanMemory().HumanResources;
	const auto shoots = [&] { return resources.AttackShoot.GetValue(); };
	EXPECT_TRUE(RunUntil(shoots, 20.0));
	EXPECT_GT(resources.LookDirection.GetValue().Z, 0.9f) << "not at the one behind him";
	pane.GetComponent<ObjectStatus>()->SetHPDoDamage(-1.0f);
	EXPECT_TRUE(RunUntil([&] { return !shoots(); }, 20.0)) << "it is broken";
}

TEST_F(OwnBrainTest, ATeacherComesToTheLearnerAsFarAsHisCircleGoes)
{
	GameDefs::GameMode::SetIsTutorial(true);
	Begin(R"(<Behavior Type="Selector">
		<Desire Type="IsSelectedGivenTutorialScene" ParameterDesireValue="90" ParameterScene="2"><Behavior Type="StopMovementInTutorial"/></Desire>
		<Desire Type="GoBackInTutorial" ParameterDesireValue="50" ParameterDesireValueWhileMoving="51"><Behavior Type="GoBackInTutorial"/></Desire>
		<Desire Type="MoveToTargetInTutorial" ParameterDesireValue="20" ParameterDesireWhileMoving="21"><Behavior Type="MoveToTargetInTutorial"/></Desire>
		<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="Parallel">
			<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="ReturnToTutorialOrigin"/></Desire>
			<Desire Type="Constant" ParameterDesireValue="1"><Behavior Type="LookAtEnemy"/></Desire>
		</Behavior></Desire>
	</Behavior>)");
	const Vector3 pivot(0.0f, 0.0f, -2.0f);
	Put("Stage", pivot).GetComponent<TutorialAIManagerList>()->SetActiveManager(0);
	PutBot();
	engine::SceneObject& learner = Put("Visitor", {0.0f, 0.1f, 20.0f});
	TeamAIManager_Component::Instance()->ChangeBrainSide(MindOf(learner), TeamAIDefs::Side::Team2);
	HumanMemory& memory = MindOf(*m_Bot).HumanMemory();
	const auto isFromPivot = [&](float inLeast, float inMost) {
		const float distance = engine::Distance(m_Bot->Position(), pivot);
		return distance > inLeast && distance < inMost;
	};
	const auto comes = [&] {
		memory.Targets.RecommendedTarget = MindOf(learner); // whom he need not see
		return isFromPivot(5.0f, 6.5f);
	};
	EXPECT_TRUE(RunUntil(comes, 30.0));
	Run(5.0);
	EXPECT_TRUE(isFromPivot(5.0f, 6.5f)) << m_Bot->Position().Z;

	learner.SetActive(false);
	memory.Targets.RecommendedTarget = nullptr;
	EXPECT_TRUE(RunUntil([&] { return isFromPivot(0.0f, 1.0f); }, 30.0)) << m_Bot->Position().Z;
}
