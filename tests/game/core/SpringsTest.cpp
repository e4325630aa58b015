#include "game/core/maths/Springs.h"
#include "game/core/maths/StiffnessSprings.h"

#include "engine/core/StepMotion.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <stdexcept>

using namespace Springs;
using engine::SceneObject;
using engine::Vector3;
using ::testing::ElementsAre;

TEST(EasedSprings, StopExactlyOnTheirTarget)
{
	Linear::FloatSpring linear(2.0f, 1.0f, 0.0f, -1.0f);
	linear.Update(0.25f);
	EXPECT_EQ(linear.m_ActualValue, 0.5f);
	linear.Update(1.0f);
	linear.Update(1.0f);
	EXPECT_EQ(linear.m_ActualValue, 1.0f);
	linear.AddVelocity(0.5f);
	linear.Update(0.125f);
	EXPECT_EQ(linear.m_ActualValue, 1.25f);

	Lerp::FloatSpring lerp(2.0f, 1.0f, 0.0f, -1.0f);
	lerp.Update(0.25f);
	EXPECT_EQ(lerp.m_ActualValue, 0.5f);
	lerp.Update(0.5f);
	EXPECT_EQ(lerp.m_ActualValue, 1.0f);

	Linear::VectorSpring vector(1.0f, {3.0f, 0.0f, 4.0f}, {}, -1.0f);
	vector.Update(2.5f);
	EXPECT_EQ(vector.m_ActualValue, (Vector3{1.5f, 0.0f, 2.0f}));
	vector.Update(100.0f);
	EXPECT_EQ(vector.m_ActualValue, (Vector3{3.0f, 0.0f, 4.0f}));
}

TEST(EasedSprings, EventsAreRaisedForMovesBeyondTheThreshold)
{
	std::vector<float> heard;
	Linear::FloatSpring spring(1.0f, 1.0f, 0.0f, 0.25f);
	spring.OnValueChanged.Add([&](float inValue) { heard.push_back(inValue); });
	for (int i = 0; i < 8; ++i)
	{
		spring.Update(0.125f);
	}
	// The distance is measured from the target at first, so the first step already raises an event.
	EXPECT_THAT(heard, ElementsAre(0.125f, 0.5f, 0.875f));
	heard.clear();
	spring.m_TargetValue = 5.0f;
	spring.Reset();
	EXPECT_THAT(heard, ElementsAre(0.0f));
	EXPECT_EQ(spring.m_TargetValue, 0.0f);
}

TEST(StiffnessSprings, ImpulseSwingsBackAndComesToRest)
{
	const auto parameters =
	    std::make_shared<StiffnessAndDumping::SpringParameters>(0.5f, 0.5f, 0.5f, 0.25f, 0.25f, 0.25f);
	StiffnessAndDumping::VectorSpring spring(parameters);
	spring.FixedUpdate(0.0f);
	EXPECT_EQ(spring.m_ActualValue.Y, 0.0f);
	spring.AddVelocity({0.0f, 1.0f, 0.0f});
	spring.FixedUpdate(100.0f);
	EXPECT_EQ(spring.m_ActualValue.Y, 0.75f) << "one step, independent of the frame time";
	spring.FixedUpdate(0.0f);
	EXPECT_EQ(spring.m_ActualValue.Y, 0.75f + (0.75f - 0.375f) * 0.75f);
	bool hasOvershot = false;
	for (int i = 0; i < 300; ++i)
	{
		spring.FixedUpdate(0.0f);
		hasOvershot |= spring.m_ActualValue.Y < 0.0f;
	}
	EXPECT_TRUE(hasOvershot);
	EXPECT_EQ(spring.m_ActualValue.Y, 0.0f);
	EXPECT_THROW(spring.Update(0.1f), std::logic_error);

	parameters->m_MaxStateValue.Y = 0.5f;
	parameters->m_MaxVelocity = 2.0f;
	spring.AddVelocity({100.0f, 100.0f, 0.0f});
	spring.FixedUpdate(0.0f);
	EXPECT_EQ(spring.m_ActualValue.Y, 0.5f);
	EXPECT_NEAR(spring.m_ActualValue.X, std::sqrt(2.0f), 1e-5f);
}

TEST(StiffnessSprings, SpringDrivesTheTransform)
{
	using StiffnessAndDumping::TransformTypes;
	struct Case
	{
		TransformTypes Type;
		Vector3 Position, Euler, Scale;
	};
	// The object begins at (1, 2, 3), turned by 10 degrees about y, twice as big; the target is (4, 4, 4).
	const Vector3 position = {1, 2, 3}, euler = {0, 10, 0}, scale = {2, 2, 2}, target = {4, 4, 4};
	for (const Case& each :
	     {Case{TransformTypes::Position, target, euler, scale},
	      Case{TransformTypes::PositionAdditive, position + target, euler, scale},
	      Case{TransformTypes::Rotation, position, target, scale}, Case{TransformTypes::Scale, position, euler, target},
	      Case{TransformTypes::ScaleAdditive, position, euler, scale + target}})
	{
		SceneObject& object = SceneObject::Create("Weapon");
		object.SetLocalPosition(position);
		object.SetLocalEuler(euler);
		object.SetLocalScale(scale);
		// With these parameters, the spring reaches its target in one step.
		StiffnessAndDumping::AdvancedTransformSpring spring(
		    object, each.Type, std::make_shared<StiffnessAndDumping::SpringParameters>(1, 1, 1, 0, 0, 0));
		spring.m_TargetValue = target;
		spring.FixedUpdate(0.0f);
		EXPECT_LT(Distance(object.LocalPosition(), each.Position), 1e-4f) << static_cast<int>(each.Type);
		EXPECT_LT(Distance(object.LocalEuler(), each.Euler), 1e-3f) << static_cast<int>(each.Type);
		EXPECT_LT(Distance(object.LocalScale(), each.Scale), 1e-4f) << static_cast<int>(each.Type);
	}
}

TEST(StiffnessSprings, ViewMovesOnBetweenSteps)
{
	SceneObject& view = SceneObject::Create("View");
	StiffnessAndDumping::AdvancedTransformSpring spring(
	    view, StiffnessAndDumping::TransformTypes::Rotation,
	    std::make_shared<StiffnessAndDumping::SpringParameters>(0.5f, 0.5f, 0.5f, 0.25f, 0.25f, 0.25f));
	spring.AddVelocity(8.0f, 0.0f, 0.0f);
	spring.FixedUpdate(0.0f);
	engine::StepMotion::MoveViews(0.5f);
	const float between = view.LocalEuler().X;
	spring.FixedUpdate(0.0f);
	EXPECT_NEAR(between, (6.0f + view.LocalEuler().X) / 2.0f, 1e-3f);
}
