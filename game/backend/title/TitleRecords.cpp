/*
 * Compares cards, derives item values for a level, and binds the records to their JSON names. The
 * level methods hold no formula: each passes a stored base value, the level and the rarity to
 * LevelStats. Each Members method pairs a JSON name with a reference to a field, so a field that
 * is not listed there takes no part in the JSON.
 */
#include "game/backend/title/TitleRecords.h"

#include "game/core/data/JsonRecord.h"
#include "game/defs/items/LevelStats.h"

// --- Cards ---

bool TokenData::IsSameGroup(bool inIsHeister) const
{
	// A card of one side matches only that side: Group::Cop with inIsHeister true gives false.
	return Group == Group::Both || Group == (inIsHeister ? Group::Heister : Group::Cop);
}

int TokenData::CompareTo(const TokenData* inOther) const
{
	if (inOther == nullptr)
	{
		return 1;
	}
	if (Rarity != inOther->Rarity)
	{
		// The order of the Rarity enum decides, with the greater value first, so its enumerators
		// must stay sorted from common to rare.
		return Rarity > inOther->Rarity ? -1 : 1;
	}
	if (Group == Group::Heister && inOther->Group == Group::Cop)
	{
		return -1;
	}
	if (Group == Group::Cop && inOther->Group == Group::Heister)
	{
		return 1;
	}
	const auto idOf = [](const TokenData& inToken) {
		// Token is set only after the JSON was read, so a card without it compares with an empty
		// ID instead of dereferencing null.
		return inToken.Token != nullptr ? std::string_view(inToken.Token->ItemId) : std::string_view();
	};
	// Only the sign of this result has a meaning; unlike the returns above, it need not be -1 or
	// 1.
	return idOf(*this).compare(idOf(*inOther));
}

// --- Values by level ---

float WeaponCustomData::DamageLvl(int inLevel, Rarity inRarity) const
{
	return LevelStats::GetWeaponDmg(inLevel, DamageMax, inRarity);
}

float WeaponCustomData::DamageLvlFull(int inLevel, Rarity inRarity) const
{
	return LevelStats::GetWeaponDmgFull(inLevel, DamageMax, inRarity);
}

float ArmorCustomData::ArmourLvl(int inLevel, Rarity inRarity) const
{
	return LevelStats::GetArmour(inLevel, ArmorMax, inRarity);
}

float AbilityCustomData::DamageLvl(int inLevel, Rarity inRarity) const
{
	// The base value is a whole number in the record and is widened here, since the scaled result
	// can have a fraction.
	return LevelStats::GetAbilityStat(inLevel, static_cast<float>(Damage), LevelUpgradeMultiplier, inRarity);
}

float AbilityCustomData::AmountLvl(int inLevel, Rarity inRarity) const
{
	return LevelStats::GetAbilityStat(inLevel, static_cast<float>(Amount), LevelUpgradeMultiplier, inRarity);
}

float AbilityCustomData::DurationLvl(int inLevel, Rarity inRarity) const
{
	return LevelStats::GetAbilityStat(inLevel, static_cast<float>(Duration), LevelUpgradeMultiplier, inRarity);
}

// --- JSON ---

void TokenData::Members(JsonMembers& ioMembers)
{
	// Token and Item are left out, so reading the JSON does not set them.
	ioMembers("IconUrl", IconUrl);
	ioMembers("ItemID", ItemID);
	ioMembers("Category", Category);
	ioMembers("Rarity", Rarity);
	ioMembers("Group", Group);
	ioMembers("SubCategory", SubCategory);
	ioMembers("IsFemale", IsFemale);
	ioMembers("UpgradeSound", UpgradeSound);
	ioMembers("ItemGetSound", ItemGetSound);
	ioMembers("Primary", Primary);
	ioMembers("Secondary", Secondary);
	ioMembers("Ability", Ability);
	ioMembers("Mask", Mask);
}

void WeaponCustomData::Members(JsonMembers& ioMembers)
{
	ioMembers("DamageMax", DamageMax);
	ioMembers("Magazine", Magazine);
	ioMembers("MaxAmmo", MaxAmmo);
	ioMembers("ReloadTime", ReloadTime);
	ioMembers("Accuracy", Accuracy);
	ioMembers("Pellets", Pellets);
	ioMembers("FalloffMax", FalloffMax);
	ioMembers("RPM", RPM);
	ioMembers("HeadshotMult", HeadshotMult);
	ioMembers("Spread", Spread);
}

void WeaponCustomBasicData::Members(JsonMembers& ioMembers)
{
	// Asks for one member only, so bad values in the others cannot spoil the read.
	ioMembers("DamageMax", DamageMax);
}

void ArmorCustomData::Members(JsonMembers& ioMembers)
{
	ioMembers("ArmorMax", ArmorMax);
	ioMembers("Speed", Speed);
	ioMembers("LevelUpgradeMultiplier", LevelUpgradeMultiplier);
}

void AbilityCustomData::Members(JsonMembers& ioMembers)
{
	ioMembers("Duration", Duration);
	ioMembers("Cooldown", Cooldown);
	ioMembers("Range", Range);
	ioMembers("Damage", Damage);
	ioMembers("PowerCost", PowerCost);
	ioMembers("Amount", Amount);
	ioMembers("LevelUpgradeMultiplier", LevelUpgradeMultiplier);
}

void Cards::Members(JsonMembers& ioMembers)
{
	ioMembers("Level", Level);
	// The string is the JSON name: respelling it changes which member is looked up.
	ioMembers("Standart", Standart);
	ioMembers("Rare", Rare);
	ioMembers("Epic", Epic);
	ioMembers("Legendary", Legendary);
}

void RandomTables::Members(JsonMembers& ioMembers)
{
	ioMembers("LockedTokens", LockedTokens);
}

void SeasonRewardClass::Members(JsonMembers& ioMembers)
{
	ioMembers("SeasonReward", SeasonReward);
}

void NewsContent::Members(JsonMembers& ioMembers)
{
	ioMembers("Type", Type);
	ioMembers("Description", Description);
	ioMembers("ItemId", ItemId);
	ioMembers("Intro", Intro);
	ioMembers("Image", Image);
	// Being optional, a missing reward stays distinct from a reward of 0.
	ioMembers("Reward", Reward);
}

void LoginData::Members(JsonMembers& ioMembers)
{
	ioMembers("GetServerTimeMS", GetServerTimeMS);
	ioMembers("CheckSeason", CheckSeason);
	ioMembers("GetRandomTables", GetRandomTables);
	ioMembers("GetPlayerLoadoutsClient", GetPlayerLoadoutsClient);
	ioMembers("GetDailyOffers", GetDailyOffers);
	ioMembers("LowUserName", LowUserName);
}
