#include "game/server/ClientInventory.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Random.h"
#include "game/backend/PfGameData.h"
#include "game/match/GameMode.h"
#include "game/server/MultiplayerDefs.h"

#include <gtest/gtest.h>

using MultiplayerDefs::Side;
using WeaponDefs::WeaponID;

TEST(ClientInventory, EveryPlayerHasFourWholeBuildsOfEachSide)
{
	ClientInventory::ClassBuilds builds;
	ClientInventory::SetFakeBuilds(builds);
	ASSERT_EQ(builds.size(), 8u);
	for (std::size_t i = 0; i < builds.size(); ++i)
	{
		EXPECT_EQ(MultiplayerDefs::GetSideFromCharacter(builds[i].PlayerCharacter),
		          i < 4 ? Side::SideRed : Side::SideBlue);
		// The last name of a row: all before it are right as well.
		EXPECT_NE(builds[i].AbilityType, AbilityType::Unknown) << i;
	}
}

TEST(ClientInventory, BotsGetWhatTheyCanHandleAndWhatFitsTheMatch)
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
		// Nobody is here, so the match is one of beginners.
		EXPECT_EQ(PfGameData::GetRarity(std::string(engine::EnumName(build.PlayerCharacter))), Rarity::Standard);
		for (const int level : build.Levels)
		{
			EXPECT_TRUE(level >= 2 && level <= 6) << level;
		}
	}
}

TEST(ClientInventory, ACharactersPreferencesReplaceWhatWasDrawn)
{
	auto& tokens = PfGameData::TokensData();
	for (const char* character : {"Marlow", "Rigby"})
	{
		tokens[character] = {character, "HisMask", "", {"Rifle", "Sniper", "Missing"}, {}};
	}
	tokens["HisMask"] = {"Tovar", "", "", {}, {}};
	tokens["Rifle"] = {"AK74", "", "", {}, {}};
	tokens["Sniper"] = {"Kestrel77", "", "", {}, {}};
	const ClassBuild build = ClientInventory::GetRandomClassBuild(Side::SideRed);
	EXPECT_EQ(build.MaskID, MaskDefs::MaskID::Tovar);
	EXPECT_EQ(build.PrimaryID, WeaponID::AK74);
	EXPECT_EQ(build.SecondaryID, WeaponID::M16) << "without any preference";
}
