/*
 * Tests common menu widgets and interface helpers on small screens written as markup. Show builds
 * the screen, then the tests act on it through scripted input, direct calls or the passing of
 * time, and check visibility, selection, callbacks and places. Coordinates refer to a screen of
 * 1000 by 500 unless a test sets another resolution. Tests with a ScriptedInput unset it as the
 * source at the end, because it lives on their stack.
 */
#include "apps/scripted/ScriptedInput.h"
#include "engine/core/Device.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "game/hud/status/TouchButtonLook.h"
#include "game/menus/format/GUIConversions.h"
#include "game/menus/widgets/ComboBox.h"
#include "game/menus/widgets/Draggable.h"
#include "game/menus/widgets/UiTools.h"
#include "tests/engine/ui/ScreenTest.h"
#include "tests/support/Frames.h"

using namespace engine;
using namespace Ui::Common;

using CommonWidgetsTest = ScreenTest;

TEST_F(CommonWidgetsTest, VisibleElementsDependOnTheInputDevice)
{
	Show(
	    R"(<InputDeviceVisibility><ForMouse><Item>Mouse</Item></ForMouse><ForGamepad><Item>Pad</Item></ForGamepad><UnlessGamepad><Item>Press</Item></UnlessGamepad><ForTouch><Item>Thumb</Item></ForTouch><UnlessTouch><Item>Key</Item></UnlessTouch></InputDeviceVisibility>
		<Object name="Mouse"/><Object name="Pad"/><Object name="Press"/><Object name="Thumb"/><Object name="Key"/>)");
	// Lists the visible parts in this fixed order, so one string also shows which parts are
	// hidden.
	const auto shown = [this] {
		std::string names;
		for (const char* part : {"Mouse", "Pad", "Press", "Thumb", "Key"})
		{
			names += m_Screen->Find(part)->IsActive() ? std::string(part) + " " : "";
		}
		return names;
	};
	ScriptedInput player;
	Input::SetSource(&player);
	player.PlugGamepad(1, "Pad");
	// The gamepad comes twice, to show that the switch also works back from the mouse. Key appears
	// each time, as neither device is touch.
	for (const auto& [key, names] : {std::pair{GamepadKey(1, 0), "Pad Key "},
	                                 {KeyCode::MouseLeft, "Mouse Press Key "},
	                                 {GamepadKey(1, 0), "Pad Key "}})
	{
		player.Press(key, 0.05).Wait(0.1);
		// Longer than the 0.15 s of scripted input, so the press is over before the check.
		RunSeconds(0.2);
		EXPECT_EQ(shown(), names);
	}
	// On a phone, a connected gamepad hides the touch buttons, even after a touch.
	Device::Facts().Platform = Platform::Android;
	player.Tap(0, {}, 0.05).Wait(0.1);
	RunSeconds(0.2);
	EXPECT_EQ(shown(), "Pad Key ");
	// An empty name unplugs the gamepad. The touch elements then return without another tap.
	player.PlugGamepad(1, "");
	RunSeconds(0.1);
	EXPECT_EQ(shown(), "Press Thumb ");
	// The platform is global and would affect later tests.
	Device::Facts().Platform = Platform::Linux;
	Input::SetSource(nullptr);
}

TEST_F(CommonWidgetsTest, ComboBoxOpensAndReportsTheSelection)
{
	MakeTemplate("Item", R"(<Object name="Item"><UiRect/><Button/><Label/></Object>)");
	Show(
	    R"(<Object name="Box"><UiRect Anchors="TopLeft" Size="200 50"/><Button><Clicked><Call Target="." Operation="OnComboBoxClicked"/></Clicked></Button>
			<ComboBox m_ComboBoxText="Text" m_Panel="List" m_ItemContainer="List" m_TargetTransform="../Top" m_Item="Item"/>
			<Object name="Text"><UiRect/><Label/></Object>
			<Object name="List"><UiRect Anchors="Bottom" Pivot="0.5 1" Size="200 100"/></Object></Object>
		<Object name="Top"><UiRect Anchors="Fill"/></Object>)");
	auto& box = Get<ComboBox>("Box");
	std::string told;
	// Both callbacks write into one string, which thus shows their order as well: first the text,
	// then the index.
	box.OnSelectionChanged.Add([&told](const std::string& inText) { told += inText + " "; });
	box.AddItems({"Police", "Heisters"}, [&told](int inIndex) { told += std::to_string(inIndex) + " "; });
	RunSeconds(0.15);
	// The list starts out inside the box and has to move to the element named by
	// m_TargetTransform.
	SceneObject* list = m_Screen->Find("Top/List");
	ASSERT_NE(list, nullptr);
	EXPECT_FALSE(list->IsActive());
	// The box fills the heights 450 to 500. The list hangs from its lower edge and is 100 high, so
	// it begins at 350, and the new parent doesn't shift it.
	ExpectPlace("Top/List", {0, 350, 200, 100});

	Get<Button>("Box").Click();
	EXPECT_TRUE(list->IsActive());
	// Opening the list selects its first item, so that keys and gamepads have somewhere to start.
	EXPECT_TRUE(list->Children()[0]->GetComponent<Button>()->IsSelected());
	list->Children()[1]->GetComponent<Button>()->Click();
	EXPECT_EQ(told, "Heisters 1 ");
	EXPECT_EQ(Get<Label>("Box/Text").Text(), "Heisters");
	EXPECT_FALSE(list->IsActive());
	// The selection returns to the box rather than staying on an item that is now hidden.
	EXPECT_EQ(EventSystem::Selected(), m_Screen->Find("Box"));

	// A click on the open list selects an item, and one beside it closes the list.
	ScriptedInput player;
	Input::SetSource(&player);
	const auto press = [&player](Vector2 inPoint) {
		player.PutMouse(inPoint).Press(KeyCode::MouseLeft, 0.05).Wait(0.1);
		RunSeconds(0.2);
	};
	Get<Button>("Box").Click();
	// This point lies inside the list, which spans 0 to 200 across and 350 to 450 up.
	press({100, 400});
	// Choosing the current item again is reported like a new choice.
	EXPECT_EQ(told, "Heisters 1 Heisters 1 ");
	Get<Button>("Box").Click();
	// Far from both the box and the list, so it closes the list and reports nothing.
	press({800, 100});
	EXPECT_FALSE(list->IsActive());
	EXPECT_EQ(told, "Heisters 1 Heisters 1 ");
	Input::SetSource(nullptr);
}

TEST_F(CommonWidgetsTest, DraggedElementsStayInTheirArea)
{
	Show(R"(<Object name="Area"><UiRect Anchors="BottomLeft" Size="400 200"/>
			<Object name="Small"><UiRect Size="100 100"/><Draggable m_LimitInParentRect="true"/></Object>
			<Object name="Wide"><UiRect Size="600 100"/><Draggable m_LimitInParentRect="true"/></Object>
			<Object name="Free"><UiRect Size="100 100"/><Draggable/></Object></Object>)");
	// Begins and continues the drag at the same point. Without a limit, the element's centre ends
	// up right there.
	const auto drag = [this](const std::string& inName, Vector2 inTo) {
		PointerEvent event;
		event.Position = inTo;
		auto& draggable = Get<Draggable>("Area/" + inName);
		draggable.HandleDragBegan(event);
		draggable.HandleDragged(event);
		const Vector3 place = draggable.Holder().Position();
		return Vector2{place.X, place.Y};
	};
	EXPECT_EQ(drag("Small", {200, 120}), (Vector2{200, 120}));
	// Half of the element's size stays between its centre and the edges of the 400 by 200 area: x
	// is limited to 50 to 350 and y to 50 to 150.
	EXPECT_EQ(drag("Small", {-50, 900}), (Vector2{50, 150}));
	EXPECT_EQ(drag("Free", {-50, 900}), (Vector2{-50, 900}));
	// An element wider than its area can't fit, so its limits cross: the left edge asks for at
	// least 300, the right one for at most 100. A drag to 0 is below 300 and gives 300, with the
	// left edges aligned; one to 350 is above 100 and gives 100, with the right edges aligned.
	EXPECT_EQ(drag("Wide", {0, 100}), (Vector2{300, 100}));
	EXPECT_EQ(drag("Wide", {350, 100}), (Vector2{100, 100}));
}

TEST_F(CommonWidgetsTest, DefaultElementIsSelectedOnceTheScreenIsOpen)
{
	Show(
	    R"(<Object name="First"><UiRect/><Button/></Object><Object name="Second"><UiRect/><Button/><SetDefaultObject/></Object>)");
	// The default is selected between 0.8 and 1.2 seconds after the screen was shown; both sides
	// of the delay are checked.
	RunSeconds(0.8);
	EXPECT_EQ(EventSystem::Selected(), nullptr);
	RunSeconds(0.4);
	EXPECT_EQ(EventSystem::Selected(), m_Screen->Find("Second"));
}

TEST_F(CommonWidgetsTest, EarlyKeyPressAlsoSelectsTheDefaultElement)
{
	Show(
	    R"(<Object name="First"><UiRect/><Button/></Object><Object name="Second"><UiRect/><Button/><SetDefaultObject/></Object>)");
	RunSeconds(0.2);
	// Stands for the key press: something gets selected before the delay is over. A frame later,
	// the default must have replaced it.
	EventSystem::Select(m_Screen->Find("First"));
	RunFrame();
	EXPECT_EQ(EventSystem::Selected(), m_Screen->Find("Second"));
}

TEST_F(CommonWidgetsTest, FocusFrameIsThickerOnLargeDisplays)
{
	Screen::SetResolution(3840, 2160);
	const SceneObject& frame = *Template::Load("UI/FocusFrame").Instantiate();
	ScriptedInput player;
	Input::SetSource(&player);
	Show(
	    R"(<Object name="Go"><UiRect Anchors="BottomLeft" Pivot="0 0" Position="100 200" Size="300 90"/><Image/><Button/></Object>)");
	// Nothing is selected at first, so the key selects the only button and the frame surrounds it.
	player.Press(KeyCode::DownArrow).Wait(0.1);
	RunSeconds(0.2);
	const auto line = UiRect::Get(*frame.Find("Frame/Top")).WorldCorners();
	EXPECT_NEAR(line[0].X, 91.0f, 0.01f);
	EXPECT_NEAR(line[0].Y, 290.0f, 0.01f) << "it begins at the button's edge";
	EXPECT_NEAR(line[2].X, 409.0f, 0.01f);
	EXPECT_NEAR(line[2].Y, 299.0f, 0.01f);
	Input::SetSource(nullptr);
}

TEST_F(CommonWidgetsTest, ImageOfAnUnusableTouchButtonIsInvisible)
{
	Show(R"(<Object name="Ring"><UiRect Size="40 40"/><Image/></Object>)");
	auto& ring = Get<Image>("Ring");
	ButtonImageUtilities::SetButtonImageAlpha(ring, false);
	EXPECT_EQ(ring.Alpha(), 0.0f);
	// Coming back from zero shows that the alpha is set and not multiplied. A usable button is
	// still translucent.
	ButtonImageUtilities::SetButtonImageAlpha(ring, true);
	EXPECT_EQ(ring.Alpha(), 0.4f);
}

TEST_F(CommonWidgetsTest, ConvertsBetweenCanvasScreenAndViewport)
{
	Show(R"(<Object name="Stick"><UiRect Anchors="BottomLeft" Position="10 20" Size="100 50"/><Image/></Object>)");
	const Canvas& canvas = *m_Screen->GetComponent<Canvas>();
	// The world's origin is the middle of the screen, so (500, 250) is the upper right corner. The
	// depth of 7 is dropped.
	EXPECT_EQ(UiTools::WorldPointToViewportPoint(canvas, {500, 250, 7}), (Vector3{1, 1, 0}));
	EXPECT_EQ(UiTools::ViewportPointToWorld(canvas, {0.5f, 0.5f, 0}), Vector3());
	// 100 of 1000 across and 50 of 500 up are both a tenth.
	EXPECT_EQ(UiTools::ViewportSize(Get<Image>("Stick")), (Vector2{0.1f, 0.1f}));

	auto& stick = Get<UiRect>("Stick");
	const Rect place = GUIConversions::GetScreenRectFrom(stick);
	EXPECT_NEAR(place.X, 10.0f, 0.01f);
	// The lower edge at 20 plus the height of 50.
	EXPECT_NEAR(place.Top(), 70.0f, 0.01f);
	// Moves the lower left corner there and keeps the size.
	GUIConversions::SetScreenPosition(stick, {300, 200});
	ExpectPlace("Stick", {300, 200, 100, 50});
}
