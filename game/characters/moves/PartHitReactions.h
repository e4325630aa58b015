#pragma once

#include "game/characters/animation/PartBase.h"
#include "game/defs/characters/EnemyDefs.h"

// Tracks whether a hit reaction is playing.
class PartHitReactions final : public PartBase
{
public:
	struct HitReactionData
	{
		bool m_CanReactOnHitsUpBody = true;
		bool m_CanReactOnHitsFullBody = true;
		bool m_CanDoBackSteps = false;

		static void Describe(engine::RecordDescription<HitReactionData>& outRecord);
	};

	// Only for hits that push the human back a step.
	engine::Event<ReactionDefs::AnimatorStateProgress> OnTakingHitsChanged;

	PartHitReactions(const HitReactionData& inData, HumanAnimator& inHumanAnimator)
	    : PartBase(inHumanAnimator), m_HitReactionData(inData)
	{
	}

	bool IsTakingHits() const { return m_IsTakingHits; }
	// Called for every hit, without effect: `HitAnimator` plays the hit reactions.
	void SetTakeHit(EnemyDefs::HitFromSide) {}
	void SetTakeHitPower(float) {}

	void OnPartEnabled() override { m_IsTakingHits = false; }
	void GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks) override;

	// --- Not called yet ---
	void SetIsTakingHits(bool inValue) { m_IsTakingHits = inValue; }

private:
	void HandleHitState(ReactionDefs::AnimatorStateProgress inProgress);

	bool m_IsTakingHits = false;
	const HitReactionData& m_HitReactionData;
};
