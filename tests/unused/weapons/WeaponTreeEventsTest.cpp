#include "unused/weapons/thirdperson/WeaponTreeEvents.h"

#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Resources.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Storage.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using ::testing::ElementsAre;

namespace
{

constexpr const char* WEAPON = R"(
<Controller>
	<Bool Name="Shoot"/>
	<Layer Name="Actions">
		<State Name="Reload" Length="1">
			<Behaviours><ReloadTreeEvents m_EventType="ReloadOut"/></Behaviours>
			<To State="Shoot" When="Shoot"/>
		</State>
		<State Name="Shoot" Length="0.5" Loop="true">
			<Behaviours><ShootTreeEvents m_EventType="ShootBegin"/></Behaviours>
			<To State="Rest" When="!Shoot"/>
		</State>
		<State Name="Rest" Length="0.5" Loop="true">
			<Behaviours><ShootTreeEvents m_EventType="Shooting"/></Behaviours>
		</State>
	</Layer>
</Controller>)";

std::vector<std::string> g_Calls;

template <class Script>
void Listen(Script& outScript)
{
	using Type = typename Script::EventType;
	using Progress = ReactionDefs::AnimatorStateProgress;
	const auto note = [](const std::string& inText) { g_Calls.push_back(inText); };
	const auto name = [](auto inValue) { return std::string(engine::EnumName(inValue)); };
	outScript.OnStateEntered.Add([=] { note("entered"); });
	outScript.OnStateExited.Add([=] { note("exited"); });
	outScript.OnStateEnteredTyped.Add([=](Type inType) { note("entered " + name(inType)); });
	outScript.OnStateExitedTyped.Add([=](Type inType) { note("exited " + name(inType)); });
	outScript.OnStateChanged.Add([=](Progress inProgress) { note(name(inProgress)); });
	outScript.OnStateChangedTyped.Add(
	    [=](Type inType, Progress inProgress) { note(name(inType) + " " + name(inProgress)); });
}

void RunFrames(int inCount)
{
	for (int i = 0; i < inCount; ++i)
	{
		engine::Frame::Run(engine::Time::SERVER_FRAME);
	}
}

} // namespace

TEST(WeaponTreeEvents, EventsAreRaisedForEachStateInOrder)
{
	engine::Storage::Write("Weapon.animator", WEAPON);
	engine::Resources::SetDataFolder(engine::Storage::Folder());
	engine::Animator& animator = engine::SceneObject::Create("Weapon").AddComponent<engine::Animator>();
	animator.SetController(engine::Resources::Load<engine::AnimatorController>("Weapon"));
	ReloadTreeEvents& reload = *animator.Behaviours<ReloadTreeEvents>().at(0);
	ShootTreeEvents& shoot = *animator.Behaviours<ShootTreeEvents>().at(0);
	ShootTreeEvents& rest = *animator.Behaviours<ShootTreeEvents>().at(1);
	Listen(reload);
	RunFrames(2);
	animator.SetBool("Shoot", true);
	RunFrames(1);
	EXPECT_THAT(g_Calls, ElementsAre("entered", "entered ReloadOut", "Began", "ReloadOut Began", "exited",
	                                 "exited ReloadOut", "Ended", "ReloadOut Ended"));

	g_Calls.clear();
	int rounds = 0;
	shoot.OnStateEntered.Add([&] { ++rounds; });
	RunFrames(46);
	EXPECT_EQ(rounds, 3) << "once each time the state was entered";

	Listen(rest);
	animator.SetBool("Shoot", false);
	RunFrames(40);
	EXPECT_THAT(g_Calls, ElementsAre("entered", "entered ShootBegin", "Began", "ShootBegin Began"));
}
