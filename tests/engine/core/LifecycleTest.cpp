#include "engine/core/ComponentType.h"
#include "engine/core/Event.h"
#include "engine/core/Random.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/RigidBody.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <iterator>

using namespace engine;

namespace
{

void DoAnything();

// Checks that the lifecycle callbacks come in a valid order, and performs random actions in each of them.
class RandomActor : public Component
{
public:
	enum class Phase
	{
		Unborn,
		Created,
		Enabled,
		Disabled,
		Destroyed,
		Gone
	};

	void HandleCreated() override { Enter(Phase::Created, {Phase::Unborn}); }
	void HandleEnabled() override { Enter(Phase::Enabled, {Phase::Created, Phase::Disabled}); }
	void HandleStarted() override
	{
		EXPECT_FALSE(std::exchange(m_IsStarted, true));
		Enter(Phase::Enabled, {Phase::Enabled});
	}
	void HandleUpdate() override
	{
		EXPECT_TRUE(m_IsStarted);
		Enter(Phase::Enabled, {Phase::Enabled});
	}
	void HandleLateUpdate() override { HandleUpdate(); }
	void HandleDisabled() override { Enter(Phase::Disabled, {Phase::Enabled}); }
	void HandleDestroyed() override
	{
		Enter(Phase::Destroyed, {Phase::Created, Phase::Disabled});
		m_Phase = Phase::Gone;
	}
	void HandleTriggerEntered(Collider&) override { DoAnything(); }
	void HandleTriggerLeft(Collider&) override { DoAnything(); }
	void HandleContactBegan(const Contact&) override { DoAnything(); }
	void Hear(int)
	{
		EXPECT_NE(m_Phase, Phase::Gone);
		DoAnything();
	}

	Task Work(int inRounds)
	{
		const std::vector<int> held(10, inRounds); // leak check: freed when the task is cancelled
		for (int i = 0; i < inRounds; ++i)
		{
			DoAnything();
			co_await NextFrame();
			co_await Seconds(0.05);
			co_await Work(inRounds - 1);
			co_await EndOfFrame();
		}
	}

private:
	void Enter(Phase inPhase, std::initializer_list<Phase> inFrom)
	{
		EXPECT_THAT(inFrom, testing::Contains(m_Phase)) << "on the way to " << static_cast<int>(inPhase);
		m_Phase = inPhase;
		DoAnything();
	}

	Phase m_Phase = Phase::Unborn;
	bool m_IsStarted = false;
};
const Registration<RandomActor> RANDOM_ACTOR("RandomActor");

Template g_Template;
Event<int> g_Event;
std::vector<TaskHandle> g_Tasks;
int g_ActionsLeft = 0; // in this frame
int g_Depth = 0;

template <class T>
T* Pick(const std::vector<T*>& inFrom)
{
	return inFrom.empty() ? nullptr
	                      : inFrom[static_cast<std::size_t>(Random::Range(0, static_cast<int>(inFrom.size())))];
}

bool Toss()
{
	return Random::Range(0, 2) == 0;
}

template <class T>
void SwitchAny(const SceneObject& inObject)
{
	if (T* component = inObject.GetComponent<T>())
	{
		component->SetEnabled(Toss());
	}
}

using Action = void (*)(SceneObject&, RandomActor&);

constexpr Action ACTIONS[] = {
    [](SceneObject& inObject, RandomActor&) {
	    SceneObject::Create("New", Toss() ? &inObject : nullptr).AddComponent<RandomActor>();
    },
    [](SceneObject& inObject, RandomActor&) { g_Template.Instantiate(Toss() ? &inObject : nullptr); },
    [](SceneObject& inObject, RandomActor&) { inObject.AddComponent<RandomActor>(); },
    [](SceneObject& inObject, RandomActor&) { inObject.Destroy(); },
    [](SceneObject& inObject, RandomActor&) { inObject.SetActive(Toss()); },
    [](SceneObject& inObject, RandomActor&) { inObject.SetActive(Toss()); },
    [](SceneObject& inObject, RandomActor& inActor) {
	    SceneObject& other = inActor.Holder();
	    other.IsInSubtreeOf(inObject) ? inObject.SetParent(nullptr) : inObject.SetParent(&other);
    },
    [](SceneObject& inObject, RandomActor&) {
	    inObject.SetPosition({Random::Range(-2.0f, 2.0f), 1.0f, 0.0f});
    },
    [](SceneObject& inObject, RandomActor&) { SwitchAny<Collider>(inObject); },
    [](SceneObject& inObject, RandomActor&) { SwitchAny<RigidBody>(inObject); },
    [](SceneObject&, RandomActor& inActor) { inActor.SetEnabled(Toss()); },
    [](SceneObject&, RandomActor& inActor) { inActor.Holder().RemoveComponent(inActor); },
    [](SceneObject&, RandomActor& inActor) { g_Tasks.push_back(inActor.StartTask(inActor.Work(2))); },
    [](SceneObject&, RandomActor&) { g_Tasks.empty() ? void() : g_Tasks.back().Stop(); },
    [](SceneObject&, RandomActor& inActor) { g_Event.Add(&inActor, &RandomActor::Hear); },
    [](SceneObject&, RandomActor& inActor) { g_Event.Remove(&inActor, &RandomActor::Hear); },
    [](SceneObject&, RandomActor&) { g_Event(0); },
    [](SceneObject&, RandomActor&) { Random::Range(0, 50) == 0 ? Scenes::Load("Crowd", SceneLoad::Additive) : void(); },
    [](SceneObject&, RandomActor&) { Random::Range(0, 50) == 0 ? Scenes::Load("Crowd") : void(); },
    [](SceneObject&, RandomActor&) { Random::Range(0, 50) == 0 ? Scenes::Unload("Crowd") : void(); },
};

void DoAnything()
{
	constexpr int DEEPEST = 5;
	if (g_Depth == DEEPEST || g_ActionsLeft == 0)
	{
		return;
	}
	--g_ActionsLeft;
	const std::vector<RandomActor*> all = FindComponents<RandomActor>(true);
	RandomActor* one = Pick(all);
	RandomActor* other = Pick(all);
	if (one != nullptr)
	{
		// A large crowd must not grow: skip the first actions, which create objects.
		constexpr int GROWING = 3;
		const int first = all.size() > 100 ? GROWING : 0;
		++g_Depth;
		ACTIONS[Random::Range(first, static_cast<int>(std::size(ACTIONS)))](one->Holder(), *other);
		--g_Depth;
	}
}

} // namespace

// Monkey test: whatever callbacks, tasks and listeners do to each other, each component gets its callbacks in order.
// Mostly a test for the sanitizers.
TEST(Lifecycle, CallbacksStayInOrderUnderRandomActions)
{
	Storage::Write("templates/Crowd.xml", R"(
		<Object name="A" layer="23"><BoxCollider/><RigidBody/><RandomActor/>
			<Object name="B" active="false"><RandomActor/></Object>
			<Object name="C"><SphereCollider IsTrigger="true" Radius="2"/><RandomActor enabled="false"/><RandomActor/></Object>
		</Object>)");
	Storage::Write("scenes/Crowd.xml", R"(
		<Scene><Object template="Crowd"/><Object><BoxCollider Size="50 1 50"/><RandomActor/></Object></Scene>)");
	Resources::SetDataFolder(Storage::Folder());
	g_Template = Template::Load("Crowd");
	for (int seed = 0; seed < 5 && !HasFailure(); ++seed)
	{
		Random::Seed(static_cast<std::uint64_t>(seed));
		for (int frame = 0; frame < 100; ++frame)
		{
			g_ActionsLeft = 100;
			g_Template.Instantiate();
			Frame::Run(Time::SERVER_FRAME);
		}
		Scenes::Clear();
		g_Event.Clear();
		g_Tasks.clear();
	}
}
