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

// One use of an ability, as replicated to the other clients.
struct AbilityUse
{
	engine::Ref<BasicBrain> Source;
	engine::Ref<BasicBrain> Target; // nullptr for most abilities
	engine::Ref<engine::SceneObject> AbilityHand;
	engine::Ref<engine::SceneObject> WeaponHand; // the hand that holds the weapon
	float Duration = 0.0f;                       // seconds
	float ForceMultiplier = 0.0f;
};

// Third-person effects of an ability: what other clients see and hear of it. There is one component per character and
// ability, which serves all uses.
class AbilityBase3PV : public engine::Component
{
public:
	engine::Event<AbilityType> OnAbilityUsed;
	engine::Event<AbilityType> OnAbilityFinished;

	// A visual effect on a character.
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
		std::shared_ptr<SceneObjectPool<PooledParticle>> Pool; // only if the template has a `PooledParticle`

		static void Describe(engine::RecordDescription<AbilityEffect>& outRecord);
	};

	virtual void UseAbility(const AbilityUse& inUse);
	// Returns nullptr without a template or a brain. The effect is destroyed after `inDestroyAfter` seconds; a pooled
	// one returns to its pool when it has finished.
	static engine::SceneObject* CreateAbilityEffect(const AbilityEffect& inEffect, const BasicBrain* inBrain,
	                                                float inDestroyAfter);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDestroyed() override;

	// --- Not called yet ---
	void FireAbilityUsedEvent(AbilityType inType) { OnAbilityUsed(inType); }
	void FireAbilityFinishedEvent(AbilityType inType) { OnAbilityFinished(inType); }

protected:
	// Lets a subclass adjust the new effects on the source and on the target. Either may be nullptr.
	virtual void SetupAbilityEffectInstance(engine::SceneObject*, engine::SceneObject*, const AbilityUse&) {}
	void PlayAudio(const std::shared_ptr<engine::AudioClip>& inClip);

	AbilityEffect m_TargetAbilityEffect;

private:
	AbilityEffect m_SourceAbilityEffect;
	std::shared_ptr<engine::AudioClip> m_AbilityExecute;
	engine::Ref<engine::AudioSource> m_AudioSource;
};

// Third-person effects of an ability that begins with a hand gesture.
class AbilityWithHandAnimation3PV : public AbilityBase3PV
{
public:
	void UseAbility(const AbilityUse& inUse) override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Creates the target effect on each enemy.
	void ApplyEffectToEnemies(const std::vector<DistanceInfo>& inEnemies) const;

protected:
	// Seconds by which everything is shown earlier, because the use was reported late.
	virtual float Lateness() const { return 0.0f; }
	// Whether the character died before the ability took effect.
	virtual bool IsInterrupted() const { return false; }

private:
	engine::Task Execute(AbilityUse inUse);

	std::shared_ptr<engine::AudioClip> m_AbilityStart;
	engine::Template m_HandParticle1; // while preparing
	engine::Template m_HandParticle2; // when it takes effect
	float m_ExecuteAfter = 0.5f;
};

// Healing and the sentry gun need no third-person effects beyond the gesture's.
class AbilityHeal3PV final : public AbilityWithHandAnimation3PV
{
};

class AbilitySentryGun3PV final : public AbilityWithHandAnimation3PV
{
public:
	void UseAbility(const AbilityUse& inUse) override;
};
