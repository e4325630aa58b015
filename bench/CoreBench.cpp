// Cost of the engine's core. Targets on one core: no cost for 10,000 idle components, under 50 us per frame for 1,000
// updating ones, under 100 ns for a task switch, and under 5 us to take a pooled object with five components and return
// it.

#include "engine/core/Event.h"
#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace
{

class IdleComponent : public engine::Component
{
public:
	// Makes m_Value an attribute of the component in template files, as TemplateInstances uses it.
	static void Describe(engine::TypeDescription& outType) { outType.Field("Value", &IdleComponent::m_Value); }

private:
	int m_Value = 0;
};
const engine::Registration<IdleComponent> IDLE("BenchIdle");

// Has an update, an endless task and an event handler, so that one type serves several benchmarks.
// The sum gives the update and the handler a little work.
class BusyComponent : public engine::Component
{
public:
	void HandleUpdate() override { m_Time += engine::Time::Delta(); }
	engine::Task WaitForever()
	{
		while (true)
		{
			co_await engine::NextFrame();
		}
	}
	void Count(int inValue) { m_Time += static_cast<float>(inValue); }

private:
	float m_Time = 0.0f;
};
const engine::Registration<BusyComponent> BUSY("BenchBusy");

template <class T>
void Fill(int inCount)
{
	for (int i = 0; i < inCount; ++i)
	{
		engine::SceneObject::Create("Object").AddComponent<T>();
	}
}

void RunFrames(benchmark::State& inState)
{
	// One frame outside the loop, so that what new objects do only in their first frame isn't
	// timed.
	engine::Frame::Run(engine::Time::SERVER_FRAME);
	for (auto _ : inState)
	{
		engine::Frame::Run(engine::Time::SERVER_FRAME);
	}
	engine::Scenes::Clear();
}

void EmptyFrame(benchmark::State& inState)
{
	RunFrames(inState);
}

void FrameWithIdleComponents(benchmark::State& inState)
{
	Fill<IdleComponent>(10000);
	RunFrames(inState);
}

void FrameWithUpdatingComponents(benchmark::State& inState)
{
	Fill<BusyComponent>(1000);
	RunFrames(inState);
}

void TaskSwitches(benchmark::State& inState)
{
	constexpr int TASKS = 1000;
	auto& component = engine::SceneObject::Create("Object").AddComponent<BusyComponent>();
	for (int i = 0; i < TASKS; ++i)
	{
		// All tasks belong to one component, so its own update hardly counts beside 1,000 switches
		// per frame.
		component.StartTask(component.WaitForever());
	}
	RunFrames(inState);
	// Lets the library report switches per second: 100 frames count as 100,000 items.
	inState.SetItemsProcessed(inState.iterations() * TASKS);
}

void EventCalls(benchmark::State& inState)
{
	auto& component = engine::SceneObject::Create("Object").AddComponent<BusyComponent>();
	engine::Event<int> event;
	for (int i = 0; i < 10; ++i)
	{
		// The same handler is added ten times, and an iteration is counted as ten calls below.
		event.Add(&component, &BusyComponent::Count);
	}
	for (auto _ : inState)
	{
		event(1);
	}
	inState.SetItemsProcessed(inState.iterations() * 10);
	engine::Scenes::Clear();
}

void TemplateInstances(benchmark::State& inState)
{
	// The data folder is changed just to load the template and is put back before the loop.
	const std::string folder = engine::Resources::DataFolder();
	engine::Storage::SetFolder((std::filesystem::temp_directory_path() / "heist-bench").string());
	engine::Storage::Write("templates/Five.xml", "<Object><BenchIdle Value='1'/><BenchIdle/><BenchIdle/><BenchBusy/>"
	                                             "<BenchBusy/></Object>");
	engine::Resources::SetDataFolder(engine::Storage::Folder());
	const engine::Template five = engine::Template::Load("Five");
	engine::Resources::SetDataFolder(folder);
	for (auto _ : inState)
	{
		five.Instantiate()->Destroy();
		// Each iteration includes a whole frame, so its cost is part of the result. EmptyFrame
		// shows how much that is.
		engine::Frame::Run(engine::Time::SERVER_FRAME);
	}
	engine::Scenes::Clear();
}

void PooledObjectOutAndBack(benchmark::State& inState)
{
	engine::SceneObject& object = engine::SceneObject::Create("Object");
	for (int i = 0; i < 5; ++i)
	{
		object.AddComponent<BusyComponent>();
	}
	for (auto _ : inState)
	{
		// Imitates a pool, where an object is switched off and on again instead of being destroyed
		// and created.
		object.SetActive(false);
		object.SetActive(true);
		// The frame has length 0, so no game time passes.
		engine::Frame::Run(0.0);
	}
	engine::Scenes::Clear();
}

BENCHMARK(EmptyFrame);
BENCHMARK(FrameWithIdleComponents);
BENCHMARK(FrameWithUpdatingComponents);
BENCHMARK(TaskSwitches);
BENCHMARK(EventCalls);
BENCHMARK(TemplateInstances);
BENCHMARK(PooledObjectOutAndBack);

} // namespace
