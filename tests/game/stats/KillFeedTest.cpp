#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/HumanBrain_Component.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/net/schema/MessageEvents.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"
#include "game/stats/feed/DeathHandling.h"
#include "game/stats/feed/MessageManager.h"
#include "game/stats/records/MatchStatsHolder.h"

#include "tests/support/GameServer.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <stdexcept>

using engine::SceneObject;
using GameServer::Visitor;
using MultiplayerDefs::Side;
using MultiplayerDefs::Team;

namespace
{

constexpr int CHOSEN_ICON = 7;

struct MessageReader final : engine::Component
{
	void HandleMessage(const JammerMessageHolder& inMessage) { Heard += inMessage.Name; }

	std::string Heard;
};
const engine::Registration<MessageReader> MESSAGE_READER_REGISTRATION("MessageReader");

// A player on the server, with a body that has nothing but a brain.
struct Fighter
{
	ClientHolder& Client;
	SceneObject& Body;
	BasicBrain& Brain;

	static Fighter Make(const std::string& inId, Team inTeam)
	{
		ClientHolder& client = *ClientManager::GetClient(inId);
		client.m_PlayerIconID = CHOSEN_ICON;
		client.m_PlayerData = std::make_shared<PlayerDataHolder>();
		client.m_PlayerData->Team = inTeam;
		client.m_PlayerData->ActualSide = MultiplayerDefs::GetSide(inTeam);
		SceneObject& body = SceneObject::Create(inId);
		auto& brain = body.AddComponent<HumanBrain_Component>();
		auto& entity = SceneObject::Create("Entity").AddComponent<engine::NetEntity>();
		NetworkingEventSupport::Link(entity, body);
		client.m_Player = entity;
		client.m_PlayerSceneObject = body;
		ClientManager::Instance()->OnClientCreated(client);
		return {client, body, *brain.GetBrain()};
	}

	void Kill(const Fighter& inVictim, const DeathHandling::Brains& inHelpers = {}) const
	{
		const HitInfo hit(&Brain, &Body, {}, {}, {}, WeaponDefs::WeaponID::FragGrenade);
		DeathHandling::ShowPlayerKillMessage(inVictim.Body, &hit, inVictim.Client.m_Connection.Get());
		DeathHandling::UpdateStats(inVictim.Body, &hit, inHelpers);
	}
};

constexpr const char* ANNA = "Anna with a name as long as a street";
constexpr const char* BORIS = "Boris";
constexpr const char* CARLA = "Carla";

std::string Describe(Side inSide)
{
	return inSide == Side::SideBlue ? " of the police" : inSide == Side::SideRed ? " of the heisters" : " of nobody";
}

// Returns all kill messages that this client receives, in order.
std::string ListenToFeed(Board& outBoard, const std::string& inId)
{
	Visitor& visitor = Visitor::Join(outBoard, GameServer::TokenOf(inId));
	SceneObject::Create("Messages").AddComponent<MessageManager>();
	std::string heard;
	MessageManager::RegisterForMessage([&](const SystemMessageHolder& inLine) {
		heard += inLine.Source + Describe(inLine.SouceSide) + " killed " + inLine.Target + ". ";
	});
	MessageManager::RegisterForMessage([&](const PersonalMessageHolder& inLine) {
		heard += (inLine.IsNameVictim ? "You killed " : "You were killed by ") + inLine.Name + ". ";
		EXPECT_EQ(inLine.SpriteIndex, inLine.Name.starts_with("??") ? 0 : CHOSEN_ICON);
	});
	EXPECT_EQ(visitor.Outcome(), "connected");
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("done"); }, 20.0));
	RunFrames(0.5);
	return heard;
}

} // namespace

TEST(KillFeedTest, PlayersGetTheirKillMessagesInOrder)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		GameServer::Start(outBoard);
		SceneObject& match = SceneObject::Create("Match");
		match.AddComponent<GameModeAIManager>();
		match.AddComponent<MatchStatsHolder>();
		ASSERT_TRUE(RunFramesUntil([] { return ClientManager::ClientsCount() == 3; }, 20.0));
		const Fighter anna = Fighter::Make(ANNA, Team::Team1);
		const Fighter boris = Fighter::Make(BORIS, Team::Team2);
		// Two players may have the same name.
		const Fighter carla = Fighter::Make(CARLA, Team::Team2);
		carla.Client.m_PlayerName = BORIS;
		MatchStatsHolder::Instance()->StartNewRound();

		anna.Kill(boris);
		carla.Kill(boris);
		boris.Kill(anna, {anna.Brain, boris.Brain, carla.Brain});
		boris.Kill(boris);
		const HitInfo lost(&carla.Brain, nullptr, {}, {}, {}, WeaponDefs::WeaponID::FragGrenade);
		DeathHandling::ShowPlayerKillMessage(anna.Body, &lost, anna.Client.m_Connection.Get());
		// The thrower and their body have left the match: it counts as a suicide.
		const HitInfo orphan(nullptr, &carla.Body, {}, {}, {}, WeaponDefs::WeaponID::FragGrenade);
		DeathHandling::ShowPlayerKillMessage(carla.Body, &orphan, carla.Client.m_Connection.Get());
		const auto hurt = [&](const Fighter& inBy, const Fighter& inVictim, float inDamage, float inRemainingHP) {
			const HitInfo hit(&inBy.Brain, &inBy.Body, {}, {}, {}, WeaponDefs::WeaponID::M16);
			DeathHandling::CountDamage(inVictim.Body, &hit, inDamage, inRemainingHP);
		};
		hurt(anna, boris, 40.0f, 60.0f);
		hurt(anna, boris, 100.0f, -40.0f); // there were only 60 left
		hurt(anna, boris, 0.4f, 60.0f);
		hurt(anna, boris, 0.4f, 60.0f);
		hurt(boris, carla, 40.0f, 60.0f);
		RunFrames(0.5);
		outBoard.Write("done", "");

		const auto teams = MatchStatsHolder::Instance()->GameMatchStats().GetTeamStats();
		EXPECT_EQ(teams[0].m_KillsInRound, 1);
		EXPECT_EQ(teams[1].m_KillsInRound, 1);
		EXPECT_EQ(teams[1].m_DeathsAllRounds, 3);
		const auto of = [](const char* inId) { return MatchStatsHolder::Instance()->GetIndividualStatsOfClient(inId); };
		EXPECT_EQ(of(CARLA).m_AssistedKills, 1);
		EXPECT_EQ(of(BORIS).m_AssistedKills, 0);
		EXPECT_EQ(of(ANNA).m_AssistedKills, 0) << "damage to teammates doesn't count as an assist";
		EXPECT_EQ(of(ANNA).m_DamageDoneAllRounds, 101);
		EXPECT_EQ(of(BORIS).m_DamageDoneAllRounds, 0);
		RunFrames(1.0);
	});
	const std::string annaKilled = "Anna with a name as  of the police killed Boris. ";
	const std::string borisKilled = "Boris of the heisters killed ";
	// The grenade is gone: its thrower is notified, but the other players get no name.
	const std::string nobodyKilledAnna = "?? null brain of nobody killed Anna with a name as . ";
	processes.Add("Anna", [&](Board& outBoard) {
		EXPECT_EQ(ListenToFeed(outBoard, ANNA), "You killed Boris. " + annaKilled + borisKilled + "Boris. " +
		                                            "You were killed by Boris. " + borisKilled + "Boris. " +
		                                            "You were killed by ?? null brain. " + borisKilled + "Boris. ");
	});
	processes.Add("Boris", [&](Board& outBoard) {
		EXPECT_EQ(ListenToFeed(outBoard, BORIS), "You were killed by Anna with a name as . You were killed by Boris. "
		                                         "You killed Anna with a name as . " +
		                                             borisKilled + "Anna with a name as . You killed YOURSELF. " +
		                                             nobodyKilledAnna + borisKilled + "Boris. ");
	});
	processes.Add("Carla", [&](Board& outBoard) {
		EXPECT_EQ(ListenToFeed(outBoard, CARLA), annaKilled + "You killed Boris. " + borisKilled + "Boris. " +
		                                             borisKilled + "Anna with a name as . " + borisKilled + "Boris. " +
		                                             "You killed Anna with a name as . " + nobodyKilledAnna +
		                                             "You killed YOURSELF. ");
	});
	processes.Run();
}

TEST(KillFeedTest, ComponentsReceiveMessagesUntilTheyAreDisabled)
{
	auto& manager = SceneObject::Create("Messages").AddComponent<MessageManager>();
	auto& reader = SceneObject::Create("Reader").AddComponent<MessageReader>();
	EXPECT_TRUE(MessageManager::ListenForMessage(&reader, &MessageReader::HandleMessage));
	G_MessageJammerEvent event;
	event.SetName("Anna");
	manager.OnEvent(event);
	reader.SetEnabled(false);
	reader.SetEnabled(true);
	manager.OnEvent(event);
	EXPECT_EQ(reader.Heard, "Anna");
}

TEST(KillFeedTest, FailingHandlerDoesNotBlockTheOthers)
{
	LogLines log;
	std::string heard;
	const MessageManager::Handler<JammerMessageHolder> good = [&](const JammerMessageHolder& inMessage) {
		heard += inMessage.Name;
	};
	EXPECT_FALSE(MessageManager::RegisterForMessage(good));
	EXPECT_TRUE(log.Has("Message manager not initialized"));

	auto& manager = SceneObject::Create("Messages").AddComponent<MessageManager>();
	MessageManager::RegisterForMessage([](const JammerMessageHolder&) { throw std::runtime_error("no picture"); });
	EXPECT_TRUE(MessageManager::RegisterForMessage(good));
	G_MessageJammerEvent event;
	event.SetName("Anna");
	manager.OnEvent(event);
	EXPECT_EQ(heard, "Anna");
	EXPECT_TRUE(log.Has("Exception in chat message handlers!"));
	MessageManager::UnRegisterForMessage(good);
	manager.OnEvent(event);
	EXPECT_EQ(heard, "Anna");
}
