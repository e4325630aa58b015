#pragma once

#include "game/backend/protocol/DataRecords.h"
#include "game/backend/rules/TitleValues.h"
#include "game/defs/items/Rarity.h"

#include <memory>

// Records that the backend stores for the whole title: JSON texts in its title data and in the custom data of its
// catalogues.

using CatalogItemPtr = std::shared_ptr<const CatalogItem>;

// A card of the catalogue "Tokens": an item that players collect and level.
struct TokenData
{
	// Set after reading the JSON: the card's own catalogue item, the item that it stands for, and its icon.
	CatalogItemPtr Token;
	CatalogItemPtr Item;
	std::string IconUrl;

	std::string ItemID; // ID of that item, in game or catalogue
	::Category Category = ::Category::Primary;
	::Rarity Rarity = ::Rarity::Standard;
	::Group Group = ::Group::Both;
	::SubCategory SubCategory = ::SubCategory::SniperRifle;
	bool IsFemale = false;
	std::string UpgradeSound;
	std::string ItemGetSound;
	// Only for characters: the cards that they can carry.
	std::vector<std::string> Primary;
	std::vector<std::string> Secondary;
	std::string Ability;
	std::string Mask;

	// Whether that side can use it.
	bool IsSameGroup(bool inIsHeister) const;
	// Negative if this one comes first: rarer cards, then those of heisters, then by ID. nullptr sorts first.
	int CompareTo(const TokenData* inOther) const;

	void Members(JsonMembers& ioMembers);
};
using TokenDataPtr = std::shared_ptr<const TokenData>;

struct WeaponCustomData
{
	int DamageMax = 0;
	int Magazine = 0;
	int MaxAmmo = 0;
	float ReloadTime = 0.0f;
	float Accuracy = 0.0f;
	int Pellets = 0;
	int FalloffMax = 0;
	int RPM = 0;
	float HeadshotMult = 0.0f;
	float Spread = 0.0f;

	float DamageLvl(int inLevel, Rarity inRarity) const;
	float DamageLvlFull(int inLevel, Rarity inRarity) const; // rounded to a tenth

	void Members(JsonMembers& ioMembers);
};

// Fallback for weapons whose other custom data is invalid.
struct WeaponCustomBasicData
{
	int DamageMax = 0;

	void Members(JsonMembers& ioMembers);
};

struct ArmorCustomData
{
	int ArmorMax = 0;
	float Speed = 0.0f;
	float LevelUpgradeMultiplier = 0.0f;

	float ArmourLvl(int inLevel, Rarity inRarity) const;

	void Members(JsonMembers& ioMembers);
};

struct AbilityCustomData
{
	int Duration = 0;
	int Cooldown = 0;
	int Range = 0;
	int Damage = 0;
	int PowerCost = 0;
	int Amount = 0;
	float LevelUpgradeMultiplier = 0.0f;

	float DamageLvl(int inLevel, Rarity inRarity) const;
	float AmountLvl(int inLevel, Rarity inRarity) const;
	float DurationLvl(int inLevel, Rarity inRarity) const;

	void Members(JsonMembers& ioMembers);
};

struct Cards
{
	int Level = 0;
	int Standart = 0;
	int Rare = 0;
	int Epic = 0;
	int Legendary = 0;

	void Members(JsonMembers& ioMembers);
};

struct RandomTables
{
	std::vector<std::string> LockedTokens;

	void Members(JsonMembers& ioMembers);
};

struct SeasonRewardClass
{
	int SeasonReward = 0;

	void Members(JsonMembers& ioMembers);
};

// The body of a news item.
struct NewsContent
{
	std::string Type;
	std::string Description;
	std::string ItemId;
	std::string Intro;
	std::string Image;
	std::optional<int> Reward;

	void Members(JsonMembers& ioMembers);
};

// The results of several functions in one response. Each member is the unchanged result of the function of that name.
struct LoginData
{
	Json GetServerTimeMS;
	Json CheckSeason;
	Json GetRandomTables;
	Json GetPlayerLoadoutsClient;
	Json GetDailyOffers;
	std::string LowUserName;

	void Members(JsonMembers& ioMembers);
};
