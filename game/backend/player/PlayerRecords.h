#pragma once

#include "game/backend/title/TitleRecords.h"

// What the backend keeps of a player, and what its functions answer him.

// --- What he owns ---

// A card of his.
struct InventoryItem
{
	TokenDataPtr Token; // none until the title's cards are known
	int Level = 0;
	int Spend = 0;      // cards that upgrades have cost
	int NumTokens = 0;  // cards left for upgrades
	int RealTokens = 0; // all that he ever got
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
	std::int64_t StartTime = 0; // the backend's milliseconds; -1 when no drill runs
	int Id = 0;                 // the slot; -1 when no drill runs
	// Drilled, and waiting to be opened.
	bool Slot0 = false;
	bool Slot1 = false;
	bool Slot2 = false;
	bool Slot3 = false;

	// None for a slot that does not exist.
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
	int Extra = 0; // a rank
	int SafeID = 0;

	void Members(JsonMembers& ioMembers);
};

// --- Offers ---

struct DailyOfferData
{
	std::string DealId;
	std::string Reward; // a currency, or a card
	int Amount = 0;
	bool Purchased = false;

	void Members(JsonMembers& ioMembers);
};

// The same as the shop shows it.
struct DailyOffer
{
	enum class RewardType : int
	{
		Currency = 0,
		Item = 1
	};

	DailyOffer() = default;
	explicit DailyOffer(const DailyOfferData& inData);

	// Below 0 when this one comes first: currencies, then what is cheap.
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

struct ResultPurchaseDailyCard
{
	int Spend = 0;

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

// What a character takes along: cards, by their names. A character that he does not own yet comes alone.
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
	// Whatever it looks like; none is nobody's equal.
	bool Equals(const LoadoutBuildData* inOther) const;
	std::string ToString() const;

	void Members(JsonMembers& ioMembers);
};

// What is picked in the screens of the builds.
struct SelectedLoadoutItem
{
	std::string ItemId;
	bool IsHeister = false;
};

// --- Others ---

// Of "AddFriendRequest".
struct ResultCatch
{
	int Result = 0;

	void Members(JsonMembers& ioMembers);
};

// Whether accounts move to another program.
struct TempMigrationData
{
	int Status = 0;
	std::int64_t Date = 0; // milliseconds since 1970

	void Members(JsonMembers& ioMembers);
};

struct SkinData
{
	int Id = 0;
	std::string Name;
	std::string ImagePath;

	void Members(JsonMembers& ioMembers);
};
