#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "game/assets/startup/UiABTutorialScreens.h"
#include "game/core/text/TextBase.h"
#include "game/hud/markers/TutorialPopUpHUD.h"
#include "game/settings/options/SettingsManager.h"
#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using engine::UiManager;
using Message = TutorialPopUpHUD::Message;

namespace
{

std::string VisibleMessage()
{
	const engine::SceneObject* panel = engine::FindObject("TutorialPopUpMessage");
	return panel != nullptr && UiManager::IsVisible("TutorialPopUpMessage")
	           ? panel->Find("Text")->GetComponent<engine::Label>()->Text()
	           : "";
}

TutorialPopUpHUD& MakeMessages()
{
	Settings::SettingsManager::Init();
	engine::Template::Load("Gui/HUD/TUTORIAL_HUD").Instantiate();
	TutorialPopUpHUD& messages = *TutorialPopUpHUD::Instance();
	messages.SetHidden(engine::SceneObject::Create("Markers"), engine::SceneObject::Create("Hints"));
	RunFrame();
	return messages;
}

} // namespace

TEST(TutorialPopUpHUDTest, MessageShownWhileAnotherClosesStaysVisible)
{
	TutorialPopUpHUD& messages = MakeMessages();
	const auto textOf = [](const char* inKey) { return TextLocalization::TextBase::Get(inKey); };
	messages.ShowPopUp(Message::DrillPlanted);
	EXPECT_EQ(VisibleMessage(), textOf("TUTORIAL_DrillPlanted"));
	RunSeconds(1.0);
	messages.OnClick();
	RunSeconds(0.2);
	messages.ShowPopUp(Message::DrillSafe);
	RunSeconds(0.6);
	messages.OnClick(); // accidental click while firing
	RunSeconds(1.0);
	EXPECT_EQ(VisibleMessage(), textOf("TUTORIAL_DrillSafe"));
	messages.OnClick();
	messages.OnClick();
	RunSeconds(1.0);
	EXPECT_EQ(VisibleMessage(), "");
	EXPECT_FALSE(UiManager::IsVisible("TutorialPopUp"));
}

TEST(TutorialPopUpHUDTest, MovementHintAppearsOnceThePlayerCanMove)
{
	TutorialPopUpHUD& messages = MakeMessages();
	messages.ShowPopUp(Message::MoveToSafe);
	RunSeconds(1.0);
	messages.OnClick();
	RunSeconds(2.0); // while putting on the mask
	EXPECT_FALSE(UiManager::IsVisible("TutorialMoveAim"));
	RunSeconds(1.0);
	EXPECT_TRUE(UiManager::IsVisible("TutorialMoveAim"));
	messages.ShowPopUp(Message::CopIsComing);
	RunSeconds(0.5);
	EXPECT_FALSE(UiManager::IsVisible("TutorialMoveAim"));
}

// The tutorial panels shown while asset bundles download.
TEST(TutorialPanelsTest, PanelsAdvanceOnTapAndRestart)
{
	const std::vector<std::string> steps = {"1", "1_2", "1_3", "2", "2_2", "2_4", "3"};
	std::string panels;
	for (const char* step : {"1", "1_2", "1_3", "2", "2_2", "2_3", "2_4", "3"})
	{
		panels += "<Object name=\"P" + std::string(step) + "\"><UiElement ElementName=\"Tutorial_Step_" + step +
		          "\"/></Object>";
	}
	const engine::SceneObject& screen =
	    *MakeTemplate("Panels", "<Object name=\"Panels\"><Canvas/><UiABTutorialScreens/>" + panels + "</Object>")
	         .Instantiate();
	RunFrame();
	auto& tutorial = *screen.GetComponent<UiABTutorialScreens>();
	tutorial.StartShowingHints();
	const auto visiblePanels = [&] {
		std::string all;
		for (const char* step : {"1", "1_2", "1_3", "2", "2_2", "2_3", "2_4", "3"})
		{
			all += UiManager::IsVisible("Tutorial_Step_" + std::string(step)) ? step : "";
		}
		return all;
	};
	RunSeconds(1.0);
	std::vector<std::string> seen;
	for (int i = 0; i < 7; ++i)
	{
		seen.push_back(visiblePanels());
		tutorial.TutorialTap();
		RunSeconds(0.5);
	}
	EXPECT_EQ(seen, steps);
	RunSeconds(9.0);
	EXPECT_EQ(visiblePanels(), "1");
}
