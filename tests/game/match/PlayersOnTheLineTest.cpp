#include "apps/scripted/ScriptedClient.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/net/Connection.h"
#include "engine/net/NetEntity.h"
#include "engine/net/Network.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/NetworkingEventSupport.h"
#include "game/characters/voice/PlayerChatterManager.h"
#include "game/characters/voice/SpeechSoundSource.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/match/policies/SpawningPolicy.h"
#include "game/match/triggers/MovingDoor.h"
#include "game/net/schema/CombatEvents.h"
#include "game/net/schema/ConnectionEvents.h"
#include "game/net/schema/MessageEvents.h"
#include "game/net/schema/SelectionEvents.h"
#include "game/net/schema/tokens/NetDisconnectToken.h"
#include "game/player/control/PlayerController.h"
#include "game/player/shooters/ShooterBase.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/player/viewmodel/WeaponSelector.h"
#include "game/server/diagnostics/NetPingEventListener.h"
#include "game/server/diagnostics/NetServerInfoEventListener.h"
#include "game/server/roster/ClientManager.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <utility>
#include <vector>

using engine::Network;
using engine::Vector3;
using PlacedMatch::ALLEY;
using PlacedMatch::FindBody;
using PlacedMatch::Join;
using ::testing::ContainsRegex;
using ::testing::Not;

namespace
{

void RunServerForTwo(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 2);
	RunFrames(100.0);
}

void RunBadLine(Board& outBoard)
{
	LossyRelay{.Delay = 0.15, .Loss = 0.05}.Run(outBoard);
}

// Records the events that arrive from other clients.
class Witness final : public GlobalEventListener
{
public:
	void OnEvent(CreateBulletEvent& inEvent) override { Seen += inEvent.Direction().Z > 0.0f ? "shot " : "lie "; }
	void OnEvent(Player_FlashEvent&) override { Seen += "flash "; }
	void OnEvent(NetDisconnectWarningEvent&) override { Seen += "warning "; }
	void OnEvent(CHS_SelectionRequestEvent&) override { Seen += "selection "; }
	void OnEvent(G_TutorialMessageEvent&) override { Seen += "tutorial "; }
	void OnEvent(G_MessageEvent&) override { Seen += "message "; }
	void OnEvent(G_PlayerChatterEvent&) override { Seen += "chatter "; }

	std::string Seen;
};
const engine::Registration<Witness> WITNESS_REGISTRATION("Witness");

constexpr std::size_t MANY_SHOTS = 100;

void Shoot(engine::NetEntity* inSource, const Vector3& inStart, const Vector3& inDirection)
{
	const auto bullet = CreateBulletEvent::Create(engine::EventTargets::Others);
	bullet->SetSource(inSource);
	bullet->SetPosition(inStart);
	bullet->SetDirection(inDirection);
	bullet->SetFrame(Network::ServerFrame());
	Network::Send(bullet);
}

// Meets the other player in the middle, walks on past them, and checks how smoothly they move.
void WalkAndWatch(Board& outBoard, const std::string& inName, const std::string& inOther, float inSide)
{
	ScriptedClient& client = Join(outBoard, inName, "relay");
	ASSERT_TRUE(RunFramesUntil([&] { return client.Body() != nullptr && FindBody(inOther) != nullptr; }, 20.0));
	const auto walkTo = [&](const Vector3& inPoint) {
		const engine::TaskHandle walk = client.StartTask(client.WalkTo(inPoint));
		return RunFramesUntil([&] { return !walk.IsRunning(); }, 15.0);
	};
	EXPECT_TRUE(walkTo(ALLEY + Vector3(inSide, 0.0f, -10.0f)));
	outBoard.Write(inName + " waits", "");
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has(inOther + " waits"); }, 20.0));
	RunFrames(0.5);

	const engine::SceneObject& other = *FindBody(inOther);
	const engine::TaskHandle walk = client.StartTask(client.WalkTo(ALLEY + Vector3(inSide, 0.0f, 10.0f)));
	std::vector<float> steps;
	Vector3 last = other.Position();
	const auto look = [&] {
		const Vector3 now = other.Position();
		if (std::abs(now.Z - ALLEY.Z) < 9.0f)
		{
			steps.push_back(engine::Distance(last, now));
		}
		last = now;
		return now.Z >= ALLEY.Z + 9.0f;
	};
	EXPECT_TRUE(RunFramesUntil(look, 15.0));
	// At five metres per second, a step is 0.17 metres long. Packet loss may cause an uneven one.
	const auto isEven = [](float inStep) { return inStep > 0.1f && inStep < 0.25f; };
	EXPECT_GT(std::count_if(steps.begin(), steps.end(), isEven), static_cast<std::ptrdiff_t>(steps.size() * 3 / 4));
	EXPECT_LT(*std::max_element(steps.begin(), steps.end()), 0.7f);
	EXPECT_TRUE(RunFramesUntil([&] { return !walk.IsRunning(); }, 10.0));

	RunFrames(1.0);
	// Both clients agree on a player's position to within 0.25 metres.
	outBoard.Write(inName + " is at", client.Body()->Position().Z);
	RunFrames(1.0);
	EXPECT_NEAR(other.Position().Z, outBoard.ReadNumber(inOther + " is at"), 0.25);
	EXPECT_GT(engine::FindComponent<NetPingEventListener>()->Ping(), 300.0f);
	EXPECT_LT(engine::FindComponent<NetPingEventListener>()->Ping(), 600.0f);
	EXPECT_NE(NetServerInfoEventListener::ServerVersion(), "Unknown");
}

// Rounds of the weapon in hand, in the magazine and in reserve, or -1 without a weapon.
int CountRounds(const engine::SceneObject& inBody)
{
	const WeaponController* weapon = inBody.GetComponentInChildren<WeaponSelector>()->GetCurrentWeaponController();
	return weapon != nullptr ? weapon->WeaponItem()->AmmoCount() + weapon->WeaponItem()->TotalAmmoCount() : -1;
}

WeaponController* WeaponInHand(const engine::SceneObject* inBody)
{
	const auto* selector = inBody != nullptr ? inBody->GetComponentInChildren<WeaponSelector>() : nullptr;
	WeaponController* weapon = selector != nullptr ? selector->GetCurrentWeaponController() : nullptr;
	const bool isGun =
	    weapon != nullptr && WeaponDefs::GetWeaponSlot(weapon->m_WeaponID) == WeaponDefs::WeaponSlot::Big;
	return isGun && !selector->IsChangingWeapon() ? weapon : nullptr;
}

constexpr int AIMED_SHOTS = 40;

void RunShootingRange(Board& outBoard)
{
	static std::string log;
	engine::Log::SetSink([](engine::LogLevel, std::string_view inText) { log += std::string(inText) + "\n"; });
	PlacedMatch::RunUntilPlaced(outBoard, 2);
	engine::SceneObject* target = nullptr;
	engine::SceneObject* shooter = nullptr;
	for (const ClientHolder* client : ClientManager::Clients())
	{
		(client->m_PlayerName == "Anna" ? shooter : target) = client->m_PlayerSceneObject.Get();
	}
	auto& status = *target->GetComponent<HumanStatus>();
	status.m_RemoveHPSPWhenDamaged = false;
	int hits = 0;
	status.OnDamageReceived.Add(
	    [&](float, float, float, DestructionDefs::DamageType, const HitInfo*, bool) { ++hits; });
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("Anna has shot"); }, 90.0)) << log;
	RunFrames(3.0);
	// Lag compensation reaches back far enough for packets that were lost once. The few shots of a packet that was lost
	// twice may miss.
	EXPECT_GE(hits, AIMED_SHOTS * 3 / 4);
	EXPECT_EQ(CountRounds(*shooter), outBoard.ReadNumber("rounds"));
	EXPECT_EQ(log.find("Cheat"), std::string::npos) << log;
	EXPECT_THAT(log, Not(ContainsRegex("corrected by rule 3 .* 1[0-9]{3}\\.[0-9] m off")))
	    << "spawning is no correction";
	outBoard.Write("counted", "");
}

// Shoots at the middle of Boris, where her client shows it.
void ShootAtBoris(Board& outBoard)
{
	ScriptedClient& client = Join(outBoard, "Anna", "relay");
	int resets = 0;
	ASSERT_TRUE(
	    RunFramesUntil([&] { return WeaponInHand(client.Body()) != nullptr && FindBody("Boris") != nullptr; }, 30.0));
	outBoard.Write("Anna is ready", "");
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("Boris walks"); }, 30.0));
	RunFrames(1.0);
	const Vector3 place = client.Body()->Position();
	for (int i = 0; i < AIMED_SHOTS; ++i)
	{
		auto& shooter = dynamic_cast<ShooterBase&>(*WeaponInHand(client.Body())->Shooter());
		const Vector3 eyes = client.Body()->Position() + Vector3(0.0f, 1.6f, 0.0f);
		const Vector3 middle = FindBody("Boris")->Position() + Vector3(0.0f, 1.25f, 0.0f);
		shooter.CreateBullet(eyes, engine::Quaternion::LookRotation(middle - eyes));
		shooter.WeaponItem()->SetAmmoCount(shooter.WeaponItem()->AmmoCount() - 1);
		RunFrames(0.25);
		resets += engine::Distance(place, client.Body()->Position()) > 0.1f ? 1 : 0;
		EXPECT_TRUE(RunFramesUntil([&] { return shooter.WeaponItem()->AmmoCount() > 0; }, 10.0));
	}
	EXPECT_EQ(resets, 0);
	RunFrames(5.0);
	outBoard.Write("rounds", CountRounds(*client.Body()));
	outBoard.Write("Anna has shot", "");
	RunFramesUntilWritten(outBoard, "counted");
}

void WalkToAndFro(Board& outBoard)
{
	ScriptedClient& client = Join(outBoard, "Boris", "relay");
	ASSERT_TRUE(RunFramesUntil([&] { return client.Body() != nullptr; }, 30.0));
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("Anna is ready"); }, 30.0));
	// Between the wall and a container, which must not hide Boris from her.
	const std::array<Vector3, 2> ends{ALLEY + Vector3(2.5f, 0.0f, -4.0f), ALLEY + Vector3(-1.0f, 0.0f, -4.0f)};
	for (int i = 0; !outBoard.Has("counted"); ++i)
	{
		const engine::TaskHandle walk = client.StartTask(client.WalkTo(ends[i % 2]));
		RunFramesUntil([&] { return !walk.IsRunning() || outBoard.Has("counted"); }, 15.0);
		outBoard.Write("Boris walks", "");
	}
}

// An obstacle of the bank that gives way to players, and the direction of a run through it.
struct Passage
{
	const char* Name;
	Vector3 Place;
	Vector3 Way;
	float RunUp; // metres
	bool IsSprinting = false;
};
constexpr Passage PASSAGES[] = {
    {"steel door", {46.0f, 0.0f, 78.0f}, {0.0f, 0.0f, -1.0f}, 7.0f},
    {"steel door in a sprint", {46.3f, 0.0f, 78.0f}, {0.0f, 0.0f, -1.0f}, 7.0f, true},
    {"outer edge of a glass door", {56.9f, 0.0f, 46.0f}, {0.0f, 0.0f, 1.0f}, 7.0f},
    {"glass door beside an open one", {59.1f, 0.0f, 46.0f}, {0.0f, 0.0f, 1.0f}, 7.0f},
    {"pane", {48.0f, 0.0f, 48.0f}, {1.0f, 0.0f, 0.0f}, 5.0f},
};

void PlaceBeforePassages(Board& outBoard)
{
	PlacedMatch::RunUntilPlaced(outBoard, 1);
	engine::FindObject("Doors")->Find("Glass2")->GetComponent<MovingDoor>()->OpendDoor();
	for (const Passage& passage : PASSAGES)
	{
		SpawningPolicy::SetStartingPositionAndRotation(*FindBody("Anna")->GetComponent<PlayerController>(),
		                                               engine::Quaternion::LookRotation(passage.Way).Euler().Y,
		                                               passage.Place - passage.Way * passage.RunUp);
		outBoard.Write(passage.Name, "");
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has(std::string("through the ") + passage.Name); }, 30.0));
	}
}

void RunThroughPassages(Board& outBoard)
{
	constexpr float HELD_UP = 3.0f; // metres per second, half of the usual speed
	ScriptedClient& client = Join(outBoard, "Anna", "relay");
	for (const Passage& passage : PASSAGES)
	{
		ASSERT_TRUE(RunFramesUntil([&] { return outBoard.Has(passage.Name); }, 40.0));
		RunFrames(1.5);
		const auto way = [&] { return Dot(client.Body()->Position() - passage.Place, passage.Way); };
		ASSERT_NEAR(way(), -passage.RunUp, 0.1f) << passage.Name;
		client.GoTo(passage.Place + passage.Way * 3.0f);
		client.Set(engine::KeyCode::LeftShift, passage.IsSprinting);
		double lost = 0.0; // seconds
		float last = way();
		const auto isThrough = [&] {
			const float step = way() - std::exchange(last, way());
			lost += last > -2.0f && step < HELD_UP * engine::Time::Delta() ? engine::Time::Delta() : 0.0f;
			return last > 1.0f;
		};
		EXPECT_TRUE(RunFramesUntil(isThrough, 5.0)) << passage.Name;
		EXPECT_LT(lost, 0.05) << passage.Name;
		client.Stop();
		outBoard.Write(std::string("through the ") + passage.Name, "");
	}
}

// Simulates a slow client: two frames per second, each of which advances the game by 0.1 s.
void WalkSlowly(Board& outBoard)
{
	constexpr double FRAME_SECONDS = 0.5;
	constexpr double LIVED_SECONDS = 0.1;
	double next = WaitForNextStep();
	const auto runUntil = [&](double inPause, double inLength, const std::function<bool()>& inCondition) {
		while (!inCondition())
		{
			next += inPause;
			while (WaitForNextStep() < next)
			{
			}
			engine::Frame::Run(inLength);
		}
	};
	ScriptedClient& client = Join(outBoard, "Anna", "port");
	runUntil(engine::Time::SERVER_FRAME, engine::Time::SERVER_FRAME, [&] {
		return outBoard.Has("placed") && client.Body() != nullptr && client.Body()->Position().Y < 100.0f;
	});
	const double start = engine::Time::Now();
	runUntil(engine::Time::SERVER_FRAME, engine::Time::SERVER_FRAME, [&] { return engine::Time::Now() > start + 3.0; });
	outBoard.Write("walks", "");
	Vector3 last = client.Body()->Position();
	float farthest = 0.0f;
	client.GoTo(ALLEY + Vector3(1.0f, 0.0f, 10.0f));
	runUntil(FRAME_SECONDS, LIVED_SECONDS, [&] {
		farthest = std::max(farthest, engine::Distance(std::exchange(last, client.Body()->Position()), last));
		return last.Z > ALLEY.Z;
	});
	outBoard.Write("longest step", farthest);
	outBoard.Write("arrived", "");
	runUntil(FRAME_SECONDS, LIVED_SECONDS, [] { return false; });
}

} // namespace

TEST(PlayersOnTheLineTest, ClientAtTwoFpsMovesWithoutCorrections)
{
	Processes processes(Pace::Lockstep);
	processes.AddHelper("slow", WalkSlowly);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1);
		outBoard.Write("placed", "");
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("walks"); }, 30.0));
		std::string log;
		engine::Log::SetSink([&](engine::LogLevel, std::string_view inText) { log += std::string(inText) + "\n"; });
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("arrived"); }, 60.0)) << log;
		// At five metres per second. A position correction would cause a longer step.
		EXPECT_LT(outBoard.ReadNumber("longest step"), 0.8);
		EXPECT_EQ(log.find("ResetControl"), std::string::npos) << log;
	});
	processes.Run();
}

TEST(PlayersOnTheLineTest, AimedShotsHitAWalkingPlayerOverABadConnection)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", RunShootingRange);
	processes.AddHelper("relay", RunBadLine);
	processes.Add("Anna", ShootAtBoris);
	processes.Add("Boris", WalkToAndFro);
	processes.Run();
}

TEST(PlayersOnTheLineTest, RemotePlayersMoveSmoothlyOverABadConnection)
{
	Processes processes(Pace::Lockstep);
	processes.AddHelper("server", RunServerForTwo);
	processes.AddHelper("relay", RunBadLine);
	processes.Add("Anna", [](Board& outBoard) { WalkAndWatch(outBoard, "Anna", "Boris", 1.0f); });
	processes.Add("Boris", [](Board& outBoard) { WalkAndWatch(outBoard, "Boris", "Anna", -1.0f); });
	processes.Run();
}

TEST(PlayersOnTheLineTest, RunnersDoNotStopAtDoorsAndPanes)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", PlaceBeforePassages);
	processes.AddHelper("relay", [](Board& outBoard) { LossyRelay{.Delay = 0.06}.Run(outBoard); });
	processes.Add("Anna", RunThroughPassages);
	processes.Run();
}

// Players can't move yet when they see the map. Their view would drop as soon as they can.
TEST(PlayersOnTheLineTest, PlayersStandOnTheFloorFromTheStart)
{
	Processes processes(Pace::Lockstep);
	processes.Add("server", [](Board& outBoard) {
		PlacedMatch::RunUntilPlaced(outBoard, 1);
		engine::SceneObject& body = *FindBody("Anna");
		constexpr Vector3 RESPAWN_POINT = PlacedMatch::ALLEY + Vector3(0.0f, 0.05f, 0.0f);
		SpawningPolicy::SetStartingPositionAndRotation(*body.GetComponent<PlayerController>(), 0.0f, RESPAWN_POINT);
		EXPECT_LT(body.Position().Y, 0.01f);
		outBoard.Write("done", "");
	});
	processes.Add("Anna", [](Board& outBoard) {
		Join(outBoard, "Anna");
		RunFramesUntilWritten(outBoard, "done", 60.0);
	});
	processes.Run();
}

TEST(PlayersOnTheLineTest, OutdatedClientIsRefusedWithTheReason)
{
	Processes processes(Pace::Lockstep);
	processes.AddHelper("server", RunServerForTwo);
	processes.Add("client", [](Board& outBoard) {
		std::string log;
		engine::Log::SetSink([&](engine::LogLevel, std::string_view inText) { log += std::string(inText) + "\n"; });
		Join(outBoard, "Old", "port", "another build");
		EXPECT_TRUE(RunFramesUntil([&] { return log.find("Disconnected") != std::string::npos; }, 10.0));
		EXPECT_NE(log.find("Your game is out of date. Please update it."), std::string::npos) << log;
	});
	processes.Run();
}

TEST(PlayersOnTheLineTest, VoiceLinesAreHeardByOtherPlayers)
{
	Processes processes(Pace::Lockstep);
	processes.AddHelper("server", RunServerForTwo);
	processes.Add("Anna", [](Board& outBoard) {
		const ScriptedClient& client = Join(outBoard, "Anna", "port");
		ASSERT_TRUE(RunFramesUntil([&] { return client.Body() != nullptr && FindBody("Boris") != nullptr; }, 20.0));
		PlayerChatterManager::Instance()->PlayOnSelf(ChatterType::LaunchingGrenade, true,
		                                             PlayerDefs::PlayerCharacter::Unknown);
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("heard"); }, 20.0));
	});
	processes.Add("Boris", [](Board& outBoard) {
		Join(outBoard, "Boris", "port");
		const auto isAnnaHeard = [] {
			const engine::SceneObject* anna = FindBody("Anna");
			const auto* voice = anna != nullptr ? anna->GetComponent<SpeechSoundSource>() : nullptr;
			return voice != nullptr && voice->IsPlaying() &&
			       voice->AudioGroup() == AudioMixerController::AudioGroup::Speech3PV;
		};
		EXPECT_TRUE(RunFramesUntil(isAnnaHeard, 30.0));
		outBoard.Write("heard", "");
	});
	processes.Run();
}

TEST(PlayersOnTheLineTest, ForgedEventsAreNotRelayed)
{
	Processes processes(Pace::Lockstep);
	processes.AddHelper("server", RunServerForTwo);
	processes.Add("honest", [](Board& outBoard) {
		auto& witness = engine::SceneObject::Create("Witness").AddComponent<Witness>();
		witness.Holder().SurviveSceneLoads();
		Join(outBoard, "Honest", "port");
		EXPECT_TRUE(RunFramesUntil([&] { return witness.Seen.find("chatter") != std::string::npos; }, 20.0));
		RunFrames(0.5);
		// Of the many shots, the server relays only as many as the gun can fire.
		const std::string shot = "shot ";
		std::size_t shots = 0;
		for (; witness.Seen.starts_with(shot); ++shots)
		{
			witness.Seen.erase(0, shot.size());
		}
		EXPECT_GE(shots, 1u);
		EXPECT_LT(shots, MANY_SHOTS / 2);
		EXPECT_EQ(witness.Seen, "chatter chatter ") << "voice lines are rate-limited";
		outBoard.Write("seen", "");
	});
	processes.Add("liar", [](Board& outBoard) {
		ScriptedClient& client = Join(outBoard, "Liar", "port");
		ASSERT_TRUE(RunFramesUntil(
		    [&] { return WeaponInHand(client.Body()) != nullptr && FindBody("Honest") != nullptr; }, 30.0));
		RunFrames(1.0);
		const Vector3 eyes = client.Body()->Position() + Vector3(0.0f, 1.6f, 0.0f);
		Shoot(NetworkingEventSupport::GetNetEntityFromTransform(FindBody("Honest")), eyes, -Vector3::Forward());
		Shoot(client.Entity(), eyes + Vector3(0.0f, 0.0f, 20.0f), -Vector3::Forward());
		for (std::size_t i = 0; i < MANY_SHOTS; ++i)
		{
			Shoot(client.Entity(), eyes, Vector3::Forward());
		}
		// Clients can send these events, but only the server's are accepted.
		Network::Send(Player_FlashEvent::Create());
		const auto warning = NetDisconnectWarningEvent::Create(engine::EventTargets::Others);
		warning->SetSetActive(true);
		Network::Send(warning);
		// These only go to the server, whatever targets their sender sets.
		Network::Send(CHS_SelectionRequestEvent::Create(engine::EventTargets::Others));
		Network::Send(G_TutorialMessageEvent::Create(engine::EventTargets::AllClients));
		Network::Send(G_MessageEvent::Create());
		for (int i = 0; i < 50; ++i)
		{
			Network::Send(G_PlayerChatterEvent::Create(engine::EventTargets::Others));
		}
		EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("seen"); }, 20.0));
	});
	processes.Run();
}
