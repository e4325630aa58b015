#include "engine/core/ComponentType.h"
#include "engine/core/Fields.h"
#include "engine/core/Resources.h"
#include "engine/core/Storage.h"
#include "engine/core/Template.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "game/characters/appearance/EquipSkin.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerData.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/defs/match/MissionStatistic.h"
#include "game/defs/weapons/WeaponDataHolder.h"
#include "game/defs/weapons/WeaponItem.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::SceneObject;
using ::testing::ElementsAre;
using WeaponDefs::WeaponID;

TEST(PlayerData, LatestLocalPlayerCounts)
{
	SceneObject& first = SceneObject::Create("First");
	first.AddComponent<PlayerData>();
	first.AddComponent<PlayerGameData>();
	PlayerData& second = SceneObject::Create("Second").AddComponent<PlayerData>();
	first.Destroy();
	engine::Frame::Run(engine::Time::SERVER_FRAME);
	EXPECT_EQ(PlayerData::CurrentClient(), &second);
	EXPECT_EQ(PlayerGameData::CurrentClient(), nullptr);
}

TEST(PlayerData, InventoryIsBuiltFromTheServersData)
{
	const auto weapon = [](int inID, int inLevel, const char* inUpgrades) {
		return WeaponDataHolder(static_cast<WeaponID>(inID), static_cast<std::int16_t>(inLevel), inUpgrades, 0, 0,
		                        0.0f);
	};
	const PlayerData_Wrapper::SkinIDs skins = {0, 1, 2, 3, 4, 5, 6};
	PlayerData_Wrapper& player = SceneObject::Create("Player").AddComponent<PlayerData_Wrapper>();
	player.CreateInventory(
	    PlayerDefs::PlayerCharacter::Rigby,
	    {weapon(11, 3, "ExtendedMagazine"), weapon(0, 1, ""), weapon(3, -7, ""), weapon(50, 1, ""), weapon(6, 99, "")},
	    MaskDefs::MaskID::Rigby, static_cast<AbilityType>(77), {5, 1, 1, 1, 3, -1, 1000}, &skins);

	using Slot = WeaponDefs::WeaponSlot;
	const auto at = [&](Slot inSlot) { return player.CharacterInventory()->GetWeaponSlot(inSlot)->Weapon(); };
	EXPECT_EQ(at(Slot::Big)->SkinID(), 4);
	EXPECT_EQ(at(Slot::Big)->AmmoCount(), 40) << "refilled after the upgrade";
	EXPECT_EQ(at(Slot::Small)->SkinID(), 5);
	EXPECT_EQ(at(Slot::Small)->Level(), 0);
	EXPECT_EQ(at(Slot::Explosive)->SkinID(), 5);
	EXPECT_EQ(at(Slot::Explosive)->Level(), 20);
	EXPECT_EQ(at(Slot::None), nullptr);
	EXPECT_TRUE(player.DataLoaded());
	EXPECT_EQ(player.Ability(), AbilityType::Unknown);
	EXPECT_THAT(player.InventoryItemLevels(), ElementsAre(5, 1, 1, 1, 3, 0, 20));
}

TEST(PlayerGameData, OnlyAPlayerStatusCountsAsPlayerState)
{
	SceneObject& object = SceneObject::Create("Player");
	PlayerGameData& data = object.AddComponent<PlayerGameData>();
	data.OnPlayerActive();
	data.SetHumanState(object.AddComponent<HumanStatus>());
	EXPECT_EQ(data.PlayerState(), nullptr);
	PlayerStatus& status = object.AddComponent<PlayerStatus>();
	data.SetPlayerState(status);
	EXPECT_EQ(data.PlayerState(), &status);
}

TEST(MissionStatistic, TimeInTheMenuIsExcluded)
{
	MissionStatistic statistic;
	statistic.SetMissionStartTime(engine::Time::Real() - 60.0);
	statistic.SetTimeInMenu(20.0f);
	EXPECT_NEAR(statistic.GetTimeInMission(), 40.0f, 1.0f);
	statistic.SetTimeInMenu(90.0f);
	EXPECT_EQ(statistic.GetTimeInMission(), 0.0f);
}

TEST(MissionStatistic, SumsExcludeTheCollectedTablets)
{
	StatisticData a;
	StatisticData b;
	a.m_Other.LockersLooted = 1;
	b.m_Other.LockersLooted = 4;
	a.m_Other.TabletsCollected = 2;
	b.m_Other.TabletsCollected = 3;
	b.m_Player.TravelDistance = 2.5f;
	const StatisticData sum = a + b;
	EXPECT_EQ(sum.m_Other.LockersLooted, 5);
	EXPECT_EQ(sum.m_Other.TabletsCollected, 0);
	EXPECT_EQ(sum.m_Player.TravelDistance, 2.5f);
}

TEST(EquipSkin, AppliesTheSkinMaterial)
{
	engine::Storage::Write("data/Weapons/Skins/AK74_7.material", R"(<Material Shader="Lit" Color="#ff0000"/>)");
	engine::Storage::Write("data/templates/Rifle.xml", R"(<Object name="Rifle">
	    <EquipSkin m_RootName="AK74"><m_Renderers><Item>Body</Item></m_Renderers></EquipSkin>
	    <Object name="Body"><MeshRenderer/></Object></Object>)");
	engine::Resources::SetDataFolder(engine::Storage::Folder() + "/data");
	SceneObject& rifle = *engine::Template::Load("Rifle").Instantiate();
	const auto& renderer = *rifle.GetComponentInChildren<engine::MeshRenderer>();

	EquipSkin::SetSkinMaterial(&rifle, 7);
	const std::shared_ptr<engine::Material> skin = renderer.SharedMaterial();
	ASSERT_NE(skin, nullptr);
	EXPECT_EQ(skin->MainColor(), (engine::Color{1.0f, 0.0f, 0.0f}));

	const LogLines log;
	EquipSkin::SetSkinMaterial(&rifle, 8);
	EXPECT_EQ(renderer.SharedMaterial(), skin);
	EquipSkin::SetSkinMaterial(nullptr, 7);
	EquipSkin::SetSkinMaterial(&SceneObject::Create("Nothing"), 7);
	EquipSkin::SetSkinTexture(rifle, 9);
	EXPECT_THAT(log.Complaints(),
	            ElementsAre("material == null on path: Weapons/Skins/AK74_8", "SetSkin Failed. SceneObject is null!",
	                        "equip skin is null..-", "texture == null on path: Weapons/Skins/AK74_9"));
}
