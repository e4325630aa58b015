#pragma once

#include "engine/maths/Shapes.h"
#include "engine/maths/Vector.h"
#include "game/characters/animation/AnimatorBase.h"
#include "game/characters/moves/PartAttackMelee.h"
#include "game/characters/moves/PartAttackShoot.h"
#include "game/characters/moves/PartGrenade.h"
#include "game/characters/moves/PartHitReactions.h"
#include "game/characters/moves/PartJump.h"
#include "game/characters/moves/PartMovement.h"
#include "game/characters/moves/PartScript.h"

#include <memory>
#include <vector>

class BasicBrain;
class RagdollController;
class VisibilityNotifier;

// Animation of an AI-controlled human, made of parts with their own animator parameters and states. Creates the parts,
// forwards lifecycle calls and animation events to them, and bends the spine towards the aim.
class HumanAnimator : public AnimatorBase
{
public:
	// nullptr if this kind of human lacks the part. Subclasses create the parts.
	::PartMovement* PartMovement() const { return m_PartMovement.get(); }
	::PartAttackMelee* PartAttackMelee() const { return m_PartAttackMelee.get(); }
	::PartAttackShoot* PartAttackShoot() const { return m_PartAttackShoot.get(); }
	::PartJump* PartJump() const { return m_PartJump.get(); }
	::PartHitReactions* PartHitReactions() const { return m_PartHitReactions.get(); }
	::PartGrenade* PartGrenade() const { return m_PartGrenade.get(); }
	::PartScript* PartScript() const { return m_PartScript.get(); }

	const ::PartMovement::Movement& MovementData() const { return m_MovementData; }
	const ::PartAttackMelee::AttackMeleeData& AttackMeleeData() const { return m_AttackMeleeData; }
	const ::PartJump::JumpData& JumpData() const { return m_JumpData; }
	const ::PartAttackShoot::AttackShootData& AttackShootData() const { return m_AttackShootData; }

	bool IsDeath() const { return m_IsDeath; }
	void SetIsDeath(bool inValue);
	// Alive and not playing a hit reaction.
	bool CanHit() const;
	void SetRandomDeath(int inValue);
	// Called after every hit; has no effect.
	void SetRelativeHP(float) {}
	void Restart() override;

	// Aim offset: bends the spine towards the aim. Call it once a frame, after the animation. Skipped unless the
	// character was rendered.
	void ForceAimInDirection(const engine::Vector3& inDirection);
	// Like `ForceAimInDirection`, but also for characters out of view.
	void BendTowards(const engine::Vector3& inDirection);

	// Called by animation clips.
	void OnAttackFinished();
	void OnSpecialAttackBegan(float inMultiplier);
	void OnSpecialAttackEnded();
	void OnSpecialAttackEvent(int inEvent);
	void OnTryChargedHitBegin(float inDamage);
	void OnTryChargedHitEnd();
	void OnTryRegularHit(float inDamage);
	void OnTryPushHit(float inDamage);
	void OnTryStompHit(float inDamage);
	void OnTrySmallAOEPushHit(float inDamage);
	void OnGrenadeEquip();
	void OnGrenadeThrow();
	void OnSpit();
	void OnSpitParameter(int inValue);
	void OnShootBegin();
	void OnStepEvent(float inPower);
	void OnSoundEvent(int inType);
	void OnParticleEvent(int inType);

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void SetUseAbility(int inValue);

protected:
	virtual void SetupParts() = 0;
	// Called on death and on respawn.
	virtual void HandleDeath() = 0;

	AnimatorCallbacks GetAnimatorCallbackConfiguration() override;

	std::unique_ptr<::PartMovement> m_PartMovement;
	std::unique_ptr<::PartAttackMelee> m_PartAttackMelee;
	std::unique_ptr<::PartAttackShoot> m_PartAttackShoot;
	std::unique_ptr<::PartJump> m_PartJump;
	std::unique_ptr<::PartHitReactions> m_PartHitReactions;
	std::unique_ptr<::PartGrenade> m_PartGrenade;
	std::unique_ptr<::PartScript> m_PartScript;

	// Set in the template.
	::PartMovement::Movement m_MovementData;
	::PartAttackMelee::AttackMeleeData m_AttackMeleeData;
	::PartAttackShoot::AttackShootData m_AttackShootData;
	::PartJump::JumpData m_JumpData;
	::PartHitReactions::HitReactionData m_HitReactionData;
	::PartScript::ScriptData m_ScriptData;
	::PartGrenade::GrenadeData m_GrenadeData;

private:
	template <class Action>
	void DoForAllParts(Action inAction);
	void HandleDeath(bool inIsDeath);
	void RenderRedirectorOnWillRender(const engine::Bounds& inBounds, BasicBrain* inBrain);

	engine::Ref<RagdollController> m_RagdollController;
	std::vector<PartBase*> m_Parts;
	engine::Ref<engine::SceneObject> m_Spine;
	engine::Ref<engine::SceneObject> m_Spine2;
	engine::Ref<VisibilityNotifier> m_EnemyInitializer;
	bool m_IsDeath = false;
	bool m_IsAnimatorRunning = false; // rendered since the spine was last bent
};
