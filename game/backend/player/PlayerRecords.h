#pragma once

#include "game/backend/title/TitleRecords.h"

// A player's records on the backend, and the results of its cloud functions.

// --- Inventory ---

// A card that the player owns.
struct InventoryItem
{
	TokenDataPtr Token; // nullptr until the title's cards are loaded
	int Level = 0;
	int Spend = 0;      // cards used up for upgrades
	int NumTokens = 0;  // cards left for upgrades
	int RealTokens = 0; // all cards ever received
	std::string ItemInstanceId;
};

struct SafeSlot
{
	int Id = 0; // the kind of safe; -1 for an empty slot
	int Rank = 0;

	void Members(JsonMembers& ioMembers);
};

struct Drilling
{
	std::int64_t StartTime = 0; // backend milliseconds; -1 when no drill runs
	int Id = 0;                 // the slot; -1 when no drill runs
	// Drilled, and ready to be opened.
	bool Slot0 = false;
	bool Slot1 = false;
	bool Slot2 = false;
	bool Slot3 = false;

	// Returns nullptr for an invalid slot.
	bool* IsSlotFinished(int inSlot);
	const bool* IsSlotFinished(int inSlot) const { return const_cast<Drilling*>(this)->IsSlotFinished(inSlot); }
	void Stop()
	{
		Id = -1;
		StartTime = -1;
	}

	void Members(JsonMembers& ioMembers);
};

struct ReceivedRankPoints
{
	int CurrentPoints = 0;
	int CurrentRankId = 0;
	int MaxRankId = 0;

	bool operator==(const ReceivedRankPoints&) const = default;
};

// The custom data of a safe in the shop.
struct ShopSafePrice
{
	int Start = 0;
	int Extra = 0; // per rank
	int SafeID = 0;

	void Members(JsonMembers& ioMembers);
};

// --- Offers ---

struct DailyOfferData
{
	std::string DealId;
	std::string Reward; // currency code or card ID
	int Amount = 0;
	bool Purchased = false;

	void Members(JsonMembers& ioMembers);
};

// A daily offer as the shop shows it.
struct DailyOffer
{
	enum class RewardType : int
	{
		Currency = 0,
		Item = 1
	};

	DailyOffer() = default;
	explicit DailyOffer(const DailyOfferData& inData);

	// Negative if this one comes first: currencies by amount, then cards by price.
	int CompareTo(const DailyOffer& inOther) const;

	RewardType Type = RewardType::Currency;
	std::string DealId;
	std::string Reward;
	int Amount = 0;
	bool Purchased = false;
	int Cost = 0;
	TokenDataPtr Token;
};

struct ResultPurchaseDailyOffer
{
	bool Error = false;
	int Cost = 0;
	int Amount = 0;
	std::string Reward;

	void Members(JsonMembers& ioMembers);
};

// --- Opened safes ---

struct ReceivedCards
{
	std::string ItemId;
	int Cards = 0;
	int CardsToAdd = 0;

	void Members(JsonMembers& ioMembers);
};

struct OpenedSafeData
{
	int NumCards = 0;
	int NumCash = 0;
	int NumGold = 0;
	std::vector<::ReceivedCards> ReceivedCards;

	void Members(JsonMembers& ioMembers);
};

// --- Builds ---

// A character's loadout: card IDs by slot. For a character that the player does not own, only `Character` is set.
struct LoadoutBuildData
{
	std::string Character;
	std::string Secondary;
	std::string Primary;
	std::string Throw;
	std::string Ability;
	std::string Armor;
	std::string Mask;
	int ArmorSkin = 0;
	int PrimarySkin = 0;
	int SecondarySkin = 0;
	int PoseId = 0;

	// All but the mask.
	std::vector<std::string> GetAllIds() const;
	// Ignores the mask, skins and pose. False for nullptr.
	bool Equals(const LoadoutBuildData* inOther) const;
	std::string ToString() const;

	void Members(JsonMembers& ioMembers);
};

// The item selected in the loadout screens.
struct SelectedLoadoutItem
{
	std::string ItemId;
	bool IsHeister = false;
};

// --- Others ---

// Result of "AddFriendRequest".
struct ResultCatch
{
	int Result = 0;

	void Members(JsonMembers& ioMembers);
};

// Migration of accounts to another program.
struct TempMigrationData
{
	int Status = 0;
	std::int64_t Date = 0; // milliseconds since 1970

	void Members(JsonMembers& ioMembers);
};
