#include "game/characters/records/HumanGameData.h"
#include "game/defs/weapons/WeaponID.h"

#include "engine/core/SceneObject.h"

#include <gtest/gtest.h>

TEST(HumanGameData, FlagEventsAreRaisedForChangesAndWeaponEventsAlways)
{
	HumanGameData& data = engine::SceneObject::Create("Human").AddComponent<HumanGameData>();
	int bags = 0;
	int weapons = 0;
	data.OnIsCarryingBag.Add([&](bool) { ++bags; });
	data.OnCurrentWeaponChanged.Add([&](WeaponDefs::WeaponID) { ++weapons; });
	for (int i = 0; i < 2; ++i)
	{
		data.SetIsCarryingBag(true);
		data.SetCurrentWeapon(WeaponDefs::WeaponID::SPAS12);
	}
	EXPECT_EQ(bags, 1);
	EXPECT_EQ(weapons, 2);
	EXPECT_EQ(data.CurrentWeaponType(), WeaponDefs::WeaponTypeCategory::Shotgun);
}
