#include "game/backend/title/PlayFabItems.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/backend/services/BackendService.h"
#include "game/defs/items/ItemFactory.h"

namespace PlayFabItems
{

namespace
{

constexpr const char* WEAPONS_FAILED = "Playfab weapons and upgrades not loaded due to error.";
constexpr const char* ARMORS_FAILED = "Playfab armors not loaded due to error.";

bool g_ItemPrototypesLoaded = false;

} // namespace

PlayFabItemClass ParseClass(const std::string& inClass)
{
	return engine::EnumFromName<PlayFabItemClass>(inClass).value_or(PlayFabItemClass::Unknown);
}

void SetUpItemPrototypeInfoList(const CatalogItems& inItems, std::vector<ItemPrototypeInfo>& outList)
{
	for (const CatalogItem& item : inItems)
	{
		outList.push_back({item.ItemId, item.CustomData, ParseClass(item.ItemClass)});
	}
}

void AddPrototypes(const std::vector<ItemPrototypeInfo>& inPrototypes)
{
	for (const ItemPrototypeInfo& prototype : inPrototypes)
	{
		switch (prototype.m_Class)
		{
		case PlayFabItemClass::Weapon:
			ItemFactory::Weapons::AddWeaponPrototype(prototype.m_ItemID, prototype.m_CustomData);
			break;
		case PlayFabItemClass::WeaponUpgrade:
			ItemFactory::Weapons::AddWeaponUpgradePrototype(prototype.m_ItemID, prototype.m_CustomData);
			break;
		case PlayFabItemClass::Armor:
			ItemFactory::Armors::AddArmorPrototype(prototype.m_ItemID, prototype.m_CustomData);
			break;
		case PlayFabItemClass::Unknown:
			break;
		}
	}
}

void AddWeaponPrototypes(const CatalogItems& inItems)
{
	std::vector<ItemPrototypeInfo> prototypes;
	SetUpItemPrototypeInfoList(inItems, prototypes);
	ItemFactory::ResetWeaponData();
	AddPrototypes(prototypes);
	if (ItemFactory::Weapons::GetWeaponItemDescriptions().empty())
	{
		ItemFactory::LoadWeaponsFromTxtFile();
		engine::Log::Error(WEAPONS_FAILED);
	}
}

void AddArmorPrototypes(const CatalogItems& inItems)
{
	std::vector<ItemPrototypeInfo> prototypes;
	SetUpItemPrototypeInfoList(inItems, prototypes);
	ItemFactory::ResetArmorData();
	AddPrototypes(prototypes);
	if (ItemFactory::Armors::GetArmorDescriptions().empty())
	{
		ItemFactory::LoadArmorsFromTxtFile();
		engine::Log::Error(ARMORS_FAILED);
	}
}

engine::Task GetItemPrototypes(std::string inCatalogVersion, std::shared_ptr<CatalogRequest> outRequest)
{
	BackendService::Current().GetCatalogItems(
	    {inCatalogVersion},
	    [outRequest](const CatalogResult& inResult) {
		    SetUpItemPrototypeInfoList(inResult.Catalog, outRequest->Prototypes);
		    outRequest->IsFinished = true;
	    },
	    [outRequest](const BackendError& inError) {
		    engine::Log::Error("Playfab failure: " + inError.Message);
		    outRequest->HasFailed = true;
		    outRequest->IsFinished = true;
	    });
	while (!outRequest->IsFinished)
	{
		co_await engine::NextFrame();
	}
}

engine::Task InitializeItemPrototypes()
{
	const auto weapons = std::make_shared<CatalogRequest>();
	co_await GetItemPrototypes("Weapons", weapons);
	const auto upgrades = std::make_shared<CatalogRequest>();
	co_await GetItemPrototypes("WeaponUpgrades", upgrades);
	if (weapons->Prototypes.empty())
	{
		engine::Log::Warning("No weapons found on playfab!");
	}
	if (weapons->Prototypes.empty() || upgrades->HasFailed)
	{
		engine::Log::Error(WEAPONS_FAILED);
	}
	else
	{
		ItemFactory::ResetWeaponData();
		AddPrototypes(weapons->Prototypes);
		AddPrototypes(upgrades->Prototypes);
	}

	const auto armors = std::make_shared<CatalogRequest>();
	co_await GetItemPrototypes("Armors", armors);
	if (armors->HasFailed)
	{
		engine::Log::Error(ARMORS_FAILED);
	}
	else if (!armors->Prototypes.empty())
	{
		ItemFactory::ResetArmorData();
		AddPrototypes(armors->Prototypes);
	}
	g_ItemPrototypesLoaded = true;
}

bool ItemPrototypesLoaded()
{
	return g_ItemPrototypesLoaded;
}

} // namespace PlayFabItems
