/*
 * Loads item descriptions from the catalogue and creates items from them. One shared register,
 * loaded on first access, holds each description by GUID and, for weapons, upgrades and armour,
 * again in a map of its kind. Loading a description fills only the GUID map; the Add methods fill
 * the others, so a full registration takes both steps. Saved or received items are resolved
 * through the GUID map, while game code asks for stats by weapon or armour ID.
 */
#include "game/defs/items/ItemFactory.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/TypeNames.h"
#include "game/core/data/DataNodeJson.h"
#include "game/defs/items/ArmorItemDescription.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/defs/weapons/WeaponItemDescription.h"
#include "game/defs/weapons/WeaponUpgradeDescription.h"

using DataParsing::DataNode;
using DataParsing::DataNodeJson;

namespace ItemFactory
{

namespace
{

constexpr const char* WEAPONS_RESOURCE = "Inventory/Weapons";
constexpr const char* UPGRADES_RESOURCE = "Inventory/WeaponUpgrades";
constexpr const char* ARMORS_RESOURCE = "Inventory/Armors";

// The maps share ownership of the same description objects. Whatever removes a description has to
// clear it from All and from its own map, since both refuse a key that they already hold.
struct Register
{
	Descriptions All;
	Weapons::WeaponDescriptions Weapons;
	Weapons::UpgradeDescriptions Upgrades;
	Armors::ArmorDescriptions Armors;
};

// Loads the whole resource first, which enters the descriptions in All, and then hands each one to
// inAdd for the map of its kind.
template <class Description>
void LoadEach(const char* inResource, void (*inAdd)(const std::shared_ptr<ItemDescription>&))
{
	std::vector<std::shared_ptr<ItemDescription>> loaded;
	LoadDescriptions<Description>(inResource, loaded);
	for (const std::shared_ptr<ItemDescription>& description : loaded)
	{
		inAdd(description);
	}
}

void LoadWeapons()
{
	LoadEach<WeaponItemDescription>(WEAPONS_RESOURCE, &Weapons::AddWeaponDescription);
	LoadEach<WeaponUpgradeDescription>(UPGRADES_RESOURCE, &Weapons::AddWeaponUpgradeDescription);
}

void LoadArmors()
{
	LoadEach<ArmorItemDescription>(ARMORS_RESOURCE, &Armors::AddArmorDescription);
}

// The only access to the register. The first call loads the weapons, upgrades and armour,
// whichever function makes it.
Register& Items()
{
	static Register items;
	static bool isInitialized = false;
	if (!isInitialized)
	{
		// Set before loading, because Remember and the Add methods come back here. Otherwise they
		// would start loading again without end.
		isInitialized = true; // loading calls this function again
		LoadWeapons();
		LoadArmors();
	}
	return items;
}

template <class Description>
std::shared_ptr<Description> Remember(std::shared_ptr<Description> inDescription)
{
	const std::string& guid = inDescription->Guid();
	// An empty GUID is never entered. For a duplicate, emplace keeps the first description, yet
	// the new one is still returned to the caller.
	if (guid.empty() || !Items().All.emplace(guid, inDescription).second)
	{
		engine::Log::Error("Possibly duplicated item GUID " + guid);
	}
	return inDescription;
}

// Removes all descriptions of this type. Otherwise they would keep out their replacements.
template <class Description>
void Forget()
{
	// The map holds base pointers, so the cast tests each object's real type. Items that were
	// already created keep their description alive through their own pointer.
	std::erase_if(Items().All, [](const auto& inEntry) {
		return dynamic_cast<const Description*>(inEntry.second.get()) != nullptr;
	});
}

template <class Description>
void LoadCatalogue(const std::optional<DataNode>& inDocument, std::vector<std::shared_ptr<ItemDescription>>& outList)
{
	// A document that failed to parse and one without a Catalog node end in the same error, with
	// outList untouched.
	const DataNode* catalogue = inDocument ? inDocument->FindNode("Catalog") : nullptr;
	if (catalogue == nullptr)
	{
		engine::Log::Error("Item description load FAILED");
		return;
	}
	for (const DataNode& entry : *catalogue)
	{
		// Appends to what outList already holds. The list also gets descriptions that Remember
		// refused as duplicates.
		outList.push_back(LoadDescription<Description>(&entry));
	}
}

// Returns nullptr and logs a warning if it is a description of another type.
template <class Description>
std::shared_ptr<Description> CastTo(const std::shared_ptr<ItemDescription>& inDescription, const char* inKind)
{
	if (inDescription == nullptr)
	{
		engine::Log::Warning("Attemtpt to add null item!");
		return nullptr;
	}
	std::shared_ptr<Description> cast = std::dynamic_pointer_cast<Description>(inDescription);
	if (cast == nullptr)
	{
		// typeid needs the object itself, not the pointer, to name the real type.
		const ItemDescription& other = *inDescription;
		engine::Log::Warning("Attempt to add different item to " + std::string(inKind) + " " +
		                     engine::FullTypeName(typeid(other)));
	}
	return cast;
}

// Creates an item of the type that its description demands, and lets `inFill` read its data. Returns nullptr for an
// unknown ID.
template <class Fill>
std::shared_ptr<Item> MakeItem(const std::string& inGuid, Fill inFill)
{
	const auto found = Items().All.find(inGuid);
	if (found == Items().All.end())
	{
		engine::Log::Error("Cannot deserialize item, unknown guid type " + inGuid);
		return nullptr;
	}
	const std::shared_ptr<ItemDescription>& description = found->second;
	std::shared_ptr<Item> item;
	// The description's type decides the item's type. Level 1, skin ID 0 and the empty instance ID
	// are starting values; inFill runs afterwards and can overwrite them.
	if (auto weapon = std::dynamic_pointer_cast<WeaponItemDescription>(description))
	{
		item = std::make_shared<WeaponItem>(std::move(weapon), 1, "", 0);
	}
	else
	{
		const ItemDescription& other = *description;
		// Upgrades and armour land here too: they are logged but still become a plain Item.
		if (typeid(other) != typeid(ItemDescription))
		{
			engine::Log::Warning("Unhandled item deserialization type " + engine::FullTypeName(typeid(other)));
		}
		item = std::make_shared<Item>(description, "");
	}
	// Calls the virtual Deserialize through the base reference, so a WeaponItem can read its own
	// data.
	inFill(*item);
	return item;
}

} // namespace

const Descriptions& AllItems()
{
	return Items().All;
}

template <class Description>
std::shared_ptr<Description> LoadDescription(const DataNode* inNode)
{
	return Remember(ItemDescription::Create<Description>(inNode));
}

template <class Description>
std::shared_ptr<Description> LoadDescription(const std::string& inGuid, const std::string& inCustomData)
{
	return Remember(ItemDescription::Create<Description>(inGuid, inCustomData));
}

template <class Description>
void LoadDescriptions(const std::string& inResource, std::vector<std::shared_ptr<ItemDescription>>& outList)
{
	// The descriptions enter All and outList only. To find them by weapon or armour ID, pass them
	// on to the matching Add method.
	LoadCatalogue<Description>(DataNodeJson::FromJsonResource(inResource, DataNodeJson::OuterNode::Keep), outList);
}

template <class Description>
void LoadDescriptionsFromJsonString(const std::string& inText, std::vector<std::shared_ptr<ItemDescription>>& outList)
{
	std::optional<DataNode> document;
	try
	{
		document = DataNodeJson::FromJson(inText, DataNodeJson::OuterNode::Keep);
	}
	catch (const std::exception& error)
	{
		// The document stays empty after an exception, so LoadCatalogue reports the failure and
		// adds nothing.
		engine::Log::Error(error.what());
	}
	LoadCatalogue<Description>(document, outList);
}

// The template bodies exist only in this source file, so other files can link just the types
// instantiated here. A new description type that they load needs its own line below.
#define INSTANTIATE(Description)                                                                                       \
	template std::shared_ptr<Description> LoadDescription(const DataNode*);                                            \
	template std::shared_ptr<Description> LoadDescription(const std::string&, const std::string&);                     \
	template void LoadDescriptions<Description>(const std::string&, std::vector<std::shared_ptr<ItemDescription>>&);   \
	template void LoadDescriptionsFromJsonString<Description>(const std::string&,                                      \
	                                                          std::vector<std::shared_ptr<ItemDescription>>&);
INSTANTIATE(ItemDescription)
INSTANTIATE(WeaponItemDescription)
INSTANTIATE(WeaponUpgradeDescription)
INSTANTIATE(ArmorItemDescription)
#undef INSTANTIATE

void ResetData()
{
	// The flag in Items() stays set, so the register remains empty afterwards until something is
	// loaded or added explicitly. If this is the first access, the resources are loaded and then
	// dropped.
	Items() = {};
}

void ResetWeaponData()
{
	// Both kinds are cleared together because LoadWeapons loads both again. Armour and plain items
	// stay.
	Forget<WeaponItemDescription>();
	Forget<WeaponUpgradeDescription>();
	Items().Weapons.clear();
	Items().Upgrades.clear();
}

void ResetArmorData()
{
	Forget<ArmorItemDescription>();
	Items().Armors.clear();
}

void LoadWeaponsFromTxtFile()
{
	// Without the reset, the old descriptions would win over the reloaded ones, as emplace doesn't
	// overwrite.
	ResetWeaponData();
	LoadWeapons();
}

void LoadArmorsFromTxtFile()
{
	ResetArmorData();
	LoadArmors();
}

std::shared_ptr<Item> DeserializeItem(const DataNode& inNode)
{
	const std::string guid = inNode.FindValue("GUID").value_or("");
	if (guid.empty())
	{
		engine::Log::Error("Cannot deserialize item, can't find guid type");
		return nullptr;
	}
	// The GUID only selects the description. The same node is then read again by the item for its
	// own fields.
	return MakeItem(guid, [&](Item& outItem) { outItem.Deserialize(inNode); });
}

std::shared_ptr<Item> DeserializeItem(const std::string& inItemId, const std::string& inInstanceId,
                                      const Item::CustomData& inCustomData)
{
	return MakeItem(inItemId, [&](Item& outItem) { outItem.Deserialize(inInstanceId, inCustomData); });
}

void Weapons::AddWeaponDescription(const std::shared_ptr<ItemDescription>& inDescription)
{
	const auto weapon = CastTo<WeaponItemDescription>(inDescription, "weapons");
	if (weapon == nullptr)
	{
		return;
	}
	// Error marks an ID that couldn't be read. Such a description stays out of this map, but this
	// doesn't remove it from All.
	if (weapon->m_ID == WeaponDefs::WeaponID::Error)
	{
		engine::Log::Warning("Ignoring: Weapon id type error! " + weapon->Guid());
	}
	else if (!Items().Weapons.emplace(weapon->m_ID, weapon).second)
	{
		engine::Log::Error("Duplicated weapon id " + std::string(engine::EnumName(weapon->m_ID)));
	}
}

void Weapons::AddWeaponUpgradeDescription(const std::shared_ptr<ItemDescription>& inDescription)
{
	const auto upgrade = CastTo<WeaponUpgradeDescription>(inDescription, "weapo upgrades");
	// Upgrades have no enumerator and are keyed by GUID, so an empty one is refused like a
	// duplicate.
	if (upgrade != nullptr && (upgrade->Guid().empty() || !Items().Upgrades.emplace(upgrade->Guid(), upgrade).second))
	{
		engine::Log::Error("Duplicated weapon upgarade id " + upgrade->Guid());
	}
}

void Weapons::AddWeaponPrototype(const std::string& inGuid, const std::string& inCustomData)
{
	// Does both steps of a registration: LoadDescription enters it in All, AddWeaponDescription in
	// the map by weapon ID.
	AddWeaponDescription(LoadDescription<WeaponItemDescription>(inGuid, inCustomData));
}

void Weapons::AddWeaponUpgradePrototype(const std::string& inGuid, const std::string& inCustomData)
{
	AddWeaponUpgradeDescription(LoadDescription<WeaponUpgradeDescription>(inGuid, inCustomData));
}

std::shared_ptr<WeaponItemDescription> Weapons::GetWeaponDescription(WeaponDefs::WeaponID inWeapon)
{
	const auto found = Items().Weapons.find(inWeapon);
	if (found != Items().Weapons.end())
	{
		return found->second;
	}
	const WeaponDefs::WeaponTypeCategory type = WeaponDefs::GetWeaponTypeCategory(inWeapon);
	// Hand animations and abilities may lack a catalogue entry, so no error is logged for them.
	if (type != WeaponDefs::WeaponTypeCategory::HandAnimation && type != WeaponDefs::WeaponTypeCategory::Ability)
	{
		engine::Log::Error("Cannot find weapon item description for weapon id " +
		                   std::string(engine::EnumName(inWeapon)));
	}
	// Never null, so callers can use the result directly. It carries just the ID and isn't
	// registered, so each such call creates a new object.
	return std::make_shared<WeaponItemDescription>(inWeapon);
}

std::shared_ptr<WeaponUpgradeDescription> Weapons::GetWeaponUpgradeDescription(const std::string& inGuid)
{
	const auto found = Items().Upgrades.find(inGuid);
	if (found == Items().Upgrades.end())
	{
		engine::Log::Error("Cannot find weapon upgrade description for weapon upgrade id " + inGuid);
		return nullptr;
	}
	return found->second;
}

const Weapons::WeaponDescriptions& Weapons::GetWeaponItemDescriptions()
{
	return Items().Weapons;
}

const Weapons::UpgradeDescriptions& Weapons::GetWeaponUpgradeDescriptions()
{
	return Items().Upgrades;
}

std::shared_ptr<WeaponItem> Weapons::CreateWeapon(WeaponDefs::WeaponID inWeapon, int inLevel,
                                                  const std::string& inUpgrades, int inSkinID)
{
	// Created locally, hence the empty instance ID. A weapon without a catalogue entry gets the
	// substitute description.
	auto weapon = std::make_shared<WeaponItem>(GetWeaponDescription(inWeapon), inLevel, "", inSkinID);
	weapon->SetUpgrades(inUpgrades);
	return weapon;
}

void Armors::AddArmorDescription(const std::shared_ptr<ItemDescription>& inDescription)
{
	const auto armor = CastTo<ArmorItemDescription>(inDescription, "armor");
	if (armor == nullptr)
	{
		return;
	}
	if (armor->m_ID == ArmorDefs::ArmorID::Error)
	{
		engine::Log::Warning("Ignoring: Armor id type error! " + armor->Guid());
	}
	else if (!Items().Armors.emplace(armor->m_ID, armor).second)
	{
		engine::Log::Error("Duplicated armor id " + std::string(engine::EnumName(armor->m_ID)));
	}
}

void Armors::AddArmorPrototype(const std::string& inGuid, const std::string& inCustomData)
{
	AddArmorDescription(LoadDescription<ArmorItemDescription>(inGuid, inCustomData));
}

std::shared_ptr<ArmorItemDescription> Armors::GetArmorDescription(ArmorDefs::ArmorID inArmor)
{
	const auto found = Items().Armors.find(inArmor);
	if (found != Items().Armors.end())
	{
		return found->second;
	}
	engine::Log::Error("Cannot find armor item description for armor id " + std::string(engine::EnumName(inArmor)));
	// A substitute with the ID alone: its speed, armour and multiplier stay 0, not the defaults
	// used when custom data are read.
	return std::make_shared<ArmorItemDescription>(inArmor);
}

const Armors::ArmorDescriptions& Armors::GetArmorDescriptions()
{
	return Items().Armors;
}

} // namespace ItemFactory
