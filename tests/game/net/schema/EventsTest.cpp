#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/BackendEvents.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/ConnectionEvents.h"
#include "game/net/schema/EventListeners.h"
#include "game/net/schema/MessageEvents.h"
#include "game/net/schema/NetTemplates.h"
#include "game/net/schema/PlayerEvents.h"
#include "game/net/schema/ResultEvents.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/net/schema/tokens/ChosenBuildToken.h"

#include <gtest/gtest.h>

#include <functional>

using engine::EventTargets;
using engine::Network;
using engine::Reliability;
using engine::Vector3;

namespace
{

class EventsTest : public testing::Test
{
protected:
	~EventsTest() override
	{
		Network::Shutdown();
		engine::Frame::Run(engine::Time::SERVER_FRAME);
		engine::Scenes::Clear();
	}

	static void Start(void (*inStart)())
	{
		SetUpNetwork();
		inStart();
		engine::Frame::Run(engine::Time::SERVER_FRAME);
	}
	static void StartServer()
	{
		Start([] { Network::StartServer({}); });
	}
	static void StartClient()
	{
		Start([] { Network::StartClient(); });
	}
};

std::string ErrorOf(const std::function<void()>& inAct)
{
	try
	{
		inAct();
	}
	catch (const std::exception& error)
	{
		return error.what();
	}
	return "";
}

class KnifeListener final : public GlobalEventListener
{
public:
	void OnEvent(Player_ThrowingKnifeStaticHitEvent& inEvent) override { m_Material = inEvent.Material(); }
	int m_Material = -1;
};
const engine::Registration<KnifeListener> KNIFE_LISTENER_REGISTRATION("KnifeListener");

} // namespace

TEST_F(EventsTest, ShortFactoriesSetTargetsAndReliability)
{
	StartServer();
	const auto everyone = G_ServerStatusEvent::Create();
	EXPECT_EQ(everyone->Targets(), EventTargets::Everyone);
	EXPECT_EQ(everyone->Reliability(), Reliability::ReliableOrdered);
	EXPECT_EQ(everyone->TargetConnection(), nullptr);

	engine::Connection* nobody = nullptr;
	EXPECT_EQ(G_ServerStatusEvent::Create(nobody)->Targets(), EventTargets::OneConnection);
	const auto others = G_ServerStatusEvent::Raise(EventTargets::Others, Reliability::Unreliable);
	EXPECT_EQ(others->Targets(), EventTargets::Others);
	EXPECT_EQ(others->Reliability(), Reliability::Unreliable);

	engine::NetEntity& entity = Network::Instantiate(NetTemplates::NetPlayerState);
	const auto reset = Player_ResetEvent::Create(&entity);
	EXPECT_EQ(reset->Targets(), EventTargets::EntityEveryone);
	EXPECT_EQ(reset->TargetEntity().Get(), &entity);
	EXPECT_EQ(reset->Reliability(), Reliability::Unreliable);
	EXPECT_EQ(Player_FlashEvent::Create(&entity, EventTargets::EntityOnlyOwner)->Reliability(),
	          Reliability::Unreliable);
}

TEST_F(EventsTest, ServerCannotRaiseClientEvents)
{
	StartServer();
	const std::string notAClient = "You are not the a client, you can not raise this event";
	EXPECT_EQ(ErrorOf([] { CHS_SelectionRequestEvent::Create(); }), notAClient);
	EXPECT_EQ(ErrorOf([] { Player_LoadedEvent::Create(EventTargets::OnlyServer); }), notAClient);
	EXPECT_EQ(ErrorOf([] { PF_ChatMessageEvent::Create(); }), "");

	engine::NetEntity& entity = Network::Instantiate(NetTemplates::NetPlayerState);
	const std::string text = entity.ToString();
	EXPECT_EQ(ErrorOf([&] { Player_TurnEvent::Create(&entity); }),
	          "You are not the controller of " + text + ", you can not raise this event");
	EXPECT_EQ(ErrorOf([&] { Player_AbilityUseResponse::Create(&entity); }), "");

	engine::NetEntity* missing = nullptr;
	EXPECT_EQ(ErrorOf([&] { Player_ResetEvent::Create(missing); }), "entity");
	entity.Detach();
	EXPECT_EQ(ErrorOf([&] { Player_ResetEvent::Create(&entity); }),
	          "You can not raise events on entities which are not attached");
}

TEST_F(EventsTest, ClientCannotRaiseServerEvents)
{
	StartClient();
	const std::string notTheServer = "You are not the server of, you can not raise this event";
	EXPECT_EQ(ErrorOf([] { Player_DamageEvent::Create(); }), notTheServer);
	EXPECT_EQ(ErrorOf([] { G_MostValuablePlayers::Create(EventTargets::AllClients); }), notTheServer);
	EXPECT_EQ(ErrorOf([] { PS_ServerInfoEvent::Create(); }), notTheServer);
	EXPECT_EQ(ErrorOf([] { CreateBulletEvent::Create(EventTargets::Others); }), "");
	EXPECT_EQ(ErrorOf([] { PS_PingServerEvent::Create(Reliability::Unreliable); }), "");
	EXPECT_EQ(ErrorOf([] { PF_RequestAuthorizationEvent::Create(EventTargets::OnlyServer); }), "");
}

TEST_F(EventsTest, SettersClamp)
{
	Player_DamageEvent damage;
	damage.SetOffset({0, 5, 0});
	damage.SetDamage(5000);
	damage.SetSourceDirection({2, 0.5f, -2});
	EXPECT_EQ(damage.Offset(), Vector3(0, 3, 0));
	EXPECT_EQ(damage.Damage(), 2048.0f);
	EXPECT_EQ(damage.SourceDirection(), Vector3(1, 0.5f, -1));
	EXPECT_TRUE(damage.Changed().none());

	G_SafeWonEvent won;
	won.SetSafeID(-3);
	won.SetRankPoints(-70000);
	EXPECT_EQ(won.SafeID(), -1);
	EXPECT_EQ(won.RankPoints(), -70000);
}

TEST_F(EventsTest, TextListsFieldsWithoutSecrets)
{
	G_MessageEvent message;
	message.SetMessageType(3);
	message.SetMessage("hi");
	EXPECT_EQ(message.ToString(), "[G_MessageEvent MessageType=3 Message=hi]");
	EXPECT_EQ(CHS_ClientReadyEvent().ToString(), "[CHS_ClientReadyEvent]");

	CHS_ChosenBuildEvent chosen;
	chosen.SetData(std::make_shared<ChosenBuildToken>());
	EXPECT_EQ(chosen.ToString(), "[CHS_ChosenBuildEvent Data=ChosenBuildToken]");

	PF_ChannelLeaveEvent leave;
	leave.SetChannelID({0xAB, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15});
	EXPECT_EQ(leave.ToString(), "[PF_ChannelLeaveEvent ChannelID=ab010203-0405-0607-0809-0a0b0c0d0e0f PlayFabID=]");

	PF_RequestAuthorizationEvent authorization;
	authorization.SetPlayFabId("player");
	authorization.SetAuthTicket("ticket");
	EXPECT_EQ(authorization.ToString(), "[PF_RequestAuthorizationEvent PlayFabId=player]");
}

TEST_F(EventsTest, EventsReachOnlyTheirListeners)
{
	auto& listener = engine::SceneObject::Create("Listener").AddComponent<KnifeListener>();
	Player_ThrowingKnifeStaticHitEvent hit;
	hit.SetMaterial(70);
	hit.Type().Dispatch(hit, listener);
	EXPECT_EQ(listener.m_Material, 63);

	// Entity events are not delivered to global listeners.
	Player_TurnEvent turn;
	turn.Type().Dispatch(turn, listener);
}
