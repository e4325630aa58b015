#include "engine/core/Scene.h"
#include "engine/ui/Toggle.h"
#include "game/core/data/JsonRecord.h"
#include "game/defs/match/GameMode.h"
#include "unused/backend/matchmaking/CasualToggleManager.h"
#include "unused/backend/protocol/UnreadRecords.h"

#include "tests/support/Processes.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

TEST(RestRequestTest, SessionTicketMayBeMissing)
{
	const auto given = JsonRecord::Parse<NMMSessionTokenResponseRootData>(
	    R"({"code": 200, "status": "OK", "data": {"SessionTicket": "session"}})");
	EXPECT_EQ(given.code, 200);
	EXPECT_EQ(given.data.value().SessionTicket, "session");
	EXPECT_FALSE(JsonRecord::Parse<NMMSessionTokenResponseRootData>(R"({"code": 401, "data": null})").data);
}

TEST(CasualToggleTest, LastChangedToggleDecidesTheGameMode)
{
	using GameDefs::GameMode;
	engine::SceneObject& menu = *MakeTemplate("Menu", R"(
<Object name="Menu">
	<CasualToggleManager m_CasualToggle="Casual" m_RankedToggle="Ranked"/>
	<Object name="Casual"><Toggle IsOn="true"/></Object>
	<Object name="Ranked"><Toggle/></Object>
</Object>)")
	                                 .Instantiate();
	RunFrames(0.1);
	const auto isCasual = [] { return GameMode::ModeType() == GameMode::GameModeType::Casual; };
	EXPECT_TRUE(isCasual());
	const std::vector<engine::Toggle*> toggles = menu.GetComponentsInChildren<engine::Toggle>();
	ASSERT_EQ(toggles.size(), 2u);
	const auto change = [](engine::Toggle* outToggle) { outToggle->SetOn(!outToggle->IsOn()); };
	change(toggles[1]);
	EXPECT_FALSE(isCasual());
	change(toggles[0]);
	EXPECT_TRUE(isCasual());
	menu.SetActive(false);
	change(toggles[1]);
	EXPECT_TRUE(isCasual()) << "hidden toggles have no effect";
	engine::Scenes::Clear();
}
