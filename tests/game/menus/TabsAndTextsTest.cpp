#include "apps/scripted/ScriptedInput.h"
#include "engine/core/Device.h"
#include "engine/core/TemporaryFolder.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "game/menus/widgets/UiToggle.h"
#include "tests/engine/ui/ScreenTest.h"
#include "tests/support/Frames.h"
#include "tests/support/Programs.h"

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <thread>

using namespace engine;

class TabsAndTextsTest : public ScreenTest
{
protected:
	void SetUp() override
	{
		ScreenTest::SetUp();
		Input::SetSource(&m_Script);
	}
	void TearDown() override
	{
		ScreenTest::TearDown();
		Input::SetSource(nullptr);
	}

	void Click(Vector2 inPlace, KeyCode inButton = KeyCode::MouseLeft)
	{
		m_Script.PutMouse(inPlace).Wait(0.1).Press(inButton, 0.1).Wait(0.2);
		RunSeconds(0.5);
	}

	ScriptedInput m_Script;
};

TEST_F(TabsAndTextsTest, OnlyOneTabOfARowIsActive)
{
	Show(R"(<Object name="Tabs"><UiRect/><UiToggleGroup/>
		<Object name="A"><UiRect/><UiToggle TabId="0" m_IsOn="true" toggledObject="Page" m_Group="../"/><Object name="Page"><UiRect/></Object></Object>
		<Object name="B"><UiRect/><UiToggle TabId="1" m_Group="../"/></Object>
		<Object name="C"><UiRect/><UiToggle m_Group="../"/></Object></Object>)");
	auto& a = Get<UiToggle>("Tabs/A");
	auto& b = Get<UiToggle>("Tabs/B");
	auto& group = Get<UiToggleGroup>("Tabs");
	std::string told;
	for (UiToggle* toggle : {&a, &b, &Get<UiToggle>("Tabs/C")})
	{
		const std::string name = toggle->Holder().Name();
		toggle->onValueChanged.Add([&told, name](bool inIsOn) { told += name + (inIsOn ? "+ " : "- "); });
		toggle->onSelectedTab.Add([&told](int inId) { told += std::to_string(inId) + " "; });
	}
	const auto take = [&told] { return std::exchange(told, {}); };

	a.SetIsOn(true);
	EXPECT_EQ(take(), "");
	b.SetIsOn(true);
	EXPECT_EQ(take(), "A- B+ 1 ");
	EXPECT_FALSE(m_Screen->Find("Tabs/A/Page")->IsActiveSelf());
	// The last active tab can't be switched off, and reports that it is on.
	b.SetIsOn(false);
	EXPECT_EQ(take(), "B+ 1 ");
	Get<UiToggle>("Tabs/C").SetIsOn(true);
	EXPECT_EQ(take(), "B- C+ ");
	group.SetAllTogglesOff();
	EXPECT_EQ(take(), "C- ");
	EXPECT_FALSE(group.AnyTogglesOn());

	b.Holder().SetActive(false);
	EXPECT_THROW(group.NotifyToggleOn(b), std::invalid_argument);
	b.SetIsOn(true);
	a.SetIsOn(true);
	b.Holder().SetActive(true);
	EXPECT_EQ(b.group(), &group);
	EXPECT_NO_THROW(group.NotifyToggleOn(b));
}

TEST_F(TabsAndTextsTest, OnlyWebLinksOpenAndWithoutAShell)
{
	// Replaces the browser by a script that records its arguments.
	const engine::TemporaryFolder programs("browser", ProgramFolder()); // /tmp may be mounted with noexec
	const std::string& folder = programs.Path();
	const std::string opened = folder + "/opened";
	{
		std::ofstream browser(folder + "/xdg-open");
		browser << "#!/bin/sh\nprintf '%s|' \"$@\" >>\"${0%/*}/opened\"\n";
	}
	std::filesystem::permissions(folder + "/xdg-open", std::filesystem::perms::owner_all);
	::setenv("PATH", (folder + ":" + std::getenv("PATH")).c_str(), 1);

	const struct
	{
		const char* Link;
		bool IsOpened;
	} cases[] = {{"https://example.org/a?b=$(touch%20x);c", true},
	             {"HTTP://example.org", true},
	             {"file:///etc/passwd", false},
	             {"javascript:alert(1)", false},
	             {"https://", false},
	             {"--version", false},
	             {"rules", false}};
	const auto read = [&opened] {
		std::ifstream file(opened);
		return std::string(std::istreambuf_iterator<char>(file), {});
	};
	std::string expected;
	for (const auto& entry : cases)
	{
		SCOPED_TRACE(entry.Link);
		Show("<Object name=\"Text\"><UiRect Anchors=\"Fill\"/><Label FontSize=\"100\" Align=\"Center\" "
		     "Text=\"&lt;link=" +
		     std::string(entry.Link) + "&gt;MMMM&lt;/link&gt;\"/><ClickableText/></Object>");
		Click({500, 250}, KeyCode::MouseRight);
		Click({20, 20});
		Click({500, 250});
		expected += entry.IsOpened ? std::string(entry.Link) + "|" : std::string();
		m_Screen->Destroy();
		RunFrame();
		// Waits for each one, because otherwise they would write in any order.
		for (int i = 0; i < 200 && read().size() < expected.size(); ++i)
		{
			std::this_thread::sleep_for(std::chrono::milliseconds(20));
		}
	}
	EXPECT_EQ(read(), expected);
}
