#pragma once

#include "engine/core/Task.h"
#include "game/backend/protocol/BackendRecords.h"

#include <memory>

// Puts the backend's catalogues into the item factory, in place of what the game's own data say.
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

// What has become of one request for a catalogue.
struct CatalogRequest
{
	std::vector<ItemPrototypeInfo> Prototypes;
	bool IsFinished = false;
	bool HasFailed = false;
};

// Exact and case-sensitive.
PlayFabItemClass ParseClass(const std::string& inClass);
void SetUpItemPrototypeInfoList(const CatalogItems& inItems, std::vector<ItemPrototypeInfo>& outList);
// Passes over unknown classes.
void AddPrototypes(const std::vector<ItemPrototypeInfo>& inPrototypes);

// A catalogue that holds nothing of use is an error; the game's own data serve instead.
void AddWeaponPrototypes(const CatalogItems& inItems);
void AddArmorPrototypes(const CatalogItems& inItems);

// Both end when the backend has answered.
engine::Task GetItemPrototypes(std::string inCatalogVersion, std::shared_ptr<CatalogRequest> outRequest);
// Fetches all three catalogues. What a failed one would have replaced stays.
engine::Task InitializeItemPrototypes();
bool ItemPrototypesLoaded();

} // namespace PlayFabItems
