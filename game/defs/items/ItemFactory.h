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

// The register of everything that items can be. It fills itself from data/Inventory at its first use; the backend's
// catalogues, which are written in the same way, replace that later. Of two entries with one id the first one stays.
namespace ItemFactory
{

using Descriptions = std::unordered_map<std::string, std::shared_ptr<ItemDescription>>;
const Descriptions& AllItems();

// Description is one of ItemDescription, WeaponItemDescription, WeaponUpgradeDescription, ArmorItemDescription. The
// new description is returned in any case, also when its id was there already.
template <class Description>
std::shared_ptr<Description> LoadDescription(const DataParsing::DataNode* inNode);
template <class Description>
std::shared_ptr<Description> LoadDescription(const std::string& inGuid, const std::string& inCustomData);
// Adds every entry of the catalogue to the list. A fault is logged and adds nothing.
template <class Description>
void LoadDescriptions(const std::string& inResource, std::vector<std::shared_ptr<ItemDescription>>& outList);
template <class Description>
void LoadDescriptionsFromJsonString(const std::string& inText, std::vector<std::shared_ptr<ItemDescription>>& outList);

void ResetData();
void ResetWeaponData();
void ResetArmorData();
void LoadWeaponsFromTxtFile();
void LoadArmorsFromTxtFile();

// A saved item; none when its kind is not known.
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

// Never none: a weapon that the catalogue lacks gets the figures of a toy.
std::shared_ptr<WeaponItemDescription> GetWeaponDescription(WeaponDefs::WeaponID inWeapon);
// None for an unknown id.
std::shared_ptr<WeaponUpgradeDescription> GetWeaponUpgradeDescription(const std::string& inGuid);
const WeaponDescriptions& GetWeaponItemDescriptions();
const UpgradeDescriptions& GetWeaponUpgradeDescriptions();

// The upgrades are ids with commas between them.
std::shared_ptr<WeaponItem> CreateWeapon(WeaponDefs::WeaponID inWeapon, int inLevel, const std::string& inUpgrades,
                                         int inSkinID);

} // namespace Weapons

namespace Armors
{

using ArmorDescriptions = std::unordered_map<ArmorDefs::ArmorID, std::shared_ptr<ArmorItemDescription>>;

void AddArmorDescription(const std::shared_ptr<ItemDescription>& inDescription);
void AddArmorPrototype(const std::string& inGuid, const std::string& inCustomData);
// Never none: an armour that the catalogue lacks has no figures.
std::shared_ptr<ArmorItemDescription> GetArmorDescription(ArmorDefs::ArmorID inArmor);
const ArmorDescriptions& GetArmorDescriptions();

} // namespace Armors

} // namespace ItemFactory
