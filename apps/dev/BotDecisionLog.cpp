#include "apps/dev/BotDecisionLog.h"

#include "apps/dev/BotCombatStats.h"
#include "engine/core/Log.h"
#include "game/ai/framework/BrainManager_Component.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/characters/records/BasicBrain.h"
#include "game/match/bots/GameModeAIManager.h"

void BotDecisionLog::Look()
{
	for (const BotHolder* bot : GameModeAIManager::Instance()->GetAllAIs())
	{
		const HumanMemory* const memory = MemoryOf(*bot);
		if (memory == nullptr)
		{
			continue;
		}
		std::string decisions = BrainManager_Component::Instance()->DecisionsOf(*memory->OwnerBrain);
		std::string& last = m_Last[bot->m_AICharacterSceneObject->InstanceId()];
		if (decisions != last)
		{
			const engine::Vector3 place = RootPositionOf(*memory);
			engine::Log::Information("{} decides at {:.1f} {:.1f} {:.1f}:{}", bot->m_Name, place.X, place.Y, place.Z,
			                         decisions);
			last = std::move(decisions);
		}
	}
}
