#include "game/match/policies/RevivePolicy.h"

#include "game/backend/title/PassiveBonus.h"
#include "game/match/bots/GameModeAIManager.h"
#include "game/server/roster/ClientManager.h"
#include "game/server/roster/PlayerDataHolder.h"

#include <algorithm>

namespace
{

float ModifierOf(PlayerDefs::PlayerCharacter inCharacter, int inLevel)
{
	return PassiveBonus(inCharacter, inLevel, PassiveAbilityType::ReviveTime);
}

} // namespace

float RevivePolicy::MaxReviveModifier(MultiplayerDefs::Side inSide)
{
	const GameModeAIManager* bots = GameModeAIManager::Instance();
	if (ClientManager::Instance() == nullptr || bots == nullptr)
	{
		return 0.0f;
	}
	float modifier = 0.0f;
	for (const ClientHolder* client : ClientManager::Clients())
	{
		const PlayerDataHolder* data = client->m_PlayerData.get();
		if (data != nullptr && data->ActualSide == inSide && data->ActualBuild() != nullptr)
		{
			modifier =
			    std::max(modifier, ModifierOf(data->ActualPlayerCharacter, data->ActualBuild()->CharacterLevel()));
		}
	}
	for (const BotHolder* bot : bots->GetAllAIs())
	{
		if (bot && MultiplayerDefs::GetSideFromCharacter(bot->m_CharacterID) == inSide)
		{
			modifier = std::max(modifier, ModifierOf(bot->m_CharacterID, bot->m_Levels.empty() ? 0 : bot->m_Levels[0]));
		}
	}
	return modifier;
}
