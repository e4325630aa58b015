#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "engine/maths/Vector.h"

#include <memory>

namespace engine
{
class AudioClip;
class AudioSource;
template <class T>
class RecordDescription;
} // namespace engine

class BasicBrain;

// A use of an ability as it is told to the other clients.
struct AbilityUse
{
	engine::Ref<BasicBrain> Source;
	engine::Ref<BasicBrain> Target; // most abilities have none
	engine::Ref<engine::SceneObject> AbilityHand;
	float Duration = 0.0f; // seconds
};

// What the others see and hear of somebody's ability. One of each kind stays with its character, and serves all its
// uses.
class AbilityBase3PV : public engine::Component
{
public:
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

		static void Describe(engine::RecordDescription<AbilityEffect>& outRecord);
	};

	virtual void UseAbility(const AbilityUse& inUse);
	// None without a template or a brain. It is gone after those seconds.
	static engine::SceneObject* CreateAbilityEffect(const AbilityEffect& inEffect, const BasicBrain* inBrain,
	                                                float inDestroyAfter);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	void PlayAudio(const std::shared_ptr<engine::AudioClip>& inClip);

private:
	AbilityEffect m_SourceAbilityEffect;
	AbilityEffect m_TargetAbilityEffect;
	std::shared_ptr<engine::AudioClip> m_AbilityExecute;
	engine::Ref<engine::AudioSource> m_AudioSource;
};

// One that begins with a gesture. By itself it shows the throw of a sentry gun, or of something that heals.
class AbilityWithHandAnimation3PV : public AbilityBase3PV
{
public:
	void UseAbility(const AbilityUse& inUse) override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task Execute(AbilityUse inUse);

	std::shared_ptr<engine::AudioClip> m_AbilityStart;
	engine::Template m_HandParticle1; // while preparing
	engine::Template m_HandParticle2; // when it takes effect
	float m_ExecuteAfter = 0.5f;
};
