#include "game/characters/appearance/LipSyncData.h"

#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using LipState = LipSyncData::LipState;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

TEST(LipSync, PhonemesFollowTheTime)
{
	const auto data = LipSyncData::FromString("0;100;x\r\n120;260; AA \r\n\r\n260;400;m\r\n");
	ASSERT_NE(data, nullptr);
	EXPECT_FLOAT_EQ(data->Length(), 0.4f);
	std::vector<LipState> heard;
	for (const float time : {0.05f, 0.11f, 0.15f, 0.25f, 0.27f, 0.3f, 0.41f})
	{
		heard.push_back(data->EvalTime(time));
	}
	// A gap prolongs the phoneme before it, and the first call after a change still returns the old one.
	EXPECT_THAT(heard, ElementsAre(LipState::Rest, LipState::Rest, LipState::AA, LipState::AA, LipState::AA,
	                               LipState::m, LipState::Rest));
}

TEST(LipSync, DamagedLinesAreRepairedOrSkipped)
{
	LogLines log;
	const auto data = LipSyncData::FromString("0;100;aa\n100;200;AA;\n1e;2;AA\n50;300;b\n");
	ASSERT_NE(data, nullptr);
	ASSERT_EQ(data->Frames().size(), 2u);
	EXPECT_EQ(data->Frames()[0].m_Lip, LipState::Rest);
	EXPECT_THAT(log.Complaints(),
	            ElementsAre("possibly damaged lipsync data line (unknown phoneme) 0;100;aa",
	                        "possibly damaged lipsync data line 100;200;AA;",
	                        "possibly damaged lipsync data line (start time value) 1e;2;AA",
	                        "Possibly damaged lipsync data, next frame lower start time then end time, line 50;300;b"));
	EXPECT_EQ(LipSyncData::FromString("\n\n"), nullptr);
}
