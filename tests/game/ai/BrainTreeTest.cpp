#include "game/ai/framework/BrainTreeBuilder.h"

#include "engine/core/Resources.h"
#include "game/characters/records/BaseMemory.h"
#include "game/defs/match/TeamAIDefs.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

namespace
{

std::map<std::string, int> g_Utilities;
std::string g_Log;

class TestDesire final : public DesireBaseAbstract
{
public:
	explicit TestDesire(std::string inName) : m_Name(std::move(inName)) {}
	int GetDesireAmount() const override { return g_Utilities[m_Name]; }
	void OnTick(float) override {}
	void OnDesireWin() override { g_Log += "+" + m_Name + " "; }
	void OnDesireLost() override { g_Log += "-" + m_Name + " "; }

private:
	std::string m_Name;
};

class TestBehavior final : public BehaviorNode
{
public:
	explicit TestBehavior(std::string inName) : m_Name(std::move(inName)) {}
	void OnTick(float) override { g_Log += m_Name + " "; }

private:
	std::string m_Name;
};

class BehaviorTreeTest : public testing::Test
{
protected:
	BehaviorTreeTest() : m_Memory(TeamAIDefs::Side::Team1AI)
	{
		g_Utilities.clear();
		g_Log.clear();
	}

	void BuildTree(const std::string& inXml)
	{
		const auto text = std::make_shared<BrainText>(BrainText{inXml, "Tree.xml"});
		BrainTreeBuilder builder({{GameDefs::EnemyType::DeltaSoldier, text}});
		builder.RegisterCustomDesire("Wish", [](const FactoryDefs::Parameters& inParameters, BaseMemory&) {
			return std::make_unique<TestDesire>(FactoryDefs::GetParameter<std::string>("ParameterName", inParameters));
		});
		builder.RegisterCustomBehavior("Deed", [](const FactoryDefs::Parameters& inParameters, BaseMemory&) {
			return std::make_unique<TestBehavior>(
			    FactoryDefs::GetParameter<std::string>("ParameterName", inParameters));
		});
		m_Tree = builder.CreateBrainTree(GameDefs::EnemyType::DeltaSoldier, m_Memory);
		ASSERT_NE(m_Tree, nullptr);
		m_Tree->OnCreate();
		m_Tree->OnActivate();
	}
	std::string Tick()
	{
		g_Log.clear();
		m_Tree->OnTick(0.1f);
		return g_Log;
	}

	BaseMemory m_Memory;
	std::unique_ptr<BrainTree::Behavior> m_Tree;
};

std::string TwoDesires(const std::string& inParent)
{
	return "<Behavior Type='" + inParent +
	       "'><Desire Type='Wish' ParameterName='eat'><Behavior Type='Deed' ParameterName='eating'/></Desire>"
	       "<Desire Type='Wish' ParameterName='sleep'><Behavior Type='Deed' ParameterName='sleeping'/></Desire>"
	       "</Behavior>";
}

} // namespace

TEST_F(BehaviorTreeTest, SelectorRunsTheChildWithTheHighestUtility)
{
	BuildTree(TwoDesires("Selector"));
	g_Utilities = {{"eat", 1}, {"sleep", 2}};
	EXPECT_EQ(Tick(), "+sleep sleeping ");
	EXPECT_EQ(Tick(), "sleeping ");
	g_Utilities["eat"] = 3;
	EXPECT_EQ(Tick(), "-sleep +eat eating ");
}

TEST_F(BehaviorTreeTest, ParallelRunsAllChildrenWithPositiveUtility)
{
	BuildTree(TwoDesires("Parallel"));
	g_Utilities = {{"eat", 1}, {"sleep", 2}};
	EXPECT_NE(Tick().find("eating"), std::string::npos);
	EXPECT_NE(g_Log.find("sleeping"), std::string::npos);
	g_Utilities["eat"] = 0;
	Tick();
	EXPECT_EQ(Tick(), "sleeping ");
}

TEST_F(BehaviorTreeTest, TrueDesireRunsWhenNoOtherHasUtility)
{
	BuildTree("<Behavior Type='Selector'><Desire Type='Wish' ParameterName='eat'><Behavior Type='Deed' "
	          "ParameterName='eating'/></Desire><Desire Type='True'><Behavior Type='Deed' "
	          "ParameterName='waiting'/></Desire></Behavior>");
	EXPECT_EQ(Tick(), "waiting ");
	g_Utilities["eat"] = 2;
	EXPECT_EQ(Tick(), "+eat eating ");
	g_Utilities["eat"] = 0;
	EXPECT_EQ(Tick(), "-eat waiting ");
}

TEST_F(BehaviorTreeTest, DecisionsNameTheRunningDesires)
{
	BuildTree("<Behavior Type='Selector'><Desire Type='Wish' ParameterName='fight' ParameterDescription='Fight'>" +
	          TwoDesires("Parallel") +
	          "</Desire><Desire Type='True'><Behavior Type='Deed' ParameterName='waiting'/>"
	          "</Desire></Behavior>");
	g_Utilities = {{"fight", 2}, {"eat", 1}, {"sleep", 0}};
	Tick();
	std::string decisions;
	m_Tree->AppendDecisions(decisions);
	EXPECT_EQ(decisions, " (Fight (Wish))");
}
