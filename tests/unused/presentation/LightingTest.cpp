/*
 * Checks two helpers of the presentation code: a box that tells whether a renderer reaches into
 * it, and scene profiles that switch on and off through tasks. For the profiles it watches the
 * state and the events, above all that a cancelled start never reports completion.
 */
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "game/presentation/lighting/LumoraEffects.h"
#include "unused/presentation/cameras/SceneProfiles.h"
#include "unused/presentation/lighting/BakeMarkers.h"

#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

#include <functional>

using namespace engine;
using namespace Lumora;

TEST(LightMapResolutionOverrideTest, ContainsRenderersThatReachIntoItsBox)
{
	SceneObject& place = SceneObject::Create("Finer");
	place.SetPosition({10.0f, 0.0f, 0.0f});
	place.SetLocalScale({4.0f, 2.0f, 2.0f});
	const auto& box = place.AddComponent<LightMapResolutionOverride_Wrapper>();
	SceneObject& crate = SceneObject::Create("Crate"); // a metre wide
	auto& renderer = crate.AddComponent<MeshRenderer>();
	renderer.SetMesh(Resources::Load<Mesh>("Shapes/Box"));
	// The scale makes the box reach 2 from its centre along X and 1 along Y and Z, and the crate
	// adds its own half metre. The limits are thus 10 + 2 + 0.5 = 12.5 along X and 1.5 along Y and
	// Z, with a case just inside and just outside. In the last case only a corner of the crate
	// overlaps.
	const std::pair<Vector3, bool> cases[] = {
	    {{10.0f, 0.0f, 0.0f}, true},  {{12.4f, 0.0f, 0.0f}, true},  {{12.6f, 0.0f, 0.0f}, false},
	    {{10.0f, 1.4f, 0.0f}, true},  {{10.0f, 1.6f, 0.0f}, false}, {{10.0f, 0.0f, -1.6f}, false},
	    {{12.4f, 1.4f, -1.4f}, true},
	};
	for (const auto& [position, isInside] : cases)
	{
		crate.SetPosition(position);
		EXPECT_EQ(box.HasRendererInside(renderer), isInside) << position.X << " " << position.Y << " " << position.Z;
	}
	Scenes::Clear();
}

TEST(SceneProfileTest, OnlyTheLatestTransitionCompletes)
{
	using namespace SceneProfiles;
	SceneObject& on = SceneObject::Create("On");
	SceneObject& off = SceneObject::Create("Off");
	auto& owner = on.AddComponent<LightMapBlocker_Wrapper>();
	SceneObjectProfile objects({&on}, {&off}, 5, "Objects");
	int stopped = 0;
	objects.OnStopped.Add([&](IProfile&) { ++stopped; });
	// Runs on an object of its own, because stopping the profile deactivates "On", which carries
	// the other component. The results are checked without running a frame, so this stop has to
	// complete at once.
	SceneObject::Create("Controller").AddComponent<LightMapBlocker_Wrapper>().StartTask(objects.Stop());
	EXPECT_EQ(stopped, 1);
	EXPECT_EQ(objects.ActualState(), IProfile::State::Disabled);
	EXPECT_FALSE(on.IsActive());
	EXPECT_TRUE(off.IsActive());
	// The owner is on this object and runs the tasks below, so it has to be active again.
	on.SetActive(true);

	// Half a second of waiting keeps the profile in Enabling long enough to be cancelled there.
	const auto wait = []() -> Task { co_await Seconds(0.5); };
	ActionProfile<Component> actions(static_cast<Component&>(owner), wait, wait, wait, ActionProfileBase::Action(),
	                                 std::function<void()>(), 3, std::string("Actions"));
	// Two of the callbacks passed above are empty, and a profile made like this can't be
	// suspended.
	EXPECT_FALSE(actions.IsSuspendable());
	// Profiles are ordered by their priority, here 5 against 3.
	EXPECT_GT(objects, actions);
	int started = 0;
	actions.OnStarted.Add([&](IProfile&) { ++started; });
	owner.StartTask(actions.Start());
	EXPECT_EQ(actions.ActualState(), IProfile::State::Enabling);
	actions.Cancel();
	// Longer than the 0.5 seconds of the start, which would have completed by now if cancelling
	// hadn't ended it.
	RunSeconds(1.0);
	EXPECT_EQ(actions.ActualState(), IProfile::State::Disabled);
	EXPECT_EQ(started, 0);
	// A cancelled profile can be started again, and this time its completion is reported once.
	owner.StartTask(actions.Start());
	RunSeconds(1.0);
	EXPECT_EQ(actions.ActualState(), IProfile::State::Enabled);
	EXPECT_EQ(started, 1);
	Scenes::Clear();
}
