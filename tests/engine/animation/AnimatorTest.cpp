#include "engine/animation/Animator.h"

#include "engine/animation/AnimatorController.h"
#include "engine/core/Fields.h"
#include "engine/core/Scene.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>

using namespace engine;
using ::testing::ElementsAre;
using ::testing::HasSubstr;

namespace
{

// Animator controllers of a weapon and of a character. At 30 frames per second, three frames are 0.1 s.
constexpr const char* WEAPON = R"(
<Controller>
	<Bool Name="Shoot"/>
	<Bool Name="Aim"/>
	<Bool Name="Death"/>
	<Trigger Name="Reload"/>
	<Integer Name="Weapon_ID" Value="7"/>
	<Float Name="Handling" Value="1"/>
	<Float Name="Zoom" Value="0.25"/>
	<Clip Name="Aimed" Length="0.2"><Curve Name="Zoom" Values="0 0, 0.2 1"/></Clip>
	<Layer Name="Actions">
		<To State="Death" When="Death" Duration="0.05"/>
		<State Name="Idle" Length="0.1" Loop="true">
			<Event Time="0.1" Call="OnBreath"/>
			<To State="Shoot Tree" When="Shoot"/>
			<To State="Aimed" When="Aim" Duration="0.1" Interruptible="true"/>
			<To State="Reload" When="Reload, Weapon_ID != 8"/>
		</State>
		<State Name="Aimed" Clip="Aimed"><To State="Idle" When="!Aim"/></State>
		<State Name="Reload" Length="0.1"><To State="Idle" Exit="1"/></State>
		<State Name="Death"/>
		<Tree Name="Shoot Tree">
			<State Name="Shoot" Length="0.2" SpeedBy="Handling">
				<Event Time="0" Call="OnShot"/>
				<Event Time="0.1" Call="OnShell" Argument="2.5"/>
				<Event Time="0.1" Call="OnNote" Argument="click"/>
				<Behaviours><TestScript m_Label="shoot"/></Behaviours>
				<To State="Idle" Exit="1"/>
			</State>
		</Tree>
	</Layer>
</Controller>)";

constexpr const char* BODY = R"(
<Controller>
	<Bool Name="Wave"/>
	<Float Name="Amount"/>
	<Clip Name="Walk" Length="1"/>
	<Clip Name="Run" Length="0.5"/>
	<Layer Name="Base Layer">
		<State Name="Stand"><Bone Name="Hips"><Key Position="0 1 0"/></Bone></State>
		<State Name="Jump" LengthBy="Amount"/>
		<State Name="Move" BlendBy="Amount"><Blend Clip="Walk" At="0 0"/><Blend Clip="Run" At="1 0"/></State>
	</Layer>
	<Layer Name="Arms">
		<State Name="Empty"><To State="Wave" When="Wave" Duration="0.1"/></State>
		<State Name="Wave"><Bone Name="Head"><Key Rotation="0 90 0"/></Bone></State>
	</Layer>
</Controller>)";

std::vector<std::string> g_Calls;

class TestScript : public StateBehaviour
{
public:
	static void Describe(RecordDescription<TestScript>& outRecord) { outRecord.Field("m_Label", &TestScript::m_Label); }

	void HandleStateEntered(Animator&, const AnimatorStateInfo&, int) override { Note(" entered"); }
	void HandleStateUpdated(Animator&, const AnimatorStateInfo&, int) override { ++m_Updates; }
	void HandleStateLeft(Animator&, const AnimatorStateInfo&, int) override
	{
		Note(" left after " + std::to_string(m_Updates));
		m_Updates = 0;
	}
	void Note(const std::string& inWhat) { g_Calls.push_back(m_Label + inWhat); }

	std::string m_Label;
	int m_Updates = 0;
};
const StateBehaviourRegistration<TestScript> SCRIPT("TestScript");

class TestReceiver : public Component
{
public:
	static void Describe(TypeDescription& outType)
	{
		outType.Operation("OnShot", &TestReceiver::OnShot);
		outType.Operation("OnShell", &TestReceiver::OnShell);
		outType.Operation("OnNote", &TestReceiver::OnNote);
		outType.Operation("OnBreath", &TestReceiver::OnBreath);
	}
	void OnShot()
	{
		g_Calls.emplace_back("shot");
		if (m_Action)
		{
			m_Action();
		}
	}
	void OnShell(float inForce) { g_Calls.push_back("shell " + std::to_string(inForce).substr(0, 3)); }
	void OnNote(const std::string& inText) { g_Calls.push_back(inText); }
	void OnBreath() { ++m_Breaths; }

	std::function<void()> m_Action;
	int m_Breaths = 0;
};
const Registration<TestReceiver> RECEIVER("TestReceiver");

class AnimatorTest : public testing::Test
{
protected:
	void SetUp() override
	{
		Storage::Write("data/Weapon.animator", WEAPON);
		Storage::Write("data/Body.animator", BODY);
		Resources::SetDataFolder(Storage::Folder() + "/data");
		m_Object = SceneObject::Create("Model");
		m_Receiver = m_Object->AddComponent<TestReceiver>();
		m_Animator = m_Object->AddComponent<Animator>();
	}

	void Load(const char* inPath) { m_Animator->SetController(Resources::Load<AnimatorController>(inPath)); }

	static void RunFrames(int inCount)
	{
		for (int i = 0; i < inCount; ++i)
		{
			Frame::Run(Time::SERVER_FRAME);
		}
	}

	// The current state, and the next one during a transition.
	std::string Playing(int inLayer = 0) const
	{
		const auto name = [](int inHash) -> std::string {
			for (const char* path : {"Actions.Idle", "Actions.Aimed", "Actions.Reload", "Actions.Death",
			                         "Actions.Shoot Tree.Shoot", "Arms.Wave"})
			{
				if (AnimationHash(path) == inHash)
				{
					return std::string(path).substr(std::string(path).rfind('.') + 1);
				}
			}
			return inHash == 0 ? "" : "?";
		};
		const std::string next = name(m_Animator->NextState(inLayer).FullPathHash);
		return name(m_Animator->CurrentState(inLayer).FullPathHash) + (next.empty() ? "" : " to " + next);
	}

	Ref<SceneObject> m_Object;
	Ref<TestReceiver> m_Receiver;
	Ref<Animator> m_Animator;
};

} // namespace

TEST_F(AnimatorTest, NextStateIsReportedFromTheFirstFrameOfATransition)
{
	Load("Weapon");
	EXPECT_EQ(Playing(), "Idle") << "known before the first step";
	RunFrames(1);
	m_Animator->SetBool("Aim", true);
	std::vector<std::string> seen;
	for (int i = 0; i < 5; ++i)
	{
		RunFrames(1);
		seen.push_back(Playing());
	}
	EXPECT_THAT(seen, ElementsAre("Idle to Aimed", "Idle to Aimed", "Idle to Aimed", "Aimed", "Aimed"));
	m_Animator->SetBool("Aim", false);
	RunFrames(1);
	EXPECT_EQ(Playing(), "Idle") << "a transition without duration ends at once";
}

TEST_F(AnimatorTest, HeldTriggerLeavesAndReentersTheShootState)
{
	Load("Weapon");
	m_Animator->SetBool("Shoot", true);
	RunFrames(1);
	EXPECT_EQ(Playing(), "Idle") << "each state lasts at least one frame";
	std::vector<std::string> seen;
	for (int i = 0; i < 9; ++i)
	{
		RunFrames(1);
		seen.push_back(Playing());
	}
	EXPECT_THAT(seen, ElementsAre("Shoot", "Shoot", "Shoot", "Shoot", "Shoot", "Shoot", "Idle", "Shoot", "Shoot"));
	EXPECT_THAT(g_Calls, ElementsAre("shoot entered", "shot", "shell 2.5", "click", "shoot left after 6",
	                                 "shoot entered", "shot"));
}

TEST_F(AnimatorTest, AheadTransitionsKeepTheFireRateAtAnyFrameLength)
{
	Storage::Write("data/Beat.animator", R"(
<Controller>
	<Bool Name="Shoot"/>
	<Layer Name="Actions">
		<State Name="Idle"><To State="Shoot" When="Shoot"/></State>
		<State Name="Shoot" Length="0.17">
			<Event Time="0" Call="OnShot"/>
			<Event Time="0.05" Call="OnNote" Argument="click"/>
			<To State="Idle" Exit="1" Ahead="true"/>
		</State>
	</Layer>
</Controller>)");
	struct Case
	{
		std::vector<double> Frames;
		std::ptrdiff_t Shots = 35;
		std::size_t Released = 9; // the frame in which the trigger is released
	};
	// A shot that comes early after a long frame is compensated, also when the trigger is pulled again.
	for (const auto& [frames, shots, released] :
	     {Case{{1.0 / 60.0}}, {{1.0 / 30.0}}, {{1.0 / 30.0, 0.05, 0.01}}, {{0.1, 0.01, 0.01}, 33, 1}})
	{
		m_Animator->SetController(nullptr);
		Load("Beat");
		g_Calls.clear();
		double time = 0.0;
		for (std::size_t i = 0; time < 5.9; ++i)
		{
			m_Animator->SetBool("Shoot", i % frames.size() != released);
			Frame::Run(frames[i % frames.size()]);
			time += frames[i % frames.size()];
		}
		EXPECT_EQ(std::count(g_Calls.begin(), g_Calls.end(), "shot"), shots) << frames.size();
		EXPECT_EQ(std::count(g_Calls.begin(), g_Calls.end(), "click"), shots) << frames.size();
	}
}

TEST_F(AnimatorTest, ClipEventsFireInTheFrameThatReachesThem)
{
	Load("Weapon");
	m_Animator->SetFloat("Handling", 2.0f);
	RunFrames(31);
	EXPECT_EQ(m_Receiver->m_Breaths, 10) << "once per pass of a loop, over 30 frames";
	m_Animator->SetBool("Shoot", true);
	RunFrames(1);
	EXPECT_THAT(g_Calls, ElementsAre("shoot entered", "shot"));
	RunFrames(1);
	EXPECT_EQ(g_Calls.size(), 2u);
	RunFrames(1);
	EXPECT_EQ(g_Calls.size(), 4u) << "0.1 s of the clip take two frames at double speed";
	EXPECT_NEAR(m_Animator->CurrentState(0).Length, 0.1f, 1e-6f);
}

TEST_F(AnimatorTest, TriggerIsConsumedByOneTransition)
{
	Load("Weapon");
	m_Animator->SetInteger("Weapon_ID", 8);
	m_Animator->SetTrigger("Reload");
	RunFrames(5);
	EXPECT_EQ(Playing(), "Idle") << "waits until the other condition holds";
	m_Animator->SetInteger("Weapon_ID", 7);
	RunFrames(1);
	EXPECT_EQ(Playing(), "Reload");
	RunFrames(10);
	EXPECT_EQ(Playing(), "Idle");
	EXPECT_FALSE(m_Animator->GetBool("Reload"));
}

TEST_F(AnimatorTest, TransitionFromAnyStateDoesNotReenterItsTarget)
{
	Load("Weapon");
	m_Animator->SetBool("Death", true);
	RunFrames(4);
	EXPECT_EQ(Playing(), "Death");
	const float time = m_Animator->CurrentState(0).NormalizedTime;
	RunFrames(3);
	EXPECT_NEAR(m_Animator->CurrentState(0).NormalizedTime, time + 0.1f, 1e-4f);
}

TEST_F(AnimatorTest, InterruptibleTransitionIsRedirected)
{
	Load("Weapon");
	RunFrames(1);
	m_Animator->SetBool("Aim", true);
	RunFrames(2);
	EXPECT_EQ(Playing(), "Idle to Aimed");
	m_Animator->SetBool("Death", true);
	RunFrames(1);
	EXPECT_EQ(Playing(), "Aimed to Death");
}

TEST_F(AnimatorTest, ParametersSetTheLengthOfAState)
{
	Load("Body");
	const struct
	{
		const char* State;
		float Value;
		float Length;
	} cases[] = {{"Jump", 0.7f, 0.7f}, {"Move", 0.0f, 1.0f}, {"Move", 1.0f, 0.5f}, {"Move", 0.5f, 0.75f}};
	for (const auto& [state, value, length] : cases)
	{
		m_Animator->Play(state);
		m_Animator->SetFloat("Amount", value);
		EXPECT_NEAR(m_Animator->CurrentState(0).Length, length, 1e-4f) << state << " at " << value;
	}
}

TEST_F(AnimatorTest, OnlyDeactivatingTheObjectResetsTheStateMachine)
{
	Load("Weapon");
	m_Animator->SetBool("Aim", true);
	RunFrames(8);
	m_Animator->SetEnabled(false);
	RunFrames(2);
	m_Animator->SetEnabled(true);
	EXPECT_EQ(Playing(), "Aimed");
	m_Object->SetActive(false);
	EXPECT_FALSE(m_Animator->IsInitialized());
	m_Animator->SetInteger("Weapon_ID", 9);
	m_Object->SetActive(true);
	EXPECT_TRUE(m_Animator->IsInitialized());
	EXPECT_EQ(Playing(), "Idle");
	EXPECT_FALSE(m_Animator->GetBool("Aim"));
	EXPECT_EQ(m_Animator->GetInteger("Weapon_ID"), 9) << "written while disabled";
	RunFrames(3);
	EXPECT_EQ(Playing(), "Idle");
}

TEST_F(AnimatorTest, ChangingTheControllerResetsTheStateMachine)
{
	Load("Weapon");
	m_Animator->SetBool("Aim", true);
	RunFrames(8);
	const std::shared_ptr<AnimatorController> weapon = m_Animator->Controller();
	m_Animator->SetController(weapon);
	EXPECT_EQ(Playing(), "Aimed") << "setting the same controller changes nothing";
	Load("Body");
	EXPECT_EQ(m_Animator->LayerCount(), 2);
	m_Animator->SetBool("Aim", true);
	EXPECT_FALSE(m_Animator->GetBool("Aim")) << "the body controller has no such parameter";
	m_Animator->SetController(nullptr);
	EXPECT_EQ(m_Animator->LayerCount(), 0);
	EXPECT_EQ(m_Animator->CurrentState(0).FullPathHash, 0);
	RunFrames(1);
	m_Animator->SetController(weapon);
	EXPECT_EQ(Playing(), "Idle");
	EXPECT_FALSE(m_Animator->GetBool("Aim"));
}

TEST_F(AnimatorTest, ClipEventMayChangeTheControllerOrDeactivateTheObject)
{
	Load("Weapon");
	for (const bool isSwap : {true, false})
	{
		g_Calls.clear();
		m_Receiver->m_Action = [&] {
			if (isSwap)
			{
				Load("Body");
			}
			else
			{
				m_Object->SetActive(false);
			}
		};
		m_Animator->Play("Shoot", 0.5f);
		m_Animator->Play("Actions.Shoot Tree.Shoot");
		RunFrames(4);
		EXPECT_THAT(g_Calls, ElementsAre("shoot entered", "shot"));
		Load("Weapon");
	}
}

TEST_F(AnimatorTest, CurvesDriveParametersWhileTheirStatePlays)
{
	Load("Weapon");
	RunFrames(1);
	EXPECT_FLOAT_EQ(m_Animator->GetFloat("Zoom"), 0.25f);
	m_Animator->Play("Aimed", 0.5f);
	m_Animator->SetBool("Aim", true);
	RunFrames(1);
	EXPECT_NEAR(m_Animator->GetFloat("Zoom"), 0.5f, 1e-4f);
	RunFrames(10);
	EXPECT_FLOAT_EQ(m_Animator->GetFloat("Zoom"), 1.0f) << "non-looping clips stay at their end";
	m_Animator->SetBool("Aim", false);
	RunFrames(1);
	EXPECT_FLOAT_EQ(m_Animator->GetFloat("Zoom"), 0.25f);
}

TEST_F(AnimatorTest, PoseIsEvaluatedLazilyWhenABoneIsRead)
{
	SceneObject& hips = SceneObject::Create("Hips", m_Object.Get());
	SceneObject& spine = SceneObject::Create("Spine", &hips);
	SceneObject& head = SceneObject::Create("Head", &spine);
	SceneObject& hat = SceneObject::Create("Hat", &head);
	hat.SetLocalPosition({0.0f, 0.0f, 1.0f});
	Load("Body");
	EXPECT_EQ(m_Animator->Bone(BodyBone::Head), &head);
	EXPECT_EQ(m_Animator->Bone(BodyBone::Jaw), nullptr);
	RunFrames(1);
	EXPECT_EQ(hat.Position(), Vector3(0.0f, 1.0f, 1.0f));
	m_Animator->SetBool("Wave", true);
	RunFrames(5);
	EXPECT_NE(head.AwaitedPoseSource(), nullptr) << "no bone was read for five frames";
	EXPECT_LT(Distance(hat.Position(), {1.0f, 1.0f, 0.0f}), 1e-5f);
	EXPECT_EQ(head.AwaitedPoseSource(), nullptr);
	// A script bends the spine on top of every frame's pose, though no clip animates it.
	for (int i = 0; i < 3; ++i)
	{
		RunFrames(1);
		spine.SetLocalRotation(Quaternion::FromEuler(0.0f, 30.0f, 0.0f) * spine.LocalRotation());
		EXPECT_NEAR(hat.Euler().Y, 120.0f, 0.01f);
	}
	m_Animator->SetEnabled(false);
	hips.SetLocalPosition({0.0f, 5.0f, 0.0f});
	RunFrames(1);
	EXPECT_NEAR(hat.Position().Y, 5.0f, 1e-5f) << "a ragdoll may move the bones meanwhile";
}

TEST_F(AnimatorTest, PoseObserverMayReadTheNewPose)
{
	struct Watcher final : PoseObserver
	{
		explicit Watcher(SceneObject& inObject) : Object(inObject) { Object.AddPoseObserver(*this); }
		~Watcher() { Object.RemovePoseObserver(*this); }
		void HandlePoseChanged() override { Turns.push_back(std::round(Object.Euler().Y)); }

		SceneObject& Object;
		std::vector<float> Turns;
	};
	SceneObject& hips = SceneObject::Create("Hips", m_Object.Get());
	SceneObject& head = SceneObject::Create("Head", &hips);
	Load("Body");
	m_Animator->SetBool("Wave", true);
	RunFrames(2);
	Watcher watcher(head);
	RunFrames(4);
	EXPECT_NEAR(watcher.Turns.front(), 30.0f, 2.0f) << "a third of the transition in the first frame";
	EXPECT_EQ(watcher.Turns.back(), 90.0f);
}

TEST_F(AnimatorTest, HitCollidersFollowTheBones)
{
	SceneObject& head = SceneObject::Create("Head", &SceneObject::Create("Hips", m_Object.Get()));
	SceneObject& nose = SceneObject::Create("Nose", &head);
	nose.SetLayer(17);
	nose.SetLocalPosition({0.0f, 0.0f, 1.0f});
	nose.AddComponent<SphereCollider>().SetRadius(0.1f);
	Load("Body");
	RunFrames(1);
	const auto isHit = [](const Vector3& inPlace) {
		return PhysicsWorld::Raycast({inPlace + Vector3::Up() * 5.0f, Vector3::Up() * -1.0f}, 10.0f).has_value();
	};
	EXPECT_TRUE(isHit({0.0f, 0.0f, 1.0f}));
	m_Animator->SetBool("Wave", true);
	RunFrames(5);
	EXPECT_FALSE(isHit({0.0f, 0.0f, 1.0f}));
	EXPECT_TRUE(isHit({1.0f, 0.0f, 0.0f}));
}

TEST_F(AnimatorTest, ErrorsInAControllerFileAreLogged)
{
	LogLines log;
	const std::pair<const char*, const char*> cases[] = {
	    {R"(<Layer Name="L"><State Name="A"><To State="B"/></State></Layer>)", "no state 'B'"},
	    {R"(<Layer Name="L"><State Name="A"><To State="A" When="Gone"/></State></Layer>)", "no parameter 'Gone'"},
	    {R"(<Bool Name="X"/><Layer Name="L"><State Name="A"><To State="A" When="X ="/></State></Layer>)",
	     "is not a condition"},
	    {R"(<Layer Name="L"><State Name="A" Clip="C"/></Layer>)", "no clip 'C'"},
	    {R"(<Layer Name="L"><State Name="A" Length="0"/></Layer>)", "length"},
	    {R"(<Clip Name="C"/><Layer Name="L"><State Name="A" Clip="C" Loop="true"/></Layer>)", "of its own"},
	    {R"(<Layer Name="L"><State Name="A"/><State Name="A"/></Layer>)", "duplicate state"},
	    {R"(<Layer Name="L"/>)", "no state"},
	    {R"(<Layer Name="L"><State Name="A"><Behaviours><Nobody/></Behaviours></State></Layer>)", "Nobody"},
	    {R"(<Float Name="X"/><Bool Name="X"/>)", "duplicate parameter"},
	};
	int number = 0;
	for (const auto& [content, problem] : cases)
	{
		const std::string name = "Faulty" + std::to_string(number++);
		Storage::Write("data/" + name + ".animator", std::string("<Controller>\n") + content + "\n</Controller>");
		log.Clear();
		EXPECT_EQ(Resources::Load<AnimatorController>(name), nullptr) << content;
		EXPECT_THAT(log.Complaints(), ElementsAre(HasSubstr(problem))) << content;
	}
}

TEST_F(AnimatorTest, RootMotionMovesTheObjectOnlyIfEnabled)
{
	// Root motion: three metres and a quarter turn per loop.
	Storage::Write("data/Walker.animator", R"(<Controller><Layer Name="Base Layer">
		<State Name="Walk" Length="0.3" Loop="true">
			<Bone Name="."><Key/><Key Time="0.3" Position="0 0 3" Rotation="0 90 0"/></Bone>
		</State></Layer></Controller>)");
	Load("Walker");
	RunFrames(4);
	EXPECT_EQ(m_Object->Position(), Vector3::Zero());
	m_Object->SetActive(false);
	m_Object->SetActive(true);
	m_Animator->SetAppliesRootMotion(true);
	RunFrames(10); // the first frame enters the state
	EXPECT_NEAR(m_Object->Position().Z, 3.0f, 1e-3f);
	EXPECT_NEAR(m_Object->LocalEuler().Y, 90.0f, 0.1f);
	RunFrames(9);
	EXPECT_NEAR(m_Object->Position().X, 3.0f, 1e-3f) << "the next pass continues from there";
	EXPECT_NEAR(m_Object->Position().Z, 3.0f, 1e-3f);
}
