#include "engine/core/Event.h"
#include "engine/core/Fields.h"
#include "engine/core/Frame.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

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
	Task Inner()
	{
		co_await NextFrame();
		Note("inner ends in frame " + std::to_string(Time::FrameCount()));
	}
};
const Registration<Recorder> REGISTRATION("Recorder");

void RunFrame()
{
	Frame::Run(Time::SERVER_FRAME);
}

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
	EXPECT_TRUE(kept) << "the destruction waits for the frame";
	RunFrame();
	EXPECT_THAT(g_Calls, ElementsAre("A update", "A disabled", "A destroyed"));
	EXPECT_FALSE(kept);
}

TEST(SceneObject, AnInactiveObjectSleepsUntilItIsFirstActive)
{
	SceneObject& object = SceneObject::Create("A");
	object.SetActive(false);
	SceneObject& child = SceneObject::Create("B", &object);
	child.AddComponent<Recorder>();
	EXPECT_TRUE(g_Calls.empty());
	object.SetActive(true);
	EXPECT_THAT(g_Calls, ElementsAre("B created", "B enabled"));
}

TEST(Task, ATaskThatHidesItsObjectFinishesItsSegmentOnly)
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

TEST(Task, AWaitingTaskGoesOnInTheFrameInWhichTheOtherEnds)
{
	Recorder& recorder = SceneObject::Create("A").AddComponent<Recorder>();
	recorder.SetEnabled(false);
	g_Calls.clear();
	recorder.StartTask(recorder.Outer());
	EXPECT_THAT(g_Calls, ElementsAre("A outer"));
	RunFrame();
	EXPECT_THAT(g_Calls, ElementsAre("A outer", "A inner ends in frame 1", "A outer goes on in frame 1"));
}

TEST(Task, EndingEarlyCleansUp)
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
