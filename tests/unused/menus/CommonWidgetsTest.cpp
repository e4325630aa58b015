/*
 * Tests small widgets and helpers of the menus on screens built from markup: button colors, a
 * dialog, linked elements, a timed tutorial, a skewed image and the conversion between canvas and
 * screen. Show builds the screen and Get fetches a component from it by path. Where a widget works
 * over time, the test runs simulated seconds and checks the state in between.
 */
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiMesh.h"
#include "game/menus/format/GUIConversions.h"
#include "game/presentation/cameras/CameraProfileManager.h"
#include "unused/menus/dialogs/PopUp.h"
#include "unused/menus/settings/Tutorial.h"
#include "unused/menus/widgets/ButtonUtils.h"
#include "unused/menus/widgets/SkewedImage.h"

#include "tests/engine/ui/ScreenTest.h"
#include "tests/support/Frames.h"

using namespace engine;
using namespace Ui::Common;

using CommonWidgetsTest = ScreenTest;

TEST_F(CommonWidgetsTest, SelectedButtonOfARowIsHighlighted)
{
	Show(R"(<Object name="A"><Button/></Object><Object name="B"><Button/></Object>)");
	constexpr Color GREY{0.5f, 0.5f, 0.5f, 1.0f};
	const std::vector<engine::Ref<Button>> row{&Get<Button>("A"), &Get<Button>("B")};
	// Kept for comparison, because coloring the row must leave the pressed color alone.
	const Color pressed = row[1]->Colors().Pressed;
	Ui::ButtonUtils::ColorizeButtons(row, 1, GREY, Color());
	EXPECT_EQ(row[0]->Colors().Highlighted, GREY);
	EXPECT_EQ(row[1]->Colors().Normal, Color());
	EXPECT_EQ(row[1]->Colors().Pressed, pressed);
	// An index of -1 selects no button, so the one chosen before falls back to grey.
	Ui::ButtonUtils::ColorizeButtons(row, -1, GREY, Color());
	EXPECT_EQ(row[1]->Colors().Normal, GREY);
}

TEST_F(CommonWidgetsTest, PopUpRespondsOnceAndCanOpenTheNextOne)
{
	Show(R"(<Object name="Asker"><PopUp m_OKButton="PopUp/OK" m_CancelButton="PopUp/Cancel" m_RetryButton="PopUp/Retry"
			m_CaptionText="PopUp/Caption" m_MessageText="PopUp/Message" m_InputField="PopUp/Input"/>
		<Object name="PopUp"><UiRect/><UiElement/>
			<Object name="OK"><Button/></Object><Object name="Cancel"><Button/></Object><Object name="Retry"><Button/></Object>
			<Object name="Caption"><Label/></Object><Object name="Message"><Label/></Object><Object name="Input"><InputField/></Object></Object></Object>)");
	PopUp& popUp = *PopUp::Instance();
	std::string told;
	const auto second = [&told](PopUp::Buttons inButton) { told += "second " + std::to_string(inButton); };
	// The flags choose which parts are visible, here OK and the input field but not Retry. The
	// button callback opens the next dialog while the first is being answered, and the text
	// callback receives the content of the field, which starts as Anna.
	popUp.Show(
	    "Name", "Yours?", PopUp::OK | PopUp::Input,
	    [&](PopUp::Buttons) { popUp.Show("Sure?", "", PopUp::Cancel, second); },
	    [&told](PopUp::Buttons, const std::string& inText) { told += inText + " "; }, "Anna");
	EXPECT_TRUE(m_Screen->Find("Asker/PopUp/OK")->IsActive());
	EXPECT_TRUE(m_Screen->Find("Asker/PopUp/Input")->IsActive());
	EXPECT_FALSE(m_Screen->Find("Asker/PopUp/Retry")->IsActive());
	popUp.OnOKButtonClicked();
	// A second click on a dialog that is already closing must not answer again, or Anna would be
	// recorded twice.
	popUp.OnOKButtonClicked();
	EXPECT_FALSE(UiManager::IsVisible("PopUp"));
	// The dialog is hidden at once, but the answer comes later: not yet after 0.4 seconds, but by
	// 0.6.
	RunSeconds(0.4);
	EXPECT_EQ(told, "");
	RunSeconds(0.2);
	EXPECT_EQ(told, "Anna ");
	// The dialog opened from within the callback has to survive the end of the first one.
	EXPECT_TRUE(UiManager::IsVisible("PopUp"));
	Get<Button>("Asker/PopUp/Cancel").Click();
	RunSeconds(0.6);
	// The 2 is the numeric value of the Cancel flag, as the callback prints the button as a
	// number.
	EXPECT_EQ(told, "Anna second 2");
}

TEST_F(CommonWidgetsTest, LinkedElementFollowsTheOther)
{
	// The linker sits on Hand but moves its target: Ring takes over the position of Hand, whatever
	// their sizes.
	Show(R"(<Object name="Hand"><UiRect Size="10 10"/><PseudoLinker m_TargetTransform="../Ring"/></Object>
		<Object name="Ring"><UiRect Size="40 40"/><Image/></Object>)");
	m_Screen->Find("Hand")->SetPosition({120.0f, 80.0f, 0.0f});
	RunFrame();
	EXPECT_EQ(m_Screen->Find("Ring")->Position(), (Vector3{120.0f, 80.0f, 0.0f}));
}

TEST_F(CommonWidgetsTest, ControlsTutorialPlaysAndHidesItsElements)
{
	Show(R"(<Tutorial m_HandAnimator="Hand" m_ElementsAnimator="Elements"/>
		<Object name="Hand"><Animator/></Object><Object name="Elements"><Animator/></Object>
		<Object name="TUTORIAL"><UiRect/><UiElement/></Object><Object name="MOVE_LOOK"><UiRect/><UiElement/></Object>
		<Object name="TAP_HOLD_TO_FIRE"><UiRect/><UiElement/></Object><Object name="TUTORIAL_ELEMENTS"><UiRect/><UiElement/></Object>)");
	// The static flag starts the tutorial. The test never resets it; the tutorial has to do so
	// when it is over.
	NewMenus::MenuSettings::Tutorial::m_IsTutorialActive = true;
	// Joins the visible names in a fixed order with a space after each, so one comparison covers
	// shown and hidden elements alike.
	const auto seen = [] {
		std::string names;
		for (const char* name : {"TUTORIAL", "MOVE_LOOK", "TAP_HOLD_TO_FIRE", "TUTORIAL_ELEMENTS"})
		{
			names += UiManager::IsVisible(name) ? std::string(name) + " " : "";
		}
		return names;
	};
	// The seconds count from the previous row, so the checks fall at 1, 4, 8, 14 and 26 seconds.
	const struct
	{
		double Seconds;
		const char* Seen;
	} film[] = {{1.0, "TUTORIAL "},
	            {3.0, "TUTORIAL MOVE_LOOK "},
	            {4.0, "TUTORIAL TAP_HOLD_TO_FIRE "},
	            {6.0, "TUTORIAL TUTORIAL_ELEMENTS "},
	            {12.0, ""}};
	for (const auto& scene : film)
	{
		// Checked before time moves on, so the flag must still be set at 14 seconds, ahead of the
		// last row.
		EXPECT_TRUE(NewMenus::MenuSettings::Tutorial::m_IsTutorialActive);
		RunSeconds(scene.Seconds);
		EXPECT_EQ(seen(), scene.Seen);
	}
	EXPECT_FALSE(NewMenus::MenuSettings::Tutorial::m_IsTutorialActive);
}

TEST_F(CommonWidgetsTest, SkewedImageShiftsItsLowerEdge)
{
	Show(
	    R"(<Object name="Plate"><UiRect Anchors="BottomLeft" Pivot="0 0" Size="100 40"/><SkewedImage m_SkewPixels="15"/></Object>)");
	UiMesh mesh;
	mesh.Clear();
	Get<SkewedImage>("Plate").BuildMesh(mesh);
	const std::vector<CanvasVertex>& corners = mesh.Drawing().Vertices;
	ASSERT_EQ(corners.size(), 4u);
	// The corners run from the lower left over the top to the lower right. Only the lower two move
	// by the 15 pixels: 0 becomes 15 and 100 becomes 115, so the width stays 100.
	EXPECT_EQ(corners[0].Position, (Vector2{15, 0}));
	EXPECT_EQ(corners[1].Position, (Vector2{0, 40}));
	EXPECT_EQ(corners[2].Position, (Vector2{100, 40}));
	EXPECT_EQ(corners[3].Position, (Vector2{115, 0}));
}

TEST_F(CommonWidgetsTest, ConvertsThroughTheCameraOfACanvas)
{
	SceneObject::Create("Manager").AddComponent<CameraProfileManager>();
	// The camera stands away from the origin, so the conversion has to take its place into
	// account.
	MakeTemplate("HudCamera",
	             R"(<Object name="HudCamera"><Camera/><HUDCameraIdentification m_CameraType="HUD"/></Object>)")
	    .Instantiate({30.0f, 0.0f, -4.0f}, {});
	Show(R"(<Object name="Stick"><UiRect Anchors="BottomLeft" Pivot="0 0" Position="10 20" Size="100 50"/></Object>)");
	Canvas& canvas = *m_Screen->GetComponent<Canvas>();
	// The camera is looked up through the manager, so both must exist by now.
	canvas.SetCamera(CameraProfileManagerBase::HUDCamera());
	canvas.SetMode(CanvasMode::Camera);
	auto& stick = Get<UiRect>("Stick");
	// The tolerance absorbs rounding on the way through the camera. The size is checked each time,
	// as a move must not change it.
	const auto expect = [&stick](float inX, float inY) {
		const Rect place = GUIConversions::GetScreenRectFrom(stick);
		EXPECT_NEAR(place.X, inX, 0.1f);
		EXPECT_NEAR(place.Y, inY, 0.1f);
		EXPECT_NEAR(place.Width, 100.0f, 0.1f);
		EXPECT_NEAR(place.Height, 50.0f, 0.1f);
	};
	expect(10.0f, 20.0f);
	// With the pivot at 0 0 the given point is the lower left corner, so it comes back as X and Y
	// of the rectangle.
	GUIConversions::SetScreenPosition(stick, {300, 200});
	expect(300.0f, 200.0f);
}
