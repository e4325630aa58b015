#include "game/backend/title/PfGameData.h"

#include "game/backend/title/PfGameDataOffline.h"
#include "game/core/text/TextValues.h"

PfGameData::GameSettingsData& PfGameData::GameSettings()
{
	static GameSettingsData settings;
	return settings;
}

std::map<std::string, PfGameData::TokenData>& PfGameData::TokensData()
{
	static std::map<std::string, TokenData> tokens;
	return tokens;
}

const PfGameData::TokenData* PfGameData::GetTokensData(const std::string& inName)
{
	const auto isMeant = [name = DataParsing::ToLower(inName)](const std::string& inOther) {
		return DataParsing::ToLower(inOther) == name;
	};
	for (const auto& [key, token] : TokensData())
	{
		if (isMeant(key) || isMeant(token.ItemID))
		{
			return &token;
		}
	}
	return nullptr;
}

int PfGameData::GetLevelLow(int inReferenceLevel)
{
	return PfGameDataOffline::GetBotLevels(inReferenceLevel).first;
}

int PfGameData::GetLevelHigh(int inReferenceLevel)
{
	return PfGameDataOffline::GetBotLevels(inReferenceLevel).second;
}

float PfGameData::GetBoostMultiplier(int inVictories)
{
	return PfGameDataOffline::GetBotsBoost(inVictories);
}

Rarity PfGameData::GetRarity(const std::string& inName)
{
	const Rarity rarity = PfGameDataOffline::GetRarity(inName);
	return rarity != Rarity::None ? rarity : Rarity::Standard;
}
