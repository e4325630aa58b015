/*
 * Fills the singleton tables of card and cash values from title data. Both syncs go through one
 * shared reader, which turns the objects of a JSON list into rows, appends them to the table and
 * stores there whether loading succeeded. The progression sync finishes at once and leaves its
 * table as it is.
 */
#include "unused/backend/title/PlayFabCardTitleData.h"

#include "engine/core/ComponentType.h"
#include "game/backend/title/TitleDataTask.h"
#include "game/core/data/JsonRecord.h"

namespace
{

const engine::Registration<PlayFabCatalogSync> CATALOG_SYNC("PlayFabCatalogSync");
const engine::Registration<PlayFabStatsProgressionSyncComponent>
    PROGRESSION_SYNC("PlayFabStatsProgressionSyncComponent");

// Replaces values that are not numbers by 0. A row only needs its level.
Json WithoutUnreadable(const Json& inRow)
{
	Json row = inRow;
	for (const char* rarity : {"Standart", "Rare", "Epic", "Legendary"})
	{
		// Only a value that is present but not a number is replaced. With "Rare" given as text,
		// Rare becomes 0 and the other rarities keep their numbers.
		if (const Json* value = inRow.Find(rarity); value != nullptr && !value->Number())
		{
			row.Set(rarity, 0);
		}
	}
	return row;
}

template <class Table>
engine::Task SyncLevelTable(const char* inKey)
{
	const auto read = [](const Json& inValue) {
		// A value that is not a list counts as an empty one and adds no rows.
		const auto* records = inValue.As<Json::List>();
		for (const Json& record : records != nullptr ? *records : Json::List())
		{
			if (record.As<Json::Object>() == nullptr)
			{
				continue;
			}
			// Entries that are not objects are skipped, but an object without a level ends the
			// reading, because GetLevelData finds rows by their level.
			if (record.Find("Level") == nullptr)
			{
				throw JsonError("A row without a level");
			}
			typename decltype(Table::m_Levels)::value_type row;
			JsonRecord::Read(WithoutUnreadable(record), row);
			Table::Instance().m_Levels.push_back(row);
		}
	};
	return ReadTitleDataKey(inKey, read, [](bool inIsLoaded) { Table::Instance().m_SuccessfullyLoaded = inIsLoaded; });
}

} // namespace

void BasePlayFabCardTitleDataLevel::Members(JsonMembers& ioMembers)
{
	ioMembers("Level", Level);
	ioMembers("Standart", Standart);
	ioMembers("Rare", Rare);
	ioMembers("Epic", Epic);
	ioMembers("Legendary", Legendary);
}

PlayFabCardTitleData& PlayFabCardTitleData::Instance()
{
	static PlayFabCardTitleData instance;
	return instance;
}

PlayFabCashTitleData& PlayFabCashTitleData::Instance()
{
	static PlayFabCashTitleData instance;
	return instance;
}

PlayFabStatsProgressionTitleData& PlayFabStatsProgressionTitleData::Instance()
{
	static PlayFabStatsProgressionTitleData instance;
	return instance;
}

engine::Task PlayFabCardTitleDataSync::SyncCardTitleData()
{
	return SyncLevelTable<PlayFabCardTitleData>("Cards");
}

engine::Task PlayFabCashTitleDataSync::SyncCashTitleData()
{
	return SyncLevelTable<PlayFabCashTitleData>("Cash");
}

engine::Task PlayFabStatsProgressionTitleDataSync::SyncStatsProgressionTitleData()
{
	co_return;
}
