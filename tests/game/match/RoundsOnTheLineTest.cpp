#include "apps/scripted/ScriptedClient.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Random.h"
#include "engine/core/SceneObject.h"
#include "game/characters/health/HumanStatus.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/player/viewmodel/WeaponController.h"
#include "game/server/roster/ClientManager.h"
#include "tests/support/FuzzIterations.h"
#include "tests/support/LossyRelay.h"
#include "tests/support/PlacedMatch.h"
#include "tests/support/Processes.h"

#include <gtest/gtest.h>

#include <array>
#include <map>
#include <vector>

using WeaponDefs::WeaponID;

namespace
{

constexpr double MASHING_SECONDS = 25.0; // longer, and players with empty guns are kicked

// A rifle, a gun that takes single shells, one with a bolt, and one with two barrels.
constexpr std::array GUNS{WeaponID::M16, WeaponID::SPAS12, WeaponID::Kestrel77, WeaponID::Volkov10G};
constexpr std::array SIDEARMS{WeaponID::Glock, WeaponID::Vesper11, WeaponID::Rage};

// Calls inLook with the name and the item of every weapon that the player carries.
template <class Look>
void ForEachWeapon(const std::string& inPlayer, const engine::SceneObject& inBody, Look inLook)
{
	for (const WeaponController* weapon : inBody.GetComponentsInChildren<WeaponController>(true))
	{
		if (weapon->WeaponItem() != nullptr)
		{
			inLook(inPlayer + "'s " + std::string(engine::EnumName(weapon->m_WeaponID)), *weapon->WeaponItem());
		}
	}
}

int RoundsOf(const WeaponItem& inItem)
{
	return inItem.AmmoCount() + inItem.TotalAmmoCount();
}

void CompareRounds(const Board& inBoard, const std::string& inPlayer, const engine::SceneObject& inBody)
{
	ForEachWeapon(inPlayer, inBody, [&](const std::string& inName, const WeaponItem& inItem) {
		ASSERT_TRUE(inBoard.Has(inName)) << inName;
		// Sidearms are left out: their ammunition is unlimited, and an aborted reload counts only on the server.
		if (inItem.Category != WeaponDefs::WeaponSlot::Small)
		{
			EXPECT_EQ(RoundsOf(inItem), inBoard.ReadNumber(inName)) << inName;
		}
		// Otherwise the server would reject the client's last shots, because its own magazine is empty.
		EXPECT_GE(inItem.AmmoCount(), inBoard.ReadNumber(inName + " magazine")) << inName;
	});
}

void CountRoundsOnServer(Board& outBoard, std::uint64_t inSeed)
{
	const std::vector<WeaponID> throwables = WeaponDefs::GetAllWeaponsBySlot(WeaponDefs::WeaponSlot::Explosive);
	PlacedMatch::RunUntilPlaced(outBoard, 2, [&throwables, inSeed](ClassBuild& outBuild) {
		outBuild.PrimaryID = GUNS[inSeed % GUNS.size()];
		outBuild.SecondaryID = SIDEARMS[inSeed % SIDEARMS.size()];
		outBuild.ThrowableID = throwables[inSeed % throwables.size()];
	});
	for (const ClientHolder* client : ClientManager::Clients())
	{
		client->m_PlayerSceneObject->GetComponent<HumanStatus>()->m_RemoveHPSPWhenDamaged = false;
	}
	outBoard.Write("placed", "");
	const auto isOver = [&] { return outBoard.Has("Anna is done") && outBoard.Has("Boris is done"); };
	EXPECT_TRUE(RunFramesUntil(isOver, 200.0));
	for (const ClientHolder* client : ClientManager::Clients())
	{
		CompareRounds(outBoard, client->m_PlayerName, *client->m_PlayerSceneObject);
	}
	outBoard.Write("counted", "");
}

void MashKeys(Board& outBoard, const std::string& inName, std::uint64_t inSeed)
{
	using engine::KeyCode;
	constexpr std::array KEYS{KeyCode::MouseLeft, KeyCode::MouseLeft, KeyCode::R,      KeyCode::G,
	                          KeyCode::Q,         KeyCode::Digit1,    KeyCode::Digit2, KeyCode::Digit3};
	ScriptedClient& client = PlacedMatch::Join(outBoard, inName, "relay");
	EXPECT_TRUE(RunFramesUntil([&] { return outBoard.Has("placed") && client.Body() != nullptr; }, 60.0));
	RunFrames(5.0);
	engine::RandomSource chance(inSeed);
	std::map<KeyCode, bool> held;
	for (double left = MASHING_SECONDS; left > 0.0;)
	{
		const KeyCode key = KEYS[static_cast<std::size_t>(chance.Range(0, static_cast<int>(KEYS.size())))];
		client.Set(key, held[key] = !held[key]);
		const double pause = chance.Range(0.0f, 0.3f);
		RunFrames(pause);
		left -= pause;
	}
	for (const KeyCode key : KEYS)
	{
		client.Release(key);
	}
	// Until the last reload is over and the last shot has arrived.
	RunFrames(12.0);
	ForEachWeapon(inName, *client.Body(), [&](const std::string& inWeapon, const WeaponItem& inItem) {
		outBoard.Write(inWeapon, RoundsOf(inItem));
		outBoard.Write(inWeapon + " magazine", inItem.AmmoCount());
	});
	outBoard.Write(inName + " is done", "");
	RunFramesUntilWritten(outBoard, "counted", 60.0);
}

} // namespace

TEST(RoundsOnTheLineTest, ClientAndServerAgreeOnTheAmmunitionAfterRandomInput)
{
	for (FuzzIterations iterations; iterations.Next();)
	{
		Processes processes(Pace::Lockstep);
		processes.Add("server", [&](Board& outBoard) { CountRoundsOnServer(outBoard, iterations.Seed()); });
		processes.AddHelper("relay", [](Board& outBoard) { LossyRelay{.Delay = 0.15, .Loss = 0.05}.Run(outBoard); });
		processes.Add("Anna", [&](Board& outBoard) { MashKeys(outBoard, "Anna", 2 * iterations.Seed()); });
		processes.Add("Boris", [&](Board& outBoard) { MashKeys(outBoard, "Boris", 2 * iterations.Seed() + 1); });
		processes.Run();
	}
}
