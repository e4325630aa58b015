#include "engine/tween/Tween.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/maths/Scalar.h"

#include <gtest/gtest.h>

using namespace engine;

namespace
{

void RunFrames(int inCount)
{
	for (int i = 0; i < inCount; ++i)
	{
		Frame::Run(0.1);
	}
}

struct Course
{
	const char* What;
	double Seconds;
	double Delay;
	int Loops;
	TweenLoop Loop;
	std::vector<float> Values; // after each frame of 0.1 s
	bool IsOver;
};

const Course COURSES[] = {
    {"it begins with its first value and ends with its last", 0.4, 0, 1, TweenLoop::Restart, {0, 1, 2, 3, 4, 4}, true},
    {"nothing happens during the delay", 0.2, 0.2, 1, TweenLoop::Restart, {-1, -1, 0, 2, 4}, true},
    {"less than no delay is none", 0.2, -1.0, 1, TweenLoop::Restart, {0, 2, 4}, true},
    {"without length it is at its end at once", 0.0, 0, 1, TweenLoop::Restart, {4}, true},
    {"there and back ends where it began", 0.2, 0, 2, TweenLoop::PingPong, {0, 2, 4, 2, 0}, true},
    {"repeated runs begin anew", 0.2, 0, 2, TweenLoop::Restart, {0, 2, 0, 2, 4}, true},
    {"added runs go on from where they came to", 0.2, 0, 2, TweenLoop::Add, {0, 2, 4, 6, 8}, true},
    {"an endless one goes on", 0.2, 0, -1, TweenLoop::PingPong, {0, 2, 4, 2, 0, 2, 4, 2, 0}, false},
};

} // namespace

TEST(TweenTest, AppliesDelayLoopsAndEndValue)
{
	for (const Course& course : COURSES)
	{
		SCOPED_TRACE(course.What);
		float shown = -1.0f;
		int completions = 0;
		Tween tween = Tween::Number(0.0f, 4.0f, course.Seconds, [&shown](float inValue) { shown = inValue; });
		tween.SetEase(Ease::Linear).SetDelay(course.Delay).SetLoops(course.Loops, course.Loop);
		tween.OnCompleted([&completions] { ++completions; });
		for (const float expected : course.Values)
		{
			RunFrames(1);
			EXPECT_NEAR(shown, expected, 1e-3f);
		}
		EXPECT_EQ(tween.IsAlive(), !course.IsOver);
		EXPECT_EQ(completions, course.IsOver ? 1 : 0);
		tween.Stop();
	}
}

TEST(TweenTest, CanBeStoppedInPlaceOrCompleted)
{
	SceneObject& door = SceneObject::Create("Door");
	int completions = 0;
	const auto slide = [&] {
		door.SetLocalPosition({});
		Tween::MoveTo(door, {8.0f, 0.0f, 0.0f}, 1.0).SetEase(Ease::Linear).OnCompleted([&] { ++completions; });
		RunFrames(6);
		EXPECT_TRUE(Tween::IsAnyAlive(door));
	};

	slide();
	Tween::StopAll(door, TweenEnd::Stay);
	EXPECT_NEAR(door.LocalPosition().X, 4.0f, 1e-3f);
	EXPECT_EQ(completions, 0);
	EXPECT_FALSE(Tween::IsAnyAlive(door));

	slide();
	Tween::StopAll(door, TweenEnd::Complete);
	EXPECT_NEAR(door.LocalPosition().X, 8.0f, 1e-3f);
	EXPECT_EQ(completions, 1); // before the call returned

	// What a completion starts on the same object is a new one, and stays.
	Tween::MoveTo(door, {}, 1.0).OnCompleted([&door] { Tween::MoveTo(door, {2.0f, 0.0f, 0.0f}, 0.2); });
	Tween::StopAll(door, TweenEnd::Complete);
	EXPECT_TRUE(Tween::IsAnyAlive(door));
	RunFrames(4);
	EXPECT_NEAR(door.LocalPosition().X, 2.0f, 1e-3f);
}

TEST(TweenTest, EndsSilentlyWithItsTarget)
{
	SceneObject& door = SceneObject::Create("Door");
	bool isCompleted = false;
	Tween tween = Tween::MoveTo(door, {8.0f, 0.0f, 0.0f}, 0.3);
	tween.OnCompleted([&isCompleted] { isCompleted = true; });
	RunFrames(1);
	door.Destroy();
	RunFrames(5);
	EXPECT_FALSE(tween.IsAlive());
	EXPECT_FALSE(isCompleted);
}

TEST(TweenTest, RotatesTheShortWayOrByEulerAngles)
{
	SceneObject& model = SceneObject::Create("Model");
	model.SetLocalEuler({0.0f, 350.0f, 0.0f});
	Tween::RotateTo(model, Quaternion::FromEuler(0.0f, 10.0f, 0.0f), 0.2).SetEase(Ease::Linear);
	RunFrames(2);
	EXPECT_NEAR(DeltaAngle(model.LocalEuler().Y, 0.0f), 0.0f, 0.1f);
	RunFrames(2);

	Tween::TurnTo(model, {0.0f, 190.0f, 0.0f}, 0.2).SetEase(Ease::Linear);
	RunFrames(2);
	EXPECT_NEAR(model.LocalEuler().Y, 100.0f, 0.1f);
}

TEST(TweenTest, UnscaledTweensContinueWhileTheGameIsPaused)
{
	float game = -1.0f;
	float menu = -1.0f;
	Tween::Number(0.0f, 1.0f, 0.2, [&game](float inValue) { game = inValue; });
	Tween::Number(0.0f, 1.0f, 0.2, [&menu](float inValue) { menu = inValue; }).SetUnscaled();
	Time::SetScale(0.0f);
	RunFrames(4);
	EXPECT_EQ(game, 0.0f);
	EXPECT_EQ(menu, 1.0f);
}
