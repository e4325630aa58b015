#pragma once

#include "engine/core/Component.h"
#include "game/net/schema/EventListeners.h"

#include <vector>

class JsonMembers;

// Numbers for every level of an item, by rarity. The costs of upgrades are elsewhere, in `PfGameData`.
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
	// None for a level that the table lacks.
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
// Nothing fills it.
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

// Marks a scene that lives off the catalogue; the load of the title data fetches it.
class PlayFabCatalogSync final : public GlobalEventListener
{
};

// The same for the figures of higher levels.
class PlayFabStatsProgressionSyncComponent final : public engine::Component
{
};
