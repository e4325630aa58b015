#pragma once

#include "game/characters/animation/PartBase.h"
#include "game/defs/characters/EnemyDefs.h"

// Scripted actions that interrupt normal behaviour: actions at certain places, falls, obstacles and jumps.
class PartScript final : public PartBase
{
public:
	enum class EatType
	{
		None,
		Standart,
		DogEat
	};
	enum class SoundEventType
	{
		None,
		Kick,
		Swing,
		Jump
	};
	enum class ParticleEventType
	{
		None,
		BloodBite
	};
	struct ScriptData
	{
		EatType m_CanEat = EatType::None;
		bool m_CanHang = false;
		bool m_CanTraverseObstacles = false;

		static void Describe(engine::RecordDescription<ScriptData>& outRecord);
	};

	engine::Event<SoundEventType> OnSoundEvent;
	engine::Event<ParticleEventType> OnParticleEvent;
	// Begins with the first state of an action and ends with its last one.
	engine::Event<ReactionDefs::AnimatorStateProgress> OnScriptAnimationChanged;
	engine::Event<ReactionDefs::AnimatorStateProgress> OnObstacleStateChanged;

	PartScript(const ScriptData& inData, HumanAnimator& inHumanAnimator)
	    : PartBase(inHumanAnimator), m_ScriptData(inData)
	{
	}

	void SetFalling(bool inValue);
	void SetObstacle(int inValue); // height class
	float TraverseProgress() const;
	void SetJump(int inValue); // an `EnemyDefs::JumpType`
	float JumpProgress() const;
	// inValue is the height of a jump to a wall.
	void SetScriptAnimation(EnemyDefs::ScriptEventType inType, float inValue);

	void FireSoundEvent(SoundEventType inType) { OnSoundEvent(inType); }
	void FireParticleEvent(ParticleEventType inType) { OnParticleEvent(inType); }

	void OnPartEnabled() override;
	void GetAnimatorCallbackConfiguration(AnimatorCallbacks& outCallbacks) override;

	// --- Not called yet ---
	void SetJumpDuration(float inValue);

private:
	// Reports only this progress of the state.
	void AddScriptState(AnimatorCallbacks& outCallbacks, int inState, ReactionDefs::AnimatorStateProgress inPassed);

	const ScriptData& m_ScriptData;
};
