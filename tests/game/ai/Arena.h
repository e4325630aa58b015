#pragma once

#include "engine/core/Template.h"
#include "engine/net/Network.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/HumanBrain_Component.h"
#include "game/net/NetworkSetUp.h"
#include "game/server/roster/ClientManager.h"

#include "tests/support/OwnData.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>

// A server with a small test level, in which characters are placed one by one.
class ArenaTest : public testing::Test
{
protected:
	void SetUp() override
	{
		AddTestData();
		Open();
	}
	static void Open()
	{
		SetUpNetwork();
		engine::Network::StartServer({engine::EndPoint::LOOPBACK, 0, {}});
		ASSERT_TRUE(RunFramesUntil(&engine::Network::IsRunning, 5.0, 1000.0));
		engine::SceneObject::Create("Server").AddComponent<ClientManager>();
		Put("Ground", {});
	}

	static engine::SceneObject& Put(const std::string& inName, const engine::Vector3& inPosition)
	{
		return *engine::Template::Load("Arena/" + inName).Instantiate(inPosition, {});
	}
	// Puts an active guard in the middle.
	static engine::SceneObject* PutGuard()
	{
		engine::SceneObject* guard =
		    engine::Template::Load("Characters/Scripted_Guard").Instantiate({0.0f, 0.1f, 0.0f}, {});
		guard->SetActive(true);
		return guard;
	}
	static void Run(double inSeconds) { RunFrames(inSeconds, 1e6); }
	static bool RunUntil(const std::function<bool()>& inCondition, double inSeconds)
	{
		return RunFramesUntil(inCondition, inSeconds, 1e6);
	}
	static HumanBrain& MindOf(const engine::SceneObject& inBody)
	{
		return *inBody.GetComponentInChildren<HumanBrain_Component>(true)->GetBrainSpecific();
	}
};
