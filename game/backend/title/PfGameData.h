#pragma once

#include "game/backend/title/TitleFields.h"
#include "game/defs/items/LevelStats.h"

#include <functional>
#include <optional>

// Game-wide data from the backend: balancing, catalogues, stores and news. Updated by each load; what a response lacks
// stays as it was. Until the first load, the game's built-in tables are used.
class PfGameData
{
	friend struct WritableAccount;
	static inline TitleFields s_Data;

public:
	static constexpr int WeaponBaseLvl = 14; // unused; see `BaseCharData`
	static constexpr int WeaponMaxLvl = LevelStats::MAX_LVL;
	static constexpr float WeaponMult = LevelStats::WEAPON_MULT;

	using Catalog = TitleFields::Catalog;
	using Costs = TitleFields::Costs;
	using TitleData = OrderedMap<std::string>; // JSON texts by key

	// --- Title data ---
	static constexpr const auto& PreferedCharConfigs = s_Data.PreferedCharConfigs;
	static constexpr const auto& BaseCharData = s_Data.BaseCharData;
	static constexpr const auto& SeasonGoldReward = s_Data.SeasonGoldReward;
	static constexpr const auto& SafesData = s_Data.SafesData;
	static constexpr const auto& RankPoints = s_Data.RankPoints;
	static constexpr const auto& RankIdBotsLevel = s_Data.RankIdBotsLevel;
	static constexpr const auto& ACVBotsLevel = s_Data.ACVBotsLevel;
	static constexpr const auto& BotsBoost = s_Data.BotsBoost;
	static constexpr const auto& RankStars = s_Data.RankStars;
	static constexpr const auto& AdvisorKeys = s_Data.AdvisorKeys;
	static constexpr const auto& InfamyDailyRewards = s_Data.InfamyDailyRewards;
	static constexpr const auto& RankedUnlockVictories = s_Data.RankedUnlockVictories;
	static constexpr const auto& InitialItems = s_Data.InitialItems;
	static constexpr const auto& GameSettings = s_Data.GameSettings;
	static constexpr const auto& LatestPublishedNewsId = s_Data.LatestPublishedNewsId;
	static constexpr const auto& CdnLocalizationTextId = s_Data.CdnLocalizationTextId;
	static constexpr const auto& CardsCost = s_Data.CardsCost;
	static constexpr const auto& MaxCardCost = s_Data.MaxCardCost;
	static constexpr const auto& CashCosts = s_Data.CashCosts;
	// Looks up a level's price in `CardsCost` or `CashCosts`. Returns std::nullopt above the highest level.
	static std::optional<int> CostOfLevel(const Costs& inCosts, int inLevel, Rarity inRarity);

	static void GetTitleData();
	// inIsSendingMessage: also raise the load's message. Unset if the caller does that.
	static void OnGetTitleDataSuccess(const TitleData& inData, bool inIsSendingMessage);

	// --- Login data ---
	static constexpr const auto& SeasonReward = s_Data.SeasonReward;
	static constexpr const auto& ServerTime = s_Data.ServerTime;
	static constexpr const auto& StartServerTime = s_Data.StartServerTime;
	static constexpr const auto& RandTables = s_Data.RandTables;

	static void GetLoginData(bool inIsFirstUse);
	static void GetRandomTables();

	// --- Catalogues and stores, by item ID ---
	static constexpr const auto& TokensCatalogItems = s_Data.TokensCatalogItems;
	static constexpr const auto& WeaponsCatalogItems = s_Data.WeaponsCatalogItems;
	static constexpr const auto& ArmorsCatalogItems = s_Data.ArmorsCatalogItems;
	static constexpr const auto& AbilitiesCatalogItems = s_Data.AbilitiesCatalogItems;
	static constexpr const auto& ShopCatalogItems = s_Data.ShopCatalogItems;
	static constexpr const auto& ShopStoreItems = s_Data.ShopStoreItems;
	static constexpr const auto& ShopStoreInfo = s_Data.ShopStoreInfo;
	static constexpr const auto& WeaponCustomData = s_Data.WeaponCustomData;
	static constexpr const auto& ArmorCustomData = s_Data.ArmorCustomData;
	static constexpr const auto& AbilityCustomData = s_Data.AbilityCustomData;
	static constexpr const auto& TokensData = s_Data.TokensData;

	static void ClearData();
	static void GetTokensCatalog();
	static void GetWeaponsCatalog();
	static void GetArmorsCatalog();
	static void GetAbilitiesCatalog();
	static void GetShopCatalog();
	static void GetStore(const std::string& inStoreId);
	// Call it after all responses of a load.
	static void Process();

	// Returns nullptr for characters and masks, which have no catalogue.
	static CatalogItemPtr GetItemByCategory(const std::string& inItemId, Category inCategory);
	// Finds a card by its ID or its item's. Ignores case. Returns nullptr if not found.
	static TokenDataPtr GetTokensData(const std::string& inName);
	// Finds a card by its exact ID. Returns nullptr if not found.
	static TokenDataPtr FindToken(const std::string& inId);
	// The rarity of a character or item, by the name of its ID. `Standard` if unknown.
	static Rarity GetRarity(const std::string& inName);
	// The characters that can carry that weapon.
	static std::vector<TokenDataPtr> GetCharactersThatUseThisItem(const std::string& inId, Category inCategory);

	// --- Bots ---
	// The lowest and highest level of bots' items. inReferenceLevel is the players' rank in regular matches, otherwise
	// their number of victories.
	static int GetLevelLow(int inReferenceLevel);
	static int GetLevelHigh(int inReferenceLevel);
	// Bonus for the bots of the weaker side, by the other side's victories.
	static float GetBoostMultiplier(int inAccumulatedVictories);

	// --- News ---
	static constexpr const auto& TitleNews = s_Data.TitleNews;
	static constexpr const auto& AlreadyViewedNews = s_Data.AlreadyViewedNews;

	// Uses the copy in the preferences if it is up to date.
	static void GetTitleNews();
	static void CheckViewedNews();
	static void SetNewsAsViewed(const std::string& inNewsId);

private:
	static void SetPreferredChar(const std::vector<PreferredChar>& inChars);
	static void SetBaseCharData(const std::vector<::BaseCharData>& inData);
	static void SetCashRarity(const TitleData& inData, const CashRarity& inRarity);
	static void SetCardCosts(const CashRarity& inRarity, const std::vector<int>& inCosts);
	static void SetCashCosts(const CashRarity& inRarity, const std::vector<int>& inCosts);
	static void GetServerTitleNews();
};
