#include "engine/ui/Label.h"
#include "engine/ui/UiMesh.h"
#include "engine/ui/VirtualizedList.h"
#include "tests/engine/ui/ScreenTest.h"

#include <cmath>
#include <map>

using namespace engine;

// Without a window every letter is 11 units wide at size 20, and a line is 23.2 high.
using TextTest = ScreenTest;

namespace
{

struct MarkedText
{
	const char* Text;
	int Letters; // visible characters, all in one line
};

const MarkedText MARKED_TEXTS[] = {
    {"plain", 5},
    {"<color=#ff0000>red</color>", 3},
    {"<color=Nobody><b>bo<b>ld</b></color>!", 5},
    {"</color>off", 3},
    {"3 < 5 > 4", 9},
    {"a<unknown>b", 11},
    {"<link=a>x</link", 7},
    {"open <", 6},
    {"ŁóДź", 4},
    {"ไทย नमन", 7},
};

} // namespace

TEST_F(TextTest, ParsesKnownTagsOnly)
{
	Show(R"(<Object name="Text"><UiRect Size="500 100"/><Label FontSize="20"/></Object>)");
	auto& label = Get<Label>("Text");
	for (const MarkedText& marked : MARKED_TEXTS)
	{
		SCOPED_TRACE(marked.Text);
		label.SetText(marked.Text);
		EXPECT_NEAR(label.PreferredWidth(), static_cast<float>(marked.Letters) * 11.0f, 0.5f);
	}
	label.SetReadsMarks(false);
	label.SetText("<b>x</b>");
	EXPECT_NEAR(label.PreferredWidth(), 88.0f, 0.5f);
}

TEST_F(TextTest, WrapsWordsToFitTheWidth)
{
	Show(R"(<Object name="Text"><UiRect Size="70 200"/><Label FontSize="20"/></Object>)");
	auto& label = Get<Label>("Text");
	const auto countLines = [&label] { return static_cast<int>(std::round(label.PreferredHeight() / 23.0f)); };
	label.SetText("one two");
	EXPECT_EQ(countLines(), 2); // 77 units
	label.SetText("one tw   ");
	EXPECT_EQ(countLines(), 1); // trailing spaces may exceed the width
	label.SetText("a\nb<br>c");
	EXPECT_EQ(countLines(), 3);
	label.SetText("unbreakable");
	EXPECT_EQ(countLines(), 2);
	label.SetWraps(false);
	EXPECT_EQ(countLines(), 1);
}

TEST_F(TextTest, FontShrinksBeforeAWordIsBroken)
{
	Show(R"(<Object name="Text"><UiRect Anchors="TopLeft" Size="70 100"/>
		<Label FontSize="20" LeastSize="10" Align="TopLeft" Text="&lt;link=word&gt;unbreaking&lt;/link&gt;"/></Object>)");
	auto& label = Get<Label>("Text");
	EXPECT_EQ(label.FindLink({20, 494}), "word");
	EXPECT_EQ(label.FindLink({20, 470}), "") << "the rest of the word is on the second line";
}

TEST_F(TextTest, LabelWithoutRoomDoesNotHang)
{
	Show(R"(<Object name="Text"><UiRect Size="-10 100"/><Label FontSize="20" LeastSize="10" Text="word"/></Object>)");
	EXPECT_EQ(Get<Label>("Text").FindLink({20, 20}), "");
}

TEST_F(TextTest, FindsTheLinkUnderAPoint)
{
	Show(R"(<Object name="Text"><UiRect Anchors="TopLeft" Size="500 100"/>
		<Label FontSize="20" Align="TopLeft" Text="See &lt;link=rules&gt;here&lt;/link&gt; or &lt;link=shop&gt;there&lt;/link&gt;"/></Object>)");
	auto& label = Get<Label>("Text");
	EXPECT_EQ(label.FindLink({50, 488}), "rules");
	EXPECT_EQ(label.FindLink({20, 488}), "");
	EXPECT_EQ(label.FindLink({140, 488}), "shop");
	EXPECT_EQ(label.FindLink({50, 440}), "");
}

TEST_F(TextTest, VirtualizedListCreatesOnlyVisibleRows)
{
	MakeTemplate("Row", R"(<Object name="Row"><UiRect Size="200 50"/><Label/></Object>)");
	Show(R"(<Object name="List"><UiRect Anchors="TopLeft" Size="200 200"/><RectMask/>
		<VirtualizedList Content="Content" Row="Row" RowHeight="50"/><Object name="Content"><UiRect Anchors="TopEdge"/></Object></Object>)");
	auto& list = Get<VirtualizedList>("List");
	int made = 0;
	list.OnRowMade.Add([&made](SceneObject&) { ++made; });
	list.OnRowBound.Add(
	    [](SceneObject& inRow, int inItem) { inRow.GetComponent<Label>()->SetText(std::to_string(inItem)); });
	const auto seen = [&] {
		std::map<float, std::string> rows;
		for (const SceneObject* row : m_Screen->Find("List/Content")->Children())
		{
			if (row->IsActive())
			{
				rows[-row->Position().Y] = row->GetComponent<Label>()->Text();
			}
		}
		std::string texts;
		for (const auto& [place, text] : rows)
		{
			texts += text + " ";
		}
		return texts;
	};
	list.Reset(1000);
	EXPECT_EQ(seen(), "0 1 2 3 ");
	list.SetVerticalPosition(0.0f);
	Frame::Run(0.01);
	EXPECT_EQ(seen(), "996 997 998 999 ");
	list.ScrollTo(500);
	EXPECT_EQ(seen(), "500 501 502 503 ");
	EXPECT_LE(made, 5);

	list.Reset(3);
	list.SetRowHeight(0, 180.0f); // expanded
	EXPECT_EQ(seen(), "0 1 ");
	list.Remove(0, 1);
	list.Insert(2, 5);
	EXPECT_EQ(seen(), "0 1 2 3 ");
	list.Reset(0);
	EXPECT_EQ(seen(), "");
}
