#include "apps/scripted/ScriptedInput.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Selectable.h"
#include "game/menus/tooltips/TooltipManager.h"
#include "tests/engine/ui/ScreenTest.h"
#include "tests/support/Frames.h"
#include "unused/menus/tooltips/ExtensionMethods.h"

using namespace engine;
using namespace Tipvane;

// Two buttons with the same tooltip style, at 100 and at 900 from the left.
class TooltipsTest : public ScreenTest
{
protected:
	void SetUp() override
	{
		ScreenTest::SetUp();
		Input::SetSource(&m_Script);
		MakeTemplate(
		    "Bubble",
		    R"(<Object name="Bubble"><UiRect Size="160 60"/><Image/><TooltipStyle tipOffset="10" mainTextContainer="Text"/>
			<Object name="Text"><UiRect Size="100 40"/><LayoutElement/><Label Text="It costs %price% cash"/></Object></Object>)");
		Show(R"(<TooltipManager/>
			<Object name="A"><UiRect Anchors="BottomLeft" Pivot="0 0" Position="100 200" Size="60 40"/><Image/><Button/><TooltipTrigger tooltipStyle="Bubble"/></Object>
			<Object name="B"><UiRect Anchors="BottomLeft" Pivot="0 0" Position="900 440" Size="60 40"/><Image/><TooltipTrigger tooltipStyle="Bubble"/></Object>)");
		for (const char* name : {"A", "B"})
		{
			Get<TooltipTrigger>(name).SetText("price", name);
		}
	}
	void TearDown() override
	{
		ScreenTest::TearDown();
		Input::SetSource(nullptr);
	}

	void Click(Vector2 inPlace)
	{
		m_Script.PutMouse(inPlace).Wait(0.1).Press(KeyCode::MouseLeft, 0.1).Wait(0.2);
		RunSeconds(0.6);
	}

	// Returns the text of the visible tooltip, or an empty string.
	static std::string Seen()
	{
		const std::vector<SceneObject*> bubbles = TooltipManager::Instance()->VisibleTooltips();
		return bubbles.empty() ? std::string() : bubbles.front()->GetComponentInChildren<Label>()->Text();
	}

	ScriptedInput m_Script;
};

TEST_F(TooltipsTest, ClickOpensATooltipAndTheNextOneClosesIt)
{
	Click({130, 220});
	EXPECT_EQ(Seen(), "It costs A cash");
	Click({130, 220});
	EXPECT_EQ(Seen(), "");
	Click({130, 220});
	Click({930, 460});
	EXPECT_EQ(Seen(), "It costs B cash");
	Click({500, 30});
	EXPECT_EQ(Seen(), "");

	Click({130, 220});
	TooltipManager::HideAll();
	EXPECT_EQ(Seen(), "");
	// The click that closes a tooltip presses no button; the next one does.
	EXPECT_FALSE(Get<Button>("A").IsInteractable());
	RunFrame();
	EXPECT_TRUE(Get<Button>("A").IsInteractable());

	Click({130, 220});
	m_Screen->Find("A")->SetActive(false);
	EXPECT_EQ(Seen(), "") << "its element is gone";
}

TEST_F(TooltipsTest, TapOpensATooltipAndTheNextOneClosesIt)
{
	const auto tap = [this](Vector2 inPlace) {
		m_Script.Tap(0, inPlace, 0.1);
		RunSeconds(0.6);
	};
	tap({130, 220});
	EXPECT_EQ(Seen(), "It costs A cash");
	tap({500, 30});
	EXPECT_EQ(Seen(), "") << "also on a computer with a touch screen";
}

TEST_F(TooltipsTest, TimedTooltipClosesAutomatically)
{
	auto& a = Get<TooltipTrigger>("A");
	a.Popup(1.0f);
	RunSeconds(0.8);
	EXPECT_EQ(Seen(), "It costs A cash");
	RunSeconds(0.4);
	EXPECT_EQ(Seen(), "");
	TooltipManager::Instance()->tooltipsEnabled = false;
	a.Popup(1.0f);
	RunSeconds(0.3);
	EXPECT_EQ(Seen(), "");
}

TEST_F(TooltipsTest, ButtonOpensATooltipForTenSeconds)
{
	Show(R"(<TooltipManager/>
		<Object name="Ask"><UiRect Anchors="BottomLeft" Pivot="0 0" Position="100 200" Size="60 40"/><Image/>
			<Button><Clicked><Call Target="." Operation="ButtonPressed"/></Clicked></Button><TooltipTrigger tooltipStyle="Bubble"/><TooltipTap/></Object>
		<Object name="Enough"><Button/><HideAllTooltips/></Object>)");
	Get<TooltipTrigger>("Ask").SetText("price", "Ask");
	for (const bool isClosed : {false, true})
	{
		Get<Button>("Ask").Click();
		RunSeconds(9.0);
		EXPECT_EQ(Seen(), "It costs Ask cash");
		if (isClosed)
		{
			Get<Button>("Enough").Click();
			EXPECT_EQ(Seen(), "");
		}
		RunSeconds(1.5);
		EXPECT_EQ(Seen(), "");
	}
}

TEST_F(TooltipsTest, TooltipStaysOnTheScreen)
{
	const auto place = [] {
		UiRect& bubble = UiRect::Get(*TooltipManager::Instance()->VisibleTooltips().front());
		const auto corners = bubble.WorldCorners();
		return Rect{corners[0].X, corners[0].Y, corners[2].X - corners[0].X, corners[2].Y - corners[0].Y};
	};
	Click({130, 220});
	EXPECT_FLOAT_EQ(place().X, 150.0f);
	EXPECT_FLOAT_EQ(place().Y, 230.0f);
	// There is no room above the button, nor to its right.
	Click({930, 460});
	EXPECT_FLOAT_EQ(place().Right(), 910.0f);
	EXPECT_FLOAT_EQ(place().Top(), 450.0f);
}

TEST(TooltipFieldsTest, FieldsFollowTheStyleAndKeepTheirValues)
{
	const std::string delimiter = TooltipManager::TextFieldDelimiter;
	std::vector<ParameterizedTextField> texts = {{"price", delimiter + "price" + delimiter, "30"},
	                                             {"gone", delimiter + "gone" + delimiter, "?"}};
	ExtensionMethods::FillParameterizedTextFields(texts, {"%price% of 100% cash, %price% left", "for %имя%"},
	                                              delimiter);
	ASSERT_EQ(texts.size(), 2u);
	EXPECT_EQ(texts[0].value, "30");
	EXPECT_EQ(texts[1].name, "имя");

	const SceneObject& style = *MakeTemplate("Style", R"(<Object name="Style">
		<Object name="Icon"><Image/><DynamicImage placeholderName="%icon%"/></Object>
		<Object name="More"><DynamicSection placeholderName="%more%"/></Object>
	</Object>)")
	                                .Instantiate();
	std::vector<DynamicImageField> images;
	std::vector<DynamicSectionField> sections = {{"more", true}};
	ExtensionMethods::FillDynamicImageFields(images, style, delimiter);
	ExtensionMethods::FillDynamicSectionFields(sections, style, delimiter);
	ASSERT_EQ(images.size(), 1u);
	EXPECT_EQ(images[0].name, "icon");
	ASSERT_EQ(sections.size(), 1u);
	EXPECT_TRUE(sections[0].isOn);
}

TEST(TooltipOverflowTest, SuggestsTheOtherSide)
{
	using enum TipPosition;
	constexpr TooltipOverflow ALL{true, true, true, true};
	constexpr TooltipOverflow TOP{.TopRightCorner = true, .TopLeftCorner = true};
	constexpr TooltipOverflow BOTTOM{.BottomRightCorner = true, .BottomLeftCorner = true};
	constexpr TooltipOverflow ONE{.TopRightCorner = true};
	const struct
	{
		TooltipOverflow Out;
		TipPosition Position;
		TipPosition Better;
	} cases[] = {{TOP, TopRightCorner, BottomRightCorner}, {ALL, TopMiddle, BottomLeftCorner},
	             {ONE, TopRightCorner, TopRightCorner},    {BOTTOM, MouseBottomMiddle, MouseTopMiddle},
	             {ALL, CanvasTopMiddle, CanvasTopMiddle},  {ALL, LeftMiddle, BottomRightCorner}};
	for (const auto& entry : cases)
	{
		EXPECT_EQ(entry.Out.SuggestNewPosition(entry.Position), entry.Better) << static_cast<int>(entry.Position);
	}
}
