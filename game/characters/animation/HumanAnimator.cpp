/*
 * Drives the animation of a human through a set of optional parts for movement, melee, shooting,
 * jumps, hit reactions, grenades and scripts. SetupParts creates those that this kind of human
 * has, and component events such as enabling and updating are passed on to each of them. Animation
 * clips call the operations registered in Describe, which forward to the one part concerned. Apart
 * from that, the class keeps the death state and bends the spine towards a target, at most once
 * for each time the model was reported as rendered.
 */
#include "game/characters/animation/HumanAnimator.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/characters/appearance/OnWillRenderRedirectorWrapper.h"
#include "game/characters/appearance/VisibilityNotifier.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/defs/characters/EnemyAnimationDefs.h"

#include <algorithm>

using ReactionDefs::AnimatorStateProgress;
using ReactionDefs::GrenadeThrowStateProgress;
namespace ParametersID = EnemyDefs::ParametersID;

namespace
{

constexpr float HIT_HEIGHT = 0.7f;
constexpr float STOMP_HEIGHT = 0.1f;
constexpr float SMALL_AREA = 2.5f;
constexpr float MAXIMAL_BEND = 22.5f; // degrees for each of the two bones

// Does nothing if this kind of human lacks the part.
template <class Part, class Action>
void CallIfPresent(const std::unique_ptr<Part>& inPart, Action inAction)
{
	if (inPart != nullptr)
	{
		inAction(*inPart);
	}
}

} // namespace

void HumanAnimator::Describe(engine::TypeDescription& outType)
{
	// Registers the animator field and the clip operations of the base, which this type would
	// otherwise lack.
	AnimatorBase::Describe(outType);
	outType.Field("m_RagdollController", &HumanAnimator::m_RagdollController);
	outType.Field("m_MovementData", &HumanAnimator::m_MovementData);
	outType.Field("m_AttackMeleeData", &HumanAnimator::m_AttackMeleeData);
	outType.Field("m_AttackShootData", &HumanAnimator::m_AttackShootData);
	outType.Field("m_JumpData", &HumanAnimator::m_JumpData);
	outType.Field("m_HitReactionData", &HumanAnimator::m_HitReactionData);
	outType.Field("m_ScriptData", &HumanAnimator::m_ScriptData);
	outType.Field("m_GrenadeData", &HumanAnimator::m_GrenadeData);

	// Clips call these operations by the given strings, so a renamed string no longer matches the
	// clips that use the old one.
	outType.Operation("OnAttackFinished", &HumanAnimator::OnAttackFinished);
	outType.Operation("OnSpecialAttackBegan", &HumanAnimator::OnSpecialAttackBegan);
	outType.Operation("OnSpecialAttackEnded", &HumanAnimator::OnSpecialAttackEnded);
	outType.Operation("OnSpecialAttackEvent", &HumanAnimator::OnSpecialAttackEvent);
	outType.Operation("OnTryChargedHitBegin", &HumanAnimator::OnTryChargedHitBegin);
	outType.Operation("OnTryChargedHitEnd", &HumanAnimator::OnTryChargedHitEnd);
	outType.Operation("OnTryRegularHit", &HumanAnimator::OnTryRegularHit);
	outType.Operation("OnTryPushHit", &HumanAnimator::OnTryPushHit);
	outType.Operation("OnTryStompHit", &HumanAnimator::OnTryStompHit);
	outType.Operation("OnTrySmallAOEPushHit", &HumanAnimator::OnTrySmallAOEPushHit);
	outType.Operation("OnGrenadeEquip", &HumanAnimator::OnGrenadeEquip);
	outType.Operation("OnGrenadeThrow", &HumanAnimator::OnGrenadeThrow);
	outType.Operation("OnSpit", &HumanAnimator::OnSpit);
	outType.Operation("OnSpitParameter", &HumanAnimator::OnSpitParameter);
	outType.Operation("OnShootBegin", &HumanAnimator::OnShootBegin);
	outType.Operation("OnStepEvent", &HumanAnimator::OnStepEvent);
	outType.Operation("OnSoundEvent", &HumanAnimator::OnSoundEvent);
	outType.Operation("OnParticleEvent", &HumanAnimator::OnParticleEvent);
}

// Visits the parts in the order of m_Parts and skips the ones that this kind of human lacks.
template <class Action>
void HumanAnimator::DoForAllParts(Action inAction)
{
	for (PartBase* part : m_Parts)
	{
		if (part != nullptr)
		{
			inAction(*part);
		}
	}
}

void HumanAnimator::HandleCreated()
{
	SetupParts();
	// These are plain pointers to parts that the unique_ptr members own, so replacing a part later
	// would leave a dangling entry. The list must be filled before the base runs: its Watch asks
	// for the callback configuration, which is collected from m_Parts.
	m_Parts = {m_PartMovement.get(),     m_PartAttackMelee.get(), m_PartAttackShoot.get(), m_PartJump.get(),
	           m_PartHitReactions.get(), m_PartGrenade.get(),     m_PartScript.get()};
	AnimatorBase::HandleCreated();
	m_Spine = m_RagdollController ? m_RagdollController->GetBoneTransform(engine::BodyBone::Spine) : nullptr;
	if (m_Spine)
	{
		// Takes the first child as the second bone to bend, so the order of the children in the
		// skeleton matters. Without a child, m_Spine2 stays null and BendTowards does nothing.
		m_Spine2 = m_Spine->Children().empty() ? nullptr : m_Spine->Children().front();
	}
	else
	{
		engine::Log::Error("Can't find spine for humananimator");
	}
	// Must follow the base HandleCreated, which sets the animator that the parts receive by
	// reference.
	DoForAllParts([this](PartBase& inPart) { inPart.OnPartCreated(*Animator()); });
	m_EnemyInitializer = GetComponent<VisibilityNotifier>();
}

// Runs again whenever Watch binds another animator, so the parts have to be able to add their
// callbacks more than once.
AnimatorCallbacks HumanAnimator::GetAnimatorCallbackConfiguration()
{
	AnimatorCallbacks callbacks;
	DoForAllParts([&callbacks](PartBase& inPart) { inPart.GetAnimatorCallbackConfiguration(callbacks); });
	return callbacks;
}

void HumanAnimator::HandleEnabled()
{
	AnimatorBase::HandleEnabled();
	// Clears the death state before the parts start, as the object may be enabled again after a
	// death.
	Restart();
	DoForAllParts([](PartBase& inPart) { inPart.Randomize(); });
	// A second pass, so every part is randomized before the first one is enabled.
	DoForAllParts([](PartBase& inPart) { inPart.OnPartEnabled(); });
	if (m_EnemyInitializer)
	{
		for (const engine::Ref<OnWillRenderRedirectorWrapper>& redirector :
		     m_EnemyInitializer->m_OnWillRenderRedirectors)
		{
			if (redirector)
			{
				// HandleDisabled removes the same pair of object and method. Both walk the list of
				// the notifier, so a redirector taken out of it in between would keep its
				// subscription.
				redirector->AddOnWillRender({this, &HumanAnimator::RenderRedirectorOnWillRender});
			}
		}
	}
}

void HumanAnimator::HandleUpdate()
{
	// State changes are reported first, so the parts update with the states of this frame.
	AnimatorBase::HandleUpdate();
	DoForAllParts([](PartBase& inPart) { inPart.OnPartUpdate(); });
}

void HumanAnimator::HandleDisabled()
{
	DoForAllParts([](PartBase& inPart) { inPart.OnPartDisabled(); });
	if (m_EnemyInitializer)
	{
		for (const engine::Ref<OnWillRenderRedirectorWrapper>& redirector :
		     m_EnemyInitializer->m_OnWillRenderRedirectors)
		{
			if (redirector)
			{
				redirector->RemoveOnWillRender({this, &HumanAnimator::RenderRedirectorOnWillRender});
			}
		}
	}
}

void HumanAnimator::HandleDestroyed()
{
	// The parts still exist here; the unique_ptr members free them only with this object.
	DoForAllParts([](PartBase& inPart) { inPart.OnPartDestroyed(); });
}

void HumanAnimator::RenderRedirectorOnWillRender(const engine::Bounds&, BasicBrain*)
{
	// Stays set until ForceAimInDirection uses it up.
	m_IsAnimatorRunning = true;
}

void HumanAnimator::SetIsDeath(bool inValue)
{
	// Set before HandleDeath, so code that runs from there already gets false from CanHit when the
	// human dies.
	m_IsDeath = inValue;
	HandleDeath(inValue);
}

void HumanAnimator::Restart()
{
	SetIsDeath(false);
}

void HumanAnimator::HandleDeath(bool inIsDeath)
{
	SetParameter(ParametersID::ID_DEATH, inIsDeath);
	// The overload without an argument, called for a revival as well as for a death, after the
	// parameter is set.
	HandleDeath();
}

bool HumanAnimator::CanHit() const
{
	// A human without the part for hit reactions can be hit whenever it is alive.
	return !m_IsDeath && !(m_PartHitReactions != nullptr && m_PartHitReactions->IsTakingHits());
}

void HumanAnimator::SetUseAbility(int inValue)
{
	SetParameter(ParametersID::ID_ABILITY, inValue);
}

void HumanAnimator::SetRandomDeath(int inValue)
{
	SetParameter(ParametersID::ID_RANDOM_DEATH, inValue);
}

void HumanAnimator::ForceAimInDirection(const engine::Vector3& inDirection)
{
	// Reading the flag also clears it. BendTowards turns the bones from their current rotation, so
	// repeated calls on a pose that the animator has not written anew would add up.
	if (std::exchange(m_IsAnimatorRunning, false))
	{
		BendTowards(inDirection);
	}
}

void HumanAnimator::BendTowards(const engine::Vector3& inDirection)
{
	if (!m_Spine || !m_Spine2)
	{
		return;
	}
	const engine::Vector3 forward = Holder().Forward();
	// Height is dropped here, so the share depends only on how far the target is to the side, not
	// on how high it is.
	const engine::Vector3 ahead = engine::Vector3{inDirection.X, 0.0f, inDirection.Z}.Normalized();
	// Bends less the farther the target is to the side, and not at all if it is behind.
	const float share = std::max(0.0f, engine::Dot(forward, ahead)) * 0.5f;
	// Straight ahead the share is 0.5, at 60 degrees to the side 0.25, which bends by about 14
	// degrees. The limit matters for steep targets: 60 degrees up but straight ahead would give 30
	// and is cut to 22.5. This holds for an inDirection of unit length; a longer one would weigh
	// more in the interpolation.
	const engine::Quaternion bend = engine::RotateTowards(
	    engine::Quaternion(), engine::Quaternion::FromTo(forward, engine::Lerp(forward, inDirection, share)),
	    MAXIMAL_BEND);
	for (engine::SceneObject* bone : {m_Spine.Get(), m_Spine2.Get()})
	{
		// The bend stands on the left, so it is applied after the bone's own rotation and keeps
		// the animated pose underneath.
		bone->SetRotation(bend * bone->Rotation());
	}
}

void HumanAnimator::OnAttackFinished()
{
	CallIfPresent(m_PartAttackMelee, [&](auto& inPart) { inPart.HandleAttackFinished(); });
}

void HumanAnimator::OnSpecialAttackBegan(float inMultiplier)
{
	CallIfPresent(m_PartAttackMelee,
	              [&](auto& inPart) { inPart.OnSpecialAttackChanged(inMultiplier, AnimatorStateProgress::Began); });
}

void HumanAnimator::OnSpecialAttackEnded()
{
	// The end has no multiplier of its own, so 0 is passed along with Ended.
	CallIfPresent(m_PartAttackMelee,
	              [&](auto& inPart) { inPart.OnSpecialAttackChanged(0.0f, AnimatorStateProgress::Ended); });
}

void HumanAnimator::OnSpecialAttackEvent(int inEvent)
{
	CallIfPresent(m_PartAttackMelee, [&](auto& inPart) {
		// The number comes from the clip and is cast without a check, so it must be a value of the
		// enum, and renumbering the enum changes what existing clips trigger.
		inPart.OnSpecialAttackEvent(static_cast<::PartAttackMelee::SpecialAttackEvents>(inEvent));
	});
}

void HumanAnimator::OnTryChargedHitBegin(float inDamage)
{
	CallIfPresent(m_PartAttackMelee,
	              [&](auto& inPart) { inPart.HandleTryChargedHit(inDamage, AnimatorStateProgress::Began); });
}

void HumanAnimator::OnTryChargedHitEnd()
{
	CallIfPresent(m_PartAttackMelee,
	              [&](auto& inPart) { inPart.HandleTryChargedHit(0.0f, AnimatorStateProgress::Ended); });
}

void HumanAnimator::OnTryRegularHit(float inDamage)
{
	// Regular, push and stomp hits share this handler: the flag is true only for the push, and the
	// stomp passes a height of 0.1 instead of 0.7.
	CallIfPresent(m_PartAttackMelee, [&](auto& inPart) { inPart.HandleTryRegularHit(inDamage, false, HIT_HEIGHT); });
}

void HumanAnimator::OnTryPushHit(float inDamage)
{
	CallIfPresent(m_PartAttackMelee, [&](auto& inPart) { inPart.HandleTryRegularHit(inDamage, true, HIT_HEIGHT); });
}

void HumanAnimator::OnTryStompHit(float inDamage)
{
	CallIfPresent(m_PartAttackMelee, [&](auto& inPart) { inPart.HandleTryRegularHit(inDamage, false, STOMP_HEIGHT); });
}

void HumanAnimator::OnTrySmallAOEPushHit(float inDamage)
{
	CallIfPresent(m_PartAttackMelee, [&](auto& inPart) { inPart.HandleTryAOEHit(inDamage, SMALL_AREA, 0.0f); });
}

void HumanAnimator::OnGrenadeEquip()
{
	CallIfPresent(m_PartGrenade, [&](auto& inPart) {
		inPart.FireGrenadeThrowStateProgressEvent(GrenadeThrowStateProgress::SpawnInHand);
	});
}

void HumanAnimator::OnGrenadeThrow()
{
	CallIfPresent(m_PartGrenade,
	              [&](auto& inPart) { inPart.FireGrenadeThrowStateProgressEvent(GrenadeThrowStateProgress::Throw); });
}

void HumanAnimator::OnSpit()
{
	// A single moment within the clip, hence InProgress rather than Began or Ended.
	CallIfPresent(m_PartAttackShoot,
	              [&](auto& inPart) { inPart.OnSpitStateChanged(AnimatorStateProgress::InProgress); });
}

void HumanAnimator::OnSpitParameter(int inValue)
{
	CallIfPresent(m_PartAttackShoot, [&](auto& inPart) { inPart.OnSpitEvent(inValue); });
}

void HumanAnimator::OnShootBegin()
{
	CallIfPresent(m_PartAttackShoot, [&](auto& inPart) {
		inPart.FireShootStateChanged(::PartAttackShoot::ShootingState::StartedInstantly);
	});
}

void HumanAnimator::OnStepEvent(float inPower)
{
	CallIfPresent(m_PartMovement, [&](auto& inPart) { inPart.FireOnStepEvent(inPower); });
}

void HumanAnimator::OnSoundEvent(int inType)
{
	// As with special attacks, the clip's number must match the enum; the same goes for particles
	// below.
	CallIfPresent(m_PartScript,
	              [&](auto& inPart) { inPart.FireSoundEvent(static_cast<::PartScript::SoundEventType>(inType)); });
}

void HumanAnimator::OnParticleEvent(int inType)
{
	CallIfPresent(m_PartScript, [&](auto& inPart) {
		inPart.FireParticleEvent(static_cast<::PartScript::ParticleEventType>(inType));
	});
}
