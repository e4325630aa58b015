#pragma once

#include "game/characters/animation/PartBase.h"

// Throwing grenades. The animation clip reports when the grenade appears in the hand and when it is released.
class PartGrenade final : public PartBase
{
public:
	enum class ThrowType
	{
		Never,
		WithoutWeapon,
		OnlyWithWeapon,
		AnyTime
	};
	struct GrenadeData
	{
		ThrowType m_ThrowType = ThrowType::Never;

		static void Describe(engine::RecordDescription<GrenadeData>& outRecord);
	};

	engine::Event<ReactionDefs::GrenadeThrowStateProgress> OnGrenadeStateChanged;
	engine::Event<ReactionDefs::AnimatorStateProgress> OnThrowGrenadeStateChanged;

	PartGrenade(const GrenadeData& inData, HumanAnimator& inHumanAnimator)
	    : PartBase(inHumanAnimator), m_GrenadeData(inData)
	{
	}

	// An `EnemyDefs::GrenadeAttackType`.
	void SetThrowGrenade(int inValue);
	void FireGrenadeThrowStateProgressEvent(ReactionDefs::GrenadeThrowStateProgress inProgress)
	{
		OnGrenadeStateChanged(inProgress);
	}

	void GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks) override;

private:
	const GrenadeData& m_GrenadeData;
};
