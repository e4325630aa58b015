#include "tests/game/menus/TooltipsTest.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Selectable.h"
#include "game/menus/tooltips/TooltipManager.h"
#include "tests/support/Frames.h"

using namespace engine;
using namespace Tipvane;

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
