#pragma once

#include "game/core/data/Json.h"
#include "game/core/data/OrderedMap.h"

#include <string>
#include <vector>

// Data in the results of the backend's API: items, players and news. Much of the game uses it. `BackendRecords.h` has
// the requests and results themselves, so a new one recompiles little.

class JsonMembers;

// --- Items ---

// What a buyer gets besides the item.
struct CatalogBundle
{
	OrderedMap<std::int64_t> BundledVirtualCurrencies;

	void Members(JsonMembers& ioMembers);
};

struct CatalogItem
{
	std::string ItemId;
	std::string ItemClass;
	std::string CustomData; // JSON text; may be empty
	std::string ItemImageUrl;
	CatalogBundle Bundle;

	void Members(JsonMembers& ioMembers);
};

struct StoreItem
{
	std::string ItemId;
	OrderedMap<std::int64_t> VirtualCurrencyPrices;

	void Members(JsonMembers& ioMembers);
};

struct ItemInstance
{
	std::string ItemId;
	std::string ItemInstanceId;
	std::string CatalogVersion;
	std::optional<int> RemainingUses;
	OrderedMap<std::string> CustomData; // "Level", "Spend"

	void Members(JsonMembers& ioMembers);
};

// --- Players ---

struct UserTitleInfo
{
	std::string DisplayName; // empty for an account without a name

	void Members(JsonMembers& ioMembers);
};

struct UserFacebookInfo
{
	std::string FacebookId;

	void Members(JsonMembers& ioMembers);
};

struct UserAccountInfo
{
	std::string PlayFabId;
	UserTitleInfo TitleInfo;
	std::optional<UserFacebookInfo> FacebookInfo; // of the linked account

	void Members(JsonMembers& ioMembers);
};

// The value of a key in a player's or group's data.
struct UserDataRecord
{
	std::string Value; // mostly JSON text

	void Members(JsonMembers& ioMembers);
};

struct StatisticValue
{
	std::string StatisticName;
	int Value = 0;
	int Version = 0;

	void Members(JsonMembers& ioMembers);
};

// A statistic as part of a player's profile, where its name has another key.
struct ProfileStatistic
{
	std::string Name;
	int Value = 0;
	int Version = 0;

	void Members(JsonMembers& ioMembers);
};

struct PlayerLocation
{
	std::string CountryCode; // two letters

	void Members(JsonMembers& ioMembers);
};

struct PlayerProfile
{
	std::string PlayerId;
	std::string DisplayName;
	std::string AvatarUrl; // icon index
	std::vector<PlayerLocation> Locations;
	std::vector<ProfileStatistic> Statistics;

	void Members(JsonMembers& ioMembers);
};

// --- News ---

struct TitleNewsItem
{
	std::string NewsId;
	std::string Title;
	std::string Body; // JSON text
	std::string Timestamp;

	void Members(JsonMembers& ioMembers);
};
