#pragma once

#include "engine/animation/BodyBone.h"
#include "game/ai/controllers/AIController.h"
#include "game/ai/controllers/StandardMoveHandler.h"
#include "game/characters/moves/PartAttackShoot.h"
#include "game/defs/characters/DestructionDefs.h"

class AIAbilityBase;
class BodyPartStatus;
class DissolvingHumanStatus;
class HumanAnimator;
class HumanStatus;
class RagdollController;
namespace Fetchwell::AssetLoading::AssetLoaders
{
class Weapon3PVManipulator;
} // namespace Fetchwell::AssetLoading::AssetLoaders
struct HitInfo;

// AI controller of a human: turns the brain's requests into animation, and reports poses, hits and failed paths back to
// the brain.
class HumanController : public AIController
{
public:
	// The side of the body from which an attack comes.
	enum class AttackFromSide
	{
		Left = 0,
		Right = 1,
		Front = 2,
		Back = 3
	};

	// Initial pose, set by spawners.
	void SetPose(EnemyDefs::TargetHumanPosition inPose);

	// --- Ragdoll and freezing ---
	bool CanDoRagdoll() const;
	// Start the task on this component. With inMonitorStandUp, the body stands up once it has come to rest.
	engine::Task SwitchToRagdoll(float inForce, engine::Vector3 inDirection, bool inMonitorStandUp);
	void SwitchToFreeze();

	void OnLegHit(float inDamage, EnemyDefs::HitFromSide inReaction);
	void ApplyBigHitToLegs();

	static AttackFromSide GetHitSide(const engine::SceneObject& inBody, const HitInfo* inHit);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleLateUpdate() override;

	// --- Not called yet ---
	// Initial speed, set by spawners.
	void SetMoveSpeed(EnemyDefs::TargetHumanMoveSpeed inSpeed);
	void SwitchToUnFreeze(bool inUseSpeedBeforeFreeze) { Unfreeze(inUseSpeedBeforeFreeze, true); }
	void SwitchToLevitate(bool inUseSpeedBeforeFreeze) { Unfreeze(inUseSpeedBeforeFreeze, false); }

protected:
	using DamageType = DestructionDefs::DamageType;
	using Progress = ReactionDefs::AnimatorStateProgress;

	virtual IMoveHandler* GetDoNotMoveHandler() = 0;
	virtual IMoveHandler* GetStandartMoveHandler() = 0;
	virtual void HumanStatusOnDamageReceived(float inDamage, float inRemainingSP, float inRemainingHP, DamageType,
	                                         const HitInfo* inHit, bool inIsTransferred);
	virtual void HumanStatusOnDestruction(float inRemainingHP, DamageType inType, const HitInfo* inHit);
	void SetupBrainMemory() override;

	StandardMoveHandler::MoveParameters& GetMoveParameters() { return m_MoveParameters; }

	engine::Ref<HumanAnimator> m_HumanAnimator;
	engine::Ref<HumanStatus> m_HumanStatus;
	engine::Ref<Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulator> m_Weapon3PVManipulator;

private:
	friend class NetHumanState; // armour makes the body slower

	void ListenToBody();
	void ListenToBodyParts();

	// --- Requests of the brain ---
	void HandleRequestedMoveSpeed(EnemyDefs::TargetHumanMoveSpeed inValue);
	void HandleMoveSpeed(EnemyDefs::ActualHumanMoveSpeed inValue);
	void SetCollider(EnemyDefs::ActualHumanPosition inPose);
	void HandleUsePathFromMemory(bool inValue);
	void HandleAttackMelee(bool inValue);
	void HandleAttackShoot(bool inValue);
	void HandleAttackBlind(bool inValue);
	void HandleAttackPower(EnemyDefs::AttackPower inValue);
	void HandleAttackSide(EnemyDefs::AttackSide inValue);
	void HandleCrouch(bool inValue);
	engine::Task CrouchIfItLasts();
	void HandleThrowGrenade(EnemyDefs::GrenadeAttackType inValue);
	void HandleScriptAnimation(EnemyDefs::ScriptEventType inValue);

	// --- Animator events ---
	void HandleCustomAnimationState(Progress inProgress);
	void HandleScriptAnimationState(Progress inProgress);
	void HandleMeleeState(EnemyDefs::AttackPower, Progress inProgress);
	void HandleShootState(PartAttackShoot::ShootingState inState);
	void HandleTakingHits(Progress inProgress);
	void HandleRagdollState(Progress inProgress);
	void HandleTryAOEHit(float inDamage, float inRadius, float inForce);

	void HandleAbilityLoaded(AIAbilityBase& inAbility);
	engine::Task DisableBrainComponent(int inTaskID);

	// --- Paths ---
	void AIAgentPathOnPathCompleted(const engine::Vector3& inStart, const engine::Vector3& inEnd,
	                                const std::vector<engine::Vector3>& inPoints);
	void AIAgentPathOnPathFailed(int inCount);
	engine::Task MoveToStartingPosition(int inTaskID);

	// --- Hits ---
	template <EnemyDefs::HitFromSide Reaction>
	void HandleArmHit(float inDamage, float, float, DamageType, const HitInfo* inHit, bool inIsTransferred);
	template <EnemyDefs::HitFromSide Reaction>
	void HandleLegHit(float inDamage, float, float, DamageType, const HitInfo*, bool inIsTransferred);
	void HandleHeadHit(float inDamage, float, float, DamageType, const HitInfo*, bool);
	void HandleBodyHit(float inDamage, float, float, DamageType, const HitInfo* inHit, bool inIsTransferred);
	void HandleBodyPartDestroyed(engine::BodyBone inBone, DamageType, const HitInfo* inHit);
	void HandleForce(float inForce, const HitInfo* inHit, bool);
	float GetHitPower(float inDamage) const;
	void DoSmallHit(EnemyDefs::HitFromSide inReaction, float inPower);
	engine::Task SwitchBackTakeHit();
	engine::Task ApplyImpulse(float inForce, engine::Vector3 inDirection);

	engine::Task StandUp(engine::Vector3 inOldTarget, int inTaskID);
	void Unfreeze(bool inUseSpeedBeforeFreeze, bool inUseGravity);

	StandardMoveHandler::MoveParameters m_MoveParameters; // from the template

	engine::Vector3 m_OriginalColliderOffset;
	float m_OriginalColliderHeight = 0.0f;
	engine::Ref<RagdollController> m_RagdollController;

	bool m_MustStopFire = false; // at the end of the frame
	engine::TaskHandle m_Crouching;
	int m_DisableBrainComponentTaskID = 0;
	int m_RagdollTaskID = 0;
	engine::Vector3 m_LastValidTargetBeforeRagdoll;
	engine::Vector3 m_SpeedBeforeFreeze;

	int m_ResetTaskID = 0;
	bool m_IsResettingRunning = false;
	int m_PathSearchFails = 0; // repeated path searches since the body was enabled
};
