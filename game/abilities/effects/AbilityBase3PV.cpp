#include "game/abilities/effects/AbilityBase3PV.h"

#include "engine/animation/Animator.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "game/ai/framework/DistanceInfo.h"
#include "game/characters/records/BasicBrain.h"
#include "game/core/pools/PooledParticle.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/core/scene/Extensions.h"
#include "game/core/scene/PseudoObjectLinker.h"
#include "game/fx/audio/AudioMixerController.h"

using engine::SceneObject;

namespace
{

const engine::Registration<AbilityHeal3PV> HEAL_3PV_REGISTRATION("AbilityHeal3PV");
const engine::Registration<AbilitySentryGun3PV> SENTRY_GUN_3PV_REGISTRATION("AbilitySentryGun3PV");

constexpr int POOL_SIZE = 5;
constexpr float LOUDEST_WITHIN = 3.0f; // metres
constexpr float SOURCE_EFFECT_SECONDS = 5.0f;
constexpr float HAND_EFFECT_SECONDS = 5.0f;
constexpr float TARGET_EFFECT_SHARE = 1.2f; // of the ability's duration

SceneObject* FindAnchor(const BaseMemory& inMemory, AbilityBase3PV::AbilityEffect::AttachOn inAttachOn)
{
	using AttachOn = AbilityBase3PV::AbilityEffect::AttachOn;
	SceneObject* anchor = inAttachOn == AttachOn::Chest  ? inMemory.GetShootAtTransform()
	                      : inAttachOn == AttachOn::Head ? inMemory.GetCriticalShootAtTransform()
	                                                     : nullptr;
	return anchor != nullptr ? anchor : inMemory.RootTransform.Get();
}

void MakePool(AbilityBase3PV::AbilityEffect& outEffect, SceneObject& outParent)
{
	SceneObject* sample = outEffect.m_AbilityTemplate ? outEffect.m_AbilityTemplate.Instantiate(&outParent) : nullptr;
	if (sample == nullptr)
	{
		return;
	}
	if (sample->GetComponent<PooledParticle>() != nullptr)
	{
		outEffect.Pool =
		    SceneObjectPool<PooledParticle>::CreatePool(POOL_SIZE, {outEffect.m_AbilityTemplate}, &outParent);
	}
	sample->Destroy();
}

void Attach(SceneObject& outEffect, const AbilityBase3PV::AbilityEffect& inEffect, SceneObject& inAnchor)
{
	outEffect.SetPosition(inAnchor.Position() + inEffect.m_Offset);
	if (inEffect.m_AttachOn != AbilityBase3PV::AbilityEffect::AttachOn::None)
	{
		outEffect.SetRotation(inAnchor.Rotation());
		auto* linker = outEffect.GetComponent<PseudoObjectLinker>();
		(linker != nullptr ? *linker : outEffect.AddComponent<PseudoObjectLinker_Wrapper>()).LinkToObject(&inAnchor);
	}
}

void ShowInHand(const engine::Template& inTemplate, SceneObject* inHand)
{
	if (inTemplate && inHand != nullptr)
	{
		SceneObject& particle = *inTemplate.Instantiate();
		Extensions::LinkAndResetPositionAndRotation(particle, inHand);
		particle.DestroyAfter(HAND_EFFECT_SECONDS);
	}
}

engine::Task ThrowSentryGun(engine::Ref<engine::Animator> inAnimator)
{
	constexpr int THROW_SENTRY_GUN = 3;
	constexpr double SECONDS_TO_BEGIN = 0.2;
	if (inAnimator)
	{
		inAnimator->SetInteger("Ability", THROW_SENTRY_GUN);
		co_await engine::Seconds(SECONDS_TO_BEGIN);
	}
	if (inAnimator)
	{
		inAnimator->SetInteger("Ability", 0);
	}
}

} // namespace

// --- Common effects ---

void AbilityBase3PV::AbilityEffect::Describe(engine::RecordDescription<AbilityEffect>& outRecord)
{
	outRecord.Field("m_AbilityTemplate", &AbilityEffect::m_AbilityTemplate);
	outRecord.Field("m_Offset", &AbilityEffect::m_Offset);
	outRecord.Field("m_AttachOn", &AbilityEffect::m_AttachOn);
}

void AbilityBase3PV::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SourceAbilityEffect", &AbilityBase3PV::m_SourceAbilityEffect);
	outType.Field("m_TargetAbilityEffect", &AbilityBase3PV::m_TargetAbilityEffect);
	outType.Field("m_AbilityExecute", &AbilityBase3PV::m_AbilityExecute);
}

void AbilityBase3PV::HandleCreated()
{
	m_AudioSource = Holder().AddComponent<engine::AudioSource>();
	m_AudioSource->SetPlaysOnWake(false);
	m_AudioSource->SetSpatialBlend(1.0f);
	m_AudioSource->SetMinDistance(LOUDEST_WITHIN);
	m_AudioSource->SetOutputGroup(AudioMixerController::GetGroup(AudioMixerController::AudioGroup::Effects));
	MakePool(m_SourceAbilityEffect, Holder());
	MakePool(m_TargetAbilityEffect, Holder());
}

void AbilityBase3PV::HandleDestroyed()
{
	for (const AbilityEffect* effect : {&m_SourceAbilityEffect, &m_TargetAbilityEffect})
	{
		if (effect->Pool != nullptr)
		{
			effect->Pool->DestroyPool();
		}
	}
}

void AbilityBase3PV::PlayAudio(const std::shared_ptr<engine::AudioClip>& inClip)
{
	if (inClip != nullptr && m_AudioSource)
	{
		m_AudioSource->PlayOneShot(inClip);
	}
}

void AbilityBase3PV::UseAbility(const AbilityUse& inUse)
{
	PlayAudio(m_AbilityExecute);
	SceneObject* onSource = CreateAbilityEffect(m_SourceAbilityEffect, inUse.Source.Get(), SOURCE_EFFECT_SECONDS);
	SceneObject* onTarget =
	    CreateAbilityEffect(m_TargetAbilityEffect, inUse.Target.Get(), inUse.Duration * TARGET_EFFECT_SHARE);
	SetupAbilityEffectInstance(onSource, onTarget, inUse);
}

SceneObject* AbilityBase3PV::CreateAbilityEffect(const AbilityEffect& inEffect, const BasicBrain* inBrain,
                                                 float inDestroyAfter)
{
	SceneObject* anchor = inBrain != nullptr ? FindAnchor(inBrain->Memory(), inEffect.m_AttachOn) : nullptr;
	if (!inEffect.m_AbilityTemplate || anchor == nullptr)
	{
		return nullptr;
	}
	if (PooledParticle* particle = inEffect.Pool != nullptr ? inEffect.Pool->Acquire() : nullptr)
	{
		Attach(particle->Holder(), inEffect, *anchor);
		particle->Activate();
		return &particle->Holder();
	}
	SceneObject& effect = *inEffect.m_AbilityTemplate.Instantiate();
	Attach(effect, inEffect, *anchor);
	effect.DestroyAfter(inDestroyAfter);
	return &effect;
}

// --- With a hand gesture ---

void AbilityWithHandAnimation3PV::Describe(engine::TypeDescription& outType)
{
	AbilityBase3PV::Describe(outType);
	outType.Field("m_AbilityStart", &AbilityWithHandAnimation3PV::m_AbilityStart);
	outType.Field("m_HandParticle1", &AbilityWithHandAnimation3PV::m_HandParticle1);
	outType.Field("m_HandParticle2", &AbilityWithHandAnimation3PV::m_HandParticle2);
	outType.Field("m_ExecuteAfter", &AbilityWithHandAnimation3PV::m_ExecuteAfter);
}

void AbilityWithHandAnimation3PV::UseAbility(const AbilityUse& inUse)
{
	PlayAudio(m_AbilityStart);
	ShowInHand(m_HandParticle1, inUse.AbilityHand.Get());
	StartTask(Execute(inUse));
}

engine::Task AbilityWithHandAnimation3PV::Execute(AbilityUse inUse)
{
	co_await engine::Seconds(m_ExecuteAfter - Lateness());
	if (IsInterrupted())
	{
		co_return;
	}
	ShowInHand(m_HandParticle2, inUse.AbilityHand.Get());
	AbilityBase3PV::UseAbility(inUse);
}

void AbilitySentryGun3PV::UseAbility(const AbilityUse& inUse)
{
	AbilityWithHandAnimation3PV::UseAbility(inUse);
	if (const SceneObject* root = inUse.Source->Memory().RootTransform.Get())
	{
		StartTask(ThrowSentryGun(root->GetComponentInChildren<engine::Animator>()));
	}
}

void AbilityWithHandAnimation3PV::ApplyEffectToEnemies(const std::vector<DistanceInfo>& inEnemies) const
{
	for (const DistanceInfo& enemy : inEnemies)
	{
		CreateAbilityEffect(m_TargetAbilityEffect, enemy.Brain(), SOURCE_EFFECT_SECONDS);
	}
}
