#include "game/ai/framework/BrainTreeBuilder.h"

#include "engine/core/Resources.h"
#include "game/characters/records/BaseMemory.h"
#include "game/defs/match/TeamAIDefs.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

namespace
{

std::map<std::string, int> g_Wishes;
std::string g_Story;

class WishOfTest final : public DesireBaseAbstract
{
public:
	explicit WishOfTest(std::string inName) : m_Name(std::move(inName)) {}
	int GetDesireAmount() const override { return g_Wishes[m_Name]; }
	void OnTick(float) override {}
	void OnDesireWin() override { g_Story += "+" + m_Name + " "; }
	void OnDesireLost() override { g_Story += "-" + m_Name + " "; }

private:
	std::string m_Name;
};

class DeedOfTest final : public BehaviorNode
{
public:
	explicit DeedOfTest(std::string inName) : m_Name(std::move(inName)) {}
	void OnTick(float) override { g_Story += m_Name + " "; }

private:
	std::string m_Name;
};

class BrainTreeTest : public testing::Test
{
protected:
	BrainTreeTest() : m_Memory(TeamAIDefs::Side::Team1AI)
	{
		g_Wishes.clear();
		g_Story.clear();
	}

	void Grow(const std::string& inXml)
	{
		const auto text = std::make_shared<BrainText>(BrainText{inXml, "Tree.xml"});
		BrainTreeBuilder builder({{GameDefs::EnemyType::DeltaSoldier, text}});
		builder.RegisterCustomDesire("Wish", [](const FactoryDefs::Parameters& inParameters, BaseMemory&) {
			return std::make_unique<WishOfTest>(FactoryDefs::GetParameter<std::string>("ParameterName", inParameters));
		});
		builder.RegisterCustomBehavior("Deed", [](const FactoryDefs::Parameters& inParameters, BaseMemory&) {
			return std::make_unique<DeedOfTest>(FactoryDefs::GetParameter<std::string>("ParameterName", inParameters));
		});
		m_Tree = builder.CreateBrainTree(GameDefs::EnemyType::DeltaSoldier, m_Memory);
		ASSERT_NE(m_Tree, nullptr);
		m_Tree->OnCreate();
		m_Tree->OnActivate();
	}
	std::string Tick()
	{
		g_Story.clear();
		m_Tree->OnTick(0.1f);
		return g_Story;
	}

	BaseMemory m_Memory;
	std::unique_ptr<BrainTree::Behavior> m_Tree;
};

std::string TwoWishes(const std::string& inParent)
{
	return "<Behavior Type='" + inParent +
	       "'><Desire Type='Wish' ParameterName='eat'><Behavior Type='Deed' ParameterName='eating'/></Desire>"
	       "<Desire Type='Wish' ParameterName='sleep'><Behavior Type='Deed' ParameterName='sleeping'/></Desire>"
	       "</Behavior>";
}

} // namespace

TEST_F(BrainTreeTest, ASelectorDoesWhatItWantsMost)
{
	Grow(TwoWishes("Selector"));
	g_Wishes = {{"eat", 1}, {"sleep", 2}};
	EXPECT_EQ(Tick(), "+sleep sleeping ");
	EXPECT_EQ(Tick(), "sleeping ");
	g_Wishes["eat"] = 3;
	EXPECT_EQ(Tick(), "-sleep +eat eating ");
}

TEST_F(BrainTreeTest, AParallelDoesAllThatItWants)
{
	Grow(TwoWishes("Parallel"));
	g_Wishes = {{"eat", 1}, {"sleep", 2}};
	EXPECT_NE(Tick().find("eating"), std::string::npos);
	EXPECT_NE(g_Story.find("sleeping"), std::string::npos);
	g_Wishes["eat"] = 0;
	Tick();
	EXPECT_EQ(Tick(), "sleeping ");
}

TEST_F(BrainTreeTest, WhatIsAlwaysTrueFillsTheTimeBetweenWishes)
{
	Grow("<Behavior Type='Selector'><Desire Type='Wish' ParameterName='eat'><Behavior Type='Deed' "
	     "ParameterName='eating'/></Desire><Desire Type='True'><Behavior Type='Deed' "
	     "ParameterName='waiting'/></Desire></Behavior>");
	EXPECT_EQ(Tick(), "waiting ");
	g_Wishes["eat"] = 2;
	EXPECT_EQ(Tick(), "+eat eating ");
	g_Wishes["eat"] = 0;
	EXPECT_EQ(Tick(), "-eat waiting ");
}
