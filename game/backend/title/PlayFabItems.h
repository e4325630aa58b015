#pragma once

#include "engine/core/Task.h"
#include "game/backend/protocol/DataRecords.h"

#include <memory>

// Loads the backend's catalogues into the item factory, where they replace the game's built-in data.
namespace PlayFabItems
{

enum class PlayFabItemClass : int
{
	Unknown = 0,
	Weapon = 1,
	WeaponUpgrade = 2,
	Armor = 3
};

struct ItemPrototypeInfo
{
	std::string m_ItemID;
	std::string m_CustomData;
	PlayFabItemClass m_Class = PlayFabItemClass::Unknown;
};
using CatalogItems = std::vector<CatalogItem>;

// The state of a request for a catalogue.
struct CatalogRequest
{
	std::vector<ItemPrototypeInfo> Prototypes;
	bool IsFinished = false;
	bool HasFailed = false;
};

// Case-sensitive. Returns `Unknown` for other names.
PlayFabItemClass ParseClass(const std::string& inClass);
void SetUpItemPrototypeInfoList(const CatalogItems& inItems, std::vector<ItemPrototypeInfo>& outList);
// Skips unknown classes.
void AddPrototypes(const std::vector<ItemPrototypeInfo>& inPrototypes);

// If the catalogue contains nothing usable, these log an error and load the game's built-in data.
void AddWeaponPrototypes(const CatalogItems& inItems);
void AddArmorPrototypes(const CatalogItems& inItems);

// Ends when the backend has responded, also with an error.
engine::Task GetItemPrototypes(std::string inCatalogVersion, std::shared_ptr<CatalogRequest> outRequest);
// Loads all three catalogues. If one fails, the data that it would have replaced stays.
engine::Task InitializeItemPrototypes();
bool ItemPrototypesLoaded();

} // namespace PlayFabItems
