#include "game/backend/protocol/DataRecords.h"

#include "game/core/data/JsonRecord.h"

void CatalogBundle::Members(JsonMembers& ioMembers)
{
	ioMembers("BundledVirtualCurrencies", BundledVirtualCurrencies);
}

void CatalogItem::Members(JsonMembers& ioMembers)
{
	ioMembers("ItemId", ItemId);
	ioMembers("ItemClass", ItemClass);
	ioMembers("CustomData", CustomData);
	ioMembers("ItemImageUrl", ItemImageUrl);
	ioMembers("Bundle", Bundle);
}

void StoreItem::Members(JsonMembers& ioMembers)
{
	ioMembers("ItemId", ItemId);
	ioMembers("VirtualCurrencyPrices", VirtualCurrencyPrices);
}

void ItemInstance::Members(JsonMembers& ioMembers)
{
	ioMembers("ItemId", ItemId);
	ioMembers("ItemInstanceId", ItemInstanceId);
	ioMembers("CatalogVersion", CatalogVersion);
	ioMembers("RemainingUses", RemainingUses);
	ioMembers("CustomData", CustomData);
}

void UserTitleInfo::Members(JsonMembers& ioMembers)
{
	ioMembers("DisplayName", DisplayName);
}

void UserFacebookInfo::Members(JsonMembers& ioMembers)
{
	ioMembers("FacebookId", FacebookId);
}

void UserAccountInfo::Members(JsonMembers& ioMembers)
{
	ioMembers("PlayFabId", PlayFabId);
	ioMembers("TitleInfo", TitleInfo);
	ioMembers("FacebookInfo", FacebookInfo);
}

void UserDataRecord::Members(JsonMembers& ioMembers)
{
	ioMembers("Value", Value);
}

void StatisticValue::Members(JsonMembers& ioMembers)
{
	ioMembers("StatisticName", StatisticName);
	ioMembers("Value", Value);
	ioMembers("Version", Version);
}

void ProfileStatistic::Members(JsonMembers& ioMembers)
{
	ioMembers("Name", Name);
	ioMembers("Value", Value);
	ioMembers("Version", Version);
}

void PlayerLocation::Members(JsonMembers& ioMembers)
{
	ioMembers("CountryCode", CountryCode);
}

void PlayerProfile::Members(JsonMembers& ioMembers)
{
	ioMembers("PlayerId", PlayerId);
	ioMembers("DisplayName", DisplayName);
	ioMembers("AvatarUrl", AvatarUrl);
	ioMembers("Locations", Locations);
	ioMembers("Statistics", Statistics);
}

void TitleNewsItem::Members(JsonMembers& ioMembers)
{
	ioMembers("NewsId", NewsId);
	ioMembers("Title", Title);
	ioMembers("Body", Body);
	ioMembers("Timestamp", Timestamp);
}
