#include "game/match/heist/Drill.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/maths/Scalar.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Label.h"
#include "game/defs/match/ColorDefs.h"
#include "game/match/heist/Van.h"
#include "game/match/heist/VaultDoor.h"
#include "game/match/interaction/TargetInteraction.h"
#include "game/match/modes/GameManager.h"

#include "tests/game/match/HeistScene.h"
#include "tests/game/match/Walker.h"
#include "tests/support/LogLines.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>

#include <algorithm>

using engine::Vector3;
using MultiplayerDefs::Side;
using ::testing::ElementsAre;
using ::testing::IsEmpty;
using DrillState = Drill::DrillState;

namespace
{

class DrillTest : public HeistScene
{
protected:
	void SetUp() override
	{
		HeistScene::SetUp();
		engine::SceneObject& safe = Make("Heist/StandardSafe", {});
		m_Drill = safe.GetComponentInChildren<Drill>();
		m_Vault = safe.GetComponentInChildren<VaultDoor>();
		m_Drill->m_TimeToDrill = 20.0f;
		m_Drill->m_TimeToUnjamDrill = 10.0f;
		RecordStory();
		Run(0.1);
		m_Heister = AddHuman("Robin", Side::SideRed);
		m_Officer = AddHuman("Olga", Side::SideBlue);
		m_Drill->SetState(DrillState::Waiting);
		m_Story.clear();
	}

	void RecordStory()
	{
		m_Drill->OnDrillStateChanged.Add(
		    [this](Drill& inDrill) { m_Story.emplace_back(engine::EnumName(inDrill.State())); });
	}

	void GoToDrill(Human& outHuman) const { outHuman.GoTo(m_Drill->Holder().Position()); }

	// Returns the drill's state changes during that time.
	std::vector<std::string> StoryOf(double inSeconds)
	{
		m_Story.clear();
		Run(inSeconds);
		return m_Story;
	}

	Drill* m_Drill = nullptr;
	VaultDoor* m_Vault = nullptr;
	Human m_Heister;
	Human m_Officer;
	std::vector<std::string> m_Story;
};

} // namespace

TEST_F(DrillTest, CanBePlacedJammedRepairedAndFinished)
{
	EXPECT_FALSE(m_Heister.Data->IsUsingTarget());
	GoToDrill(m_Officer);
	EXPECT_THAT(StoryOf(2.0), IsEmpty()) << "police can't place drills";
	m_Officer.GoAway();

	GoToDrill(m_Heister);
	EXPECT_THAT(StoryOf(4.5), ElementsAre("Placing"));
	EXPECT_TRUE(m_Heister.Data->IsUsingTarget());
	EXPECT_THAT(StoryOf(1.0), ElementsAre("Drilling"));
	EXPECT_FALSE(m_Heister.Data->IsUsingTarget());
	Run(5.0);
	const float drilled = m_Drill->DrilledTime();
	EXPECT_NEAR(drilled, 5.5f, 0.2f);

	// Drilling stops as soon as an officer begins to jam the drill.
	GoToDrill(m_Officer);
	EXPECT_THAT(StoryOf(9.5), ElementsAre("Jamming"));
	EXPECT_THAT(m_Drill->PlayersUsingInteraction(), ElementsAre("Olga"));
	m_Heister.GoAway();
	EXPECT_THAT(StoryOf(1.0), ElementsAre("Jammed"));
	EXPECT_FALSE(m_Drill->IsAutoJam());
	EXPECT_NEAR(m_Drill->DrilledTime(), drilled, 0.1f);

	m_Officer.GoAway();
	GoToDrill(m_Heister);
	EXPECT_THAT(StoryOf(9.5), ElementsAre("Placing")) << "repairing takes longer than placing";
	EXPECT_THAT(StoryOf(1.0), ElementsAre("Drilling"));
	EXPECT_EQ(m_Vault->State(), VaultDoor::SafeState::Closed);
	EXPECT_THAT(StoryOf(15.0), ElementsAre("Finished"));
	EXPECT_EQ(m_Vault->State(), VaultDoor::SafeState::Open);
	EXPECT_FALSE(m_Drill->Holder().IsActive());
	EXPECT_THAT(m_Drill->PlayersEverUsedInteraction(), ElementsAre("Robin", "Olga"));

	// The next round resets the drill, and players are still detected.
	m_Drill->SetState(DrillState::Initialize);
	m_Drill->SetState(DrillState::Waiting);
	EXPECT_TRUE(m_Drill->Holder().IsActive());
	EXPECT_EQ(m_Vault->State(), VaultDoor::SafeState::Closed);
	EXPECT_THAT(m_Drill->PlayersEverUsedInteraction(), IsEmpty());
	GameModeAIManager::Instance()->OnAICreated(*m_Heister.Holder);
	EXPECT_THAT(StoryOf(5.5), ElementsAre("Placing", "Drilling"));
}

TEST_F(DrillTest, AbortedInteractionRestoresThePreviousState)
{
	GoToDrill(m_Heister);
	Run(3.0);
	m_Heister.GoAway();
	EXPECT_THAT(StoryOf(1.0), ElementsAre("Waiting"));

	m_Drill->SetState(DrillState::Drilling);
	GoToDrill(m_Officer);
	Run(3.0);
	m_Officer.Status->DoDamage(1000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	EXPECT_THAT(StoryOf(1.0), ElementsAre("Drilling"));
	const float drilled = m_Drill->DrilledTime();
	Run(2.0);
	EXPECT_NEAR(m_Drill->DrilledTime(), drilled + 2.0f, 0.1f) << "the drill continues";

	m_Drill->SetState(DrillState::Jammed);
	GoToDrill(m_Heister);
	Run(3.0);
	// The heister leaves the match during a repair: the next repair starts over, at the speed of a single player.
	GameModeAIManager::Instance()->OnAIDestroyed(*m_Heister.Holder);
	EXPECT_EQ(m_Drill->State(), DrillState::Jammed);
	GameModeAIManager::Instance()->OnAICreated(*m_Heister.Holder);
	EXPECT_THAT(StoryOf(9.5), ElementsAre("Placing"));
	EXPECT_THAT(StoryOf(1.0), ElementsAre("Drilling"));
}

TEST_F(DrillTest, JamByPoliceReplacesARandomOne)
{
	m_Drill->m_RandomJam = true; // twice
	m_Drill->m_TimeToDrill = 120.0f;
	GoToDrill(m_Heister); // places the drill, and repairs it each time
	Run(6.0);
	m_Drill->OnTargetUsed(*m_Officer.Data);
	Run(150.0);
	EXPECT_EQ(m_Drill->State(), DrillState::Finished);
	EXPECT_EQ(std::ranges::count(m_Story, "Jammed"), 2);
}

TEST_F(DrillTest, MorePlayersPlaceItFaster)
{
	Human second = AddHuman("Rita", Side::SideRed);
	Human third = AddHuman("Rolf", Side::SideRed);
	Human fourth = AddHuman("Rosa", Side::SideRed);
	Human fifth = AddHuman("Rudi", Side::SideRed);
	for (Human* human : {&m_Heister, &second})
	{
		GoToDrill(*human);
	}
	// Two players, each working 1.5 times as fast.
	EXPECT_THAT(StoryOf(1.5), ElementsAre("Placing"));
	EXPECT_THAT(StoryOf(0.5), ElementsAre("Drilling"));
	EXPECT_FALSE(second.Data->IsUsingTarget());

	m_Drill->SetState(DrillState::Waiting);
	for (Human* human : {&third, &fourth, &fifth})
	{
		GoToDrill(*human);
	}
	// The speed table has no entry for a fifth player.
	EXPECT_THAT(StoryOf(0.7), ElementsAre("Placing", "Drilling"));
}

// The ring that players see must not vanish halfway.
TEST_F(DrillTest, ProgressOfARepairIsCompleteWhenAnotherPlayerHelps)
{
	const TargetObjectClient& shown = engine::SceneObject::Create("Manager").AddComponent<GameManager>().TargetObject();
	// Added last, so that the progress of the second player is the one shown.
	Human second = AddHuman("Rita", Side::SideRed);
	m_Drill->SetState(DrillState::Jammed);
	GoToDrill(second);
	Run(1.0);
	GoToDrill(m_Heister);
	float progress = 0.0f;
	const auto isRepaired = [&] {
		progress = std::max(progress, shown.Progress());
		return m_Drill->State() == DrillState::Drilling;
	};
	EXPECT_TRUE(RunFramesUntil(isRepaired, 10.0, 1000.0));
	EXPECT_GT(progress, 0.9f);
}

TEST_F(DrillTest, DrillsCannotBePlacedOrRepairedInExtraTime)
{
	m_Drill->SetIsExtraTime(true);
	GoToDrill(m_Heister);
	EXPECT_THAT(StoryOf(7.0), IsEmpty());
	m_Drill->SetState(DrillState::Drilling);
	GoToDrill(m_Officer);
	EXPECT_THAT(StoryOf(11.0), ElementsAre("Jamming", "Jammed"));
	m_Officer.GoAway();
	EXPECT_THAT(StoryOf(12.0), IsEmpty());
}

TEST_F(DrillTest, ReportsEveryFifteenSecondsOfDrillingAndOfJams)
{
	std::vector<float> ticks;
	m_Drill->OnScoreTimeChanged.Add([&](Drill& inDrill) { ticks.push_back(inDrill.DrilledTime()); });
	m_Drill->m_TimeToDrill = 40.0f;
	m_Drill->SetState(DrillState::Drilling);
	Run(31.0);
	ASSERT_EQ(ticks.size(), 2u);
	EXPECT_NEAR(ticks[0], 15.0f, 0.1f);
	EXPECT_NEAR(ticks[1], 30.0f, 0.1f);
	// The jammed time adds up over several jams.
	for (const double seconds : {10.0, 6.0})
	{
		EXPECT_EQ(ticks.size(), 2u);
		m_Drill->SetState(DrillState::Jammed);
		Run(seconds);
		m_Drill->SetState(DrillState::Drilling);
	}
	EXPECT_EQ(ticks.size(), 3u);
}

TEST_F(DrillTest, JammedDrillIsVisibleForLateJoiners)
{
	const engine::SceneObject& work = *m_Drill->Holder().Find("Work");
	EXPECT_FALSE(work.IsActive());
	m_Drill->SetState(DrillState::Jammed);
	m_Drill->SetDrilledTime(10.0f);
	Run(0.1);
	EXPECT_TRUE(work.IsActive());
	EXPECT_GT(work.Find("Body")->LocalPosition().Z, 0.0f);
	EXPECT_EQ(work.Find("Body/Screen/Percentage")->GetComponent<engine::Label>()->Text(), "50 %");
}

// If police at the drill jam it as soon as it starts, clients never receive the Drilling state.
TEST_F(DrillTest, PlacementIconDisappearsFromADrillThatIsJammedAtOnce)
{
	m_Vault->DrillIcon()->SetActive(true); // as on a heister's client
	m_Drill->SetState(DrillState::Placing);
	m_Drill->SetState(DrillState::Jamming);
	EXPECT_FALSE(m_Vault->DrillIcon()->IsActive());
}

TEST_F(DrillTest, OpenVaultIsOutlinedForLateJoinersUnlessItIsEmpty)
{
	for (const int bags : {4, 0})
	{
		engine::SceneObject& vault = Make("Heist/PremiumVault", {20.0f, 0.0f, 0.0f});
		Drill& drill = *vault.GetComponentInChildren<Drill>();
		Run(0.1);
		drill.Vault()->SetContentCount(bags);
		drill.SetState(DrillState::Finished);
		const auto outline = drill.Vault()->GetComponentInChildren<engine::Renderer>()->SharedMaterials().back();
		EXPECT_EQ(outline->MainColor() == ColorDefs::SafeGold, bags > 0);
		vault.Destroy();
	}
}

TEST_F(DrillTest, AlarmPlaysForLateJoinersButNotAfterALostState)
{
	struct Received
	{
		DrillState State;
		bool IsBeingRepaired = false;
	};
	constexpr Received PLACEMENT{DrillState::Placing};
	constexpr Received REPAIR{DrillState::Placing, true};
	const struct
	{
		std::vector<Received> Seen;
		bool IsAlarming;
	} clients[] = {
	    {{{DrillState::Jammed}}, true}, // late joiners
	    {{REPAIR}, true},
	    {{PLACEMENT}, false},
	    {{{DrillState::Waiting}, PLACEMENT}, false},                                   // the Drilling state was lost
	    {{{DrillState::Waiting}, PLACEMENT, {DrillState::Waiting}, PLACEMENT}, false}, // aborted once
	    {{{DrillState::Waiting}, PLACEMENT, {DrillState::Drilling}, {DrillState::Jammed}, REPAIR}, true},
	    {{{DrillState::Waiting}, PLACEMENT, {DrillState::Drilling}, REPAIR}, true}, // the Jammed state was lost
	};
	for (const auto& client : clients)
	{
		engine::SceneObject& safe = Make("Heist/StandardSafe", {20.0f, 0.0f, 0.0f});
		Drill& drill = *safe.GetComponentInChildren<Drill>();
		Run(0.1);
		for (const Received& received : client.Seen)
		{
			drill.ClientSetState(received.State, received.IsBeingRepaired);
		}
		drill.SetDrilledTime(0.1f);
		const auto sounds = safe.GetComponentsInChildren<engine::AudioSource>();
		EXPECT_EQ(std::any_of(sounds.begin(), sounds.end(), [](const auto* inSound) { return inSound->IsPlaying(); }),
		          client.IsAlarming)
		    << client.Seen.size();
		safe.Destroy();
	}
}

TEST_F(DrillTest, JamsByItselfAtMostTwice)
{
	engine::SceneObject& vault = Make("Heist/PremiumVault", {20.0f, 0.0f, 0.0f});
	m_Drill = vault.GetComponentInChildren<Drill>();
	Run(0.1);
	m_Drill->SetState(DrillState::Waiting);
	RecordStory();
	GameModeAIManager::Instance()->OnAICreated(*m_Heister.Holder);
	// The heister places the drill and stays to repair it.
	GoToDrill(m_Heister);
	m_Story.clear();
	const bool isThrough = RunFramesUntil([&] { return m_Drill->State() == DrillState::Finished; }, 150.0, 1000.0);
	EXPECT_TRUE(isThrough);
	const auto jams = std::count(m_Story.begin(), m_Story.end(), "Jammed");
	EXPECT_GE(jams, 1);
	EXPECT_LE(jams, 2);
}

TEST_F(DrillTest, CanBePlacedByLookingAtTheVaultDoorFromNearby)
{
	engine::SceneObject& vault = Make("Heist/PremiumVault", {20.0f, 0.0f, 0.0f});
	m_Drill = vault.GetComponentInChildren<Drill>();
	Run(0.1);
	GameModeAIManager::Instance()->OnAICreated(*m_Heister.Holder);
	engine::SceneObject& floor = engine::SceneObject::Create("Floor");
	floor.SetPosition({20.0f, -0.5f, 0.0f});
	floor.AddComponent<engine::BoxCollider>().SetSize({10.0f, 1.0f, 10.0f});
	for (const float aside : {0.0f, 1.2f, 2.0f}) // in front of the wheel, beside the bit, beside the gate
	{
		engine::SceneObject& walker = MakeWalker({20.0f + aside, 0.0f, -3.5f});
		EXPECT_FALSE(WalkTo(walker, vault.Position() + Vector3(aside, 0.0f, 0.0f))) << "the way is free";
		const float distance = vault.Position().Z - walker.Position().Z;
		m_Heister.Body->SetPosition({20.0f + aside, 0.0f, -distance});
		m_Heister.Body->SetEuler({0.0f, -std::atan2(aside, distance) * engine::RADIANS_TO_DEGREES, 0.0f});
		m_Drill->SetState(DrillState::Waiting);
		Run(5.5);
		EXPECT_EQ(m_Drill->State(), DrillState::Drilling) << aside << " m aside, " << distance << " m away";
	}
}

TEST_F(DrillTest, VaultDoorBlocksTheWayUntilItHasSunk)
{
	engine::SceneObject& vault = Make("Heist/PremiumVault", {20.0f, 0.0f, 0.0f});
	engine::SceneObject& floor = engine::SceneObject::Create("Floor");
	floor.SetPosition({20.0f, -0.5f, 0.0f});
	floor.AddComponent<engine::BoxCollider>().SetSize({10.0f, 1.0f, 10.0f});
	engine::SceneObject& walker = MakeWalker({20.0f, 0.0f, -1.0f});
	const auto* leaf = vault.Find("Vault")->GetComponentInChildren<engine::BoxCollider>();
	const float closed = leaf->Bounds().Min().Z;
	for (const DrillState state : {DrillState::Drilling, DrillState::Finished})
	{
		Run(0.1);
		vault.GetComponentInChildren<Drill>()->SetState(state);
	}
	EXPECT_FALSE(WalkTo(walker, vault.Position())) << "the door still blocks the way";
	for (int i = 0; i < 30; ++i)
	{
		Run(0.1);
		EXPECT_GT(leaf->Bounds().Min().Z, closed - 0.05f) << "characters may stand there";
	}
	EXPECT_TRUE(WalkTo(walker, vault.Position() + Vector3(0.0f, 0.0f, 1.0f)));
}

TEST_F(DrillTest, BagsAreCarriedToTheVanOneByOne)
{
	engine::SceneObject& vanObject = Make("Entities/car_van_player", {10.0f, 0.0f, 0.0f});
	Van& van = *vanObject.GetComponent<Van>();
	std::vector<std::string> deliveries;
	van.OnVanContentCountChanged.Add([&](int inCount, Drill::DrillDifficulty inKind) {
		deliveries.push_back(std::to_string(inCount) + " " + std::string(engine::EnumName(inKind)));
	});
	GameModeAIManager::Instance()->OnAICreated(*m_Heister.Holder);
	const Vector3 safe = m_Vault->Holder().Position() - Vector3(0.0f, 0.0f, 0.6f);
	// The rear of the van faces +Z here.
	const auto deliver = [&] {
		m_Heister.Body->SetPosition({10.0f, 0.0f, 2.9f});
		m_Heister.Body->SetEuler({0.0f, 180.0f, 0.0f});
		Run(3.0);
		m_Heister.Body->SetEuler({});
	};

	m_Heister.GoTo(safe);
	Run(3.0);
	EXPECT_FALSE(m_Heister.Data->IsCarryingBag()) << "the safe is closed";
	m_Drill->SetState(DrillState::Finished);
	Run(1.5);
	EXPECT_FALSE(m_Heister.Data->IsCarryingBag());
	Run(5.0);
	EXPECT_TRUE(m_Heister.Data->IsCarryingBag());
	EXPECT_EQ(m_Vault->ContentCount(), 2) << "one at a time";
	deliver();
	EXPECT_FALSE(m_Heister.Data->IsCarryingBag());
	EXPECT_THAT(deliveries, ElementsAre("1 Standard"));
	m_Officer.GoTo(safe);
	Run(3.0);
	EXPECT_FALSE(m_Officer.Data->IsCarryingBag()) << "police take no loot";
	m_Officer.GoAway();

	// If the carrier dies, the bag returns to its safe.
	m_Heister.GoTo(safe);
	Run(3.0);
	EXPECT_EQ(m_Vault->ContentCount(), 1);
	m_Heister.Status->DoDamage(1000.0f, DestructionDefs::DamageType::ShotBig, nullptr);
	EXPECT_EQ(m_Vault->ContentCount(), 2);
	EXPECT_FALSE(m_Heister.Data->IsCarryingBag());
	m_Heister.Status->Restart();
	for (int i = 0; i < 3; ++i)
	{
		m_Heister.GoTo(safe);
		Run(3.0);
		deliver();
	}
	EXPECT_THAT(deliveries, ElementsAre("1 Standard", "2 Standard", "3 Standard"));

	// A bag that is returned to a refilled safe doesn't exceed its capacity.
	m_Drill->SetState(DrillState::Initialize);
	m_Vault->ReturnOneContent();
	EXPECT_EQ(m_Vault->ContentCount(), 3);
}

TEST(Drill, DrillTimeOfZeroIsRejected)
{
	const LogLines log;
	const engine::SceneObject& object =
	    *MakeTemplate("Quick", R"(<Object name="Quick"><Drill m_TimeToDrill="0"/></Object>)").Instantiate();
	EXPECT_THAT(log.Complaints(),
	            ElementsAre(::testing::HasSubstr("Quick.xml:1: m_TimeToDrill: the drilling time must be above 0 s")));
	EXPECT_EQ(object.GetComponent<Drill>()->m_TimeToDrill, 10.0f);
}
