#pragma once

#include "apps/scripted/ScriptedInput.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "game/menus/tooltips/TooltipManager.h"
#include "game/menus/tooltips/TooltipTrigger.h"

#include "tests/engine/ui/ScreenTest.h"
#include "tests/support/Frames.h"

// Two buttons with the same tooltip style, at 100 and at 900 from the left.
class TooltipsTest : public ScreenTest
{
protected:
	void SetUp() override
	{
		ScreenTest::SetUp();
		engine::Input::SetSource(&m_Script);
		MakeTemplate(
		    "Bubble",
		    R"(<Object name="Bubble"><UiRect Size="160 60"/><Image/><TooltipStyle tipOffset="10" mainTextContainer="Text"/>
			<Object name="Text"><UiRect Size="100 40"/><LayoutElement/><Label Text="It costs %price% cash"/></Object></Object>)");
		Show(R"(<TooltipManager/>
			<Object name="A"><UiRect Anchors="BottomLeft" Pivot="0 0" Position="100 200" Size="60 40"/><Image/><Button/><TooltipTrigger tooltipStyle="Bubble"/></Object>
			<Object name="B"><UiRect Anchors="BottomLeft" Pivot="0 0" Position="900 440" Size="60 40"/><Image/><TooltipTrigger tooltipStyle="Bubble"/></Object>)");
		for (const char* name : {"A", "B"})
		{
			Get<Tipvane::TooltipTrigger>(name).SetText("price", name);
		}
	}
	void TearDown() override
	{
		ScreenTest::TearDown();
		engine::Input::SetSource(nullptr);
	}

	void Click(engine::Vector2 inPlace)
	{
		m_Script.PutMouse(inPlace).Wait(0.1).Press(engine::KeyCode::MouseLeft, 0.1).Wait(0.2);
		RunSeconds(0.6);
	}

	// Returns the text of the visible tooltip, or an empty string.
	static std::string Seen()
	{
		const std::vector<engine::SceneObject*> bubbles = Tipvane::TooltipManager::Instance()->VisibleTooltips();
		return bubbles.empty() ? std::string() : bubbles.front()->GetComponentInChildren<engine::Label>()->Text();
	}

	ScriptedInput m_Script;
};
