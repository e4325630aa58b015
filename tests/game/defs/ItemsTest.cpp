#include "engine/core/ComponentType.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/frame/Frame.h"
#include "game/backend/title/PlayFabItems.h"
#include "game/core/data/DataNode.h"
#include "game/defs/items/ArmorItemDescription.h"
#include "game/defs/items/CharacterInventory.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/defs/weapons/WeaponUpgradeDescription.h"
#include "tests/support/FakeBackend.h"
#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <tuple>

using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using ::testing::Pair;
using WeaponDefs::WeaponID;

namespace
{

// Fixture with an empty item registry.
class ItemsTest : public testing::Test
{
protected:
	ItemsTest() { ItemFactory::ResetData(); }

	static std::shared_ptr<WeaponItemDescription> AddWeapon(WeaponID inWeapon, const std::string& inCustomData)
	{
		ItemFactory::Weapons::AddWeaponPrototype(std::string(engine::EnumName(inWeapon)), inCustomData);
		return ItemFactory::Weapons::GetWeaponDescription(inWeapon);
	}
	static std::shared_ptr<WeaponUpgradeDescription> AddUpgrade(const std::string& inGuid,
	                                                            const std::string& inCustomData)
	{
		ItemFactory::Weapons::AddWeaponUpgradePrototype(inGuid, inCustomData);
		return ItemFactory::Weapons::GetWeaponUpgradeDescription(inGuid);
	}
	static std::shared_ptr<WeaponItem> MakeWeapon(WeaponID inWeapon, const std::string& inUpgrades = "")
	{
		return ItemFactory::Weapons::CreateWeapon(inWeapon, 1, inUpgrades, 0);
	}
};

constexpr const char* RIFLE = R"({"AmmoType": "Rifle762", "Magazine": 30, "MaxAmmo": 90, "RPM": 600, "DamageMax": 20,
                                  "DamageMin": 10, "ReloadTime": 2})";

} // namespace

TEST_F(ItemsTest, MissingCustomDataUseDefaults)
{
	struct Case
	{
		const char* CustomData;
		int Magazine;
		int Pellets;
		float DamageMin;
		float Spread;
	};
	// The defaults without any data differ from the defaults of missing fields.
	const Case cases[] = {{"{}", 1, 4, 1.0f, 3.0f},
	                      {R"({"Magazine": 12})", 12, 4, 1.0f, 3.0f},
	                      {R"({\"Magazine\": 70000, \"Pellets\": 2})", 4464, 2, 1.0f, 3.0f},
	                      {"", 1, 1, 0.0f, 1.0f},
	                      {"null", 1, 1, 0.0f, 1.0f}};
	for (const Case& expected : cases)
	{
		const auto weapon = ItemDescription::Create<WeaponItemDescription>("AK74", expected.CustomData);
		EXPECT_EQ(weapon->m_MagazineCapacity, expected.Magazine) << expected.CustomData;
		EXPECT_EQ(weapon->m_Pellets, expected.Pellets) << expected.CustomData;
		EXPECT_EQ(weapon->m_DamageMin, expected.DamageMin) << expected.CustomData;
		EXPECT_EQ(weapon->m_Spread, expected.Spread) << expected.CustomData;
	}
}

TEST_F(ItemsTest, WeaponIdComesFromItsDataOrCatalogueId)
{
	const std::tuple<const char*, const char*, WeaponID> cases[] = {
	    {"Some-Id", R"({"WeaponID": "SPAS12"})", WeaponID::SPAS12},
	    {"SPAS12", "{}", WeaponID::SPAS12},
	    {"8", "{}", WeaponID::SPAS12},
	    {"Some-Id", "{}", WeaponID::Error},
	    {"SPAS12", R"({"WeaponID": "50"})", WeaponID::SPAS12},
	    {"50", "{}", WeaponID::Error}};
	for (const auto& [guid, customData, weapon] : cases)
	{
		EXPECT_EQ(ItemDescription::Create<WeaponItemDescription>(guid, customData)->m_ID, weapon)
		    << guid << " " << customData;
	}
	const LogLines log;
	ItemFactory::Weapons::AddWeaponPrototype("Some-Id", "{}");
	EXPECT_THAT(log.Complaints(),
	            ElementsAre("Cannot parse weapon id from Some-Id", "Ignoring: Weapon id type error! Some-Id"));
}

TEST_F(ItemsTest, TextsWithoutAKeyUseTheCatalogueId)
{
	for (const char* customData : {"{}", R"({"Name": "", "Description": ""})"})
	{
		const auto item = ItemDescription::Create<ItemDescription>("Scope", customData);
		EXPECT_EQ(item->LocalizedName(), "!NoKey-Name_Scope") << customData;
		EXPECT_EQ(item->LocalizedDescription(), "!NoKey-Desc_Scope") << customData;
	}
}

TEST_F(ItemsTest, FirstOfTwoEntriesStays)
{
	const LogLines log;
	AddWeapon(WeaponID::AK74, R"({"RPM": 600})");
	AddWeapon(WeaponID::AK74, R"({"RPM": 700})");
	EXPECT_EQ(ItemFactory::Weapons::GetWeaponDescription(WeaponID::AK74)->m_RPM, 600);
	EXPECT_THAT(log.Complaints(), ElementsAre("Possibly duplicated item GUID AK74", "Duplicated weapon id AK74"));
}

TEST_F(ItemsTest, BrokenCustomDataKeepTheValuesBeforeTheError)
{
	const LogLines log;
	const auto weapon = AddWeapon(WeaponID::AK74, R"({"RPM": 600, "CustomUpgrades": [
	    {"Guid": "Scope", "ModelName": ""}, {"Guid": "Scope", "ModelName": "Other"}]})");
	EXPECT_EQ(weapon->m_RPM, 600);
	EXPECT_EQ(weapon->GetUpgradeName("Scope", "Sight"), "") << "an empty name is valid";
	EXPECT_EQ(weapon->GetUpgradeName("Stock", "Sight"), "Sight");
	EXPECT_THAT(log.Complaints(), Contains("Customdata json creation failed"));
	EXPECT_EQ(ItemDescription::Create<WeaponItemDescription>("AK74", R"({"RPM": "6)")->m_RPM, 1);
}

TEST_F(ItemsTest, MissingDescriptionsAreReplacedByDefaults)
{
	const LogLines log;
	EXPECT_EQ(ItemFactory::Weapons::GetWeaponDescription(WeaponID::Tripmine)->m_RPM, 1);
	EXPECT_THAT(log.Complaints(), IsEmpty()) << "deployables have no stats";
	EXPECT_EQ(ItemFactory::Weapons::GetWeaponDescription(WeaponID::AK74)->m_ID, WeaponID::AK74);
	EXPECT_EQ(ItemFactory::Armors::GetArmorDescription(ArmorDefs::ArmorID::FlakJacket)->m_ArmorMax, 0.0f);
	EXPECT_THAT(log.Complaints(), ElementsAre("Cannot find weapon item description for weapon id AK74",
	                                          "Cannot find armor item description for armor id FlakJacket"));
}

TEST_F(ItemsTest, CatalogueMayHaveASingleItem)
{
	std::vector<std::shared_ptr<ItemDescription>> loaded;
	ItemFactory::LoadDescriptionsFromJsonString<ArmorItemDescription>(
	    R"({"Catalog": [{"ItemId": "FlakJacket", "CustomData": "{\"Speed\": 0.9}"}]})", loaded);
	ASSERT_EQ(loaded.size(), 1u);
	const auto& armor = dynamic_cast<ArmorItemDescription&>(*loaded.front());
	EXPECT_EQ(armor.m_ID, ArmorDefs::ArmorID::FlakJacket);
	EXPECT_EQ(armor.m_Speed, 0.9f);
	EXPECT_EQ(armor.m_ArmorMax, 100.0f);
}

TEST_F(ItemsTest, FirstValueOfEachUpgradeEffectCounts)
{
	const LogLines log;
	const auto upgrade = AddUpgrade("U", R"({"WeaponSlot": "Sight", "WeaponWhiteList": {"a": "AK74", "b": "Nothing"},
	    "Upgrades": {"Damage": 1.1, "Damage": 1.2, "Speed": 3, "Magazine": "x", "Accuracy": 1.5}})");
	EXPECT_EQ(upgrade->m_Slot, WeaponUpgradeSlot::Sight);
	EXPECT_THAT(upgrade->m_UpgradeValues,
	            ElementsAre(Pair(WeaponUpgradeEffect::Damage, 1.1f), Pair(WeaponUpgradeEffect::Accuracy, 1.5f)));
	EXPECT_THAT(upgrade->m_WhiteList, ElementsAre(WeaponID::AK74));
	EXPECT_THAT(log.Complaints(), ElementsAre(HasSubstr("Error while reading weapon upgrades"),
	                                          HasSubstr("Error while reading weapon upgrades"),
	                                          "Can't parse weapon upgrade value", "Not a list for weapons!"));
}

TEST_F(ItemsTest, UpgradeEffectsAreCombined)
{
	AddWeapon(WeaponID::AK74, RIFLE);
	AddUpgrade("Barrel", R"({"WeaponSlot": "Barrel", "Upgrades": {"Damage": 1.1, "Magazine": 2.9, "Silencer": 0}})");
	AddUpgrade("Boost", R"({"WeaponSlot": "Boost", "Upgrades": {"Damage": 1.2, "Magazine": -1.5}})");
	AddUpgrade("Stock", R"({"WeaponSlot": "Stock", "Upgrades": {"RateOfFire": 1.1, "ReloadSpeed": 1.2}})");
	AddUpgrade("Nowhere", R"({"Upgrades": {"Damage": 100}})");

	const auto weapon = MakeWeapon(WeaponID::AK74, "Barrel,Nowhere,Unknown,,Boost,Stock");
	EXPECT_FLOAT_EQ(weapon->DamageMax, 26.4f);
	EXPECT_FLOAT_EQ(weapon->DamageMin, 13.2f);
	EXPECT_EQ(weapon->MagazineCapacity, 31);
	EXPECT_FLOAT_EQ(weapon->RoundsPerMinute, 792.0f);
	EXPECT_EQ(weapon->ReloadTime, 2.0f);
	EXPECT_TRUE(weapon->HasSilencer);
	EXPECT_EQ(weapon->AmmoCount(), 30) << "the ammunition stays until it is refilled";
}

TEST_F(ItemsTest, ReloadIsLimitedByMagazineAndReserve)
{
	AddWeapon(WeaponID::AK74, RIFLE);
	AddWeapon(WeaponID::Glock, RIFLE);
	AddWeapon(WeaponID::FragGrenade, R"({"AmmoType": "Explosive", "Magazine": 1, "MaxAmmo": 3})");
	struct Case
	{
		WeaponID Weapon;
		int InMagazine;
		int InReserve;
		int Count;
		int Moved; // -1: no reload event
		int MagazineAfter;
		int ReserveAfter;
	};
	const Case cases[] = {{WeaponID::AK74, 10, 50, 0, 20, 30, 30},  {WeaponID::AK74, 10, 5, 0, 5, 15, 0},
	                      {WeaponID::AK74, 10, 50, 3, 3, 13, 47},   {WeaponID::AK74, 30, 50, 0, -1, 30, 50},
	                      {WeaponID::AK74, 10, 0, 0, -1, 10, 0},    {WeaponID::Glock, 10, 50, 0, 20, 30, 50},
	                      {WeaponID::FragGrenade, 0, 3, 1, 1, 1, 2}};
	for (const Case& reload : cases)
	{
		const auto weapon = MakeWeapon(reload.Weapon);
		weapon->SetAmmoCount(reload.InMagazine);
		weapon->SetTotalAmmoCount(reload.InReserve);
		int moved = -1;
		weapon->OnWeaponReloaded.Add([&](WeaponItem&, int inMoved) { moved = inMoved; });
		weapon->ReloadWeapon(reload.Count);
		EXPECT_EQ(moved, reload.Moved);
		EXPECT_EQ(weapon->AmmoCount(), reload.MagazineAfter);
		EXPECT_EQ(weapon->TotalAmmoCount(), reload.ReserveAfter);
	}
}

TEST_F(ItemsTest, ReserveStaysWithinItsBounds)
{
	AddWeapon(WeaponID::AK74, RIFLE);
	const auto weapon = MakeWeapon(WeaponID::AK74);
	std::vector<int> told;
	weapon->OnTotalAmmoCountChanged.Add([&](int inCount) { told.push_back(inCount); });
	weapon->SetTotalAmmoCount(-5);
	weapon->FillExtraAmmo(0.25f);
	weapon->FillExtraAmmo(2.0f);
	EXPECT_THAT(told, ElementsAre(0, 22, 90));
	for (int percent = 1; percent <= 100; ++percent)
	{
		weapon->SetTotalAmmoCount(0);
		weapon->FillExtraAmmo(static_cast<float>(percent) * 0.01f);
		EXPECT_EQ(weapon->TotalAmmoCount(), 90 * percent / 100) << percent << " percent";
	}
}

TEST_F(ItemsTest, SavedWeaponIsRestored)
{
	AddWeapon(WeaponID::AK74, RIFLE);
	AddUpgrade("Scope", R"({"WeaponSlot": "Sight", "Upgrades": {"Damage": 2}})");
	WeaponStorage storage;
	const auto weapon = MakeWeapon(WeaponID::AK74, "Scope");
	weapon->SetInstanceId("copy 1");
	weapon->SetLevel(7);
	storage.StoreItem(weapon);
	storage.StoreItem(weapon);
	DataParsing::DataNode holder;
	storage.Serialize(holder);
	holder.FindNode("WeaponStorage")->AddNode("WeaponItem").AddString("GUID", "Unknown");

	WeaponStorage restored;
	restored.Deserialize(holder);
	ASSERT_EQ(restored.Items().size(), 1u) << "stored once, without the unknown weapon";
	const auto copy = restored.GetWeapon(WeaponID::AK74);
	EXPECT_EQ(copy->InstanceId(), "copy 1");
	EXPECT_EQ(copy->Level(), 7);
	EXPECT_EQ(copy->DamageMax, 40.0f);

	const auto owned = ItemFactory::DeserializeItem("AK74", "copy 2", {{"Sight", "Scope"}, {"Barrel", ""}});
	EXPECT_EQ(dynamic_cast<WeaponItem&>(*owned).DamageMax, 40.0f);
}

TEST_F(ItemsTest, EquippingAWeaponStoresTheOneInItsSlot)
{
	AddWeapon(WeaponID::AK74, RIFLE);
	AddWeapon(WeaponID::M16, R"({"Magazine": 5, "AmmoType": "None"})");
	CharacterInventory inventory;
	const auto first = MakeWeapon(WeaponID::AK74);
	const auto second = MakeWeapon(WeaponID::M16);
	inventory.AddWeapon(first, true);
	inventory.AddWeapon(second, true);
	EXPECT_EQ(inventory.GetWeaponSlot(WeaponDefs::WeaponSlot::Big)->Weapon(), second);
	EXPECT_EQ(inventory.GetWeapon(WeaponID::AK74, true), nullptr);
	EXPECT_EQ(inventory.GetWeapon(WeaponID::AK74, false), first);

	first->SetAmmoCount(0);
	second->SetAmmoCount(0);
	inventory.FillAmmo();
	EXPECT_EQ(first->AmmoCount() + second->AmmoCount(), 0) << "one is stored, and the other uses no ammunition";
	inventory.ReplaceWeapon(first);
	EXPECT_THAT(inventory.Storage().Items(), ElementsAre(second));
	inventory.FillAmmo();
	EXPECT_EQ(first->AmmoCount(), 30);

	const LogLines log;
	inventory.ReplaceWeapon(
	    std::make_shared<WeaponItem>(ItemDescription::Create<WeaponItemDescription>("CopsWin", "{}"), 1, "", 0));
	EXPECT_THAT(log.Complaints(), ElementsAre("Wrong slot for weapon CopsWin"));
}

namespace
{

CatalogItem CatalogueItem(const char* inId, const char* inClass, const char* inCustomData)
{
	CatalogItem item;
	item.ItemId = inId;
	item.ItemClass = inClass;
	item.CustomData = inCustomData;
	return item;
}

} // namespace

TEST_F(ItemsTest, BackendCatalogueReplacesOnlyItsOwnKind)
{
	const std::size_t armors =
	    (ItemFactory::LoadArmorsFromTxtFile(), ItemFactory::Armors::GetArmorDescriptions().size());
	ItemFactory::LoadWeaponsFromTxtFile();
	const LogLines log;
	PlayFabItems::AddWeaponPrototypes({CatalogueItem("AK74", "Weapon", R"({"RPM": 123})"),
	                                   CatalogueItem("Scope", "WeaponUpgrade", R"({"WeaponSlot": "Sight"})"),
	                                   CatalogueItem("M16", "weapon", "{}")});
	EXPECT_EQ(ItemFactory::Weapons::GetWeaponItemDescriptions().size(), 1u);
	EXPECT_EQ(ItemFactory::Weapons::GetWeaponDescription(WeaponID::AK74)->m_RPM, 123);
	EXPECT_EQ(ItemFactory::Weapons::GetWeaponUpgradeDescriptions().size(), 1u);
	EXPECT_EQ(ItemFactory::Armors::GetArmorDescriptions().size(), armors);
	EXPECT_EQ(ItemFactory::AllItems().size(), armors + 2);
	EXPECT_THAT(log.Complaints(), IsEmpty());

	PlayFabItems::AddWeaponPrototypes({CatalogueItem("M16", "weapon", "{}")});
	EXPECT_GT(ItemFactory::Weapons::GetWeaponItemDescriptions().size(), 20u)
	    << "the built-in catalogue is used instead";
	PlayFabItems::AddArmorPrototypes({});
	EXPECT_EQ(ItemFactory::Armors::GetArmorDescriptions().size(), armors);
	EXPECT_THAT(log.Complaints(), ElementsAre("Playfab weapons and upgrades not loaded due to error.",
	                                          "Playfab armors not loaded due to error."));
}

namespace
{

class Loader final : public engine::Component
{
};
const engine::Registration<Loader> LOADER_REGISTRATION("ItemsTestLoader");

} // namespace

TEST_F(ItemsTest, FailedCatalogueReplacesNothing)
{
	const std::map<std::string, std::string> catalogues = {
	    {"Weapons", R"({"ItemId": "AK74", "ItemClass": "Weapon", "CustomData": "{\"RPM\": 123}"})"},
	    {"WeaponUpgrades", R"({"ItemId": "Scope", "ItemClass": "WeaponUpgrade", "CustomData": "{}"})"},
	    {"Armors", R"({"ItemId": "FlakJacket", "ItemClass": "Armor", "CustomData": "{\"ArmorMax\": 7}"})"}};
	FakeBackend& backend = FakeBackend::Install();
	for (const std::string refused : {"", "Weapons", "WeaponUpgrades", "Armors"})
	{
		ItemFactory::LoadWeaponsFromTxtFile();
		ItemFactory::LoadArmorsFromTxtFile();
		backend.On("GetCatalogItems", [&](const Json& inRequest) -> std::optional<Json> {
			const std::string version = inRequest.Find("CatalogVersion")->ToText();
			return version == refused ? std::nullopt : Json::Parse("{\"Catalog\": [" + catalogues.at(version) + "]}");
		});
		engine::TaskHandle task = engine::SceneObject::Create("Loader").AddComponent<Loader>().StartTask(
		    PlayFabItems::InitializeItemPrototypes());
		for (int frame = 0; frame < 10 && task.IsRunning(); ++frame)
		{
			engine::Frame::Run(engine::Time::SERVER_FRAME);
		}
		EXPECT_FALSE(task.IsRunning());
		const bool hasNewWeapons = ItemFactory::Weapons::GetWeaponDescription(WeaponID::AK74)->m_RPM == 123;
		const bool hasNewArmors =
		    ItemFactory::Armors::GetArmorDescription(ArmorDefs::ArmorID::FlakJacket)->m_ArmorMax == 7.0f;
		EXPECT_EQ(hasNewWeapons, refused.empty() || refused == "Armors") << refused;
		EXPECT_EQ(hasNewArmors, refused != "Armors") << refused;
	}
}

TEST_F(ItemsTest, RequestsWithoutABackendFailAsynchronously)
{
	BackendService::SetCurrent(nullptr);
	std::string problem;
	BackendService::Current().GetCatalogItems({"Weapons"}, {},
	                                          [&](const BackendError& inError) { problem = inError.Message; });
	EXPECT_EQ(problem, "");
	engine::Frame::Run(engine::Time::SERVER_FRAME);
	engine::Frame::Run(engine::Time::SERVER_FRAME);
	EXPECT_EQ(problem, "There is no backend");
}
