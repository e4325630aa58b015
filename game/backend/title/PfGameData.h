#pragma once

#include "game/backend/services/ServerTime.h"
#include "game/backend/title/TitleRecords.h"

#include <functional>
#include <map>

// What the backend tells of the game as a whole: its tuning, catalogues, stores and news. Filled by each load; what an
// answer lacks stays as it was. As long as the backend has told nothing, the game's own tables answer.
class PfGameData
{
public:
	static constexpr int WeaponBaseLvl = 14;
	static constexpr int WeaponMaxLvl = 20;
	static constexpr float WeaponMult = 1.05f;

	using Catalog = OrderedMap<CatalogItemPtr>;
	using TitleData = OrderedMap<std::string>; // JSON texts by key
	// By level, from 1 on, and rarity.
	using Costs = std::map<int, std::map<Rarity, int>>;
	using IntRows = std::vector<std::vector<int>>;
	using FloatRows = std::vector<std::vector<float>>;

	// --- Title data ---
	static inline OrderedMap<PreferredChar> PreferedCharConfigs;
	static inline ::BaseCharData BaseCharData;
	static inline std::vector<int> SeasonGoldReward;
	static inline std::vector<SafeData> SafesData;   // by the safe's id
	static inline std::vector<RankPoint> RankPoints; // by the rank's id
	static inline IntRows RankIdBotsLevel;           // by the rank's id: the lowest and the highest level
	static inline IntRows ACVBotsLevel;              // rows: victories from, to, the lowest and the highest level
	static inline FloatRows BotsBoost;               // rows: victories from, to, the boost
	static inline std::vector<RankStar> RankStars;
	static inline std::vector<std::string> AdvisorKeys;
	static inline std::vector<InfamyDailyReward> InfamyDailyRewards;
	static inline int RankedUnlockVictories = 0;
	static inline std::vector<std::string> InitialItems;
	static inline TitleGameSettings GameSettings;
	static inline int LatestPublishedNewsId = 0;
	static inline std::string CdnLocalizationTextId;
	static inline Costs CardsCost;
	static inline std::map<Rarity, int> MaxCardCost; // of all levels together
	static inline Costs CashCosts;

	static void GetTitleData();
	// With a message once it is done, unless somebody else announces it.
	static void OnGetTitleDataSuccess(const TitleData& inData, bool inIsSendingMessage);

	// --- What a login finds out ---
	static inline std::optional<SeasonRewardClass> SeasonReward;
	static inline std::optional<::ServerTime> ServerTime;
	static inline std::int64_t StartServerTime = 0; // the backend's milliseconds at the load's start
	static inline RandomTables RandTables;

	static void GetLoginData(bool inIsFirstUse);
	static void GetRandomTables();

	// --- Catalogues and stores, by the items' ids ---
	static inline Catalog TokensCatalogItems;
	static inline Catalog WeaponsCatalogItems;
	static inline Catalog ArmorsCatalogItems;
	static inline Catalog AbilitiesCatalogItems;
	static inline Catalog ShopCatalogItems;
	static inline OrderedMap<std::vector<std::string>> ShopStoreItems; // in the order of each store
	static inline OrderedMap<StoreItem> ShopStoreInfo;
	static inline OrderedMap<::WeaponCustomData> WeaponCustomData;
	static inline OrderedMap<::ArmorCustomData> ArmorCustomData;
	static inline OrderedMap<::AbilityCustomData> AbilityCustomData;
	static inline OrderedMap<TokenDataPtr> TokensData; // the cards, once `Process` has made them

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
	static inline std::vector<TitleNewsItem> TitleNews;
	static inline std::vector<std::string> AlreadyViewedNews;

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
