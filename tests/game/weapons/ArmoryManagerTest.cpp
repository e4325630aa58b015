/*
 * Checks that ArmoryManager answers each request, lends distinct copies and reuses returned ones,
 * and that a muzzle flash is left out when a weapon dissolves. Borrow turns the callback of
 * GetWeapon into a return value by running frames until the answer is in.
 */
#include "game/weapons/holders/ArmoryManager.h"

#include "engine/render/Renderer.h"
#include "game/characters/health/DissolvingUtilities.h"
#include "game/core/pools/PooledRigidbody.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/fx/weapons/MuzzleFlash.h"

#include "tests/support/Frames.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using Fetchwell::AssetLoading::ArmoryManager;
using ::testing::ElementsAre;
using WeaponDefs::WeaponID;

namespace
{

// Returns nullptr if there is no such weapon. Fails the test if the callback isn't called.
PooledRigidbody* Borrow(WeaponID inWeapon)
{
	PooledRigidbody* weapon = nullptr;
	// Tells a null answer from no answer at all, since both leave the pointer null.
	bool hasAnswer = false;
	ArmoryManager::GetWeapon(inWeapon, [&](PooledRigidbody* inCopy) {
		weapon = inCopy;
		hasAnswer = true;
	});
	RunSeconds(1.0);
	EXPECT_TRUE(hasAnswer);
	return weapon;
}

} // namespace

TEST(ArmoryManager, LendsWeaponsAndAlwaysResponds)
{
	const LogLines log;
	EXPECT_EQ(Borrow(WeaponID::M16), nullptr) << "there is no armoury yet";
	engine::Template::Load("Level/Assets").Instantiate();

	PooledRigidbody* first = Borrow(WeaponID::M16);
	PooledRigidbody* second = Borrow(WeaponID::M16);
	ASSERT_NE(first, nullptr);
	ASSERT_NE(second, nullptr);
	EXPECT_NE(first, second);
	// The second copy is still on loan, so the next request can get the first one back.
	ArmoryManager::ReturnWeapon(first);
	EXPECT_EQ(Borrow(WeaponID::M16), first);

	EXPECT_EQ(Borrow(WeaponID::Hands), nullptr);
	// A single complaint: the request before the armoury existed must not log anything.
	EXPECT_THAT(log.Complaints(), ElementsAre("Invalid Weapon Load Request! Hands"));
}

TEST(DissolvingUtilitiesTest, MuzzleFlashIsNotPartOfADissolvingWeapon)
{
	engine::SceneObject& gun = *engine::Template::Load("Weapons/3PV_Weapon_M16").Instantiate();
	gun.SetActive(true);
	gun.GetComponentInChildren<MuzzleFlash>()->SwitchEverything(true);
	std::vector<std::string> parts;
	for (const auto& part : DissolvingUtilities::SetupMaterials(gun))
	{
		parts.push_back(part.m_Renderer->Holder().Name());
	}
	EXPECT_THAT(parts, ElementsAre("Model", "ModelMiddle", "ModelFar"));
}
