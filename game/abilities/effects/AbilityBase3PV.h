#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Template.h"
#include "engine/maths/Vector.h"

#include <memory>
#include <vector>

namespace engine
{
class AudioClip;
class AudioSource;
template <class T>
class RecordDescription;
} // namespace engine

class BasicBrain;
class DistanceInfo;
class PooledParticle;
enum class AbilityType : int;
template <class T>
class SceneObjectPool;

// A use of an ability as it is told to the other clients.
struct AbilityUse
{
	engine::Ref<BasicBrain> Source;
	engine::Ref<BasicBrain> Target; // most abilities have none
	engine::Ref<engine::SceneObject> AbilityHand;
	engine::Ref<engine::SceneObject> WeaponHand; // the other one
	float Duration = 0.0f;                       // seconds
	float ForceMultiplier = 0.0f;
};

// What the others see and hear of somebody's ability. One of each kind stays with its character, and serves all its
// uses.
class AbilityBase3PV : public engine::Component
{
public:
	engine::Event<AbilityType> OnAbilityUsed;
	engine::Event<AbilityType> OnAbilityFinished;

	// Something to be seen at a character.
	struct AbilityEffect
	{
		enum class AttachOn
		{
			None = -1, // stays where it appeared
			Root = 0,
			Chest = 1,
			Head = 2
		};

		engine::Template m_AbilityTemplate;
		engine::Vector3 m_Offset;
		AttachOn m_AttachOn = AttachOn::None;
		std::shared_ptr<SceneObjectPool<PooledParticle>> Pool; // when the template is made for one

		static void Describe(engine::RecordDescription<AbilityEffect>& outRecord);
	};

	virtual void UseAbility(const AbilityUse& inUse);
	void FireAbilityUsedEvent(AbilityType inType) { OnAbilityUsed(inType); }
	void FireAbilityFinishedEvent(AbilityType inType) { OnAbilityFinished(inType); }
	// None without a template or a brain. It is gone after those seconds, and one from a pool when it has played.
	static engine::SceneObject* CreateAbilityEffect(const AbilityEffect& inEffect, const BasicBrain* inBrain,
	                                                float inDestroyAfter);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDestroyed() override;

protected:
	// What an ability adds, once its effects are there. Either may be missing.
	virtual void SetupAbilityEffectInstance(engine::SceneObject*, engine::SceneObject*, const AbilityUse&) {}
	void PlayAudio(const std::shared_ptr<engine::AudioClip>& inClip);

	AbilityEffect m_TargetAbilityEffect;

private:
	AbilityEffect m_SourceAbilityEffect;
	std::shared_ptr<engine::AudioClip> m_AbilityExecute;
	engine::Ref<engine::AudioSource> m_AudioSource;
};

// One that begins with a gesture.
class AbilityWithHandAnimation3PV : public AbilityBase3PV
{
public:
	void UseAbility(const AbilityUse& inUse) override;
	// The target's effect on each of them.
	void ApplyEffectToEnemies(const std::vector<DistanceInfo>& inEnemies) const;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Execute(AbilityUse inUse);

	std::shared_ptr<engine::AudioClip> m_AbilityStart;
	engine::Template m_HandParticle1; // while preparing
	engine::Template m_HandParticle2; // when it takes effect
	float m_ExecuteAfter = 0.5f;
};

// Throws show no more than that.
class AbilityHeal3PV final : public AbilityWithHandAnimation3PV
{
};

class AbilitySentryGun3PV final : public AbilityWithHandAnimation3PV
{
};
