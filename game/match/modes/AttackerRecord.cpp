#include "game/match/modes/AttackerRecord.h"

#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/records/BasicBrain.h"
#include "game/stats/feed/DeathHandling.h"

#include <algorithm>

using DestructionDefs::DamageType;

void AttackerRecord::Watch(HumanStatus& inStatus, engine::Callback<void(const HitInfo*)> inOnDied)
{
	const engine::Ref<AttackerRecord> record = *this;
	inStatus.OnDamageReceived.Add(
	    [record, &inStatus](float inDamage, float, float inRemainingHP, DamageType, const HitInfo* inHit, bool) {
		    // Hits on dead or protected bodies do no damage, so their attackers get no share in the next death.
		    if (record && inDamage > 0.0f && !inStatus.IsDeath())
		    {
			    record->AddAttacker(inHit);
			    DeathHandling::CountDamage(inStatus.Holder(), inHit, inDamage, inRemainingHP);
		    }
	    });
	inStatus.OnDestruction.Add([record, onDied = std::move(inOnDied)](float, DamageType, const HitInfo* inHit) {
		if (record)
		{
			record->RemoveInvalidBrains();
			onDied(inHit);
		}
	});
}

void AttackerRecord::AddAttacker(const HitInfo* inHit)
{
	if (inHit != nullptr && inHit->m_SourceBrain &&
	    std::find(m_AttackersBrains.begin(), m_AttackersBrains.end(), inHit->m_SourceBrain) == m_AttackersBrains.end())
	{
		m_AttackersBrains.push_back(inHit->m_SourceBrain);
	}
}

void AttackerRecord::RemoveInvalidBrains()
{
	std::erase_if(m_AttackersBrains,
	              [](const engine::Ref<BasicBrain>& inBrain) { return !inBrain || !inBrain->IsValid(); });
}
