// Perception, target assignment within a squad, and the locks of the blackboard values that a brain's nodes share.

#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/memory/HumanResources.h"
#include "game/ai/perception/HearEngine.h"
#include "game/ai/perception/SightEngine.h"

#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <stdexcept>

using engine::SceneObject;
using engine::Vector3;
using GameDefs::EnemyType;
using TeamAIDefs::Side;

namespace
{

// A brain at a position, without a body.
struct LoneBrain
{
	// The event handler captures this, so a LoneBrain must stay at the address where it was built;
	// a copy would leave its notices with the original.
	LoneBrain(Side inSide, const Vector3& inPlace, EnemyType inType = EnemyType::DeltaSoldier)
	    : Place(SceneObject::Create("Mind")), Brain(std::make_shared<HumanBrain>(inType, inSide))
	{
		Place.SetPosition(inPlace);
		Memory().RootTransform = Place;
		Memory().HumanResources = std::make_shared<HumanResources>(*Body);
		Body->m_DamageInfoList.SetValue(std::make_shared<DamageInfoList>());
		Brain->OnEventNotification.Add(
		    [this](BasicBrain& inListener, BasicBrain::EventType) { Noticed.push_back(&inListener); });
	}
	HumanMemory& Memory() const { return Brain->HumanMemory(); }
	const BasicBrain* Target() const { return Memory().Targets.RecommendedTarget.Get(); }

	// Only a reference to the scene object is held, so moving Place moves what the brain's memory
	// knows as RootTransform.
	SceneObject& Place;
	std::shared_ptr<HumanResourcesInternal> Body = std::make_shared<HumanResourcesInternal>();
	std::shared_ptr<HumanBrain> Brain;
	std::vector<const BasicBrain*> Noticed;
};

class SquadTest : public testing::Test
{
protected:
	static TeamAIManager& Register() { return *TeamAIManager_Component::Instance(); }

	// GoogleTest builds a new fixture for each test, so this component exists before the test body
	// calls Register().
	TeamAIManager_Component& m_Minds = SceneObject::Create("Minds").AddComponent<TeamAIManager_Component>();
};

} // namespace

TEST_F(SquadTest, TargetsAreAssignedByDistanceAndDamage)
{
	struct Enemy
	{
		float Distance;
		float Damage = 0.0f; // dealt to the first squad member
		EnemyType Type = EnemyType::DeltaSoldier;
	};
	const struct
	{
		const char* What;
		std::vector<Enemy> Enemies;
		std::size_t First;
		// First and Second are indexes into Enemies: the targets expected for squad[0] and
		// squad[1].
		std::size_t Second;
	} cases[] = {
	    {"both fight the one at hand", {{20.0f}, {5.0f}}, 1, 1},
	    {"one each, when both are near", {{5.0f}, {7.0f}}, 0, 1},
	    {"whoever hurts him counts more", {{5.0f}, {20.0f, 60.0f}}, 1, 0},
	    {"but not for a scratch", {{5.0f}, {20.0f, 40.0f}}, 0, 0},
	    {"a mine can wait", {{1.0f, 0.0f, EnemyType::TripMine}, {20.0f}}, 1, 1},
	    {"unless it is all there is", {{1.0f, 0.0f, EnemyType::TripMine}}, 0, 0},
	};
	for (const auto& [what, enemies, first, second] : cases)
	{
		// Each case gets a manager of its own, so enemies of earlier cases can't be chosen.
		TeamAIManager everybody(m_Minds);
		const LoneBrain squad[] = {{Side::Team1AI, {}}, {Side::Team1AI, {}}};
		// Held by pointer because the vector may reallocate as it grows, and the brains' handlers
		// refer to their LoneBrain.
		std::vector<std::unique_ptr<LoneBrain>> others;
		for (const Enemy& enemy : enemies)
		{
			others.push_back(
			    std::make_unique<LoneBrain>(Side::Team2AI, Vector3(0.0f, 0.0f, enemy.Distance), enemy.Type));
			// Only the first member's list is filled, so Second never depends on damage.
			squad[0].Body->m_DamageInfoList.GetValue()->AddDamage(others.back()->Brain.get(), enemy.Damage);
			everybody.RegisterBrain(*others.back()->Brain);
		}
		everybody.RegisterBrain(*squad[0].Brain);
		everybody.RegisterBrain(*squad[1].Brain);
		everybody.TickTeamBrains(0.25f);
		EXPECT_EQ(squad[0].Target(), others[first]->Brain.get()) << what;
		EXPECT_EQ(squad[1].Target(), others[second]->Brain.get()) << what;
	}
}

TEST_F(SquadTest, ThrowerKeepsTheTargetUntilNoEnemyIsLeft)
{
	const LoneBrain thrower(Side::Team1AI, {});
	const LoneBrain far(Side::Team2AI, {0.0f, 0.0f, 20.0f});
	const LoneBrain near(Side::Team2AI, {0.0f, 0.0f, 3.0f});
	Register().RegisterBrain(*thrower.Brain);
	Register().RegisterBrain(*far.Brain);
	Register().TickTeamBrains(0.25f);
	EXPECT_EQ(thrower.Target(), far.Brain.get());

	Register().RegisterBrain(*near.Brain);
	// The enemy at 3 would win over the one at 20, but a tick during the throw leaves the target
	// alone. The first tick after the flag is cleared switches over.
	thrower.Body->m_IsThrowingGrenade.SetValue(true);
	Register().TickTeamBrains(0.25f);
	EXPECT_EQ(thrower.Target(), far.Brain.get());
	thrower.Body->m_IsThrowingGrenade.SetValue(false);
	Register().TickTeamBrains(0.25f);
	EXPECT_EQ(thrower.Target(), near.Brain.get());

	// With no enemy registered the target must become null and not keep pointing at a brain that
	// has left.
	Register().UnregisterBrain(*near.Brain);
	Register().UnregisterBrain(*far.Brain);
	Register().TickTeamBrains(0.25f);
	EXPECT_EQ(thrower.Target(), nullptr);
}

TEST_F(SquadTest, EnemiesAreNoticedBySightAndHearing)
{
	HearEngine& ears = SceneObject::Create("Ears").AddComponent<HearEngine>();
	SceneObject::Create("Eyes").AddComponent<SightEngine>();
	// How far the sleeper sees depends on the direction. The pairs enclose each limit: between
	// 14.5 and 15.5 ahead, 10 and 11.5 to the side, 1.8 and 2.5 behind.
	const struct
	{
		Vector3 Place; // the sleeper looks along Z
		bool IsSeen;
	} places[] = {{{0.0f, 0.0f, 14.5f}, true},   {{0.0f, 0.0f, 15.5f}, false}, {{10.0f, 0.0f, 0.0f}, true},
	              {{-11.5f, 0.0f, 0.0f}, false}, {{0.0f, 0.0f, -1.8f}, true},  {{0.0f, 0.0f, -2.5f}, false}};
	const LoneBrain sleeper(Side::Team2AI, {});
	// The mate stands nearer than any place where the player is seen, so a sighting of one's own
	// side would show up in Noticed.
	const LoneBrain mate(Side::Team2AI, {0.0f, 0.0f, 1.0f});
	const LoneBrain player(Side::Team1, {0.0f, 0.0f, 100.0f});
	for (const LoneBrain* brain : {&sleeper, &mate, &player})
	{
		Register().RegisterBrain(*brain->Brain);
	}
	SightEngine::RegisterForSightEvents(*sleeper.Brain);
	for (const auto& [place, isSeen] : places)
	{
		// Going far away first makes each place a new sighting. The count is taken after that, so
		// leftover notices from the place before don't count.
		player.Place.SetPosition({0.0f, 0.0f, 100.0f});
		RunFrames(1.0, 1e6);
		const std::size_t before = sleeper.Noticed.size();
		player.Place.SetPosition(place);
		RunFrames(1.0, 1e6);
		EXPECT_EQ(sleeper.Noticed.size() > before, isSeen) << place.X << " " << place.Z;
	}
	// Sight ends here, so that a notice counted below comes from hearing.
	SightEngine::Unregister(*sleeper.Brain);

	ears.RegisterForHearEvents(*sleeper.Brain);
	// The brain passed in makes the noise, and the sleeper is the one who listens. No frame runs
	// in between, so the notice has to arrive within CreateSoundEvent.
	const auto hears = [&](const LoneBrain& inListener, HearEngine::EventType inNoise) {
		const std::size_t before = sleeper.Noticed.size();
		ears.CreateSoundEvent(inListener.Brain.get(), inNoise);
		return sleeper.Noticed.size() > before;
	};
	// The player still stands at the last place, 2.5 behind: near enough for a shot, but not for
	// melee. The mate's explosion is ignored although he is only 1 away.
	EXPECT_TRUE(hears(player, HearEngine::EventType::Shot));
	EXPECT_FALSE(hears(player, HearEngine::EventType::Melee));
	EXPECT_FALSE(hears(mate, HearEngine::EventType::Explosion));
	for (const BasicBrain* noticed : sleeper.Noticed)
	{
		EXPECT_EQ(noticed, player.Brain.get());
	}
}

TEST_F(SquadTest, FirstNodeToLockABlackboardValueKeepsItForTheTick)
{
	// The nodes serve only as lock owners, told apart by address.
	const BehaviorNode first;
	const BehaviorNode second;
	ResourceInstance<bool> shoots;
	int changes = 0;
	shoots.OnValueChanged.Add([&](bool) { ++changes; });

	ASSERT_TRUE(shoots.TryToLock(&first));
	EXPECT_TRUE(shoots.TryToLock(&first));
	EXPECT_FALSE(shoots.TryToLock(&second));
	// Against another node's lock, TryToSetResourceTo and TryToUnlock do nothing, while SetValue
	// throws. The value stays false either way.
	shoots.TryToSetResourceTo(true, &second);
	shoots.TryToUnlock(&second);
	EXPECT_THROW(shoots.SetValue(true, &second), std::logic_error);
	EXPECT_FALSE(shoots.GetValue());
	shoots.SetValue(true, &first);
	// Writing an equal value raises no event, so two writes count as one change.
	shoots.SetValue(true, &first);
	EXPECT_EQ(changes, 1);

	shoots.ForceUnlock(); // the next brain tick begins
	// Offers false because the last value written was true; an ignored offer would leave it
	// visible.
	shoots.TryToSetResourceTo(false, &second);
	EXPECT_FALSE(shoots.GetValue());
	EXPECT_FALSE(shoots.IsLocked()) << "offering a value doesn't lock it";
}
