#include "engine/core/ComponentType.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/HumanBrain_Component.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/match/modes/BattleManager.h"
#include "game/stats/records/MatchStatsHolder.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

using DestructionDefs::DamageType;
using engine::BodyBone;
using engine::SceneObject;
using ::testing::ElementsAre;

namespace
{

// The events of a fight that the rest of the game receives.
std::vector<std::string> s_Log;

class BattleRecorder final : public BattleManager
{
public:
	bool RegisterToBattle(BasicBrain& inBrain) override
	{
		const std::string line = inBrain.GetID().ToString() + " fights";
		const bool isNew = std::find(s_Log.begin(), s_Log.end(), line) == s_Log.end();
		if (isNew)
		{
			s_Log.push_back(line);
		}
		return isNew;
	}
	void NotifyDeath(BasicBrain& inBrain, BasicBrain* inKiller) override
	{
		s_Log.push_back(inBrain.GetID().ToString() + " killed by " +
		                (inKiller != nullptr ? inKiller->GetID().ToString() : "nobody"));
	}
};
const engine::Registration<BattleRecorder> BATTLE_RECORDER_REGISTRATION("BattleRecorder");

class StatsRecorder final : public MatchStatsHolder
{
public:
	void UpdatePlayerCounters(const std::string&, ScoreDefs::EventType inEvent) override
	{
		s_Log.push_back("event " + std::to_string(static_cast<int>(inEvent)));
	}
};
const engine::Registration<StatsRecorder> STATS_RECORDER_REGISTRATION("StatsRecorder");

class SomeRagdoll final : public RagdollController
{
public:
	bool PartHasGore(BodyBone inBone) const override { return inBone == BodyBone::Head; }
	void HidePart(BodyBone, bool, bool) override { s_Log.push_back("head off"); }
	void RestoreAllParts() override { s_Log.push_back("whole again"); }
};
const engine::Registration<SomeRagdoll> SOME_RAGDOLL_REGISTRATION("SomeRagdoll");

constexpr const char* BODY = R"(
<Object name="Human">
	<HumanStatus m_SP="0">
		<m_BodyPartStatuses><Item>Head</Item><Item>Chest</Item></m_BodyPartStatuses>
	</HumanStatus>
	<Object name="Brain"><HumanBrain_Component m_Side="Team2" m_Type="DeltaSoldier"/></Object>
	<Object name="Head">
		<BodyPartStatus m_BoneType="Head" m_SP="0" m_HP="1000" m_RootBodyPartStatus="..">
			<m_TransferDamageTo><Item m_Multiplier="1" m_Target=".."/></m_TransferDamageTo>
		</BodyPartStatus>
	</Object>
	<Object name="Chest">
		<BodyPartStatus m_BoneType="Chest" m_SP="0" m_HP="1000" m_RootBodyPartStatus="..">
			<m_TransferDamageTo><Item m_Multiplier="1" m_Target=".."/></m_TransferDamageTo>
		</BodyPartStatus>
	</Object>
	%s
</Object>)";

class HumanStatusTest : public ::testing::Test
{
protected:
	HumanStatusTest()
	{
		SceneObject& recorders = SceneObject::Create("Witnesses");
		recorders.AddComponent<BattleRecorder>();
		recorders.AddComponent<StatsRecorder>();
	}

	static HumanStatus& MakeHuman(const std::string& inMore = "")
	{
		std::string text = BODY;
		text.replace(text.find("%s"), 2, inMore);
		return *MakeTemplate("Human" + std::to_string(inMore.size()), text).Instantiate()->GetComponent<HumanStatus>();
	}

	static HitInfo HitBy(const HumanStatus& inAttacker)
	{
		return {inAttacker.GetComponentInChildren<HumanBrain_Component>()->GetBrain(),
		        &inAttacker.Holder(),
		        {},
		        {},
		        {},
		        WeaponDefs::WeaponID::M16};
	}
};

} // namespace

TEST_F(HumanStatusTest, KillsAndFatalHeadshotsAreReported)
{
	HumanStatus& attacker = MakeHuman();
	HumanStatus& victim = MakeHuman();
	const HitInfo hit = HitBy(attacker);
	ASSERT_EQ(victim.MaximumHP(), 200.0f);
	victim.GetChildBodyBone(BodyBone::Head)->DoDamage(150, DamageType::ShotBig, &hit);
	EXPECT_THAT(s_Log, ElementsAre("[2|Team2] fights"));
	victim.GetChildBodyBone(BodyBone::Head)->DoDamage(150, DamageType::ShotBig, &hit);
	EXPECT_THAT(s_Log, ElementsAre("[2|Team2] fights", "[2|Team2] killed by [1|Team2]", "event 7"));

	s_Log.clear();
	victim.Restart();
	victim.GetChildBodyBone(BodyBone::Chest)->DoDamage(300, DamageType::ShotBig, &hit);
	EXPECT_THAT(s_Log, ElementsAre("[2|Team2] fights", "[2|Team2] killed by [1|Team2]"));
}

TEST_F(HumanStatusTest, EveryBodyPartOfABotRefersToItsOwner)
{
	SceneObject& bot = *engine::Template::Load("Bodies/Soldier").Instantiate();
	const HitInfo hit = HitBy(MakeHuman());
	auto& human = *bot.GetComponent<HumanStatus>();
	const std::vector<BodyPartStatus*> parts = bot.GetComponentsInChildren<BodyPartStatus>(true);
	EXPECT_GT(parts.size(), 10u);
	for (const BodyPartStatus* part : parts)
	{
		EXPECT_TRUE(part == &human || part->RootBodyPartStatus() == &human) << part->Holder().Name();
	}
	human.GetChildBodyBone(BodyBone::Head)->DoDamage(1000, DamageType::ShotBig, &hit);
	EXPECT_THAT(s_Log, testing::Contains("event 7"));
}

TEST_F(HumanStatusTest, ScriptCanKillTheCharacter)
{
	HumanStatus& human = MakeHuman();
	auto& word = human.GetComponentInChildren<HumanBrain_Component>()->GetBrainSpecific()->HumanMemory().Script;
	word.SimulateDeath.SetValue(DamageType::Explosion);
	EXPECT_TRUE(human.IsDeath());
	EXPECT_THAT(s_Log, ElementsAre("[1|Team2] fights", "[1|Team2] killed by [1|Team2]"));
	human.Restart();
	word.SimulateDeath.SetValue(HumanMemory::NO_DAMAGE_TYPE);
	EXPECT_FALSE(human.IsDeath());
}

TEST_F(HumanStatusTest, DetachedHeadIsRestoredOnDeactivation)
{
	HumanStatus& human = MakeHuman("<SomeRagdoll/>");
	human.OnBodyPartDestroyed.Add([](BodyBone inBone, DamageType, const HitInfo*) {
		s_Log.push_back("lost " + std::to_string(static_cast<int>(inBone)));
	});
	human.GetChildBodyBone(BodyBone::Chest)->ForceDeath(-1, DamageType::Script, nullptr);
	human.GetChildBodyBone(BodyBone::Head)->ForceDeath(-1, DamageType::Script, nullptr);
	human.Holder().SetActive(false);
	EXPECT_THAT(s_Log, ElementsAre("head off", "lost 10", "whole again"));
}

namespace
{

class PlayerStatusTest : public ::testing::Test
{
protected:
	PlayerStatus& m_Player = SceneObject::Create("Player").AddComponent<PlayerStatus>();

	static void RunFor(double inSeconds)
	{
		for (double time = 0.0; time < inSeconds; time += engine::Time::SERVER_FRAME)
		{
			engine::Frame::Run(engine::Time::SERVER_FRAME);
		}
	}
};

} // namespace

TEST_F(PlayerStatusTest, RegeneratesEveryHalfSecondUpToTheMaximum)
{
	std::vector<float> reports;
	m_Player.OnDamageReceived.Add(
	    [&](float inDamage, float, float, DamageType, const HitInfo*, bool) { reports.push_back(inDamage); });
	m_Player.ResetHP(100);
	m_Player.SetActualHP(92);
	m_Player.SetHealthRegenMod(0.1f);
	m_Player.SetStamina(10);
	// Only one regeneration task may be running.
	m_Player.SetEnabled(false);
	m_Player.SetEnabled(true);
	RunFor(2.0);
	EXPECT_THAT(reports, ElementsAre(-5.0f, -3.0f));
	EXPECT_EQ(m_Player.ActualStamina(), 100.0f);

	m_Player.SetHPDoDamage(0);
	m_Player.SetPower(0);
	RunFor(1.0);
	EXPECT_EQ(m_Player.ActualHP(), 0.0f);
	EXPECT_EQ(m_Player.ActualPower(), 100.0f);
	m_Player.Restart();
	EXPECT_EQ(m_Player.ActualHP(), 100.0f);
	EXPECT_FALSE(m_Player.IsDeath());
}

TEST_F(PlayerStatusTest, TakesNoDamageInTheTutorial)
{
	GameDefs::GameMode::SetIsTutorial(true);
	m_Player.Restart();
	m_Player.DoDamage(1000, DamageType::ShotBig, nullptr);
	EXPECT_EQ(m_Player.ActualHP(), 200.0f);
	m_Player.SetEnabled(false);
	m_Player.DoDamage(1000, DamageType::ShotBig, nullptr);
	EXPECT_TRUE(m_Player.IsDeath());
}
