#include "game/backend/title/PfGameData.h"

#include "engine/core/Log.h"
#include "game/backend/account/PfBridge.h"
#include "game/backend/services/BackendService.h"
#include "game/backend/services/LoadReport.h"
#include "game/backend/title/PfGameDataOffline.h"
#include "game/backend/title/PlayFabItems.h"
#include "game/core/data/JsonRecord.h"
#include "game/core/text/TextValues.h"
#include "game/defs/items/ItemFactory.h"
#include "game/defs/items/LevelStats.h"
#include "game/defs/match/GlobalStrings.h"

#include <algorithm>
#include <functional>

using engine::Log;

namespace
{

// Belongs to the heavy unit. Players can't collect it.
constexpr const char* HIDDEN_TOKEN = "Gravebreaker";

// An item with invalid data gets default values; the others are not affected.
template <class T>
T ReadItemData(const CatalogItem& inItem)
{
	try
	{
		return JsonRecord::Parse<T>(inItem.CustomData);
	}
	catch (const JsonError& error)
	{
		Log::Warning("Catalogue item " + inItem.ItemId + ": " + error.what());
		return {};
	}
}

WeaponCustomData ReadWeaponData(const CatalogItem& inItem)
{
	try
	{
		return JsonRecord::Parse<WeaponCustomData>(inItem.CustomData);
	}
	catch (const JsonError&)
	{
		return {.DamageMax = ReadItemData<WeaponCustomBasicData>(inItem).DamageMax};
	}
}

void LoadCatalog(const char* inVersion, const char* inLabel, PfGameData::Catalog& outCatalog,
                 std::function<void(const std::vector<CatalogItem>&)> inFollowUp = {})
{
	const LoadReport report(inLabel);
	BackendService::Current().GetCatalogItems(
	    {inVersion},
	    [report, &outCatalog, followUp = std::move(inFollowUp)](const CatalogResult& inResult) {
		    outCatalog.Clear();
		    for (const CatalogItem& item : inResult.Catalog)
		    {
			    outCatalog.Set(item.ItemId, std::make_shared<CatalogItem>(item));
		    }
		    if (followUp)
		    {
			    followUp(inResult.Catalog);
		    }
		    report.Received();
	    },
	    PfBridge::ErrorCallbackOf(report));
}

} // namespace

// --- Loading ---

void PfGameData::ClearData()
{
	s_Data.TokensData.Clear();
	for (Catalog* catalog : {&s_Data.TokensCatalogItems, &s_Data.WeaponsCatalogItems, &s_Data.ArmorsCatalogItems,
	                         &s_Data.AbilitiesCatalogItems, &s_Data.ShopCatalogItems})
	{
		catalog->Clear();
	}
	s_Data.ArmorCustomData.Clear();
	s_Data.WeaponCustomData.Clear();
	s_Data.ShopStoreInfo.Clear();
}

void PfGameData::GetTokensCatalog()
{
	LoadCatalog(GlobalStrings::Tokens, GlobalStrings::GetTokensCatalog, s_Data.TokensCatalogItems,
	            [](const std::vector<CatalogItem>&) { s_Data.TokensCatalogItems.Remove(HIDDEN_TOKEN); });
}

void PfGameData::GetWeaponsCatalog()
{
	LoadCatalog("Weapons", GlobalStrings::GetWeaponsCatalog, s_Data.WeaponsCatalogItems,
	            [](const std::vector<CatalogItem>& inItems) {
		            for (const CatalogItem& item : inItems)
		            {
			            s_Data.WeaponCustomData.Set(item.ItemId, ReadWeaponData(item));
		            }
		            PlayFabItems::AddWeaponPrototypes(inItems);
	            });
}

void PfGameData::GetArmorsCatalog()
{
	LoadCatalog("Armors", GlobalStrings::GetArmorsCatalog, s_Data.ArmorsCatalogItems,
	            [](const std::vector<CatalogItem>& inItems) {
		            for (const CatalogItem& item : inItems)
		            {
			            const auto data = ReadItemData<::ArmorCustomData>(item);
			            s_Data.ArmorCustomData.Set(item.ItemId, data);
			            LevelStats::SetArmourData(data.LevelUpgradeMultiplier);
		            }
		            PlayFabItems::AddArmorPrototypes(inItems);
	            });
}

void PfGameData::GetAbilitiesCatalog()
{
	LoadCatalog("Abilities", GlobalStrings::GetAbilitiesCatalog, s_Data.AbilitiesCatalogItems,
	            [](const std::vector<CatalogItem>& inItems) {
		            for (const CatalogItem& item : inItems)
		            {
			            const auto data = ReadItemData<::AbilityCustomData>(item);
			            s_Data.AbilityCustomData.Set(item.ItemId, data);
			            LevelStats::SetAbilityMultiplier(data.LevelUpgradeMultiplier);
		            }
	            });
}

void PfGameData::GetShopCatalog()
{
	LoadCatalog("Shop", GlobalStrings::GetShopCatalog, s_Data.ShopCatalogItems);
}

void PfGameData::GetStore(const std::string& inStoreId)
{
	const LoadReport report(GlobalStrings::GetShopCatalog);
	BackendService::Current().GetStoreItems(
	    {"Shop", inStoreId},
	    [report, inStoreId](const StoreResult& inResult) {
		    std::vector<std::string> ids;
		    for (const StoreItem& item : inResult.Store)
		    {
			    ids.push_back(item.ItemId);
			    s_Data.ShopStoreInfo.Set(item.ItemId, item);
		    }
		    s_Data.ShopStoreItems.Set(inStoreId, std::move(ids));
		    report.Received();
	    },
	    PfBridge::ErrorCallbackOf(report));
}

void PfGameData::Process()
{
	s_Data.TokensData.Clear();
	for (const std::string& locked : RandTables.LockedTokens)
	{
		s_Data.TokensCatalogItems.Remove(locked);
	}
	for (const auto& [id, item] : TokensCatalogItems)
	{
		auto token = std::make_shared<TokenData>(ReadItemData<TokenData>(*item));
		token->Token = item;
		token->IconUrl = item->ItemImageUrl;
		token->Item = GetItemByCategory(token->ItemID, token->Category);
		s_Data.TokensData.Set(id, std::move(token));
	}
	GetTitleNews();
}

// --- Looking up ---

CatalogItemPtr PfGameData::GetItemByCategory(const std::string& inItemId, Category inCategory)
{
	const Catalog* catalog = nullptr;
	switch (inCategory)
	{
	case Category::Primary:
	case Category::Secondary:
	case Category::Throw:
		catalog = &WeaponsCatalogItems;
		break;
	case Category::Armor:
		catalog = &ArmorsCatalogItems;
		break;
	case Category::Ability:
		catalog = &AbilitiesCatalogItems;
		break;
	case Category::Character:
	case Category::Mask:
		return nullptr;
	}
	const CatalogItemPtr* item = catalog != nullptr ? catalog->Find(inItemId) : nullptr;
	return item != nullptr ? *item : nullptr;
}

TokenDataPtr PfGameData::FindToken(const std::string& inId)
{
	const TokenDataPtr* token = TokensData.Find(inId);
	return token != nullptr ? *token : nullptr;
}

TokenDataPtr PfGameData::GetTokensData(const std::string& inName)
{
	if (inName.empty())
	{
		Log::Error("Invalid Name!");
		return nullptr;
	}
	const auto isMeant = [name = DataParsing::ToLower(inName)](const std::string& inOther) {
		return inOther.size() == name.size() && DataParsing::ToLower(inOther) == name;
	};
	for (const auto& [key, token] : TokensData)
	{
		if (isMeant(key) || isMeant(token->ItemID))
		{
			return token;
		}
	}
	if (!TokensData.IsEmpty())
	{
		Log::Warning("Failed to get data: " + inName);
	}
	return nullptr;
}

Rarity PfGameData::GetRarity(const std::string& inName)
{
	// Three helmets that only bots wear, and an empty slot.
	constexpr std::string_view WITHOUT_CARD[] = {"SwatVantorSecurity", "SwatVantorAET", "SwatNightBeast", "Unknown"};
	if (std::find(std::begin(WITHOUT_CARD), std::end(WITHOUT_CARD), inName) != std::end(WITHOUT_CARD))
	{
		return Rarity::Standard;
	}
	Rarity rarity = Rarity::None;
	if (const TokenDataPtr token = GetTokensData(inName))
	{
		rarity = token->Rarity;
	}
	else
	{
		// Without a backend no card is known, which is no error.
		if (!TokensData.IsEmpty())
		{
			Log::Warning("ERROR: TOKEN " + inName + " NOT FOUND");
		}
		rarity = PfGameDataOffline::GetRarity(inName);
	}
	return rarity != Rarity::None ? rarity : Rarity::Standard;
}

std::vector<TokenDataPtr> PfGameData::GetCharactersThatUseThisItem(const std::string& inId, Category inCategory)
{
	std::vector<TokenDataPtr> characters;
	if (inCategory != Category::Primary && inCategory != Category::Secondary)
	{
		return characters;
	}
	for (const auto& [key, token] : TokensData)
	{
		if (token->Category == Category::Character)
		{
			const std::vector<std::string>& weapons =
			    inCategory == Category::Primary ? token->Primary : token->Secondary;
			characters.insert(characters.end(),
			                  static_cast<std::size_t>(std::count(weapons.begin(), weapons.end(), inId)), token);
		}
	}
	return characters;
}
