#pragma once

#include "game/characters/animation/PartBase.h"
#include "game/defs/characters/EnemyDefs.h"

// Knows while a hit makes the body stagger.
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

	// Only for hits that throw it back a step.
	engine::Event<ReactionDefs::AnimatorStateProgress> OnTakingHitsChanged;

	PartHitReactions(const HitReactionData& inData, HumanAnimator& inHumanAnimator)
	    : PartBase(inHumanAnimator), m_HitReactionData(inData)
	{
	}

	bool IsTakingHits() const { return m_IsTakingHits; }
	void SetIsTakingHits(bool inValue) { m_IsTakingHits = inValue; }
	// Bodies tell of every hit; the animation of it comes from the `HitAnimator`.
	void SetTakeHit(EnemyDefs::HitFromSide) {}
	void SetTakeHitPower(float) {}

	void OnPartEnabled() override { m_IsTakingHits = false; }
	void GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks) override;

private:
	void HandleHitState(ReactionDefs::AnimatorStateProgress inProgress);

	bool m_IsTakingHits = false;
	const HitReactionData& m_HitReactionData;
};
