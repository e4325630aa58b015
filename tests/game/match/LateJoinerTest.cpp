#include "engine/animation/ClipPlayer.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Scene.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/match/heist/Drill.h"
#include "game/match/heist/GlassStatus.h"
#include "game/match/heist/Van.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/interaction/TargetObjectManager.h"
#include "game/match/modes/GameManager.h"
#include "game/match/triggers/MovingDoor.h"
#include "game/net/NetworkSetUp.h"
#include "game/net/schema/EventListeners.h"
#include "game/net/schema/NetTemplates.h"

#include "tests/support/LocalNetwork.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

using engine::Network;

namespace
{

class OpenHouse final : public GlobalEventListener
{
public:
	void ConnectRequest(const engine::EndPoint& inEndPoint, const engine::TokenHandle&) override
	{
		Network::Accept(inEndPoint);
	}
};
const engine::Registration<OpenHouse> OPEN_HOUSE_REGISTRATION("OpenHouse");

template <class T>
T& Make(int inTemplate)
{
	return *Network::Instantiate(inTemplate).Holder().GetComponentInChildren<T>();
}

void ServeLateJoiner(Board& outBoard)
{
	SetUpNetwork();
	LocalNetwork::StartServer(outBoard);
	engine::SceneObject::Create("House").AddComponent<OpenHouse>();
	auto& drill = Make<Drill>(NetTemplates::drill_small);
	auto& van = Make<Van>(NetTemplates::car_van_player);
	auto& door = Make<MovingDoor>(NetTemplates::g_door_anim);
	auto& pane = Make<GlassStatus>(NetTemplates::window_02);
	drill.SetState(Drill::DrillState::Waiting);

	RunFramesUntilWritten(outBoard, "Anna is there");
	drill.SetState(Drill::DrillState::Drilling);
	van.SetContentCount(1);
	van.SetContentCount(2);
	door.OpendDoor();
	pane.GetComponent<ObjectStatus>()->DoDamage(1000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	RunFrames(1.5);
	auto& manager = engine::SceneObject::Create("Targets").AddComponent<TargetObjectManager>();
	for (engine::Connection* client : Network::Clients())
	{
		manager.RegisterClient(*client);
		manager.SetTargetKind(client, TargetKind::Loot);
		manager.SetState(client, TargetState::Started);
		manager.SetProgress(client, 0.5f);
	}
	outBoard.Write("Boris may come", "");
	RunFramesUntilWritten(outBoard, "Boris has seen it");
	RunFramesUntilWritten(outBoard, "Anna has seen it");
	drill.SetState(Drill::DrillState::Finished);
	RunFramesUntilWritten(outBoard, "Boris has seen the end");
	RunFramesUntilWritten(outBoard, "Anna has seen the end");
}

// The first client sees the changes happen; the second one joins afterwards.
void WatchAsLateJoiner(Board& outBoard, const std::string& inName)
{
	SetUpNetwork();
	auto& local = engine::SceneObject::Create("Manager").AddComponent<GameManager>();
	const engine::EndPoint server = LocalNetwork::StartClient(outBoard);
	if (inName == "Boris")
	{
		outBoard.WaitFor("Boris may come");
	}
	Network::Connect(server);
	ASSERT_TRUE(RunFramesUntil([] { return engine::FindComponent<GlassStatus>() != nullptr; }, 10.0));
	outBoard.Write(inName + " is there", "");

	Drill& drill = *engine::FindComponent<Drill>();
	const Van& van = *engine::FindComponent<Van>();
	const MovingDoor& door = *engine::FindComponent<MovingDoor>();
	GlassStatus& pane = *engine::FindComponent<GlassStatus>();
	const auto isAllThere = [&] {
		return drill.State() == Drill::DrillState::Drilling && drill.DrilledTime() > 1.0f && van.ContentCount() == 2 &&
		       door.DoorActualState() == MovingDoor::ActualState::Opened && pane.GetStatus() == GlassState::Broken;
	};
	EXPECT_TRUE(RunFramesUntil(isAllThere, 10.0));
	EXPECT_TRUE(van.Holder().Find("Loot/Bag1")->IsActive());
	EXPECT_TRUE(van.Holder().Find("Loot/Bag2")->IsActive());
	EXPECT_FALSE(van.Holder().Find("Loot/Bag3")->IsActive());
	EXPECT_TRUE(drill.Holder().Find("Work")->IsActive());
	EXPECT_GT(drill.Holder().Find("Work/Body")->LocalPosition().Z, 0.0f);
	// Clients can't break glass themselves.
	pane.SetStatus(GlassState::Original, false);
	pane.GetComponent<ObjectStatus>()->DoDamage(1000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	EXPECT_EQ(pane.GetStatus(), GlassState::Original);
	// The state of an interaction is sent only to the client of its player, here Anna's.
	const auto isUsing = [&] {
		return local.TargetObject().State() == TargetState::Started && local.TargetObject().Progress() > 0.4f;
	};
	EXPECT_EQ(RunFramesUntil(isUsing, inName == "Anna" ? 10.0 : 0.5), inName == "Anna");
	EXPECT_EQ(local.TargetObject().TargetKind(), inName == "Anna" ? TargetKind::Loot : TargetKind::None);
	outBoard.Write(inName + " has seen it", "");

	// The drill is disabled by then, but its state still arrives.
	EXPECT_TRUE(RunFramesUntil([&] { return drill.State() == Drill::DrillState::Finished; }, 10.0));
	EXPECT_FALSE(drill.Holder().IsActive());
	outBoard.Write(inName + " has seen the end", "");
}

} // namespace

TEST(LateJoinerTest, LateJoinerReceivesTheStateOfAllHeistObjects)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", ServeLateJoiner);
	processes.Add("Anna", [](Board& outBoard) { WatchAsLateJoiner(outBoard, "Anna"); });
	processes.Add("Boris", [](Board& outBoard) { WatchAsLateJoiner(outBoard, "Boris"); });
	processes.Run();
}
