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

// The animation of a computer-controlled human. It is made of parts, each with its own parameters and states; this
// component makes them, passes its life cycle and the clips' calls on to them, and bends the body towards its aim.
class HumanAnimator : public AnimatorBase
{
public:
	// None where the kind of human lacks that part. Set by whoever derives from this class.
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
	// Alive, and not staggering under a hit itself.
	bool CanHit() const;
	void SetUseAbility(int inValue);
	void SetRandomDeath(int inValue);
	// Bodies tell it after every hit; nothing is animated by it.
	void SetRelativeHP(float) {}
	void Restart() override;

	// Once a frame, after the animation. Only a body that somebody sees is bent, and not farther than it can.
	void ForceAimInDirection(const engine::Vector3& inDirection);
	// The same whether anybody sees it or not.
	void BendTowards(const engine::Vector3& inDirection);

	// What clips call.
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

protected:
	// Makes the parts.
	virtual void SetupParts() = 0;
	// The body has died, or begins a new life.
	virtual void HandleDeath() = 0;

	AnimatorCallbacks GetAnimatorCallbackConfiguration() override;

	std::unique_ptr<::PartMovement> m_PartMovement;
	std::unique_ptr<::PartAttackMelee> m_PartAttackMelee;
	std::unique_ptr<::PartAttackShoot> m_PartAttackShoot;
	std::unique_ptr<::PartJump> m_PartJump;
	std::unique_ptr<::PartHitReactions> m_PartHitReactions;
	std::unique_ptr<::PartGrenade> m_PartGrenade;
	std::unique_ptr<::PartScript> m_PartScript;

	// From the template.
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
	bool m_IsAnimatorRunning = false; // somebody has seen the body since it was last bent
};
