#include "game/match/policies/RevivePolicy.h"

#include "game/backend/title/PassiveBonus.h"
#include "game/defs/characters/ClassBuild.h"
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
