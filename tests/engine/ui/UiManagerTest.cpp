#include "engine/ui/UiManager.h"
#include "apps/scripted/ScriptedInput.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/NamedButton.h"
#include "engine/ui/UiElement.h"
#include "tests/engine/ui/ScreenTest.h"
#include "tests/support/Frames.h"

using namespace engine;

namespace
{

class UiManagerTest : public ScreenTest
{
protected:
	// Template of a notice with two buttons: a NamedButton, which closes it, and a plain Button.
	void WriteNotice()
	{
		MakeTemplate("UI/Notices/Test", R"(<Object name="Notice"><UiRect Anchors="Fill"/><UiElement/>
			<UiNotice Title="Title" Message="Message"/>
			<Object name="Title"><UiRect/><Label Text="From the file"/></Object><Object name="Message"><UiRect/><Label/></Object>
			<Object name="Close - Button"><UiRect/><Image/><NamedButton/><Object name="Text"><UiRect/><Label Text="OK"/></Object></Object>
			<Object name="Copy"><UiRect/><Image/><Button/></Object></Object>)");
	}
};

} // namespace

TEST_F(UiManagerTest, ShowsAndHidesByNameWithAnimations)
{
	Show(R"(<Object name="Hud"><UiRect Anchors="BottomLeft" Size="100 100"/>
			<UiElement><In><Move IsEnabled="true" Edge="Left" Seconds="0.4" Delay="0.1"/></In><Out><Fade IsEnabled="true" Seconds="0.2"/></Out></UiElement></Object>
		<Object name="Other"><UiRect/><UiElement ElementName="Hud"/></Object>
		<Object name="Always"><UiRect/><UiElement IsShownAtStart="true"/></Object>)");
	SceneObject& hud = *m_Screen->Find("Hud");
	auto& element = Get<UiElement>("Hud");
	std::string events;
	element.OnShowBegan.Add([&events] { events += "begin "; });
	element.OnShown.Add([&events] { events += "shown "; });
	element.OnHideBegan.Add([&events] { events += "leave "; });
	element.OnHidden.Add([&events] { events += "hidden "; });
	EXPECT_FALSE(hud.IsActive());
	EXPECT_EQ(UiManager::VisibleNames(), std::vector<std::string>{"Always"});

	UiManager::Show("Hud");
	UiManager::Show("Hud"); // already shown
	EXPECT_TRUE(hud.IsActive() && m_Screen->Find("Other")->IsActive());
	EXPECT_EQ(events, "begin ");
	ExpectPlace("Hud", {-100, 0, 100, 100}); // just outside
	EXPECT_NEAR(element.In().TotalSeconds(), 0.5f, 1e-5f);
	RunSeconds(0.3);
	EXPECT_GT(PlaceOf("Hud").X, -100.0f);
	RunSeconds(0.3);
	ExpectPlace("Hud", {0, 0, 100, 100});
	EXPECT_EQ(events, "begin shown ");

	UiManager::Hide("Hud");
	EXPECT_FALSE(UiManager::IsVisible("Hud"));
	RunSeconds(0.15);
	EXPECT_TRUE(hud.IsActive());
	EXPECT_LT(Get<CanvasGroup>("Hud").Alpha(), 1.0f);
	RunSeconds(0.15);
	EXPECT_FALSE(hud.IsActive());
	EXPECT_EQ(events, "begin shown leave hidden ");

	events.clear();
	UiManager::Show("Hud", true);
	EXPECT_EQ(events, "begin shown ");
	ExpectPlace("Hud", {0, 0, 100, 100});
	EXPECT_EQ(Get<CanvasGroup>("Hud").Alpha(), 1.0f);
	UiManager::Hide("Hud", true, false);
	EXPECT_EQ(events, "begin shown leave hidden ");
	EXPECT_TRUE(hud.IsActive()); // active, but transparent
	EXPECT_EQ(Get<CanvasGroup>("Hud").Alpha(), 0.0f);
}

TEST_F(UiManagerTest, ReturnsToItsPlaceAfterADifferentHideAnimation)
{
	Show(R"(<Object name="Box"><UiRect Anchors="BottomLeft" Size="100 100"/><UiElement IsShownAtStart="true">
		<In><Fade IsEnabled="true" Seconds="0.2"/></In><Out><Move IsEnabled="true" Edge="Top" Seconds="0.2"/></Out></UiElement></Object>)");
	UiManager::Hide("Box");
	RunSeconds(0.3);
	ExpectPlace("Box", {0, 500, 100, 100});
	UiManager::Show("Box");
	RunSeconds(0.3);
	ExpectPlace("Box", {0, 0, 100, 100});
	EXPECT_EQ(Get<CanvasGroup>("Box").Alpha(), 1.0f);
}

TEST_F(UiManagerTest, HidingElementIgnoresClicks)
{
	Show(
	    R"(<Object name="Menu"><UiRect Anchors="Fill"/><UiElement IsShownAtStart="true"><Out><Fade IsEnabled="true" Seconds="0.3"/></Out></UiElement>
		<Object name="Play"><UiRect Anchors="Fill"/><Image/><Button/></Object></Object>)");
	int clicks = 0;
	auto& button = Get<Button>("Menu/Play");
	button.OnClicked.Add([&clicks] {
		++clicks;
		UiManager::Hide("Menu");
	});
	button.Click();
	RunSeconds(0.1);
	button.Click();
	EXPECT_EQ(clicks, 1);
	EXPECT_TRUE(button.IsInteractable()) << "it looks unchanged while it fades";
	UiManager::Show("Menu");
	button.Click();
	EXPECT_EQ(clicks, 2);
}

TEST_F(UiManagerTest, LastRequestWinsWhenShowAndHideOverlap)
{
	Show(
	    R"(<Object name="Log"><UiRect/><UiElement><In><Fade IsEnabled="true"/></In><Out><Fade IsEnabled="true"/></Out></UiElement></Object>)");
	UiManager::Show("Log");
	RunSeconds(0.1);
	UiManager::Hide("Log");
	RunSeconds(0.1);
	UiManager::Show("Log");
	RunSeconds(1.0);
	EXPECT_TRUE(m_Screen->Find("Log")->IsActive());
	EXPECT_EQ(Get<CanvasGroup>("Log").Alpha(), 1.0f);
	UiManager::Show("Nobody");
}

TEST_F(UiManagerTest, InterruptedFadeContinuesFromItsOpacity)
{
	Show(
	    R"(<Object name="Page"><UiRect/><UiElement><In><Fade IsEnabled="true" Seconds="0.4"/></In><Out><Fade IsEnabled="true" Seconds="0.4"/></Out></UiElement></Object>)");
	const auto opacity = [this] { return Get<CanvasGroup>("Page").Alpha(); };
	UiManager::Show("Page");
	UiManager::Hide("Page");
	EXPECT_EQ(opacity(), 0.0f) << "a page that was never seen flashes";
	UiManager::Show("Page");
	RunSeconds(0.2);
	const float reached = opacity();
	EXPECT_LT(reached, 0.9f);
	UiManager::Hide("Page");
	EXPECT_EQ(opacity(), reached);
	RunFrame();
	EXPECT_LE(opacity(), reached);
	UiManager::Show("Page");
	EXPECT_GT(opacity(), 0.1f) << "it vanishes before it fades in again";
}

TEST_F(UiManagerTest, ButtonsReportTheirNamesUnlessClicksAreDisabled)
{
	Show(
	    R"(<Object name="Play"><UiRect/><Image/><NamedButton><GameEvents><Item>OpenMatch</Item></GameEvents></NamedButton></Object>
		<Object name="Copy"><UiRect/><Image/><Button/></Object>)");
	std::string told;
	const Event<const std::string&>::Listener hear = [&told](const std::string& inName) { told += inName + " "; };
	UiManager::OnButtonPressed.Add(hear);
	UiManager::OnGameEvent.Add(hear);
	int copies = 0;
	Get<Button>("Copy").OnClicked.Add([&copies] { ++copies; });

	Get<Button>("Play").Click();
	EXPECT_EQ(told, "Play OpenMatch ");
	UiManager::DisableClicks();
	UiManager::DisableClicks();
	UiManager::EnableClicks();
	Get<Button>("Play").Click();
	Get<Button>("Copy").Click();
	EXPECT_EQ(told, "Play OpenMatch ");
	EXPECT_EQ(copies, 1);
	UiManager::DisableClicks();
	UiManager::ForceEnableClicks();
	Get<Button>("Play").Click();
	EXPECT_EQ(told, "Play OpenMatch Play OpenMatch ");
	UiManager::OnButtonPressed.Remove(hear);
	UiManager::OnGameEvent.Remove(hear);
}

TEST_F(UiManagerTest, NoticeShowsItsRequestAndReportsHidingOnce)
{
	WriteNotice();
	int hidden = 0;
	int actions = 0;
	NoticeRequest request{.Template = "Test", .Message = "Lost"};
	request.Buttons = {{"Close - Button", "Again", [&actions] { ++actions; }}, {"Copy", "", [&actions] { ++actions; }}};
	request.OnHidden = [&hidden] { ++hidden; };

	// Without any scene, menu or screen.
	const Ref<UiNotice> notice = UiManager::ShowNotice(request);
	ASSERT_TRUE(notice);
	SceneObject& object = notice->Holder();
	EXPECT_TRUE(object.IsActive());
	EXPECT_EQ(object.Find("Title")->GetComponent<Label>()->Text(), "From the file");
	EXPECT_EQ(object.Find("Message")->GetComponent<Label>()->Text(), "Lost");
	EXPECT_EQ(object.Find("Close - Button/Text")->GetComponent<Label>()->Text(), "Again");
	Storage::Write("scenes/Empty.xml", "<Scene/>");
	Scenes::Load("Empty");
	RunSeconds(1.0);
	ASSERT_TRUE(notice);

	object.Find("Copy")->GetComponent<Button>()->Click();
	EXPECT_EQ(actions, 1);
	EXPECT_EQ(hidden, 0);
	object.Find("Close - Button")->GetComponent<Button>()->Click();
	EXPECT_EQ(actions, 2);
	EXPECT_EQ(hidden, 1);
	RunSeconds(1.0);
	EXPECT_FALSE(notice);
	EXPECT_EQ(hidden, 1);

	// Destroying a notice counts as hiding it.
	UiManager::ShowNotice(request)->Holder().Destroy();
	RunSeconds(0.1);
	EXPECT_EQ(hidden, 2);
	LogLines log;
	EXPECT_EQ(UiManager::ShowNotice({.Template = "Missing"}), nullptr);
	EXPECT_EQ(log.Complaints().size(), 1u);
}

TEST_F(UiManagerTest, QueuedNoticesAreShownOneAfterTheOther)
{
	WriteNotice();
	const NoticeRequest request{.Template = "Test", .Seconds = 0.5f, .IsQueued = true};
	Time::SetScale(0.0f); // also in a pause
	const Ref<UiNotice> first = UiManager::ShowNotice(request);
	const Ref<UiNotice> second = UiManager::ShowNotice(request);
	const Ref<UiNotice> other = UiManager::ShowNotice({.Template = "Test"});
	EXPECT_TRUE(first->Holder().IsActive());
	EXPECT_FALSE(second->Holder().IsActive());
	EXPECT_TRUE(other->Holder().IsActive());
	RunSeconds(0.4);
	EXPECT_FALSE(second->Holder().IsActive());
	RunSeconds(0.3);
	EXPECT_FALSE(first);
	ASSERT_TRUE(second);
	EXPECT_TRUE(second->Holder().IsActive());
	RunSeconds(0.7);
	EXPECT_FALSE(second);
	EXPECT_TRUE(other);
}

TEST_F(UiManagerTest, BackKeyClosesNoticesFirst)
{
	WriteNotice();
	ScriptedInput player;
	Input::SetSource(&player);
	int backs = 0;
	const Event<>::Listener hear = [&backs] { ++backs; };
	UiManager::OnBackPressed.Add(hear);
	const auto press = [&] {
		player.Press(KeyCode::Escape).Wait(0.2);
		RunSeconds(0.2);
	};
	const Ref<UiNotice> notice = UiManager::ShowNotice({.Template = "Test"});
	press();
	EXPECT_FALSE(notice);
	EXPECT_EQ(backs, 0);
	press();
	EXPECT_EQ(backs, 1);
	Show(R"(<Object name="Field"><UiRect/><Image/><InputField/></Object>)");
	Get<InputField>("Field").BeginEditing();
	press();
	EXPECT_FALSE(Get<InputField>("Field").IsEditing());
	EXPECT_EQ(backs, 1) << "only ends the text input";
	UiManager::SetBackEnabled(false);
	press();
	EXPECT_EQ(backs, 1);
	UiManager::SetBackEnabled(true);
	UiManager::OnBackPressed.Remove(hear);
}
