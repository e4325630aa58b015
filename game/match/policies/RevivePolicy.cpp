#include "game/match/policies/RevivePolicy.h"

#include "game/backend/title/PassiveBonus.h"
#include "game/defs/characters/ClassBuild.h"
#include "game/match/modes/GameManager.h"
#include "game/match/modes/GameModeBase.h"
#include "game/server/roster/Participant.h"

#include <algorithm>

float RevivePolicy::MaxReviveModifier(MultiplayerDefs::Side inSide)
{
	float modifier = 0.0f;
	for (const Participant& participant : Participant::All())
	{
		if (participant.Side == inSide && participant.Build != nullptr)
		{
			modifier = std::max(modifier, PassiveBonus(participant.Character, participant.Build->CharacterLevel(),
			                                           PassiveAbilityType::ReviveTime));
		}
	}
	return modifier;
}

float RevivePolicy::SecondsOfRespawn(MultiplayerDefs::Side inSide)
{
	const GameModeBase* mode = GameManager::CurrentGameMode();
	const int seconds = mode != nullptr ? mode->SecondsOfRespawn() : 0;
	return (1.0f - MaxReviveModifier(inSide)) * static_cast<float>(seconds);
}
