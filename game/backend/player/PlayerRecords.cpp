#include "game/backend/player/PlayerRecords.h"

#include "game/backend/rules/Prices.h"
#include "game/backend/title/PfGameData.h"
#include "game/core/data/JsonRecord.h"
#include "game/defs/match/GlobalStrings.h"

#include <iterator>

bool* Drilling::IsSlotFinished(int inSlot)
{
	bool* const slots[] = {&Slot0, &Slot1, &Slot2, &Slot3};
	return inSlot >= 0 && inSlot < static_cast<int>(std::size(slots)) ? slots[inSlot] : nullptr;
}

// --- Offers ---

DailyOffer::DailyOffer(const DailyOfferData& inData)
    : DealId(inData.DealId), Reward(inData.Reward), Amount(inData.Amount), Purchased(inData.Purchased)
{
	if (Reward == GlobalStrings::CashCode || Reward == GlobalStrings::GoldCode)
	{
		return;
	}
	Type = RewardType::Item;
	if (const TokenDataPtr* token = PfGameData::TokensData.Find(Reward))
	{
		Token = *token;
		Cost = Prices::DailyOffer(Token->Rarity, Amount);
	}
}

int DailyOffer::CompareTo(const DailyOffer& inOther) const
{
	if (Type != inOther.Type)
	{
		return Type == RewardType::Currency ? -1 : 1;
	}
	if (Type == RewardType::Currency)
	{
		return Amount - inOther.Amount;
	}
	if (Cost != inOther.Cost)
	{
		return Cost - inOther.Cost;
	}
	return Token != nullptr ? -Token->CompareTo(inOther.Token.get()) : 0;
}

// --- Builds ---

std::vector<std::string> LoadoutBuildData::GetAllIds() const
{
	return {Character, Secondary, Primary, Throw, Ability, Armor};
}

bool LoadoutBuildData::Equals(const LoadoutBuildData* inOther) const
{
	return inOther != nullptr && GetAllIds() == inOther->GetAllIds();
}

std::string LoadoutBuildData::ToString() const
{
	return "Build " + Character + ": Primary - " + Primary + " / Secondary - " + Secondary + " / Armor - " + Armor +
	       " / Ability - " + Ability + " / Skin Primary - " + std::to_string(PrimarySkin) + " / Skin Secondary - " +
	       std::to_string(SecondarySkin) + " / Skin Armor - " + std::to_string(ArmorSkin);
}

// --- JSON ---

void SafeSlot::Members(JsonMembers& ioMembers)
{
	ioMembers("Id", Id);
	ioMembers("Rank", Rank);
}

void Drilling::Members(JsonMembers& ioMembers)
{
	ioMembers("StartTime", StartTime);
	ioMembers("Id", Id);
	ioMembers("Slot0", Slot0);
	ioMembers("Slot1", Slot1);
	ioMembers("Slot2", Slot2);
	ioMembers("Slot3", Slot3);
}

void ShopSafePrice::Members(JsonMembers& ioMembers)
{
	ioMembers("Start", Start);
	ioMembers("Extra", Extra);
	ioMembers("SafeID", SafeID);
}

void DailyOfferData::Members(JsonMembers& ioMembers)
{
	ioMembers("DealId", DealId);
	ioMembers("Reward", Reward);
	ioMembers("Amount", Amount);
	ioMembers("Purchased", Purchased);
}

void ResultPurchaseDailyOffer::Members(JsonMembers& ioMembers)
{
	ioMembers("Error", Error);
	ioMembers("Cost", Cost);
	ioMembers("Amount", Amount);
	ioMembers("Reward", Reward);
}

void ReceivedCards::Members(JsonMembers& ioMembers)
{
	ioMembers("ItemId", ItemId);
	ioMembers("Cards", Cards);
	ioMembers("CardsToAdd", CardsToAdd);
}

void OpenedSafeData::Members(JsonMembers& ioMembers)
{
	ioMembers("NumCards", NumCards);
	ioMembers("NumCash", NumCash);
	ioMembers("NumGold", NumGold);
	ioMembers("ReceivedCards", ReceivedCards);
}

void LoadoutBuildData::Members(JsonMembers& ioMembers)
{
	ioMembers("Character", Character);
	ioMembers("Secondary", Secondary);
	ioMembers("Primary", Primary);
	ioMembers("Throw", Throw);
	ioMembers("Ability", Ability);
	ioMembers("Armor", Armor);
	ioMembers("Mask", Mask);
	ioMembers("ArmorSkin", ArmorSkin);
	ioMembers("PrimarySkin", PrimarySkin);
	ioMembers("SecondarySkin", SecondarySkin);
	ioMembers("PoseId", PoseId);
}

void ResultCatch::Members(JsonMembers& ioMembers)
{
	ioMembers("Result", Result);
}

void TempMigrationData::Members(JsonMembers& ioMembers)
{
	ioMembers("Status", Status);
	ioMembers("Date", Date);
}
