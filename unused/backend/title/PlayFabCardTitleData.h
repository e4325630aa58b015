#pragma once

#include "engine/core/Component.h"
#include "game/net/schema/EventListeners.h"

#include <vector>

class JsonMembers;

// Values for each level of an item, by rarity. The costs of upgrades are in `PfGameData`.
struct BasePlayFabCardTitleDataLevel
{
	int Level = 0;
	int Standart = 0;
	int Rare = 0;
	int Epic = 0;
	int Legendary = 0;

	void Members(JsonMembers& ioMembers);
};

struct PlayFabStatsProgressionTitleDataLevel : BasePlayFabCardTitleDataLevel
{
	int Percent = 0;
};

template <class Row>
struct PlayFabLevelTable
{
	// Returns nullptr if the table lacks that level.
	const Row* GetLevelData(int inLevel) const
	{
		for (const Row& row : m_Levels)
		{
			if (row.Level == inLevel)
			{
				return &row;
			}
		}
		return nullptr;
	}

	std::vector<Row> m_Levels;
	bool m_SuccessfullyLoaded = false;
};

struct PlayFabCardTitleData : PlayFabLevelTable<BasePlayFabCardTitleDataLevel>
{
	static PlayFabCardTitleData& Instance();
};
struct PlayFabCashTitleData : PlayFabLevelTable<BasePlayFabCardTitleDataLevel>
{
	static PlayFabCashTitleData& Instance();
};
// Stats of higher levels. Never filled.
struct PlayFabStatsProgressionTitleData : PlayFabLevelTable<PlayFabStatsProgressionTitleDataLevel>
{
	static PlayFabStatsProgressionTitleData& Instance();
};

class PlayFabCardTitleDataSync
{
public:
	static engine::Task SyncCardTitleData();
};
class PlayFabCashTitleDataSync
{
public:
	static engine::Task SyncCashTitleData();
};
class PlayFabStatsProgressionTitleDataSync
{
public:
	static engine::Task SyncStatsProgressionTitleData();
};

// Marks scenes that need the catalogue. Does nothing itself: the catalogue comes with the title data.
class PlayFabCatalogSync final : public GlobalEventListener
{
};

// Placeholder in scenes; does nothing.
class PlayFabStatsProgressionSyncComponent final : public engine::Component
{
};
