#include "engine/core/Event.h"
#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Subscriptions.h"
#include "engine/core/Time.h"

#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>
#include <stdexcept>

using namespace engine;
using ::testing::ElementsAre;

namespace
{

std::vector<std::string> g_Calls;

class Recorder : public Component
{
public:
	void HandleCreated() override { Note("created"); }
	void HandleEnabled() override { Note("enabled"); }
	void HandleStarted() override { Note("started"); }
	void HandleUpdate() override { Note("update"); }
	void HandleDisabled() override { Note("disabled"); }
	void HandleDestroyed() override { Note("destroyed"); }

	void Note(const std::string& inWhat) { g_Calls.push_back(Holder().Name() + " " + inWhat); }
	void Hear() { Note("hears"); }

	Task HideAfterAFrame()
	{
		co_await NextFrame();
		Holder().SetActive(false);
		Note("still running");
		co_await NextFrame();
		Note("never reached");
	}
	Task Wait()
	{
		struct Cleaner
		{
			Recorder& Self;
			~Cleaner() { Self.Note("cleaned up"); }
		} cleaner{*this};
		co_await Seconds(100.0);
	}
	Task Outer()
	{
		Note("outer");
		co_await Inner();
		Note("outer goes on in frame " + std::to_string(Time::FrameCount()));
	}
	Task WaitForHandle(TaskHandle inTask)
	{
		co_await inTask;
		Note("goes on");
	}
	Task WaitInside(Ref<Recorder> inOther)
	{
		co_await inOther->Sleep();
		Note("goes on");
	}
	Task Sleep() { co_await Seconds(100.0); }
	struct Letter
	{
		std::string Text;
		Ref<Recorder> Sender;
	};
	TaskOf<Letter> Write(double inSeconds, std::string inText)
	{
		co_await Seconds(inSeconds);
		if (inText.empty())
		{
			throw std::runtime_error("no paper");
		}
		co_return {inText, this};
	}
	TaskOf<Ref<Recorder>> FindSender(Ref<Recorder> inFriend, std::string inText)
	{
		const Letter letter = co_await inFriend->Write(0.0, inText);
		Note("reads '" + letter.Text + "'");
		co_return letter.Sender;
	}
	// Uses results in all ways: as a definition, an assignment, an argument and a part of an expression.
	Task Correspond(Ref<Recorder> inFriend, std::string inText)
	{
		Ref<Recorder> sender = co_await FindSender(inFriend, inText);
		Note(sender ? "hears of " + sender->Holder().Name() : "hears of nobody");
		sender = co_await FindSender(inFriend, inText + " too");
		EXPECT_TRUE(sender == inFriend);
		Note((co_await inFriend->Write(0.0, inText + "!")).Text + " and greetings");
	}
	Task ReadLate(Ref<Recorder> inFriend)
	{
		const Letter letter = co_await inFriend->Write(100.0, "late");
		Note("reads '" + letter.Text + "'");
	}
	Task Inner()
	{
		co_await NextFrame();
		Note("inner ends in frame " + std::to_string(Time::FrameCount()));
	}
};
const Registration<Recorder> RECORDER_REGISTRATION("Recorder");

// Runs a test's functions in its callbacks.
class Actor final : public Component
{
public:
	void HandleCreated() override { Run(WhenCreated); }
	void HandleEnabled() override { g_Calls.push_back("actor enabled"); }
	void HandleUpdate() override { Run(WhenUpdated); }
	void HandleDisabled() override
	{
		g_Calls.push_back("actor disabled");
		Run(WhenDisabled);
	}
	void HandleDestroyed() override
	{
		g_Calls.push_back("actor destroyed");
		Run(WhenDestroyed);
	}
	Task Sleep() { co_await Seconds(100.0); }
	void Fail() { throw std::runtime_error("jammed"); }

	static void Run(std::function<void()>& outAction)
	{
		if (const std::function<void()> action = std::exchange(outAction, nullptr))
		{
			action();
		}
	}

	static inline std::function<void()> WhenCreated;
	std::function<void()> WhenUpdated;
	std::function<void()> WhenDisabled;
	std::function<void()> WhenDestroyed;
};
const Registration<Actor> ACTOR("Actor");

class LateRecorder final : public Recorder
{
public:
	void HandleLateUpdate() override { Note("late update"); }
};
const Registration<LateRecorder> LATE_RECORDER("LateRecorder");

class Caption final : public Component
{
public:
	void HandleStarted() override { g_Calls.push_back("caption started"); }
};
const Registration<Caption> CAPTION("Caption");

class Animal : public Component
{
};
class Cat final : public Animal
{
};
struct Barks
{
	virtual ~Barks() = default;
};
class Dog final : public Animal, public Barks
{
};
const Registration<Cat> CAT("Cat");
const Registration<Dog> DOG("Dog");

} // namespace

TEST(SceneObject, CallbacksComeInOrder)
{
	SceneObject& object = SceneObject::Create("A");
	object.AddComponent<Recorder>();
	EXPECT_THAT(g_Calls, ElementsAre("A created", "A enabled"));
	g_Calls.clear();
	RunFrame();
	EXPECT_THAT(g_Calls, ElementsAre("A started", "A update"));
	g_Calls.clear();
	const Ref<SceneObject> kept = object;
	object.Destroy();
	EXPECT_TRUE(kept) << "destroyed at the end of the frame";
	RunFrame();
	EXPECT_THAT(g_Calls, ElementsAre("A update", "A disabled", "A destroyed"));
	EXPECT_FALSE(kept);
}

TEST(SceneObject, InactiveObjectIsCreatedWhenFirstActivated)
{
	SceneObject& object = SceneObject::Create("A");
	object.SetActive(false);
	SceneObject& child = SceneObject::Create("B", &object);
	child.AddComponent<Recorder>();
	EXPECT_TRUE(g_Calls.empty());
	object.SetActive(true);
	EXPECT_THAT(g_Calls, ElementsAre("B created", "B enabled"));
}

TEST(SceneObject, ComponentAddedDuringUpdateStartsBeforeItsFirstUpdate)
{
	constexpr ExecutionEntry ORDER[] = {{"LateRecorder", 5}};
	ComponentRegistry::SetExecutionOrder(ORDER, 1);
	Actor& actor = SceneObject::Create("Actor").AddComponent<Actor>();
	g_Calls.clear();
	actor.WhenUpdated = [] { SceneObject::Create("A").AddComponent<LateRecorder>(); };
	RunFrame();
	EXPECT_THAT(g_Calls, ElementsAre("A created", "A enabled", "A started", "A update", "A late update"));
}

TEST(SceneObject, ComponentAddedDuringUpdateStartsBeforeRendering)
{
	Actor& actor = SceneObject::Create("Actor").AddComponent<Actor>();
	g_Calls.clear();
	actor.WhenUpdated = [] { SceneObject::Create("A").AddComponent<Caption>(); };
	RunFrame();
	EXPECT_THAT(g_Calls, ElementsAre("caption started"));
}

TEST(SceneObject, ComponentIsEnabledOnlyAfterItsCreation)
{
	Actor::WhenCreated = [] {
		Actor* actor = FindComponent<Actor>();
		actor->SetEnabled(false);
		actor->SetEnabled(true);
		g_Calls.push_back("actor created");
	};
	SceneObject::Create("A").AddComponent<Actor>();
	EXPECT_THAT(g_Calls, ElementsAre("actor created", "actor enabled"));
}

TEST(SceneObject, DestroyedObjectCannotBeReactivated)
{
	SceneObject& object = SceneObject::Create("A");
	Actor& actor = object.AddComponent<Actor>();
	actor.WhenDisabled = [&] { object.SetActive(true); };
	object.Destroy();
	SceneObject& other = SceneObject::Create("B");
	Actor& removed = other.AddComponent<Actor>();
	removed.WhenDisabled = [&] { removed.SetEnabled(true); };
	other.RemoveComponent(removed);
	RunFrame();
	g_Calls.clear();
	RunFrame();
	EXPECT_TRUE(g_Calls.empty());
}

TEST(SceneObject, ComponentsAreFoundByClassBaseAndInterface)
{
	SceneObject& yard = SceneObject::Create("Yard");
	auto& dog = yard.AddComponent<Dog>();
	EXPECT_EQ(yard.GetComponent<Cat>(), nullptr);
	auto& cat = yard.AddComponent<Cat>();
	EXPECT_EQ(yard.GetComponent<const Cat>(), &cat);
	EXPECT_EQ(yard.GetComponent<Dog>(), &dog);
	EXPECT_EQ(yard.GetComponent<Barks>(), &dog);
	EXPECT_THAT(yard.GetComponents<Animal>(), ElementsAre(&dog, &cat));
}

TEST(Scenes, ObjectsCreatedDuringUnloadingAreDestroyed)
{
	Storage::Write("scenes/Level.xml", R"(<Scene><Object name="Level"><Actor/></Object></Scene>)");
	Storage::Write("scenes/Hud.xml", R"(<Scene><Object name="Hud"/></Scene>)");
	Resources::SetDataFolder(Storage::Folder());
	Scenes::Load("Level");
	Scenes::Load("Hud", SceneLoad::Additive);
	RunFrame();
	Scenes::SetActive("Hud");
	g_Calls.clear();
	Ref<SceneObject> survivor;
	FindComponent<Actor>()->WhenDestroyed = [&] {
		SceneObject::Create("Smoke").AddComponent<Recorder>();
		survivor = SceneObject::Create("Menu");
		survivor->SurviveSceneLoads();
		survivor->AddComponent<Recorder>();
	};
	Scenes::Load("Hud");
	RunFrame();
	EXPECT_EQ(FindObject("Smoke"), nullptr);
	EXPECT_TRUE(survivor);
	RunFrame();
	EXPECT_THAT(g_Calls, ElementsAre("actor disabled", "actor destroyed", "Menu created", "Menu enabled",
	                                 "Menu started", "Menu update"));
}

TEST(Task, TaskThatDeactivatesItsObjectRunsToItsNextAwait)
{
	Recorder& recorder = SceneObject::Create("A").AddComponent<Recorder>();
	g_Calls.clear();
	const TaskHandle task = recorder.StartTask(recorder.HideAfterAFrame());
	for (int i = 0; i < 4; ++i)
	{
		RunFrame();
	}
	EXPECT_THAT(g_Calls, ElementsAre("A started", "A update", "A disabled", "A still running"));
	EXPECT_FALSE(task.IsRunning());
}

TEST(Task, AwaitingTaskResumesInTheFrameInWhichTheOtherEnds)
{
	Recorder& recorder = SceneObject::Create("A").AddComponent<Recorder>();
	recorder.SetEnabled(false);
	g_Calls.clear();
	recorder.StartTask(recorder.Outer());
	EXPECT_THAT(g_Calls, ElementsAre("A outer"));
	RunFrame();
	EXPECT_THAT(g_Calls, ElementsAre("A outer", "A inner ends in frame 1", "A outer goes on in frame 1"));
}

TEST(Task, TaskStartedWhileItsObjectIsReactivatedKeepsRunning)
{
	Actor& actor = SceneObject::Create("A").AddComponent<Actor>();
	const TaskHandle old = actor.StartTask(actor.Sleep());
	TaskHandle young;
	actor.WhenDisabled = [&] {
		actor.Holder().SetActive(true);
		young = actor.StartTask(actor.Sleep());
	};
	actor.Holder().SetActive(false);
	EXPECT_FALSE(old.IsRunning());
	EXPECT_TRUE(young.IsRunning());
}

TEST(Task, ResumesWhenAnAwaitedTaskIsCancelled)
{
	Recorder& patient = SceneObject::Create("A").AddComponent<Recorder>();
	Recorder& hidden = SceneObject::Create("B").AddComponent<Recorder>();
	Recorder& dying = SceneObject::Create("C").AddComponent<Recorder>();
	patient.SetEnabled(false);
	patient.StartTask(patient.WaitForHandle(hidden.StartTask(hidden.Wait())));
	g_Calls.clear();
	hidden.Holder().SetActive(false);
	EXPECT_THAT(g_Calls, ElementsAre("B disabled", "B cleaned up", "A goes on"));

	patient.StartTask(patient.WaitInside(dying));
	dying.Holder().Destroy();
	RunFrame();
	g_Calls.clear();
	RunFrame();
	EXPECT_THAT(g_Calls, ElementsAre("A goes on"));
}

TEST(Task, AwaitingTaskGetsTheResult)
{
	const LogLines log;
	Recorder& reader = SceneObject::Create("A").AddComponent<Recorder>();
	Recorder& writer = SceneObject::Create("B").AddComponent<Recorder>();
	reader.SetEnabled(false);
	writer.SetEnabled(false);
	g_Calls.clear();
	const std::string text = "a text that is too long for the buffer inside a string";
	reader.StartTask(reader.Correspond(writer, text));
	RunSeconds(1.0);
	EXPECT_THAT(g_Calls, ElementsAre("A reads '" + text + "'", "A hears of B", "A reads '" + text + " too'",
	                                 "A " + text + "! and greetings"));
	g_Calls.clear();
	reader.StartTask(reader.Correspond(writer, ""));
	RunSeconds(1.0);
	EXPECT_THAT(g_Calls, ElementsAre("A reads ''", "A hears of nobody", "A reads ' too'", "A ! and greetings"));
	EXPECT_THAT(log.All(), ElementsAre("a task of A (Recorder) failed: no paper"));
}

TEST(Task, ResultIsEmptyIfItsObjectIsDestroyed)
{
	Recorder& reader = SceneObject::Create("A").AddComponent<Recorder>();
	Recorder& writer = SceneObject::Create("B").AddComponent<Recorder>();
	reader.StartTask(reader.ReadLate(writer));
	writer.Holder().Destroy();
	RunFrame();
	g_Calls.clear();
	RunFrame();
	EXPECT_THAT(g_Calls, ElementsAre("A update", "A reads ''"));
}

TEST(Task, CancellingATaskDestroysItsLocals)
{
	Recorder& recorder = SceneObject::Create("A").AddComponent<Recorder>();
	recorder.StartTask(recorder.Wait());
	g_Calls.clear();
	recorder.Holder().SetActive(false);
	EXPECT_THAT(g_Calls, ElementsAre("A disabled", "A cleaned up"));
}

TEST(Event, ListenersAddedDuringACallWaitAndRemovedOnesAreStillCalled)
{
	std::vector<int> calls;
	Event<int> event;
	Event<int>::Listener second = [&](int) { calls.push_back(2); };
	event.Add([&](int) {
		calls.push_back(1);
		event.Remove(second);
		event.Add([&](int) { calls.push_back(3); });
	});
	event.Add(second);
	event(0);
	EXPECT_THAT(calls, ElementsAre(1, 2));
	calls.clear();
	event(0);
	EXPECT_THAT(calls, ElementsAre(1, 3));
}

TEST(Event, SubscriptionEndsWhenItsComponentIsDestroyed)
{
	Event<> event;
	SceneObject& object = SceneObject::Create("A");
	Recorder& listener = object.AddComponent<Recorder>();
	Actor& sibling = object.AddComponent<Actor>();
	event.Add(&listener, &Recorder::Hear);
	listener.SetEnabled(false);
	object.Destroy();
	g_Calls.clear();
	event();
	EXPECT_THAT(g_Calls, ElementsAre("A hears")) << "disabled and waiting for its destruction";

	g_Calls.clear();
	bool isKnown = false;
	sibling.WhenDisabled = [&] { event(); };
	sibling.WhenDestroyed = [&, known = Ref<Recorder>(listener)] {
		event();
		isKnown = bool(known);
	};
	RunFrame();
	EXPECT_THAT(g_Calls, ElementsAre("actor disabled", "A hears", "A destroyed", "actor destroyed"));
	EXPECT_TRUE(isKnown) << "components of an object can use each other until all of them are destroyed";
	EXPECT_TRUE(event.IsEmpty());
}

TEST(Event, ListeningEndsWhenTheComponentIsDisabled)
{
	const auto event = std::make_unique<Event<>>();
	Recorder& listener = SceneObject::Create("A").AddComponent<Recorder>();
	listener.Listen(*event, &Recorder::Hear);
	event->Add([&] { listener.SetEnabled(false); });
	listener.Listen(*event, &Recorder::Hear);
	g_Calls.clear();
	(*event)();
	EXPECT_THAT(g_Calls, ElementsAre("A hears", "A disabled", "A hears")) << "like other listeners removed meanwhile";
	g_Calls.clear();
	listener.SetEnabled(true);
	listener.Listen(*event, &Recorder::Hear);
	listener.Holder().SetActive(false);
	(*event)();
	EXPECT_THAT(g_Calls, ElementsAre("A enabled", "A disabled"));
}

TEST(Event, SubscriptionsEndTogetherAndLeaveOthersAlone)
{
	Event<> event;
	auto gone = std::make_unique<Event<>>();
	Recorder& listener = SceneObject::Create("A").AddComponent<Recorder>();
	Subscriptions subscriptions;
	event.Add(&listener, &Recorder::Hear);
	subscriptions.Add(event, &listener, &Recorder::Hear);
	subscriptions.Add(*gone, &listener, &Recorder::Hear);
	gone.reset();
	g_Calls.clear();
	event();
	subscriptions.End();
	event();
	EXPECT_THAT(g_Calls, ElementsAre("A hears", "A hears", "A hears"));
}

TEST(Event, ListenerOutlivesAnEvent)
{
	Recorder& listener = SceneObject::Create("A").AddComponent<Recorder>();
	listener.Listen(*std::make_unique<Event<>>(), &Recorder::Hear);
	listener.SetEnabled(false);
}

TEST(Event, EventThatOutlivesItsListenersForgetsThem)
{
	Event<> event;
	event.Add(&SceneObject::Create("First").AddComponent<Recorder>(), &Recorder::Hear);
	for (int i = 0; i < 100; ++i)
	{
		SceneObject& visitor = SceneObject::Create("Visitor");
		event.Add(&visitor.AddComponent<Recorder>(), &Recorder::Hear);
		visitor.Destroy();
		RunFrame();
	}
	event.Add(&SceneObject::Create("Last").AddComponent<Recorder>(), &Recorder::Hear);
	EXPECT_LT(event.Listeners().size(), 10);
	g_Calls.clear();
	event();
	EXPECT_THAT(g_Calls, ElementsAre("First hears", "Last hears"));
}

TEST(Event, ListenerErrorIsLoggedAndOtherListenersStillRun)
{
	const LogLines log;
	Event<> event;
	Actor& actor = SceneObject::Create("Door").AddComponent<Actor>();
	int calls = 0;
	event.Add(&actor, &Actor::Fail);
	event.Add([&] { ++calls; });
	event();
	EXPECT_EQ(calls, 1);
	EXPECT_THAT(log.All(), ElementsAre("a listener of Door (Actor) failed: jammed"));
}
