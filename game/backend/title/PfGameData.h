#pragma once

#include "game/backend/title/TitleFields.h"
#include "game/defs/items/LevelStats.h"

#include <functional>

// What the backend tells of the game as a whole: its tuning, catalogues, stores and news. Filled by each load; what an
// answer lacks stays as it was. As long as the backend has told nothing, the game's own tables answer.
class PfGameData
{
	friend struct WritableAccount;
	static inline TitleFields s_Data;

public:
	static constexpr int WeaponBaseLvl = 14; // changes nothing: `BaseCharData` does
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

	static void GetTitleData();
	// With a message once it is done, unless somebody else announces it.
	static void OnGetTitleDataSuccess(const TitleData& inData, bool inIsSendingMessage);

	// --- What a login finds out ---
	static constexpr const auto& SeasonReward = s_Data.SeasonReward;
	static constexpr const auto& ServerTime = s_Data.ServerTime;
	static constexpr const auto& StartServerTime = s_Data.StartServerTime;
	static constexpr const auto& RandTables = s_Data.RandTables;

	static void GetLoginData(bool inIsFirstUse);
	static void GetRandomTables();

	// --- Catalogues and stores, by the items' ids ---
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
	// After all answers of a load.
	static void Process();

	// None for characters and masks, which have no catalogue.
	static CatalogItemPtr GetItemByCategory(const std::string& inItemId, Category inCategory);
	// By the card's name or the item's, in capitals or not.
	static TokenDataPtr GetTokensData(const std::string& inName);
	// By its exact name; none, and no complaint, when there is no such card.
	static TokenDataPtr FindToken(const std::string& inId);
	// Of a character or item by its id's name; `Standard` for what is nowhere listed.
	static Rarity GetRarity(const std::string& inName);
	// The characters that can carry that weapon.
	static std::vector<TokenDataPtr> GetCharactersThatUseThisItem(const std::string& inId, Category inCategory);

	// --- Bots ---
	// How far they may have levelled their items, by their players' rank in regular matches, else by what those have
	// won.
	static int GetLevelLow(int inReferenceLevel);
	static int GetLevelHigh(int inReferenceLevel);
	// What the weaker side's bots get on top, by the other side's victories.
	static float GetBoostMultiplier(int inAccumulatedVictories);

	// --- News ---
	static constexpr const auto& TitleNews = s_Data.TitleNews;
	static constexpr const auto& AlreadyViewedNews = s_Data.AlreadyViewedNews;

	// From the preferences as long as there is nothing newer.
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
