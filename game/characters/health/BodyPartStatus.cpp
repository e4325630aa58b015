#include "game/characters/health/BodyPartStatus.h"

#include "engine/core/Fields.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/records/BasicBrain.h"
#include "game/defs/match/ScoreDefs.h"
#include "game/stats/records/MatchStatsHolder.h"

namespace
{
const engine::Registration<BodyPartStatus> BODY_PART_STATUS_REGISTRATION("BodyPartStatus");
} // namespace

void BodyPartStatus::Describe(engine::TypeDescription& outType)
{
	ObjectStatus::Describe(outType);
	outType.Field("m_BoneType", &BodyPartStatus::m_BoneType);
	outType.Field("m_RootBodyPartStatus", &BodyPartStatus::m_RootBodyPartStatus);
}

void BodyPartStatus::HandleDeath(float inRemainingHP, DamageType inType, const HitInfo* inHit)
{
	ObjectStatus::HandleDeath(inRemainingHP, inType, inHit);
	// Damage is transferred first, so the human is already dead if the hit was lethal.
	const bool isHeadShot = m_BoneType == engine::BodyBone::Head && m_RootBodyPartStatus &&
	                        m_RootBodyPartStatus->IsDeath() && inHit != nullptr && inHit->m_SourceBrain;
	if (isHeadShot && MatchStatsHolder::Instance() != nullptr)
	{
		MatchStatsHolder::Instance()->UpdatePlayerCounters(inHit->m_SourceBrain->PlayFabID(),
		                                                   ScoreDefs::EventType::HeadShot);
	}
}
