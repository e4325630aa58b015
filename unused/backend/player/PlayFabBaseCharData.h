#pragma once

#include "engine/core/Component.h"

// Health of the characters at a given level.
struct PlayFabBaseCharData
{
	static PlayFabBaseCharData& Instance();

	bool m_SuccessfullyLoaded = false;
	int m_Level = 14;
	int m_Hp = 200;
	float m_HpIncreasePerLevel = 0.05f;
	float m_PrefWeaponStatLevelUp = 0.0f;
};

class PlayFabBaseCharDataSync
{
public:
	static engine::Task SyncBaseCharData();
};

// Marks scenes that need the character data. Does nothing itself: the data comes with the title data.
class PlayFabCharacterInfoSyncComponent final : public engine::Component
{
};
