// Scenes for screenshots of effects and characters. Only their developers would notice a broken one.

#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/core/Resources.h"
#include "engine/core/Scene.h"
#include "game/characters/health/HumanStatus.h"
#include "game/core/scene/Extensions.h"
#include "game/presentation/cameras/ScreenshotDelay.h"
#include "game/weapons/bullets/Bullet.h"

#include "tests/support/Frames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <vector>

using engine::SceneObject;

namespace
{

class ShowroomTest : public testing::Test
{
protected:
	void TearDown() override { engine::Scenes::Clear(); }

	static void Load(const char* inScene)
	{
		engine::Scenes::Load(inScene);
		RunSeconds(0.2);
	}

	// Activates each view for as long as its screenshot needs.
	static void ForEachView(const std::function<void(const SceneObject&)>& inVisit)
	{
		for (SceneObject* view : engine::FindObject("Views")->Children())
		{
			view->SetActive(true);
			const auto* time = view->GetComponent<ScreenshotDelay>();
			RunSeconds(time != nullptr ? time->Seconds() : 0.1);
			inVisit(*view);
			view->SetActive(false);
			RunFrame();
		}
	}
};

int CountDead()
{
	const std::vector<HumanStatus*> all = engine::FindComponents<HumanStatus>();
	return static_cast<int>(std::count_if(all.begin(), all.end(), [](auto* inEach) { return inEach->IsDeath(); }));
}

} // namespace

TEST_F(ShowroomTest, EffectsRunWhileTheirViewIsActive)
{
	Load("Effects");
	std::map<std::string, int> dead;
	std::map<std::string, std::size_t> bullets;
	ForEachView([&](const SceneObject& inView) {
		dead[inView.Name()] = CountDead();
		bullets[inView.Name()] = engine::FindComponents<Bullet>().size();
	});
	EXPECT_EQ(dead["Dissolving"], 3) << "the fourth character stays alive";
	EXPECT_EQ(dead["Muzzles"], 0);
	EXPECT_GT(bullets["Bullets"], 3u);
	EXPECT_EQ(bullets["Holes"], 0u);
}

// From the beginning of a clip to its end.
TEST_F(ShowroomTest, EveryClipIsShownInEightPoses)
{
	Load("PeopleClips");
	constexpr std::size_t MOMENTS = 8;
	const auto heightOf = [](const engine::ClipPlayer& inBody) {
		return TransformUtilities::FindDeepChild(inBody.Holder(), "Head")->Position().Y;
	};
	std::size_t clips = 0;
	ForEachView([&](const SceneObject& inView) {
		const std::vector<engine::ClipPlayer*> bodies = inView.GetComponentsInChildren<engine::ClipPlayer>();
		ASSERT_THAT(bodies.size(), testing::AnyOf(MOMENTS, 2 * MOMENTS, 3 * MOMENTS)) << inView.Name();
		clips += bodies.size() / MOMENTS;
		if (inView.Name().starts_with("Deaths")) // the first row is always a death
		{
			EXPECT_GT(heightOf(*bodies[0]), heightOf(*bodies[MOMENTS - 1]) + 0.5f) << inView.Name();
		}
	});
	std::size_t all = 0;
	for (const char* file :
	     {"Holds", "Locomotion", "Moves", "Shots", "Reloads", "Throws", "Melee", "Actions", "Hits", "Deaths"})
	{
		all += engine::Resources::Load<engine::AnimationClips>(std::string("Animations/Human/") + file)->Clips.size();
	}
	EXPECT_EQ(clips, all);
}

TEST_F(ShowroomTest, CharactersKilledForAScreenshotAreRevived)
{
	Load("PeopleActs");
	RunSeconds(1.0);
	const SceneObject& views = *engine::FindObject("Views");
	const std::vector<SceneObject*> all = views.Children();
	const auto fall = std::find_if(all.begin(), all.end(),
	                               [](const SceneObject* inView) { return inView->Name().ends_with("Fall back"); });
	ASSERT_NE(fall, all.end());
	for (int i = 0; i < 2; ++i)
	{
		(*fall)->SetActive(true);
		RunSeconds((*fall)->GetComponent<ScreenshotDelay>()->Seconds());
		EXPECT_EQ(CountDead(), static_cast<int>(engine::FindComponents<HumanStatus>().size()));
		(*fall)->SetActive(false);
		EXPECT_EQ(CountDead(), 0);
	}
}

TEST(PeopleRigs, WalkByThemselvesAndFall)
{
	engine::Scenes::Load("PeopleRigs");
	RunSeconds(1.0);
	const SceneObject& walker = *engine::FindObject("Rigby");
	const engine::Vector3 start = walker.Position();
	RunSeconds(5.0);
	EXPECT_GT(engine::Distance(start, walker.Position()), 5.0f) << "on its way to the next post";
	EXPECT_NEAR(walker.GetComponent<engine::Animator>()->GetFloat("Speed"), 2.0f, 0.1f);
	const engine::Animator& runner = *engine::FindObject("OwenTrask")->GetComponent<engine::Animator>();
	EXPECT_LT(runner.Bone(engine::BodyBone::Head)->Position().Y, 0.6f) << "is a ragdoll";
}
