/*
 * Fills the one shared `PlayFabBaseCharData` from an entry of the title data. SyncBaseCharData
 * gives ReadTitleDataKey two callbacks: one parses the value and stores the stats, the other
 * records whether loading worked. Until then the defaults of the struct apply.
 */
#include "unused/backend/player/PlayFabBaseCharData.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "game/backend/title/TitleDataTask.h"
#include "game/core/text/TextValues.h"
#include "game/defs/match/GlobalStrings.h"

#include <cmath>

namespace
{

const engine::Registration<PlayFabCharacterInfoSyncComponent> CHARACTER_INFO_SYNC("PlayFabCharacterInfoSyncComponent");

// Expects a list whose first entry is an object, and ignores further entries. Any other shape
// throws before a stat is changed.
void ReadBaseCharData(const Json& inValue)
{
	const auto* records = inValue.As<Json::List>();
	if (records == nullptr || records->empty() || records->front().As<Json::Object>() == nullptr)
	{
		throw JsonError("There is no record");
	}
	const Json& record = records->front();
	PlayFabBaseCharData& data = PlayFabBaseCharData::Instance();
	data.m_Level = TitleDataRecord::Require<int>(record, "Level");
	// Read as a float and rounded, with ties going to the even number by default: 200.5 becomes
	// 200, 201.5 becomes 202.
	data.m_Hp = static_cast<int>(std::nearbyint(TitleDataRecord::NumberOr(record, "HP", 0.0f)));
	data.m_HpIncreasePerLevel = TitleDataRecord::NumberOr(record, "HpIncreasePerLevel", 0.0f);
	data.m_PrefWeaponStatLevelUp = TitleDataRecord::NumberOr(record, "PrefWeaponStatLevelUp", 0.0f);
	engine::Log::Information("Loaded base char data: Level: " + std::to_string(data.m_Level) +
	                         " HP: " + std::to_string(data.m_Hp) +
	                         " HpIncreasePerLevel: " + DataParsing::FloatToText(data.m_HpIncreasePerLevel) +
	                         " PrefWeaponStatLevelUp: " + DataParsing::FloatToText(data.m_PrefWeaponStatLevelUp));
}

} // namespace

// Created at the first call, so it does not depend on the order in which static objects are
// initialised.
PlayFabBaseCharData& PlayFabBaseCharData::Instance()
{
	static PlayFabBaseCharData instance;
	return instance;
}

engine::Task PlayFabBaseCharDataSync::SyncBaseCharData()
{
	return ReadTitleDataKey(GlobalStrings::BaseCharData, ReadBaseCharData,
	                        [](bool inIsLoaded) { PlayFabBaseCharData::Instance().m_SuccessfullyLoaded = inIsLoaded; });
}
