#include "engine/ui/Layout.h"
#include "engine/ui/Canvas.h"
#include "tests/engine/ui/ScreenTest.h"

using namespace engine;

using LayoutTest = ScreenTest;

namespace
{

struct Placement
{
	const char* Attributes;
	Rect Place; // on a screen of 1000 by 500
};

const Placement PLACEMENTS[] = {
    {R"(Size="100 60")", {450, 220, 100, 60}},
    {R"(Anchors="TopLeft" Position="40 -30" Size="100 60")", {40, 410, 100, 60}},
    {R"(Anchors="BottomRight" Size="100 60")", {900, 0, 100, 60}},
    {R"(Anchors="Right" Position="-10 0" Pivot="0 0.5" Size="100 60")", {990, 220, 100, 60}},
    {R"(Anchors="Fill" Margins="10 20 30 40")", {10, 20, 960, 440}},
    {R"(Anchors="Fill" Size="300 300")", {0, 0, 1000, 500}},
    {R"(Anchors="TopEdge" Margins="10 0 10 0" Position="0 -5" Size="0 50")", {10, 445, 980, 50}},
    {R"(Anchors="0.1 0.2 0.5 0.6")", {100, 100, 400, 200}},
};

} // namespace

TEST_F(LayoutTest, PlacesRectanglesByTheirAnchors)
{
	for (const Placement& placement : PLACEMENTS)
	{
		SCOPED_TRACE(placement.Attributes);
		Show(R"(<Object name="Box"><UiRect )" + std::string(placement.Attributes) + "/></Object>");
		ExpectPlace("Box", placement.Place);
	}
}

TEST_F(LayoutTest, ChildrenFollowMovedAndResizedParents)
{
	Show(R"(<Object name="Panel"><UiRect Anchors="TopLeft" Size="400 200"/>
		<Object name="Corner"><UiRect Anchors="BottomRight" Size="50 50"/></Object>
		<Object name="Filled"><UiRect Anchors="Fill" Margins="10 10 10 10"/></Object></Object>)");
	Get<UiRect>("Panel").SetSize({600.0f, 300.0f});
	ExpectPlace("Panel/Corner", {550, 200, 50, 50});
	ExpectPlace("Panel/Filled", {10, 210, 580, 280});

	// Moved through its scene object, as any object.
	SceneObject& corner = *m_Screen->Find("Panel/Corner");
	corner.SetPosition({500.0f, 100.0f, 0.0f});
	ExpectPlace("Panel/Corner", {450, 100, 50, 50});
	EXPECT_NEAR(Get<UiRect>("Panel/Corner").AnchoredPosition().X, -100.0f, 0.01f);
	Get<UiRect>("Panel").SetSize({610.0f, 300.0f});
	ExpectPlace("Panel/Corner", {460, 100, 50, 50});

	corner.SetParent(m_Screen);
	ExpectPlace("Corner", {460, 100, 50, 50});
	corner.SetParent(m_Screen->Find("Panel"), KeepPose::World);
	ExpectPlace("Panel/Corner", {460, 100, 50, 50});
}

struct ScreenSize
{
	int Width;
	int Height;
	float Match;
	Vector2 Canvas;
};

TEST_F(LayoutTest, CanvasScalerKeepsTheReferenceResolutionVisible)
{
	const ScreenSize SIZES[] = {
	    {1024, 576, -1.0f, {2048, 1152}},  // the reference resolution
	    {2436, 1125, -1.0f, {2494, 1152}}, // wider
	    {1024, 768, -1.0f, {2048, 1536}},  // higher
	    {1024, 768, 1.0f, {1536, 1152}},   {2048, 576, 0.0f, {2048, 576}}, {2048, 576, 0.5f, {2896, 814}},
	};
	Show("");
	auto& scaler = m_Screen->AddComponent<CanvasScaler>();
	for (const ScreenSize& size : SIZES)
	{
		SCOPED_TRACE(std::to_string(size.Width) + " " + std::to_string(size.Match));
		scaler.SetMatch(size.Match);
		Screen::SetResolution(size.Width, size.Height);
		Frame::Run(0.01);
		EXPECT_NEAR(m_Screen->GetComponent<UiRect>()->Size().X, size.Canvas.X, 1.0f);
		EXPECT_NEAR(m_Screen->GetComponent<UiRect>()->Size().Y, size.Canvas.Y, 1.0f);
	}
}

struct Arrangement
{
	const char* Group;
	std::vector<Rect> Places; // of three boxes of 100 by 40, in a group of 400 by 200 at the lower left
};

const Arrangement ARRANGEMENTS[] = {
    {R"(<HorizontalLayout Spacing="10 0" Padding="5 5 5 5"/>)",
     {{5, 155, 100, 40}, {115, 155, 100, 40}, {225, 155, 100, 40}}},
    {R"(<HorizontalLayout Align="1 0"/>)", {{100, 0, 100, 40}, {200, 0, 100, 40}, {300, 0, 100, 40}}},
    {R"(<HorizontalLayout IsReversed="true" Align="0 0"/>)", {{300, 0, 100, 40}, {200, 0, 100, 40}, {100, 0, 100, 40}}},
    {R"(<VerticalLayout Spacing="0 10"/>)", {{0, 160, 100, 40}, {0, 110, 100, 40}, {0, 60, 100, 40}}},
    {R"(<VerticalLayout SetsWidth="true" Align="0 0.5"/>)", {{0, 120, 400, 40}, {0, 80, 400, 40}, {0, 40, 400, 40}}},
    {R"(<GridLayout CellSize="150 50" Spacing="20 10" Padding="10 0 0 0"/>)",
     {{10, 150, 150, 50}, {180, 150, 150, 50}, {10, 90, 150, 50}}},
    {R"(<GridLayout CellSize="100 50" Columns="2" StartCorner="BottomRight" Align="1 0"/>)",
     {{300, 0, 100, 50}, {200, 0, 100, 50}, {300, 50, 100, 50}}},
    {R"(<GridLayout CellSize="100 50" Spacing="20 0" FillsWidth="true"/>)",
     {{0, 150, 120, 50}, {140, 150, 120, 50}, {280, 150, 120, 50}}},
};

TEST_F(LayoutTest, GroupsArrangeTheirChildren)
{
	for (const Arrangement& arrangement : ARRANGEMENTS)
	{
		SCOPED_TRACE(arrangement.Group);
		const std::string box = R"(<UiRect Size="100 40"/></Object>)";
		Show(R"(<Object name="Group"><UiRect Anchors="BottomLeft" Size="400 200"/>)" + std::string(arrangement.Group) +
		     R"(<Object name="A">)" + box + R"(<Object name="Off" active="false">)" + box + R"(<Object name="B">)" +
		     box + R"(<Object name="Ignored"><LayoutElement IsIgnored="true"/>)" + box + R"(<Object name="C">)" + box +
		     "</Object>");
		ExpectPlace("Group/A", arrangement.Places[0]);
		ExpectPlace("Group/B", arrangement.Places[1]);
		ExpectPlace("Group/C", arrangement.Places[2]);
	}
}

TEST_F(LayoutTest, GroupsGrowWithTheirContent)
{
	Show(
	    R"(<Object name="List"><UiRect Anchors="TopEdge" Size="0 10"/><VerticalLayout Spacing="0 10" Padding="0 5 0 5" SetsWidth="true"/>
		<SizeFitter/><Object name="Row"><UiRect Size="100 40"/></Object></Object>)");
	ExpectPlace("List", {0, 450, 1000, 50});
	SceneObject& row = SceneObject::Create("Row", m_Screen->Find("List"));
	row.AddComponent<UiRect>().SetSize({100.0f, 60.0f});
	// Applied immediately by Rebuild, otherwise by the end of the frame.
	Layout::Rebuild(*m_Screen);
	ExpectPlace("List", {0, 380, 1000, 120});
	row.Destroy();
	Frame::Run(0.01);
	ExpectPlace("List", {0, 450, 1000, 50});
}
