#include "game/characters/health/ObjectStatus.h"
#include "engine/core/SceneObject.h"
#include "tests/support/Frames.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

using DestructionDefs::DamageType;
using engine::SceneObject;
using ::testing::ElementsAre;

namespace
{

// Records the events of an ObjectStatus.
struct StatusRecorder
{
	StatusRecorder(ObjectStatus& inStatus, std::string inName, std::vector<std::string>& outLog)
	{
		inStatus.OnDamageReceived.Add([inName, &outLog](float inDamage, float inShield, float inHealth, DamageType,
		                                                const HitInfo*, bool inIsTransferred) {
			outLog.push_back(inName + (inIsTransferred ? " is passed " : " takes ") + Text(inDamage) + ", has " +
			                 Text(inShield) + "+" + Text(inHealth));
		});
		inStatus.OnDestruction.Add([inName, &outLog](float inRemaining, DamageType, const HitInfo*) {
			outLog.push_back(inName + " dies with " + Text(inRemaining));
		});
		inStatus.OnForceReceived.Add([inName, &outLog](float inForce, const HitInfo*, bool) {
			outLog.push_back(inName + " is pushed by " + Text(inForce));
		});
		inStatus.OnReset.Add([inName, &outLog] { outLog.push_back(inName + " is reset"); });
	}

	static std::string Text(float inValue) { return std::to_string(static_cast<int>(std::lround(inValue))); }
};

ObjectStatus& MakeStatus(float inShield, float inHealth)
{
	ObjectStatus& status = SceneObject::Create("Thing").AddComponent<ObjectStatusWrapper>();
	status.ResetSP(inShield);
	status.ResetHP(inHealth);
	return status;
}

struct DamageCase
{
	const char* Name;
	float Shield, Health, Damage;
	bool IsVulnerable;
	std::vector<std::string> Story;

	friend void PrintTo(const DamageCase& inCase, std::ostream* outText) { *outText << inCase.Name; }
};

class DamageTest : public ::testing::TestWithParam<DamageCase>
{
};

} // namespace

TEST_P(DamageTest, ReducesTheShieldBeforeHealth)
{
	const DamageCase& given = GetParam();
	std::vector<std::string> log;
	ObjectStatus& status = MakeStatus(given.Shield, given.Health);
	status.m_RemoveHPSPWhenDamaged = given.IsVulnerable;
	const StatusRecorder recorder(status, "It", log);
	status.DoDamage(given.Damage, DamageType::ShotBig, nullptr);
	EXPECT_EQ(log, given.Story);
}

INSTANTIATE_TEST_SUITE_P(
    Hits, DamageTest,
    ::testing::Values(DamageCase{"Both", 30, 100, 50, true, {"It takes 50, has 0+80"}},
                      DamageCase{"ShieldHolds", 50, 100, 50, true, {"It takes 50, has 0+100"}},
                      DamageCase{"ExactlyDead", 0, 20, 20, true, {"It takes 20, has 0+0", "It dies with 0"}},
                      DamageCase{"Overkill", 10, 20, 50, true, {"It takes 50, has 0+-20", "It dies with -20"}},
                      DamageCase{"RaisesTheShield", 90, 50, -20, true, {"It takes -20, has 110+50"}},
                      DamageCase{"Invulnerable", 0, 20, 50, false, {"It takes 0, has 0+20"}},
                      DamageCase{"DiesOfTheNextWord", 0, 0, 0, true, {"It takes 0, has 0+0", "It dies with 0"}}),
    [](const auto& inInfo) { return inInfo.param.Name; });

TEST(ObjectStatus, DiesOncePerLife)
{
	std::vector<std::string> log;
	ObjectStatus& status = MakeStatus(0, 10);
	const StatusRecorder recorder(status, "It", log);
	status.DoDamage(15, DamageType::Melee, nullptr);
	status.DoDamage(5, DamageType::Melee, nullptr);
	status.ForceDeath(-1, DamageType::Script, nullptr);
	status.Restart();
	status.ForceDeath(-1, DamageType::Script, nullptr);
	EXPECT_THAT(log, ElementsAre("It takes 15, has 0+-5", "It dies with -5", "It takes 5, has 0+-10", "It is reset",
	                             "It dies with -1"));
	EXPECT_EQ(status.ActualHP(), -1.0f);
}

TEST(ObjectStatus, TransfersDamageBeforeReportingItsOwn)
{
	std::vector<std::string> log;
	ObjectStatus& human = MakeStatus(0, 30);
	ObjectStatus& head = MakeStatus(100, 100);
	const StatusRecorder first(human, "Human", log);
	const StatusRecorder second(head, "Head", log);
	head.AddTransferTarget(human, 0.5f);
	// Adding the same target again must not double the damage.
	head.AddTransferTarget(human, 0.5f);
	head.DoDamage(60, DamageType::ShotBig, nullptr);
	head.ApplyForce(4, nullptr);
	EXPECT_THAT(log, ElementsAre("Human is passed 30, has 0+0", "Human dies with 0", "Head takes 60, has 40+100",
	                             "Head is pushed by 4", "Human is pushed by 2"));
}

TEST(ObjectStatus, ReportsHealingAsNegativeDamage)
{
	std::vector<std::string> log;
	ObjectStatus& status = MakeStatus(7, 100);
	const StatusRecorder recorder(status, "It", log);
	status.SetActualHP(40);
	status.SetHPDoDamage(60);
	status.SetHPDoDamage(0);
	EXPECT_THAT(log, ElementsAre("It takes -20, has 7+60", "It takes 60, has 7+0", "It dies with 0"));
}
