/*
 * Checks which respawn point a player gets in a versus match, depending on side, distance to the
 * own team, occupation and recent use. The fixture builds a row of points that differ in type and
 * lets some frames pass; a component then places a living team member at the origin, so that a
 * higher number means farther away. The results depend on the order of the choices, as each one
 * blocks its point for a while.
 */
#include "engine/core/ComponentType.h"
#include "engine/physics/Collider.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/characters/records/BasicBrain.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/match/modes/GameModeData.h"
#include "game/match/respawn/PlayerRespawnPoint.h"
#include "game/match/respawn/PlayerRespawnPointManager.h"
#include "game/match/respawn/PlayerRespawnTrigger.h"

#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::SceneObject;
using engine::Vector3;
using MultiplayerDefs::Side;
using MultiplayerDefs::Team;
using ::testing::Contains;
using ::testing::HasSubstr;

namespace
{

// A player of the first team, who stands at the origin.
class Team1Alone final : public engine::Component
{
public:
	void HandleCreated() override
	{
		// The memory carries the position of the team member and moves into the brain, which has
		// to be created after it is filled.
		auto memory = std::make_unique<BaseMemory>(TeamAIDefs::Side::Team1);
		memory->RootTransform = Holder();
		m_Brain = std::make_unique<Brain>(GameDefs::EnemyType{}, std::move(memory));
		// The manager must exist before Instance() is used in the next line.
		Holder().AddComponent<TeamAIManager_Component>();
		TeamAIManager_Component::Instance()->RegisterBrain(*m_Brain);
	}

private:
	struct Brain final : BasicBrain
	{
		using BasicBrain::BasicBrain;
		bool IsAlive() const override { return true; }
	};
	// Owned here, because the manager is given a reference to the brain and not its ownership.
	std::unique_ptr<BasicBrain> m_Brain;
};
const engine::Registration<Team1Alone> TEAM1_ALONE_REGISTRATION("Team1Alone");

class RespawnTest : public testing::Test
{
protected:
	// Six spawn points in a row, ten metres apart. The fifth is for heisters, the sixth for police.
	void SetUp() override
	{
		GameModeData::SetIsPvpMultiplayer(true);
		SceneObject::Create("Manager").AddComponent<PlayerRespawnPointManager>();
		// P1 can be used once, and P4 is of a type that does not fit versus matches. The group is
		// the primary one, so the tests need not activate it.
		MakeTemplate("Group", R"(<Object name="Group">
			<PlayerRespawnTrigger m_PrimaryRespawner="true"><m_Respawners>
				<Item>P1</Item><Item>P2</Item><Item>P3</Item><Item>P4</Item><Item>P5</Item><Item>P6</Item>
			</m_Respawners></PlayerRespawnTrigger>
			<Object name="P1" position="10 0 0"><PlayerRespawnPoint m_RespawnerType="PVP" m_UseCount="1"/></Object>
			<Object name="P2" position="20 0 0"><PlayerRespawnPoint m_RespawnerType="PVP"/></Object>
			<Object name="P3" position="30 0 0"><PlayerRespawnPoint m_RespawnerType="PVP"/></Object>
			<Object name="P4" position="40 0 0"><PlayerRespawnPoint m_RespawnerType="SinglePlayerOrCoop"/></Object>
			<Object name="P5" position="50 0 0"><PlayerRespawnPoint m_RespawnerType="TeamRed"/></Object>
			<Object name="P6" position="60 0 0"><PlayerRespawnPoint m_RespawnerType="TeamBlue"/></Object>
		</Object>)")
		    .Instantiate();
		RunSeconds(0.1);
	}

	static std::string Choose(Side inSide)
	{
		const PlayerRespawnPoint* point = PlayerRespawnPointManager::GetPlayerRespawner(Team::Team1, inSide);
		return point != nullptr ? point->Holder().Name() : "none";
	}
};

} // namespace

TEST_F(RespawnTest, ChoosesPointsFarFromTheOwnTeamAndNoneTwiceInTenSeconds)
{
	SceneObject::Create("Player").AddComponent<Team1Alone>();
	// P5 is the farthest point open to the red side: P6 is farther but belongs to blue.
	EXPECT_EQ(Choose(Side::SideRed), "P5");
	EXPECT_EQ(Choose(Side::SideBlue), "P6");
	// P6 was just used, P5 is for red and P4 is not for versus matches, which leaves P3 as the
	// farthest.
	EXPECT_EQ(Choose(Side::SideBlue), "P3");
	EXPECT_EQ(Choose(Side::SideRed), "P2");
	EXPECT_EQ(Choose(Side::SideRed), "P1");
	// All points are blocked by now, and the first one is used up.
	EXPECT_EQ(Choose(Side::SideRed), "P5");
	// Just over the ten seconds for which a used point is blocked, so P6 is free again.
	RunSeconds(10.1);
	EXPECT_EQ(Choose(Side::SideBlue), "P6");
}

TEST_F(RespawnTest, SkipsOccupiedPoints)
{
	SceneObject::Create("Player").AddComponent<Team1Alone>();
	SceneObject& body = SceneObject::Create("Somebody");
	body.SetLayer(9);
	// Stands on P5, the point that red would get otherwise. P3 is next, since P4 and P6 do not
	// fit.
	body.SetPosition({50.0f, 1.0f, 0.0f});
	body.AddComponent<engine::CapsuleCollider>();
	EXPECT_EQ(Choose(Side::SideRed), "P3");
}

TEST_F(RespawnTest, ReturnsNullptrWithoutASuitablePoint)
{
	// Created before the choice, to catch the complaint it logs.
	const LogLines log;
	GameModeData::SetIsPvpMultiplayer(false);
	// Once activated, this group takes the place of the one from SetUp, whose P4 would suit a
	// match that is not versus. Its single point is for versus matches, so nothing fits.
	MakeTemplate("Versus", R"(<Object name="Versus">
		<PlayerRespawnTrigger m_Cost="7"><m_Respawners><Item>P1</Item></m_Respawners></PlayerRespawnTrigger>
		<Object name="P1"><PlayerRespawnPoint m_RespawnerType="PVP"/></Object>
	</Object>)")
	    .Instantiate()
	    ->GetComponent<PlayerRespawnTrigger>()
	    ->ActivateRespawner();
	EXPECT_EQ(PlayerRespawnPointManager::GetRespawnCost(), 7);
	EXPECT_EQ(Choose(Side::SideRed), "none");
	EXPECT_THAT(log.Complaints(), Contains(HasSubstr("SideRed")));
	EXPECT_EQ(PlayerRespawnPointManager::GetRespawnerFromIndex(-1), nullptr);
	// The group has one point, so index 1 is already past the end.
	EXPECT_EQ(PlayerRespawnPointManager::GetRespawnerFromIndex(1), nullptr);
	EXPECT_EQ(PlayerRespawnPointManager::GetRespawnerIndex(PlayerRespawnPointManager::GetRespawnerFromIndex(0)), 0);
}
