#include "game/weapons/explosives/PeriodicDamageInRange.h"
#include "tests/game/weapons/ShootingRange.h"

using VomitTest = ShootingRange;

TEST_F(VomitTest, DamageAreaHurtsEnemiesOfItsOwnerPeriodically)
{
	HumanStatus& owner = PutHuman(Side::Team1, {0.0f, 0.0f, 0.5f});
	HumanStatus& friendly = PutHuman(Side::Team1, {0.5f, 0.0f, 0.0f});
	HumanStatus& enemy = PutHuman(Side::Team2, {-0.5f, 0.0f, 0.0f});
	HumanStatus& far = PutHuman(Side::Team2, {5.0f, 0.0f, 0.0f});
	engine::SceneObject& area = *MakeTemplate("Area", R"(<Object name="Area">
		<PeriodicDamageInRange m_Radius="3" m_Period="0.5" m_RelativeDamage="0.1" m_DamageSelfAndFriends="false"/></Object>)")
	                                 .Instantiate(engine::Vector3(0.0f, 1.0f, 0.0f), {});
	RunSeconds(1.2);
	EXPECT_EQ(Lost(enemy), 0.0f) << "the area has no owner";
	area.GetComponent<PeriodicDamageInRange>()->SetOwnerBrain(&BrainOf(owner));
	// After it is reactivated, it continues with the same period.
	area.SetActive(false);
	RunSeconds(1.2);
	EXPECT_EQ(Lost(enemy), 0.0f);
	area.SetActive(true);
	RunSeconds(1.2);
	EXPECT_NEAR(Lost(enemy), 20.0f, 0.1f);
	EXPECT_EQ(Lost(friendly), 0.0f);
	EXPECT_EQ(Lost(owner), 0.0f);
	EXPECT_EQ(Lost(far), 0.0f);
}
