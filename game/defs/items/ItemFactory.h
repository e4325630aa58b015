#pragma once

#include "game/defs/items/ArmorDefs.h"
#include "game/defs/items/Item.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <unordered_map>
#include <vector>

class ArmorItemDescription;
class WeaponItem;
class WeaponItemDescription;
class WeaponUpgradeDescription;

// Registry of all item descriptions. It is filled from data/Inventory at the first use; later, the backend's
// catalogues, which have the same format, replace that. If two entries have the same ID, the first one stays.
namespace ItemFactory
{

using Descriptions = std::unordered_map<std::string, std::shared_ptr<ItemDescription>>;
const Descriptions& AllItems();

// `Description` is `ItemDescription`, `WeaponItemDescription`, `WeaponUpgradeDescription` or `ArmorItemDescription`.
// Returns the new description even if its ID was registered before.
template <class Description>
std::shared_ptr<Description> LoadDescription(const DataParsing::DataNode* inNode);
template <class Description>
std::shared_ptr<Description> LoadDescription(const std::string& inGuid, const std::string& inCustomData);
// Appends each entry of the catalogue to the list. Logs an error and appends nothing if the catalogue can't be read.
template <class Description>
void LoadDescriptions(const std::string& inResource, std::vector<std::shared_ptr<ItemDescription>>& outList);
template <class Description>
void LoadDescriptionsFromJsonString(const std::string& inText, std::vector<std::shared_ptr<ItemDescription>>& outList);

void ResetData();
void ResetWeaponData();
void ResetArmorData();
void LoadWeaponsFromTxtFile();
void LoadArmorsFromTxtFile();

// Restores a saved item. Returns nullptr if its ID is unknown.
std::shared_ptr<Item> DeserializeItem(const DataParsing::DataNode& inNode);
std::shared_ptr<Item> DeserializeItem(const std::string& inItemId, const std::string& inInstanceId,
                                      const Item::CustomData& inCustomData);

namespace Weapons
{

using WeaponDescriptions = std::unordered_map<WeaponDefs::WeaponID, std::shared_ptr<WeaponItemDescription>>;
using UpgradeDescriptions = std::unordered_map<std::string, std::shared_ptr<WeaponUpgradeDescription>>;

void AddWeaponDescription(const std::shared_ptr<ItemDescription>& inDescription);
void AddWeaponUpgradeDescription(const std::shared_ptr<ItemDescription>& inDescription);
void AddWeaponPrototype(const std::string& inGuid, const std::string& inCustomData);
void AddWeaponUpgradePrototype(const std::string& inGuid, const std::string& inCustomData);

// Never returns nullptr: a weapon missing in the catalogue gets very weak default stats.
std::shared_ptr<WeaponItemDescription> GetWeaponDescription(WeaponDefs::WeaponID inWeapon);
// Returns nullptr for an unknown ID.
std::shared_ptr<WeaponUpgradeDescription> GetWeaponUpgradeDescription(const std::string& inGuid);
const WeaponDescriptions& GetWeaponItemDescriptions();
const UpgradeDescriptions& GetWeaponUpgradeDescriptions();

// `inUpgrades` is a comma-separated list of IDs.
std::shared_ptr<WeaponItem> CreateWeapon(WeaponDefs::WeaponID inWeapon, int inLevel, const std::string& inUpgrades,
                                         int inSkinID);

} // namespace Weapons

namespace Armors
{

using ArmorDescriptions = std::unordered_map<ArmorDefs::ArmorID, std::shared_ptr<ArmorItemDescription>>;

void AddArmorDescription(const std::shared_ptr<ItemDescription>& inDescription);
void AddArmorPrototype(const std::string& inGuid, const std::string& inCustomData);
// Never returns nullptr: an armour missing in the catalogue has stats of 0.
std::shared_ptr<ArmorItemDescription> GetArmorDescription(ArmorDefs::ArmorID inArmor);
const ArmorDescriptions& GetArmorDescriptions();

} // namespace Armors

} // namespace ItemFactory
