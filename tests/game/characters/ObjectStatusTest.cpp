#include "game/characters/health/ObjectStatus.h"
#include "engine/core/SceneObject.h"
#include "game/characters/animation/AnimatorForceUpdate.h"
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
struct Witness
{
	Witness(ObjectStatus& inStatus, std::string inName, std::vector<std::string>& outStory)
	{
		inStatus.OnDamageReceived.Add([inName, &outStory](float inDamage, float inShield, float inHealth, DamageType,
		                                                  const HitInfo*, bool inIsTransferred) {
			outStory.push_back(inName + (inIsTransferred ? " is passed " : " takes ") + Text(inDamage) + ", has " +
			                   Text(inShield) + "+" + Text(inHealth));
		});
		inStatus.OnDestruction.Add([inName, &outStory](float inRemaining, DamageType, const HitInfo*) {
			outStory.push_back(inName + " dies with " + Text(inRemaining));
		});
		inStatus.OnForceReceived.Add([inName, &outStory](float inForce, const HitInfo*, bool) {
			outStory.push_back(inName + " is pushed by " + Text(inForce));
		});
		inStatus.OnReset.Add([inName, &outStory] { outStory.push_back(inName + " is reset"); });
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

TEST_P(DamageTest, GoesThroughTheShieldIntoHealth)
{
	const DamageCase& given = GetParam();
	std::vector<std::string> story;
	ObjectStatus& status = MakeStatus(given.Shield, given.Health);
	status.m_RemoveHPSPWhenDamaged = given.IsVulnerable;
	const Witness witness(status, "It", story);
	status.DoDamage(given.Damage, DamageType::ShotBig, nullptr);
	EXPECT_EQ(story, given.Story);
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

TEST(ObjectStatus, DiesOnceALife)
{
	std::vector<std::string> story;
	ObjectStatus& status = MakeStatus(0, 10);
	const Witness witness(status, "It", story);
	status.DoDamage(15, DamageType::Melee, nullptr);
	status.DoDamage(5, DamageType::Melee, nullptr);
	status.ForceDeath(-1, DamageType::Script, nullptr);
	status.Restart();
	status.ForceDeath(-1, DamageType::Script, nullptr);
	EXPECT_THAT(story, ElementsAre("It takes 15, has 0+-5", "It dies with -5", "It takes 5, has 0+-10", "It is reset",
	                               "It dies with -1"));
	EXPECT_EQ(status.ActualHP(), -1.0f);
}

TEST(ObjectStatus, PassesTheWholeDamageOnBeforeItTellsOfIts)
{
	std::vector<std::string> story;
	ObjectStatus& human = MakeStatus(0, 30);
	ObjectStatus& head = MakeStatus(100, 100);
	const Witness first(human, "Human", story);
	const Witness second(head, "Head", story);
	head.AddTransferTarget(human, 0.5f);
	// Adding the same target again must not double the damage.
	head.AddTransferTarget(human, 0.5f);
	head.DoDamage(60, DamageType::ShotBig, nullptr);
	head.ApplyForce(4, nullptr);
	EXPECT_THAT(story, ElementsAre("Human is passed 30, has 0+0", "Human dies with 0", "Head takes 60, has 40+100",
	                               "Head is pushed by 4", "Human is pushed by 2"));
}

TEST(ObjectStatus, TellsOfHealingAsNegativeDamage)
{
	std::vector<std::string> story;
	ObjectStatus& status = MakeStatus(7, 100);
	const Witness witness(status, "It", story);
	status.SetActualHP(40);
	status.SetHPDoDamage(60);
	status.SetHPDoDamage(0);
	EXPECT_THAT(story, ElementsAre("It takes -20, has 7+60", "It takes 60, has 7+0", "It dies with 0"));
}

TEST(AnimatorForceUpdateTest, WhoeverComesBackToLifeMovesAlsoUnseen)
{
	using Culling = engine::Animator::CullingMode;
	ObjectStatus& status = MakeStatus(0.0f, 100.0f);
	SceneObject& body = SceneObject::Create("Body", &status.Holder());
	auto& animator = body.AddComponent<engine::Animator>();
	animator.SetCulling(Culling::CullAll);
	body.AddComponent<AnimatorForceUpdate>();
	RunFrame();
	const auto watch = [&] {
		int frames = 0;
		for (int i = 0; i < 15; ++i)
		{
			RunFrame();
			frames += animator.Culling() == Culling::AlwaysAnimate;
		}
		return frames;
	};
	EXPECT_EQ(watch(), 0);
	status.Restart();
	status.Restart();
	EXPECT_EQ(watch(), 3);
	EXPECT_EQ(animator.Culling(), Culling::CullAll);
}
