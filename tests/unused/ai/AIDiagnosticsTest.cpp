#include "unused/ai/framework/AIDiagnostics.h"

#include <gtest/gtest.h>

TEST(AIDiagnosticsTest, DumpsADesireTreeWithActiveDesiresInRed)
{
	const AIDesireInfoList desires({{2, "Shoot(near)", 20, "Fight", {"no target", "", "reloads"}},
	                                {1, "Fight(1)", 5, "Root(0)", {}},
	                                {2, "Hide", 0, "Fight(1)", {}},
	                                {1, "Drill", 0, "Root", {"no safe"}},
	                                {3, "Shoot again", 0, "Fight", {}},
	                                {1, "Of another", 0, "Stranger", {}}});
	std::string text;
	desires.DumpChildren(text, "Root", "000000FF", 1);
	EXPECT_EQ(text,
	          "Drill:0 (no safe)\n"
	          "</color><color=\"#FF0000FF\">Fight(1):5 ()</color><color=\"#000000FF\">\n"
	          "  Hide:0 ()\n"
	          "  </color><color=\"#FF0000FF\">Shoot(near):20 (no target, reloads)</color><color=\"#000000FF\">\n");
}

TEST(AIDiagnosticsTest, CircularLogKeepsItsLastLinesInOrder)
{
	AICircularLog log(3, "");
	EXPECT_EQ(log.ToString(), "");
	log.Add("sees him");
	log.Add("aims");
	EXPECT_EQ(log.ToString(), "sees him\naims\n");
	log.Add("shoots");
	log.Add("misses");
	EXPECT_EQ(log.ToString(), "aims\nshoots\nmisses\n");
}

TEST(AIDiagnosticsTest, DesireNameComesFromItsClassName)
{
	EXPECT_EQ(AIBTUtils::GetDesireName("AI.Nodes.DesireGoBack"), "GoBack");
	EXPECT_EQ(AIBTUtils::GetDesireName("Nodes.DesireOfDesires"), "Ofs");
	EXPECT_EQ(AIBTUtils::GetDesireName("DesireGoBack"), "");
	EXPECT_EQ(AIBTUtils::GetDesireName(""), "");
}
