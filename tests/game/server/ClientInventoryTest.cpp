#include "game/server/builds/ClientInventory.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Random.h"
#include "game/backend/account/WritableAccount.h"
#include "game/backend/player/LoadoutData.h"
#include "game/backend/title/PfGameData.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponID.h"

#include "tests/support/LogLines.h"

#include <gtest/gtest.h>

using MultiplayerDefs::Side;
using WeaponDefs::WeaponID;

TEST(ClientInventory, FakeBuildsContainFourCompleteOnesPerSide)
{
	ClientInventory::ClassBuilds builds;
	ClientInventory::SetFakeBuilds(builds);
	ASSERT_EQ(builds.size(), 8u);
	for (std::size_t i = 0; i < builds.size(); ++i)
	{
		EXPECT_EQ(MultiplayerDefs::GetSideFromCharacter(builds[i].PlayerCharacter),
		          i < 4 ? Side::SideRed : Side::SideBlue);
		// The last field of a row: if it is right, all before it are.
		EXPECT_NE(builds[i].AbilityType, AbilityType::Unknown) << i;
	}
}

TEST(ClientInventory, BotsGetWeaponsAndLevelsThatFitTheMatch)
{
	engine::Random::Seed(1);
	for (int i = 0; i < 200; ++i)
	{
		const Side side = i % 2 == 0 ? Side::SideRed : Side::SideBlue;
		const ClassBuild build = ClientInventory::GetRandomClassBuild(side);
		EXPECT_EQ(MultiplayerDefs::GetSideFromCharacter(build.PlayerCharacter), side);
		for (const WeaponID weapon :
		     {WeaponID::Bulldozer, WeaponID::Gravebreaker, WeaponID::Kestrel77, WeaponID::Morrow55})
		{
			EXPECT_NE(build.PrimaryID, weapon);
		}
		// Without players, the match counts as one of beginners.
		EXPECT_EQ(PfGameData::GetRarity(std::string(engine::EnumName(build.PlayerCharacter))), Rarity::Standard);
		for (const int level : build.Levels)
		{
			EXPECT_TRUE(level >= 2 && level <= 6) << level;
		}
	}
}

TEST(ClientInventory, DebugWeaponIsGivenToAllBots)
{
	ClientInventory::GunOfAll = WeaponID::Kestrel77;
	EXPECT_EQ(ClientInventory::GetRandomClassBuild(Side::SideRed).PrimaryID, WeaponID::Kestrel77);
	EXPECT_EQ(ClientInventory::GetRandomClassBuild(Side::SideBlue).PrimaryID, WeaponID::Kestrel77);
	ClientInventory::GunOfAll.reset();
}

TEST(ClientInventory, PreferencesOfACharacterReplaceRandomItems)
{
	const auto add = [](const char* inId, TokenData inToken) {
		WritableAccount::Title.TokensData.Set(inId, std::make_shared<const TokenData>(std::move(inToken)));
	};
	for (const char* character : {"Marlow", "Rigby"})
	{
		TokenData token;
		token.ItemID = character;
		token.Mask = "HisMask";
		token.Primary = {"Rifle", "Sniper", "Missing"};
		add(character, std::move(token));
	}
	for (const auto& [id, item] :
	     {std::pair("HisMask", "Tovar"), std::pair("Rifle", "AK74"), std::pair("Sniper", "Kestrel77")})
	{
		TokenData token;
		token.ItemID = item;
		add(id, std::move(token));
	}
	const ClassBuild build = ClientInventory::GetRandomClassBuild(Side::SideRed);
	EXPECT_EQ(build.MaskID, MaskDefs::MaskID::Tovar);
	EXPECT_EQ(build.PrimaryID, WeaponID::AK74);
	EXPECT_EQ(build.SecondaryID, WeaponID::M16) << "without preferences";
}

TEST(ClientInventory, ReadsStoredLoadouts)
{
	const LogLines log; // complains about the armour
	GameDefs::GameMode::SetIsCasual(true);
	ClientInventory::ClassBuilds builds;
	LoadoutData loadout;
	loadout.Char = LoadoutItem{"marlow", 3, "Marlow"};
	loadout.PoseID = 2;
	ClientInventory::ParseBuild(loadout, builds);
	loadout.Character = LoadoutItem{"rigby", 4, "Rigby"};
	loadout.Mask = LoadoutItem{"mask", 5, "Tovar"};
	loadout.Throw = LoadoutItem{"throw", 6, "FragGrenade"};
	loadout.Armor = LoadoutItem{"armor", 7, "Nothing like that"};
	loadout.Primary = LoadoutItem{"primary", 8, "AK74"};
	loadout.ArmorSkin = 9;
	ClientInventory::ParseBuild(loadout, builds);

	EXPECT_EQ(builds[0].PlayerCharacter, PlayerDefs::PlayerCharacter::Marlow);
	EXPECT_TRUE(builds[0].IsLocked);
	EXPECT_EQ(builds[0].Levels, (ClassBuild::Slots{3, 0, 0, 0, 0, 0, 0}));
	EXPECT_EQ(builds[1].PlayerCharacter, PlayerDefs::PlayerCharacter::Rigby);
	EXPECT_FALSE(builds[1].IsLocked);
	EXPECT_EQ(builds[1].MaskID, MaskDefs::MaskID::Tovar);
	EXPECT_EQ(builds[1].ThrowableID, WeaponID::FragGrenade);
	EXPECT_EQ(builds[1].PrimaryID, WeaponID::Error) << "it follows an unknown name";
	EXPECT_EQ(builds[1].Levels, (ClassBuild::Slots{4, 5, 6, 7, 8, 0, 0}));
	EXPECT_EQ(builds[1].SkinIDs, (ClassBuild::Slots{2, 0, 0, 9, 0, 0, 0}));
}
