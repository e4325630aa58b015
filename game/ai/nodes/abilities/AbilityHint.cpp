#include "game/ai/nodes/abilities/AbilityHint.h"

#include "engine/core/Fields.h"
#include "game/ai/nodes/abilities/AiAbilityUtils.h"
#include "game/characters/records/BasicBrain.h"
#include "game/core/scene/NetworkingUtilities.h"

namespace
{

const engine::Registration<SentryGunHintManager> SENTRY_GUN_HINT_MANAGER_REGISTRATION("SentryGunHintManager");
const engine::Registration<TripMineHintManager> TRIP_MINE_HINT_MANAGER_REGISTRATION("TripMineHintManager");
const engine::Registration<SentryGunHint> SENTRY_GUN_HINT_REGISTRATION("SentryGunHint");
const engine::Registration<TripMineHint> TRIP_MINE_HINT_REGISTRATION("TripMineHint");

// Scratch list, shared by all hints.
std::vector<BasicBrain*> g_AllBrains;

} // namespace

void AbilityHint::Describe(engine::TypeDescription& outType)
{
	outType.Field("radius", &AbilityHint::m_Radius);
}

void AbilityHint::HandleStarted()
{
	if (!NetworkingUtilities::IsServer())
	{
		Holder().Destroy();
	}
}

void AbilityHint::HandleUpdate()
{
	constexpr int LOOK_EVERY = 5; // frames
	if (++m_FrameCounter % LOOK_EVERY == 0)
	{
		g_AllBrains = AiAbilityUtils::GetAllBrains();
		const std::vector<BasicBrain*> close =
		    AiAbilityUtils::GetAllBrainsInGivenRadius(g_AllBrains, Holder().Position(), m_Radius);
		m_LockedBy.assign(close.begin(), close.end());
	}
}

void AbilityHint::HandleDestroyed()
{
	g_AllBrains.clear();
}

AbilityHint* AbilityHintList::GetClosestUnlockedHintInGivenRadius(const engine::Vector3& inPosition, float inRadius,
                                                                  const BasicBrain* inBrainToIgnore,
                                                                  AbilityHint::Filter inFits) const
{
	return AiAbilityUtils::GetClosestUnlockedHintInGivenRadius(m_HintList, inPosition, inRadius, inBrainToIgnore,
	                                                           inFits);
}

void SentryGunHint::HandleStarted()
{
	AbilityHint::HandleStarted();
	if (SentryGunHintManager* manager = SentryGunHintManager::Instance())
	{
		manager->AddHint(*this);
	}
}

void TripMineHint::HandleStarted()
{
	AbilityHint::HandleStarted();
	if (TripMineHintManager* manager = TripMineHintManager::Instance())
	{
		manager->AddHint(*this);
	}
}
