/*
 * Builds a small match from a template, so that tests can send players through ClientManager and
 * read the outcome from MatchStatsHolder. The constructor sets up the scene. Join connects a
 * player and Spawn puts them on a side, so Join has to come first: Spawn reads the player data
 * that Join fills in. Kill, Leave and SwapSides then act on players by their id or on the whole
 * list of clients.
 */
#pragma once

#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"
#include "engine/net/Connection.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/match/modes/GameModeBase.h"
#include "game/net/schema/tokens/NetConnectToken.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/records/MatchStatsHolder.h"

#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

// A game mode with nothing but the round timer.
class ClockOfAMatch final : public GameModeBase
{
public:
	void HandleCreated() override {}
	void HandleStarted() override { RoundTimer(false); }
	void HandleDestroyed() override {}
};

// Fixture for the server's match statistics, without a network or bodies.
class StatsMatch : public testing::Test
{
protected:
	using Side = MultiplayerDefs::Side;
	using Team = MultiplayerDefs::Team;
	using EventType = ScoreDefs::EventType;
	using Character = PlayerDefs::PlayerCharacter;

	StatsMatch()
	{
		// Static, because the constructor runs for each test but the type needs registering once.
		// It has to precede the template, which uses this name as an element.
		static const engine::Registration<ClockOfAMatch> REGISTRATION("ClockOfAMatch");
		NetConnectToken::SetDeveloperValue("development");
		MakeTemplate("Match", R"(
<Object name="Match">
	<ClientManager/>
	<GameManager m_GameModeBase="Mode" m_BaseGameModeAIManager="Bots"/>
	<Object name="Mode" active="false"><ClockOfAMatch/></Object>
	<Object name="Bots" active="false"><GameModeAIManager/></Object>
	<Object name="Book"><MatchStatsHolder/></Object>
</Object>)")
		    .Instantiate();
		RunSeconds(0.05);
	}

	static MatchStatsHolder& Book() { return *MatchStatsHolder::Instance(); }
	static ClientIndividualStatsHolder Of(const std::string& inId) { return Book().GetIndividualStatsOfClient(inId); }

	// Connects a player without a body.
	ClientHolder& Join(const std::string& inId, Team inTeam)
	{
		// Ids start at 1. Leave keeps the old connection in the list, so a player who rejoins gets
		// a new id.
		const auto id = static_cast<std::uint32_t>(m_Connections.size() + 1);
		// Held by pointer, so that a connection keeps its address when the vector grows.
		m_Connections.push_back(std::make_unique<engine::Connection>(
		    id, engine::EndPoint(), std::make_shared<NetConnectToken>(inId, inId, "development")));
		ClientManager::Instance()->Connected(*m_Connections.back());
		ClientHolder& client = *ClientManager::GetClient(inId);
		// A client who already has data keeps it, and inTeam is then ignored.
		if (client.m_PlayerData == nullptr)
		{
			client.m_PlayerData = std::make_shared<PlayerDataHolder>();
			client.m_PlayerData->Team = inTeam;
			client.m_PlayerData->ClassBuilds.resize(2);
			client.m_PlayerData->ClassBuilds[0].PlayerCharacter = Character::Rigby;
			client.m_PlayerData->ClassBuilds[1].PlayerCharacter = Character::OwenTrask;
		}
		return client;
	}
	// Spawns the player on the side that the team plays now.
	static void Spawn(ClientHolder& outClient)
	{
		// Comes first, so that the side and the build are set when OnClientCreated runs.
		TakeSide(outClient);
		ClientManager::Instance()->OnClientCreated(outClient);
	}
	ClientHolder& Play(const std::string& inId, Team inTeam)
	{
		ClientHolder& client = Join(inId, inTeam);
		Spawn(client);
		return client;
	}
	static void Leave(const std::string& inId)
	{
		ClientManager::Instance()->Disconnected(*ClientManager::GetClient(inId)->m_Connection);
	}

	// Players spawn on their new side later.
	static void SwapSides()
	{
		// The switch precedes the loop, as TakeSide asks for the side that a team has now.
		GameDefs::GameMode::SwitchSides();
		for (ClientHolder* client : ClientManager::Clients())
		{
			if (client->m_PlayerData != nullptr)
			{
				TakeSide(*client);
			}
		}
	}

	static void Kill(const std::string& inKiller, const std::string& inVictim)
	{
		MatchStatsHolder::OnPlayerDeath(inVictim);
		Book().UpdatePlayerCounters(inKiller, EventType::Kill);
		Book().UpdateTeamCounters(inKiller, EventType::Kill);
	}

private:
	static void TakeSide(ClientHolder& outClient)
	{
		PlayerDataHolder& data = *outClient.m_PlayerData;
		data.ActualSide = MultiplayerDefs::GetSide(data.Team);
		// Picks from the two builds made in Join: 1 (OwenTrask) on the blue side, otherwise 0
		// (Rigby).
		data.ActualBuildIndex = data.ActualSide == Side::SideBlue ? 1 : 0;
	}

	std::vector<std::unique_ptr<engine::Connection>> m_Connections;
};
