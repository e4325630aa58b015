#pragma once

#include "game/backend/services/ServerTime.h"
#include "game/backend/title/TitleRecords.h"

#include <map>

// The fields of `PfGameData`, which gives read-only access to them.
struct TitleFields
{
	using Catalog = OrderedMap<CatalogItemPtr>;
	// By level, from 1 on, and rarity.
	using Costs = std::map<int, std::map<Rarity, int>>;
	using IntRows = std::vector<std::vector<int>>;
	using FloatRows = std::vector<std::vector<float>>;

	// --- Title data ---
	OrderedMap<PreferredChar> PreferedCharConfigs;
	::BaseCharData BaseCharData;
	std::vector<int> SeasonGoldReward;
	std::vector<SafeData> SafesData;   // by safe ID
	std::vector<RankPoint> RankPoints; // by rank ID
	IntRows RankIdBotsLevel;           // by rank ID: lowest and highest level
	IntRows ACVBotsLevel;              // rows: victories from, to, lowest and highest level
	FloatRows BotsBoost;               // rows: victories from, to, the boost
	std::vector<RankStar> RankStars;
	std::vector<std::string> AdvisorKeys;
	std::vector<InfamyDailyReward> InfamyDailyRewards;
	int RankedUnlockVictories = 0;
	std::vector<std::string> InitialItems;
	TitleGameSettings GameSettings;
	int LatestPublishedNewsId = 0;
	std::string CdnLocalizationTextId;
	Costs CardsCost;
	std::map<Rarity, int> MaxCardCost; // sum of all levels
	Costs CashCosts;

	// --- Login data ---
	std::optional<SeasonRewardClass> SeasonReward;
	std::optional<::ServerTime> ServerTime;
	std::int64_t StartServerTime = 0; // backend time at the start, in milliseconds
	RandomTables RandTables;

	// --- Catalogues and stores, by item ID ---
	Catalog TokensCatalogItems;
	Catalog WeaponsCatalogItems;
	Catalog ArmorsCatalogItems;
	Catalog AbilitiesCatalogItems;
	Catalog ShopCatalogItems;
	OrderedMap<std::vector<std::string>> ShopStoreItems; // in the order of each store
	OrderedMap<StoreItem> ShopStoreInfo;
	OrderedMap<::WeaponCustomData> WeaponCustomData;
	OrderedMap<::ArmorCustomData> ArmorCustomData;
	OrderedMap<::AbilityCustomData> AbilityCustomData;
	OrderedMap<TokenDataPtr> TokensData; // the cards; filled by `Process`

	// --- News ---
	std::vector<TitleNewsItem> TitleNews;
	std::vector<std::string> AlreadyViewedNews;
};
