#include "game/player/control/InputSteering.h"
#include "engine/core/SceneObject.h"
#include "engine/frame/Frame.h"
#include "engine/input/ScriptedInput.h"
#include "game/ExecutionOrder.h"
#include "game/input/actions/InputManager_Wrapper.h"
#include "game/settings/options/SettingsManager.h"

#include <gtest/gtest.h>

using namespace engine;

// Bodies are steered thirty times a second, whatever is drawn meanwhile.
TEST(InputSteeringTest, TheMouseTurnsAsFarHoweverManyFramesAreDrawn)
{
	SetUpExecutionOrder();
	Settings::SettingsManager::Init();
	ScriptedInput script;
	Input::SetSource(&script);
	SceneObject& hands = SceneObject::Create("Hands");
	hands.AddComponent<InputSystem::InputManager_Wrapper>();
	auto& steering = hands.AddComponent<InputSteering>();
	const SceneObject& body = SceneObject::Create("Body");
	const auto turn = [&](int inFramesAStep) {
		script.MoveMouse({500.0f, 0.0f}, 0.4);
		float degrees = 0.0f;
		for (int i = 0; i < 60; ++i)
		{
			Frame::Run(1.0 / (30.0 * inFramesAStep));
			degrees += i % inFramesAStep == inFramesAStep - 1 ? steering.Steer(body).Yaw : 0.0f;
		}
		return degrees;
	};
	const float slow = turn(1);
	EXPECT_GT(slow, 20.0f);
	EXPECT_LT(slow, 90.0f);
	EXPECT_NEAR(turn(2), slow, 0.5f);
	Input::SetSource(nullptr);
}
