/*
 * Tracks whether the human is playing a hit reaction. The data decides which animator states are
 * registered: back steps, full body hits and upper body hits. Their callbacks share one handler
 * that keeps the flag, and the back steps also raise an event.
 */
#include "game/characters/moves/PartHitReactions.h"

#include "engine/core/Fields.h"
#include "game/defs/characters/EnemyAnimationDefs.h"

using ReactionDefs::AnimatorStateProgress;
namespace StatesID = EnemyDefs::StatesID;

namespace
{

constexpr int BACK_STEPS[] = {StatesID::ID_FB_TAKING_HITS_LEFT_ARM, StatesID::ID_FB_TAKING_HITS_RIGHT_ARM};
constexpr int FULL_BODY_HITS[] = {
    StatesID::ID_FB_TAKING_HITS_LEFT_LEG,   StatesID::ID_FB_TAKING_HITS_RIGHT_LEG,
    StatesID::ID_FB_TAKING_HITS_LEFT_FRONT, StatesID::ID_FB_TAKING_HITS_RIGHT_FRONT,
    StatesID::ID_FB_TAKING_HITS_LEFT_SIDE,  StatesID::ID_FB_TAKING_HITS_RIGHT_SIDE,
    StatesID::ID_FB_TAKING_HITS_BACK,       StatesID::ID_FB_TAKING_HITS_HEAD,
};
constexpr int UPPER_BODY_HITS[] = {
    StatesID::ID_UB_TAKING_HITS_LEFT_LEG,   StatesID::ID_UB_TAKING_HITS_RIGHT_LEG,
    StatesID::ID_UB_TAKING_HITS_LEFT_FRONT, StatesID::ID_UB_TAKING_HITS_RIGHT_FRONT,
    StatesID::ID_UB_TAKING_HITS_LEFT_SIDE,  StatesID::ID_UB_TAKING_HITS_RIGHT_SIDE,
    StatesID::ID_UB_TAKING_HITS_BACK,       StatesID::ID_UB_TAKING_HITS_HEAD,
};

} // namespace

void PartHitReactions::HitReactionData::Describe(engine::RecordDescription<HitReactionData>& outRecord)
{
	outRecord.Field("m_CanReactOnHitsUpBody", &HitReactionData::m_CanReactOnHitsUpBody);
	outRecord.Field("m_CanReactOnHitsFullBody", &HitReactionData::m_CanReactOnHitsFullBody);
	outRecord.Field("m_CanDoBackSteps", &HitReactionData::m_CanDoBackSteps);
}

// Any progress other than Began clears the flag.
void PartHitReactions::HandleHitState(AnimatorStateProgress inProgress)
{
	m_IsTakingHits = inProgress == AnimatorStateProgress::Began;
}

void PartHitReactions::GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks)
{
	const auto addStates = [&](const auto& inStates) {
		for (const int state : inStates)
		{
			outCallbacks.Add(state, {this, &PartHitReactions::HandleHitState});
		}
	};
	const HitReactionData& data = m_HitReactionData;
	// Back steps need their own flag and at least one kind of hit reaction. With all three flags
	// set, 2 + 8 + 8 = 18 states are registered; with m_CanDoBackSteps alone, none.
	if (data.m_CanDoBackSteps && (data.m_CanReactOnHitsUpBody || data.m_CanReactOnHitsFullBody))
	{
		for (const int state : BACK_STEPS)
		{
			outCallbacks.Add(state, [this](AnimatorStateProgress inProgress) {
				// The flag is updated before the event, so listeners already see the new state.
				// The other hit states change the flag silently.
				HandleHitState(inProgress);
				OnTakingHitsChanged(inProgress);
			});
		}
	}
	if (data.m_CanReactOnHitsFullBody)
	{
		addStates(FULL_BODY_HITS);
	}
	if (data.m_CanReactOnHitsUpBody)
	{
		addStates(UPPER_BODY_HITS);
	}
}
