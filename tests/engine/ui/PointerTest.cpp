#include "apps/scripted/ScriptedInput.h"
#include "engine/core/ComponentType.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiManager.h"
#include "tests/engine/ui/ScreenTest.h"
#include "tests/support/Frames.h"

#include <map>

using namespace engine;

namespace
{

// Fixture of a menu with scripted player input.
class PointerTest : public ScreenTest
{
protected:
	void SetUp() override
	{
		ScreenTest::SetUp();
		Input::SetSource(&m_Player);
	}

	void Play()
	{
		for (int i = 0; i < 200 && !m_Player.IsFinished(); ++i)
		{
			Frame::Run(1.0 / 60.0);
		}
		// A release is processed a frame later.
		Frame::Run(1.0 / 60.0);
		Frame::Run(1.0 / 60.0);
	}

	// Moves the mouse there and clicks.
	void Click(Vector2 inPosition)
	{
		m_Player.PutMouse(inPosition).Wait(0.05).Press(KeyCode::MouseLeft, 0.05).Wait(0.05);
		Play();
	}

	// Selects an element, presses a key and returns the name of the element that has the focus then.
	std::string PressAt(const char* inFrom, KeyCode inKey)
	{
		Get<Button>(inFrom).Select();
		m_Player.Press(inKey, 0.05).Wait(0.1);
		Play();
		return EventSystem::Selected()->Name();
	}

	int& CountClicks(const std::string& inButton)
	{
		int& count = m_Clicks[inButton];
		Get<Button>(inButton).OnClicked.Add([&count] { ++count; });
		return count;
	}

	ScriptedInput m_Player;
	std::map<std::string, int> m_Clicks;
};

} // namespace

TEST_F(PointerTest, ClickReachesTheTopmostInteractableElement)
{
	Show(R"(<Object name="Left"><UiRect Anchors="BottomLeft" Size="200 100"/><Image/><Button/>
			<Object name="Text"><UiRect Anchors="Fill"/><Label Text="Play"/></Object></Object>
		<Object name="Right"><UiRect Anchors="BottomRight" Size="200 100"/><Image/><Button/></Object>
		<Object name="Cover"><UiRect Anchors="BottomRight" Size="100 100"/><Image Color="0 0 0 0"/><CanvasGroup/></Object>)");
	const int& left = CountClicks("Left");
	const int& right = CountClicks("Right");
	Click({100, 50}); // on its text
	EXPECT_EQ(left, 1);
	m_Player.Tap(3, {100, 50}, 0.05);
	Play();
	EXPECT_EQ(left, 2);
	Click({850, 50});
	EXPECT_EQ(right, 1);
	Click({950, 50}); // covered
	EXPECT_EQ(right, 1);
	Get<CanvasGroup>("Cover").SetBlocksPointers(false);
	Click({950, 50});
	EXPECT_EQ(right, 2);
	Get<Button>("Right").SetInteractable(false);
	Click({850, 50});
	EXPECT_EQ(right, 2);

	// Releasing elsewhere cancels the click.
	m_Player.PutMouse({100, 50}).Wait(0.05).Hold(KeyCode::MouseLeft).Wait(0.05).PutMouse({500, 400}).Wait(0.05);
	m_Player.Release(KeyCode::MouseLeft);
	Play();
	EXPECT_EQ(left, 2);
}

TEST_F(PointerTest, SecondClickOfADoubleClickIgnoresNewlyShownElements)
{
	Show(R"(<Object name="Next"><UiRect Anchors="BottomLeft" Size="200 100"/><Image/><Button/></Object>
		<Object name="First"><UiRect Anchors="BottomLeft" Size="200 100"/><Image/><Button/></Object>)");
	const int& next = CountClicks("Next");
	Get<Button>("First").OnClicked.Add([this] { m_Screen->Find("First")->SetActive(false); });
	m_Player.Tap(0, {100, 50}, 0.05).Wait(0.15).Tap(0, {100, 50}, 0.05).Wait(0.5);
	Play();
	EXPECT_EQ(next, 0);
	m_Player.Tap(0, {100, 50}, 0.05).Wait(0.15).Tap(0, {100, 50}, 0.05).Wait(0.1);
	Play();
	EXPECT_EQ(next, 2) << "elements that existed before receive both clicks";
}

TEST_F(PointerTest, PointerOverElementIsKnownInTheSameFrame)
{
	Show(R"(<Object name="Panel"><UiRect Anchors="BottomLeft" Size="200 100"/><Image/></Object>)");
	EXPECT_FALSE(EventSystem::IsPointerOver()); // the mouse has no position yet
	m_Player.Drag(1, {50, 50}, {50, 50}, 1.0).Drag(2, {500, 300}, {500, 300}, 1.0);
	Frame::Run(1.0 / 60.0);
	ASSERT_EQ(Input::Touches().size(), 2u);
	EXPECT_TRUE(EventSystem::IsPointerOver(1));
	EXPECT_FALSE(EventSystem::IsPointerOver(2));
	Play();
	EXPECT_FALSE(EventSystem::IsPointerOver(1));
}

TEST_F(PointerTest, DraggingAListDoesNotPressItsButtons)
{
	Show(R"(<Object name="List"><UiRect Anchors="Fill"/><Image/><RectMask/><ScrollView Content="Content"/>
		<Object name="Content"><UiRect Anchors="TopEdge" Size="0 2000"/>
			<Object name="Row"><UiRect Anchors="TopEdge" Size="0 500"/><Image/><Button/></Object></Object></Object>)");
	const int& clicks = CountClicks("List/Content/Row");
	auto& view = Get<ScrollView>("List");
	EXPECT_NEAR(view.VerticalPosition(), 1.0f, 1e-3f);
	m_Player.Drag(0, {500, 100}, {500, 250}, 0.5);
	Play();
	EXPECT_EQ(clicks, 0);
	EXPECT_LT(view.VerticalPosition(), 0.95f);
	m_Player.Tap(0, {500, 200}, 0.05);
	Play();
	EXPECT_EQ(clicks, 1);

	// Elastic scrolling: a list that is dragged past its end springs back.
	m_Player.Drag(0, {500, 100}, {500, -900}, 0.2).Wait(2.0).Drag(0, {0, 0}, {0, 0}, 0.0);
	Play();
	EXPECT_NEAR(view.VerticalPosition(), 1.0f, 1e-2f);
	m_Player.PutMouse({500, 200}).Wait(0.05).TurnWheel(-2.0f);
	Play();
	EXPECT_LT(view.VerticalPosition(), 0.95f);
}

TEST_F(PointerTest, ListThatIsHeldStillStaysInPlaceWhenReleased)
{
	Show(R"(<Object name="List"><UiRect Anchors="Fill"/><Image/><ScrollView Content="Content"/>
		<Object name="Content"><UiRect Anchors="TopEdge" Size="0 2000"/></Object></Object>)");
	const auto& view = Get<ScrollView>("List");
	m_Player.PutMouse({500, 100}).Wait(0.05).Hold(KeyCode::MouseLeft).Wait(0.05).PutMouse({500, 150}).Wait(0.5);
	Play();
	const float held = view.VerticalPosition();
	EXPECT_LT(held, 0.99f);
	m_Player.Release(KeyCode::MouseLeft).Wait(0.5);
	Play();
	EXPECT_NEAR(view.VerticalPosition(), held, 0.01f);
}

TEST_F(PointerTest, SlidersAndTogglesRaiseEventsOnlyForChanges)
{
	Show(
	    R"(<Object name="Slider"><UiRect Anchors="BottomLeft" Size="200 40"/><Image/><Slider Max="10" IsWhole="true"/></Object>
		<Object name="Tabs"><UiRect Anchors="TopLeft" Size="300 100"/><ToggleGroup/>
			<Object name="A"><UiRect Anchors="BottomLeft" Size="100 100"/><Image/><Toggle Group=".." IsOn="true"/></Object>
			<Object name="B"><UiRect Anchors="BottomRight" Size="100 100"/><Image/><Toggle Group=".."/></Object></Object>)");
	std::vector<float> values;
	Get<Slider>("Slider").OnValueChanged.Add([&values](float inValue) { values.push_back(inValue); });
	Get<Slider>("Slider").SetValue(0.2f);
	m_Player.Drag(0, {40, 20}, {100, 20}, 0.3);
	Play();
	EXPECT_EQ(values, (std::vector<float>{2, 3, 4, 5}));

	std::string changes;
	Get<Toggle>("Tabs/A").OnValueChanged.Add([&changes](bool inIsOn) { changes += inIsOn ? "A+" : "A-"; });
	Get<Toggle>("Tabs/B").OnValueChanged.Add([&changes](bool inIsOn) { changes += inIsOn ? "B+" : "B-"; });
	Click({50, 450}); // already on, and the group keeps one on
	Get<Toggle>("Tabs/A").SetOn(true);
	EXPECT_EQ(changes, "");
	Click({250, 450});
	EXPECT_EQ(changes, "A-B+");
	EXPECT_EQ(Get<ToggleGroup>("Tabs").ActiveToggle(), &Get<Toggle>("Tabs/B"));
}

TEST_F(PointerTest, ArrowKeysSelectTheAdjacentElementNotTheNearestCentre)
{
	// Two buttons under a wide one, and one left of it.
	Show(R"(<Object name="Wide"><UiRect Position="0 40" Size="600 50"/><Image/><Button/></Object>)"
	     R"(<Object name="A"><UiRect Position="-150 -40" Size="280 50"/><Image/><Button/></Object>)"
	     R"(<Object name="B"><UiRect Position="150 -40" Size="280 50"/><Image/><Button/></Object>)"
	     R"(<Object name="Accept"><UiRect Position="0 -100" Size="600 30"/><Image/><Button/></Object>)"
	     R"(<Object name="Play"><UiRect Position="0 -240" Size="600 50"/><Image/><Button/></Object>)"
	     R"(<Object name="Tab"><UiRect Position="-450 40" Size="100 50"/><Image/><Button/></Object>)"
	     R"(<Object name="Card"><UiRect Position="-150 200" Size="300 40"/><Image/><Button/></Object>)"
	     R"(<Object name="News"><UiRect Position="-280 150" Size="40 40"/><Image/><Button/></Object>)");
	EXPECT_EQ(PressAt("A", KeyCode::RightArrow), "B");
	EXPECT_EQ(PressAt("B", KeyCode::DownArrow), "Accept") << "a wide element is below all elements above it";
	EXPECT_EQ(PressAt("Wide", KeyCode::LeftArrow), "Tab");
	EXPECT_EQ(PressAt("Card", KeyCode::DownArrow), "News")
	    << "a small element below the end of a wide one isn't skipped";
}

// A menu page with one offer left, above a navigation bar.
TEST_F(PointerTest, UpAndDownSelectTheNextRow)
{
	Show(R"(<Object name="Safes"><UiRect Position="-400 200" Size="150 50"/><Image/><Button/></Object>
		<Object name="Today"><UiRect Position="-245 200" Size="150 50"/><Image/><Button/></Object>
		<Object name="Offer"><UiRect Position="-50 0" Size="160 260"/><Image/><Button/></Object>
		<Object name="Home"><UiRect Position="-400 -190" Size="90 60"/><Image/><Button/></Object>
		<Object name="Inventory"><UiRect Position="-200 -190" Size="90 60"/><Image/><Button/></Object>
		<Object name="Buy"><UiRect Position="300 -190" Size="300 60"/><Image/><Button/></Object>
		<Object name="House"><UiRect Position="340 200" Size="50 50"/><Image/><Button/></Object>)");
	EXPECT_EQ(PressAt("Today", KeyCode::DownArrow), "Offer");
	EXPECT_EQ(PressAt("Safes", KeyCode::DownArrow), "Offer");
	EXPECT_EQ(PressAt("Buy", KeyCode::RightArrow), "Buy") << "the house is above it";
}

TEST_F(PointerTest, RightSelectsAcrossAGapInTheSameRow)
{
	Show(R"(<Object name="Match"><UiRect Position="295 -77" Size="320 167"/><Image/><Button/></Object>
		<Object name="Safe"><UiRect Position="-362 -142" Size="188 71"/><Image/><Button/></Object>
		<Object name="Tab"><UiRect Position="-186 -217" Size="96 60"/><Image/><Button/></Object>)");
	EXPECT_EQ(PressAt("Safe", KeyCode::RightArrow), "Match");
}

TEST_F(PointerTest, LeftAndRightSelectNoExitButtonOfAnotherRow)
{
	Show(R"(<Object name="Above"><UiRect Position="300 100" Size="200 60"/><Image/><Button/></Object>
		<Object name="Below"><UiRect Position="300 -200" Size="200 60"/><Image/><Button/></Object>
		<Object name="Home"><UiRect Position="-300 -190" Size="90 60"/><Image/><Button><Navigation IsWayOut="true"/></Button></Object>)");
	EXPECT_EQ(PressAt("Above", KeyCode::LeftArrow), "Above");
	EXPECT_EQ(PressAt("Below", KeyCode::LeftArrow), "Home");
}

TEST_F(PointerTest, OppositeDirectionSelectsThePreviousElement)
{
	Show(R"(<Object name="A"><UiRect Position="-100 50" Size="180 50"/><Image/><Button/></Object>
		<Object name="B"><UiRect Position="100 50" Size="180 50"/><Image/><Button/></Object>
		<Object name="Wide"><UiRect Position="0 -50" Size="400 50"/><Image/><Button/></Object>)");
	for (const char* start : {"A", "B"})
	{
		Get<Button>(start).Select();
		m_Player.Press(KeyCode::DownArrow, 0.05).Wait(0.1).Press(KeyCode::UpArrow, 0.05).Wait(0.1);
		Play();
		EXPECT_TRUE(Get<Button>(start).IsSelected()) << start;
	}
}

TEST_F(PointerTest, SubmittingASliderSelectsTheNextElement)
{
	Show(
	    R"(<Object name="Volume"><UiRect Size="200 40"/><Slider Value="0.75"><Navigation Right="../Switch"/></Slider></Object>)"
	    R"(<Object name="Switch"><UiRect/><Button/></Object>)");
	Get<Slider>("Volume").HandleSubmit();
	EXPECT_TRUE(Get<Button>("Switch").IsSelected());
	EXPECT_FLOAT_EQ(Get<Slider>("Volume").Value(), 0.75f);
}

TEST_F(PointerTest, ArrowKeysLeaveASliderAtItsEndOnlyWithANewPress)
{
	Show(R"(<Object name="Volume"><UiRect Size="200 40"/><Image/><Slider Value="0.75"/></Object>)"
	     R"(<Object name="Switch"><UiRect Position="200 0" Size="100 40"/><Image/><Button/></Object>)");
	Get<Slider>("Volume").Select();
	m_Player.Press(KeyCode::RightArrow, 2.0).Wait(0.05);
	Play();
	EXPECT_FLOAT_EQ(Get<Slider>("Volume").Value(), 1.0f);
	EXPECT_EQ(EventSystem::Selected()->Name(), "Volume");
	m_Player.Press(KeyCode::RightArrow, 0.05).Wait(0.05);
	Play();
	EXPECT_EQ(EventSystem::Selected()->Name(), "Switch");
}

TEST_F(PointerTest, RightStickScrollsOnlyAlongTheAxisOfTheList)
{
	Show(R"(<Object name="Row"><UiRect Size="400 100"/><Image/><RectMask/>)"
	     R"(<ScrollView Content="Content" IsHorizontal="true" IsVertical="false"/>)"
	     R"(<Object name="Content"><UiRect Anchors="LeftEdge" Size="2000 0"/></Object></Object>)");
	Frame::Run(1.0 / 60.0);
	m_Player.MoveAxis("Joy1 Axis 5", 1.0f, 0.3);
	Play();
	EXPECT_NEAR(Get<ScrollView>("Row").HorizontalPosition(), 0.0f, 1e-3f);
	m_Player.MoveAxis("Joy1 Axis 4", 1.0f, 0.3);
	Play();
	EXPECT_GT(Get<ScrollView>("Row").HorizontalPosition(), 0.1f);
}

TEST_F(PointerTest, SubmitDoesNotReachElementsBehindAMessage)
{
	Show(R"(<Object name="Below"><UiRect Size="200 50"/><Image/><Button/></Object>)"
	     R"(<Object name="Message"><UiRect Size="400 300"/><Image/>)"
	     R"(<Object name="Ok"><UiRect Position="0 -100" Size="100 50"/><Image/><Button/></Object></Object>)");
	const int& below = CountClicks("Below");
	const int& ok = CountClicks("Message/Ok");
	Get<Button>("Below").Select();
	m_Player.Press(KeyCode::Return, 0.05).Wait(0.1).Press(KeyCode::Return, 0.05);
	Play();
	EXPECT_EQ(below, 0);
	EXPECT_EQ(ok, 1);
}

TEST_F(PointerTest, ArrowKeysSelectAndReturnPresses)
{
	const char* const box = R"(" Size="100 50"/><Image/><Button/></Object>)";
	Show(R"(<Object name="A"><UiRect Position="-200 100)" + std::string(box) +
	     R"(<Object name="B"><UiRect Position="200 100)" + box + R"(<Object name="C"><UiRect Position="-190 -100)" +
	     box);
	const int& clicks = CountClicks("C");
	Get<Button>("A").Select();
	m_Player.Press(KeyCode::RightArrow, 0.05).Wait(0.1);
	Play();
	EXPECT_TRUE(Get<Button>("B").IsSelected());
	m_Player.Press(KeyCode::LeftArrow, 0.05)
	    .Wait(0.1)
	    .Press(KeyCode::DownArrow, 0.05)
	    .Wait(0.1)
	    .Press(KeyCode::Return, 0.05);
	Play();
	EXPECT_TRUE(Get<Button>("C").IsSelected());
	EXPECT_EQ(clicks, 1);
	Click({10, 10}); // outside all elements
	m_Player.Press(KeyCode::Return, 0.05);
	Play();
	EXPECT_EQ(clicks, 2);
	m_Screen->Find("C")->SetActive(false);
	EXPECT_EQ(EventSystem::Selected(), nullptr);
}

TEST_F(PointerTest, FirstKeySelectsTheLargestUncoveredElement)
{
	Show(R"(<Object name="Covered"><UiRect Size="800 200"/><Image/><Button/></Object>
		<Object name="Cover"><UiRect Size="800 200"/><Image/></Object>
		<Object name="Small"><UiRect Anchors="BottomLeft" Size="100 50"/><Image/><Button/></Object>
		<Object name="Large"><UiRect Anchors="BottomRight" Size="300 50"/><Image/><Button/></Object>)");
	const int& clicks = CountClicks("Large");
	m_Player.Press(KeyCode::GamepadButton0, 0.05);
	Play();
	EXPECT_TRUE(Get<Button>("Large").IsSelected());
	EXPECT_EQ(clicks, 0) << "the player hasn't seen the selection yet";
	m_Player.Press(KeyCode::GamepadButton0, 0.05);
	Play();
	EXPECT_EQ(clicks, 1);
	m_Player.Press(KeyCode::UpArrow, 0.05);
	Play();
	EXPECT_FALSE(Get<Button>("Covered").IsSelected());
}

TEST_F(PointerTest, NewScreenSelectsAnElementForGamepadPlayers)
{
	m_Player.PlugGamepad(1, "Pad").Press(GamepadKey(1, 3), 0.05);
	Play();
	Show(R"(<Object name="Go"><UiRect Size="300 50"/><Image/><Button/></Object>)");
	for (int i = 0; i < 60; ++i)
	{
		Frame::Run(1.0 / 60.0);
	}
	EXPECT_TRUE(Get<Button>("Go").IsSelected());
	EXPECT_TRUE(EventSystem::ShowsSelection());
	Click({1.0f, 1.0f});
	EXPECT_FALSE(EventSystem::ShowsSelection()) << "mouse players see the pointer instead";
}

TEST_F(PointerTest, FirstPressOnANewScreenOnlySelectsTheExitButton)
{
	const KeyCode jump = GamepadKey(1, 0);
	m_Player.PlugGamepad(1, "Pad").Press(jump, 0.05);
	Play();
	Show(R"(<Object name="Leave"><UiRect Size="200 50"/><Image/>)"
	     R"(<Button><Navigation IsBeginning="false"/></Button></Object>)");
	const int& presses = CountClicks("Leave");
	m_Player.Wait(1.0).Press(jump, 0.05);
	Play();
	EXPECT_EQ(presses, 0);
	EXPECT_TRUE(Get<Button>("Leave").IsSelected()) << "the player sees what the next press does";
	m_Player.Press(jump, 0.05);
	Play();
	EXPECT_EQ(presses, 1);
}

TEST_F(PointerTest, ExitButtonGetsGamepadFocusAfterAFewIdleSeconds)
{
	m_Player.PlugGamepad(1, "Pad").Press(GamepadKey(1, 0), 0.05);
	Play();
	RunSeconds(5.0);
	Show(R"(<Object name="Leave"><UiRect Size="200 50"/><Image/>)"
	     R"(<Button><Navigation IsBeginning="false"/></Button></Object>)");
	RunSeconds(2.0);
	EXPECT_FALSE(Get<Button>("Leave").IsSelected());
	RunSeconds(1.5);
	EXPECT_TRUE(Get<Button>("Leave").IsSelected());
}

TEST_F(PointerTest, ListScrollsToTheElementSelectedByKeys)
{
	std::string rows;
	for (const char* row : {"0", "1", "2", "3", "4", "5"})
	{
		rows += std::string(R"(<Object name=")") + row + R"("><UiRect Size="200 100"/><Image/><Button/></Object>)";
	}
	Show(
	    R"(<Object name="List"><UiRect Position="0 100" Size="200 240"/><Image/><RectMask/><ScrollView Content="Content"/>
			<Object name="Content"><UiRect Anchors="TopEdge" Size="0 600"/><VerticalLayout/>)" +
	    rows + R"(</Object></Object>
		<Object name="Below"><UiRect Position="0 -200" Size="200 50"/><Image/><Button/></Object>)");
	Frame::Run(1.0 / 60.0);
	const auto press = [this](KeyCode inKey) {
		m_Player.Press(inKey, 0.05).Wait(0.05);
		Play();
		return EventSystem::Selected()->Name();
	};
	Get<Button>("Below").Select();
	EXPECT_EQ(press(KeyCode::UpArrow), "1") << "elements scrolled out of view are not above";
	for (const char* next : {"2", "3", "4", "5", "Below"})
	{
		EXPECT_EQ(press(KeyCode::DownArrow), next);
		EXPECT_TRUE(EventSystem::Selected()->GetComponent<Button>()->IsClickable()) << next;
	}
	// With the focus outside the list, the right stick scrolls it, and so do directions without a target.
	const float end = Get<ScrollView>("List").VerticalPosition();
	m_Player.MoveAxis("Joy1 Axis 5", -1.0f, 0.5);
	Play();
	const float up = Get<ScrollView>("List").VerticalPosition();
	EXPECT_GT(up, end + 0.5f);
	EXPECT_EQ(press(KeyCode::DownArrow), "Below");
	EXPECT_LT(Get<ScrollView>("List").VerticalPosition(), up);
}

// Screens slide their panels out of view without disabling them.
TEST_F(PointerTest, KeysSkipElementsOutsideTheScreen)
{
	Show(R"(<Object name="Seen"><UiRect Size="200 50"/><Image/><Button/></Object>)"
	     R"(<Object name="SlidOut"><UiRect Position="-3000 0" Size="200 50"/><Image/><Button/></Object>)");
	Frame::Run(1.0 / 60.0);
	Get<Button>("Seen").Select();
	m_Player.Press(KeyCode::LeftArrow, 0.05).Wait(0.05);
	Play();
	EXPECT_EQ(EventSystem::Selected()->Name(), "Seen");
}

TEST_F(PointerTest, GamepadSelectionIsRestoredAfterAMessage)
{
	m_Player.PlugGamepad(1, "Pad").Press(GamepadKey(1, 3), 0.05);
	Play();
	Show(R"(<Object name="Large"><UiRect Position="0 200" Size="600 100"/><Image/><Button/></Object>)"
	     R"(<Object name="Row"><UiRect Position="0 -200" Size="1000 50"/><HorizontalLayout/>)"
	     R"(<Object name="News"><UiRect Size="200 50"/><Image/><Button/></Object>)"
	     R"(<Object name="Rules"><UiRect Size="200 50"/><Image/><Button/></Object></Object>)"
	     R"(<Object name="Message" active="false"><UiRect Size="600 600"/><Image/>)"
	     R"(<Object name="Ok"><UiRect Size="300 50"/><Image/><Button/></Object></Object>)");
	const auto wait = [] {
		for (int i = 0; i < 60; ++i)
		{
			Frame::Run(1.0 / 60.0);
		}
	};
	Get<Button>("Row/Rules").Select();
	wait();
	m_Screen->Find("Message")->SetActive(true);
	wait();
	EXPECT_TRUE(Get<Button>("Message/Ok").IsSelected());
	m_Screen->Find("Message")->SetActive(false);
	wait();
	EXPECT_TRUE(Get<Button>("Row/Rules").IsSelected());

	m_Screen->Find("Message")->SetActive(true);
	Get<Button>("Message/Ok").Select(); // dialogs select their own button
	wait();
	m_Screen->Find("Message")->SetActive(false);
	wait();
	EXPECT_TRUE(Get<Button>("Row/Rules").IsSelected());
}

TEST_F(PointerTest, GamepadSelectionStartsAnewOnAReopenedPage)
{
	m_Player.PlugGamepad(1, "Pad").Press(GamepadKey(1, 3), 0.05);
	Play();
	Show(R"(<Object name="Tab"><UiRect Position="-300 200" Size="200 80"/><Image/><Button/></Object>
		<Object name="Page" active="false"><UiRect Size="900 500"/><Image/>
			<Object name="Buy"><UiRect Size="600 100"/><Image/><Button/></Object>
			<Object name="Cross"><UiRect Position="300 200" Size="100 100"/><Image/><Button><Navigation IsWayOut="true"/></Button></Object></Object>)");
	const auto placeAfter = [&](bool inIsShown, bool inCanBuy) {
		m_Screen->Find("Page")->SetActive(inIsShown);
		Get<Button>("Page/Buy").SetInteractable(inCanBuy);
		for (int i = 0; i < 60; ++i)
		{
			Frame::Run(1.0 / 60.0);
		}
		return EventSystem::Selected()->Name();
	};
	EXPECT_EQ(placeAfter(true, true), "Buy");
	EXPECT_EQ(placeAfter(true, false), "Cross") << "after the purchase";
	Get<Button>("Tab").SetInteractable(false); // unavailable as well
	m_Screen->Find("Page")->SetActive(false);
	Frame::Run(0.1);
	Get<Button>("Tab").SetInteractable(true);
	EXPECT_EQ(placeAfter(false, false), "Tab");
	EXPECT_EQ(placeAfter(true, true), "Buy") << "not the exit button of the previous page";
}

TEST_F(PointerTest, GamepadSelectionKeepsItsIndexInARefilledList)
{
	m_Player.PlugGamepad(1, "Pad").Press(GamepadKey(1, 3), 0.05);
	Play();
	Show(R"(<Object name="Tab"><UiRect Position="0 200" Size="600 80"/><Image/><Button/></Object>
		<Object name="List"><UiRect Size="600 100"/><HorizontalLayout/></Object>
		<Object name="Page" active="false"><UiRect Size="900 500"/><Image/></Object>)");
	const engine::Template item =
	    MakeTemplate("ListItem", R"(<Object name="Item"><UiRect Size="200 100"/><Image/><Button/></Object>)");
	SceneObject& list = *m_Screen->Find("List");
	const auto fill = [&] {
		for (SceneObject* old : list.Children())
		{
			old->Destroy();
		}
		for (int i = 0; i < 3; ++i)
		{
			item.Instantiate(&list);
		}
	};
	const auto wait = [] {
		for (int i = 0; i < 60; ++i)
		{
			Frame::Run(1.0 / 60.0);
		}
	};
	const auto place = [&] {
		wait();
		const SceneObject* selected = EventSystem::Selected();
		return selected != nullptr && selected->Parent() == &list ? selected->SiblingIndex() : -1;
	};
	fill();
	list.Children()[2]->GetComponent<Button>()->Select();
	wait();
	m_Screen->Find("Page")->SetActive(true);
	wait();
	fill();
	m_Screen->Find("Page")->SetActive(false);
	EXPECT_EQ(place(), 2);

	list.Children()[2]->GetComponent<Button>()->SetInteractable(false); // sold
	EXPECT_EQ(place(), 1) << "selects its neighbour";
}

TEST_F(PointerTest, GamepadSelectionStaysInARowThatIsAButtonItself)
{
	m_Player.PlugGamepad(1, "Pad").Press(GamepadKey(1, 3), 0.05);
	Play();
	Show(R"(<Object name="Row"><UiRect Size="600 100"/><Image/><Button/><HorizontalLayout/>
		<Object name="Sell"><UiRect Size="100 80"/><Image/><Button/></Object>
		<Object name="Wear"><UiRect Size="100 80"/><Image/><Button/></Object></Object>)");
	Get<Button>("Row/Sell").Select();
	Frame::Run(0.02);
	Get<Button>("Row/Sell").SetInteractable(false);
	for (int i = 0; i < 60; ++i)
	{
		Frame::Run(1.0 / 60.0);
	}
	EXPECT_TRUE(Get<Button>("Row/Wear").IsSelected());
}

TEST_F(PointerTest, GamepadSelectionMovesToTheButtonsShownOverAListItem)
{
	m_Player.PlugGamepad(1, "Pad").Press(GamepadKey(1, 3), 0.05);
	Play();
	Show(R"(<Object name="List"><UiRect Size="700 200"/><Image/><ScrollView/>
			<Object name="First"><UiRect Position="-200 0" Size="150 150"/><Image/><Button/></Object>
			<Object name="Second"><UiRect Position="200 0" Size="150 150"/><Image/><Button/></Object>
			<Object name="Choice" active="false"><UiRect Position="200 0" Size="150 150"/><Image/><Button/>
				<Object name="Take"><UiRect Position="0 40" Size="100 40"/><Image/><Button/></Object>
				<Object name="Info"><UiRect Position="0 -40" Size="100 40"/><Image/><Button/></Object></Object>
			<Object name="Details" active="false"><UiRect Position="200 0" Size="100 40"/><Image/><Button/></Object>
		</Object>
		<Object name="Page" active="false"><UiRect Size="900 500"/><Image/>
			<Object name="Text"><UiRect Position="-200 0" Size="400 400"/><Image/><Button/></Object>
			<Object name="Close"><UiRect Position="200 0" Size="100 40"/><Image/><Button/></Object>
		</Object>)");
	Get<Button>("List/First").Select();
	const auto show = [this](const char* inWhat) {
		m_Screen->Find(inWhat)->SetActive(true);
		m_Player.Wait(1.0).Press(GamepadKey(1, 3), 0.05);
		Play();
		return EventSystem::Selected()->Name();
	};
	m_Player.Wait(0.1).MoveAxis("Joy1 Axis 6", 1.0f, 0.05).Wait(0.1);
	Play();
	ASSERT_TRUE(Get<Button>("List/Second").IsSelected());
	EXPECT_EQ(show("List/Choice"), "Take") << "the area around the buttons closes the choice";
	m_Screen->Find("List/Choice")->SetActive(false);
	m_Player.Wait(1.0).Press(GamepadKey(1, 3), 0.05); // back to the item
	Play();
	EXPECT_EQ(show("List/Details"), "Details");
	EXPECT_EQ(show("Page"), "Text") << "a new page starts at its first element, whatever covers the old position";
}

TEST_F(PointerTest, FirstKeySelectsTheFirstOfEquallyLargeElements)
{
	const char* const box = R"(" Size="200 50"/><Image/><Button/></Object>)";
	Show(R"(<Object name="Last"><UiRect Position="200 -100)" + std::string(box) +
	     R"(<Object name="Second"><UiRect Position="200 100)" + box +
	     R"(<Object name="First"><UiRect Position="-200 100)" + box +
	     R"(<Object name="Third"><UiRect Position="-200 -100)" + box);
	m_Player.Press(KeyCode::GamepadButton0, 0.05);
	Play();
	EXPECT_TRUE(Get<Button>("First").IsSelected());
}

TEST_F(PointerTest, DirectionsPreferElementsStraightAhead)
{
	Show(R"(<Object name="Tab"><UiRect Position="-300 0" Size="100 50"/><Image/><Button/></Object>
		<Object name="Language"><UiRect Size="200 50"/><Image/><Button/></Object>
		<Object name="Effects"><UiRect Position="-140 -100" Size="100 50"/><Image/><Button/></Object>)");
	Get<Button>("Language").Select();
	m_Player.Press(KeyCode::LeftArrow, 0.05);
	Play();
	EXPECT_TRUE(Get<Button>("Tab").IsSelected());
}

TEST_F(PointerTest, OverlappingElementIsNotBeside)
{
	Show(R"(<Object name="Language"><UiRect Size="640 72"/><Image/><Button/></Object>
		<Object name="Volume"><UiRect Position="-80 -80" Size="480 64"/><Image/><Button/></Object>
		<Object name="Switch"><UiRect Position="248 -80" Size="144 64"/><Image/><Button/></Object>)");
	Get<Button>("Switch").Select();
	m_Player.Press(KeyCode::LeftArrow, 0.05);
	Play();
	EXPECT_TRUE(Get<Button>("Volume").IsSelected());
}

TEST_F(PointerTest, DropdownSelectsAnOptionAndClosesOnOutsideClicks)
{
	MakeTemplate("Row", R"(<Object name="Row"><UiRect Size="200 50"/><Image/><Button/>
		<Object name="Text"><UiRect Anchors="Fill"/><Label/></Object></Object>)");
	Show(R"(<Object name="Quality"><UiRect Anchors="TopLeft" Size="200 50"/><Image/>
		<Dropdown Caption="Text" List="List" Row="Row"><Options><Item>Low</Item><Item>Medium</Item><Item>High</Item></Options></Dropdown>
		<Object name="Text"><UiRect Anchors="Fill"/><Label/></Object>
		<Object name="List"><UiRect Anchors="BottomEdge" Pivot="0.5 1" Size="0 50"/><Image/><VerticalLayout/><SizeFitter/></Object></Object>
		<Object name="Below"><UiRect Anchors="Fill"/><Image/><Button/></Object>)");
	auto& quality = Get<Dropdown>("Quality");
	m_Screen->Find("Quality")->SetSiblingIndex(1);
	const int& below = CountClicks("Below");
	std::vector<int> choices;
	quality.OnValueChanged.Add([&choices](int inIndex) { choices.push_back(inIndex); });
	EXPECT_EQ(Get<Label>("Quality/Text").Text(), "Low");

	Click({100, 475});
	ASSERT_TRUE(quality.IsOpen());
	Click({100, 325}); // the third row
	EXPECT_FALSE(quality.IsOpen());
	EXPECT_EQ(choices, std::vector<int>{2});
	EXPECT_EQ(Get<Label>("Quality/Text").Text(), "High");

	// While the list is open, keys stay in it.
	Click({100, 475});
	for (int i = 0; i < 5; ++i)
	{
		m_Player.Press(KeyCode::DownArrow, 0.05).Wait(0.05);
		Play();
	}
	EXPECT_TRUE(EventSystem::Selected()->IsInSubtreeOf(*m_Screen->Find("Quality/List")));

	// A press beside the list only closes it.
	Click({800, 100});
	Click({100, 475});
	Click({800, 100});
	EXPECT_FALSE(quality.IsOpen());
	EXPECT_EQ(below, 0);
	// So does the back key, which would close the whole screen otherwise.
	int backs = 0;
	const Event<>::Listener hear = [&backs] { ++backs; };
	UiManager::OnBackPressed.Add(hear);
	Click({100, 475});
	m_Player.Press(KeyCode::Escape, 0.05);
	Play();
	EXPECT_FALSE(quality.IsOpen());
	EXPECT_EQ(backs, 0);
	UiManager::OnBackPressed.Remove(hear);
	quality.RemoveOption(0);
	EXPECT_EQ(quality.Value(), 1);
	EXPECT_EQ(choices, std::vector<int>{2});
}

TEST_F(PointerTest, InputFieldAcceptsTextUpToItsLimit)
{
	Show(
	    R"(<Object name="Name"><UiRect Anchors="TopLeft" Size="200 50"/><Image/><InputField Label="Text" CharacterLimit="5"/>
		<Object name="Text"><UiRect Anchors="Fill"/><Label/></Object></Object>)");
	auto& field = Get<InputField>("Name");
	std::string ended;
	field.OnEndEdit.Add([&ended](const std::string& inText) { ended = inText; });
	m_Player.Type("lost");
	Play();
	Click({100, 475});
	EXPECT_TRUE(field.IsEditing());
	m_Player.Type("Жо<b>").Wait(0.1).Press(KeyCode::Backspace).Wait(0.1).Type("ł€").Wait(0.1).Press(KeyCode::Return);
	Play();
	EXPECT_EQ(ended, "Жо<bł");
	EXPECT_FALSE(field.IsEditing());
	EXPECT_FALSE(Input::IsTextInputEnabled());
	EXPECT_EQ(Get<Label>("Name/Text").Text(), "Жо<bł");
	field.SetReadOnly(true);
	Click({100, 475});
	EXPECT_FALSE(field.IsEditing());
}

TEST_F(PointerTest, InputFieldKeepsTheOrderOfKeysWithinOneFrame)
{
	Show(
	    R"(<Object name="Name"><UiRect Anchors="TopLeft" Size="200 50"/><Image/><InputField CharacterLimit="4"/></Object>)");
	auto& field = Get<InputField>("Name");
	Click({100, 475});
	ASSERT_TRUE(field.IsEditing());
	// "Benn" becomes "Anna" between two frames.
	m_Player.Type("Benn");
	for (int i = 0; i < 4; ++i)
	{
		m_Player.Press(KeyCode::Backspace, 0.0);
	}
	m_Player.Type("Anna");
	Play();
	EXPECT_EQ(field.Text(), "Anna");
}

namespace
{

// Counts clicks on an object in the world.
class Bell final : public Component, public PressTarget
{
public:
	void HandlePointerUp(const PointerEvent&) override { ++Rings; }
	int Rings = 0;
};
const Registration<Bell> BELL("Bell");

} // namespace

TEST_F(PointerTest, ClicksReachWorldObjectsBesideTheMenu)
{
	Show(R"(<Object name="Panel"><UiRect Anchors="LeftEdge" Size="480 0"/><Image/></Object>)");
	auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
	SceneObject& thing = SceneObject::Create("Thing");
	thing.SetPosition({0.0f, 0.0f, 5.0f});
	thing.AddComponent<BoxCollider>();
	auto& bell = thing.AddComponent<Bell>();
	m_Player.Tap(0, {490, 250}, 0.05);
	Play();
	EXPECT_EQ(bell.Rings, 1);
	m_Player.Tap(0, {470, 250}, 0.05); // behind the panel
	Play();
	EXPECT_EQ(bell.Rings, 1);
	camera.SetPointerMask(0);
	m_Player.Tap(0, {490, 250}, 0.05);
	Play();
	EXPECT_EQ(bell.Rings, 1);
}

TEST_F(PointerTest, ArrowKeysSkipDisabledElementsInARow)
{
	Show(R"(<Object name="First"><UiRect Position="-400 0" Size="240 90"/><Image/><Button/></Object>
		<Object name="Taken"><UiRect Position="-130 0" Size="240 90"/><Image/><Button IsInteractable="false"/></Object>
		<Object name="Last"><UiRect Position="140 0" Size="240 90"/><Image/><Button/></Object>
		<Object name="Below"><UiRect Position="-130 -130" Size="160 90"/><Image/><Button/></Object>)");
	Get<Button>("First").Select();
	m_Player.Press(KeyCode::RightArrow, 0.05);
	Play();
	EXPECT_TRUE(Get<Button>("Last").IsSelected());
}
