#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/hud/markers/HintSystemManager.h"

#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

#include <set>

using engine::UiManager;
using HintSystem::HintSystemManager;

class HintsTest : public testing::Test
{
protected:
	void Load(const std::string& inList)
	{
		engine::Storage::Write("Hints.txt", inList);
		Hints = *MakeTemplate("Hints", R"(
<Object name="Hints"><Canvas/>
	<HintSystemManager m_HintList="Hints" m_CommonText="Common" m_Caption="Personal">
		<m_Texts><Item>Personal</Item><Item>Common</Item><Item>Common</Item></m_Texts>
		<m_Images><Item>Picture</Item><Item>Picture</Item><Item>Picture</Item></m_Images>
	</HintSystemManager>
	<Object name="Common"><UiElement ElementName="Hint_menu_panel_common"/><Label/></Object>
	<Object name="Personal"><UiElement ElementName="Hint_menu_panel_personal"/><Label/></Object>
	<Object name="Heisters"><UiElement ElementName="hint_menu_panel_heisters"/></Object>
	<Object name="Enforcers"><UiElement ElementName="hint_menu_panel_enforcers"/></Object>
	<Object name="Picture"><Image/></Object>
</Object>)")
		             .Instantiate();
		RunFrame();
	}
	std::string TextOf(const char* inName) const { return Hints->Find(inName)->GetComponent<engine::Label>()->Text(); }

	engine::Ref<engine::SceneObject> Hints;
};

TEST_F(HintsTest, ShowsEachHintOnceBeforeRepeating)
{
	Load("");
	auto& manager = *HintSystemManager::Instance();
	manager.StartShowingHints();
	EXPECT_TRUE(UiManager::IsVisible("hint_menu_panel_enforcers"));
	std::set<std::string> texts;
	for (int i = 0; i < 15; ++i)
	{
		EXPECT_TRUE(UiManager::IsVisible("Hint_menu_panel_common"));
		texts.insert(TextOf("Common"));
		RunSeconds(10.6);
	}
	EXPECT_EQ(texts.size(), 15u);
	EXPECT_TRUE(UiManager::IsVisible("hint_menu_panel_heisters"));

	manager.StopShowingHints();
	RunSeconds(12.0);
	EXPECT_FALSE(UiManager::IsVisible("Hint_menu_panel_common"));
}

TEST_F(HintsTest, IgnoresInvalidLines)
{
	LogLines lines;
	Load("\r\nHeister|a#b#c\nheister|x|y\nheister|a#First#b#2#c#3\r\n2|a#Second#b#2#c#3\nNobody|a#Third#b#2#c#3\n"
	     "Heister|a#Fourth#b#2#c#3\n");
	EXPECT_EQ(lines.Complaints(), std::vector<std::string>{"Unknown type in the hint list: Nobody"});
	HintSystemManager::Instance()->StartShowingPersonalHints();
	EXPECT_EQ(TextOf("Personal"), "First");
	EXPECT_TRUE(UiManager::IsVisible("hint_menu_panel_heisters"));
	RunSeconds(10.6);
	EXPECT_EQ(TextOf("Personal"), "Second");
	EXPECT_TRUE(UiManager::IsVisible("hint_menu_panel_enforcers"));
	RunSeconds(10.6);
	EXPECT_EQ(TextOf("Personal"), "First");
}
