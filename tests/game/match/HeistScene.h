/*
 * Starts a server without a match of its own, in which tests place characters and objects by hand.
 * SetUp brings up the network and the two managers, AddHuman then builds a character from its
 * components and reports it as a bot, and Run lets time pass. Derived fixtures call this SetUp
 * first and load their map afterwards.
 */
#pragma once

#include "engine/core/Scene.h"
#include "engine/core/Template.h"
#include "engine/net/Network.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/HumanGameData.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/match/modes/HumanGameModeData.h"
#include "game/net/NetworkSetUp.h"
#include "game/server/roster/ClientManager.h"

#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

// A server with only the objects that a test creates, and characters that stay where the test puts them.
class HeistScene : public testing::Test
{
protected:
	struct Human
	{
		engine::SceneObject* Body;
		HumanGameData* Data;
		PlayerStatus* Status;
		std::shared_ptr<BotHolder> Holder;

		// Puts the character within reach of an object, facing it.
		void GoTo(const engine::Vector3& inTarget, float inDistance = 1.0f)
		{
			// Only the position changes, so he faces the target as long as he looks along +Z. A
			// target at (10, 2, 5) puts him at (10, 0, 4).
			Body->SetPosition({inTarget.X, 0.0f, inTarget.Z - inDistance});
		}
		void GoAway() { Body->SetPosition({50.0f, 0.0f, 50.0f}); }
	};

	void SetUp() override
	{
		SetUpNetwork();
		engine::Network::StartServer({engine::EndPoint::LOOPBACK, 0, {}});
		// The server doesn't run at once. Without it the rest of the set-up makes no sense, hence
		// ASSERT.
		ASSERT_TRUE(RunFramesUntil(&engine::Network::IsRunning, 5.0, 1000.0));
		engine::SceneObject& match = engine::SceneObject::Create("Match");
		// Tests load their maps after this, and the managers must outlive that.
		match.SurviveSceneLoads();
		match.AddComponent<ClientManager>();
		match.AddComponent<GameModeAIManager>();
	}

	Human AddHuman(const std::string& inName, MultiplayerDefs::Side inSide)
	{
		engine::SceneObject& body = engine::SceneObject::Create(inName);
		Human human{&body, &body.AddComponent<HumanGameData>(), &body.AddComponent<PlayerStatus>(),
		            std::make_shared<BotHolder>()};
		body.AddComponent<HumanGameModeData>();
		// The data must know its body and status, and the holder its name and body, before
		// OnAICreated passes the holder on.
		human.Data->SetHumanTransform(body);
		human.Data->SetHumanState(human.Status);
		human.Data->SetMultiplayerSide(inSide);
		human.Holder->m_AIID = inName;
		human.Holder->m_AICharacterSceneObject = body;
		// Characters wait away from the objects until a test calls GoTo.
		human.GoAway();
		GameModeAIManager::Instance()->OnAICreated(*human.Holder);
		return human;
	}

	static engine::SceneObject& Make(const std::string& inTemplate, const engine::Vector3& inPosition)
	{
		// Rotated by 180 degrees, so that characters looking along +Z face it.
		return *engine::Template::Load(inTemplate).Instantiate(inPosition, engine::Quaternion::FromEuler({0, 180, 0}));
	}

	static void Run(double inSeconds) { RunFrames(inSeconds, 1000.0); }
};
