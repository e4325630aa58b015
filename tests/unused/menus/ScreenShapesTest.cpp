/*
 * Lays out three canvases designed for 1920 by 1080 on a wide iOS screen, each with a different
 * adapting component, and checks them after one frame. The platform and resolution are set before
 * the objects are created, so the components meet the phone from the start.
 */
#include "engine/core/Device.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

using engine::SceneObject;

// Phones are wider than the reference resolution, and some have a notch.
TEST(ScreenShapesTest, CanvasesKeepAMarginOnPhones)
{
	engine::Device::Facts().Platform = engine::Platform::Ios;
	engine::Screen::SetResolution(2436, 1125);
	const SceneObject& phone = *MakeTemplate("Phone", R"(<Object name="Phone">
		<Object name="Menu"><Canvas/><CanvasScaler ReferenceSize="1920 1080"/><MMCanvasScalerTool/></Object>
		<Object name="Hud"><Canvas/><CanvasScaler ReferenceSize="1920 1080"/><CanvasScalerHUD/>
			<Object name="Area"><UiRect Anchors="Fill"/><CanvasMargingHUD/></Object>
		</Object>
		<Object name="Notched"><Canvas/><CanvasScaler ReferenceSize="1920 1080"/>
			<Object name="Area"><UiRect Anchors="Fill"/><ResolutionAdapter Canvas=".."/></Object>
		</Object>
	</Object>)")
	                                .Instantiate();
	RunFrame();
	// Reads the width back from the scaler, because the components adapt a canvas by changing its
	// reference size.
	const auto widthOf = [&](const char* inName) {
		return phone.Find(inName)->GetComponent<engine::CanvasScaler>()->ReferenceSize().X;
	};
	EXPECT_EQ(widthOf("Menu"), 2436.0f);
	EXPECT_EQ(widthOf("Hud"), 2436.0f);
	EXPECT_EQ(widthOf("Notched"), 2644.0f);
	engine::UiRect& area = engine::UiRect::Get(*phone.Find("Hud/Area"));
	// The area fills its parent, so its offsets are distances from the edges. The right one is
	// negative because inwards is to the left there: both sides keep the same 132.
	EXPECT_EQ(area.OffsetMin(), (engine::Vector2{132.0f, 63.0f}));
	EXPECT_EQ(area.OffsetMax().X, -132.0f);
}
