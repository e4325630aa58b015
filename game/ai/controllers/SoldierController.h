#pragma once

#include "engine/core/Subscriptions.h"
#include "game/ai/controllers/HumanController.h"

#include <memory>

class Cover;
class SoldierAnimator;

// AI controller of police and bots. In addition to HumanController, it leans out of cover, crouches, vaults, aims and
// reloads.
class SoldierController final : public HumanController
{
public:
	// While the body leans, vaults, or goes into or out of a crouch, it doesn't follow its path.
	void SelectMoveHandler();
	// Moves out of the cover to inTo, or back.
	void Lean(EnemyDefs::LeanPose inPose, const engine::Vector3& inFrom, const engine::Vector3& inTo);

	static void Describe(engine::TypeDescription& outType) { HumanController::Describe(outType); }
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleUpdate() override;
	void HandleLateUpdate() override;

protected:
	void SetupMoveHandlers() override;
	IMoveHandler* GetDoNotMoveHandler() override { return m_DoNotMoveHandler.get(); }
	IMoveHandler* GetStandartMoveHandler() override { return m_StandardMoveHandler.get(); }
	void HumanStatusOnDamageReceived(float inDamage, float inRemainingSP, float inRemainingHP, DamageType inType,
	                                 const HitInfo* inHit, bool inIsTransferred) override;
	void HumanStatusOnDestruction(float inRemainingHP, DamageType inType, const HitInfo* inHit) override;

private:
	void ListenToResources();
	void ListenToAnimator();

	void HandleRequestedPose(EnemyDefs::TargetHumanPosition inValue);
	void HandleReload(bool inValue);
	void HandleAim(bool inValue);
	void HandleLeanPose(EnemyDefs::LeanPose inValue);

	void HandleChangingPose(Progress, EnemyDefs::ActualHumanPosition inPose);
	void HandleLeanState(EnemyDefs::LeanPose inPose, Progress inProgress);
	void HandleCrouchState(bool inIsCrouching, Progress inProgress);
	void HandleThrowState(Progress inProgress);
	void HandleSoldierMeleeState(EnemyDefs::AttackPower, Progress inProgress);
	void HandleObstacleState(Progress inProgress);

	void HandleCanShoot(bool inValue);
	void HandleCanReload(bool inValue);
	void HandleIsReloading(bool inValue);
	void HandleLimbLost(engine::BodyBone inBone, DamageType inType, const HitInfo* inHit);

	void CheckLean();
	void AimUpperBody();
	engine::Task LeanTask(EnemyDefs::LeanPose inPose, engine::Vector3 inFrom, engine::Vector3 inTo, int inTaskID);

	engine::Ref<SoldierAnimator> m_SoldierAnimator;
	engine::Subscriptions m_AnimatorSubscriptions; // only while alive
	std::unique_ptr<StandardMoveHandler> m_StandardMoveHandler;
	std::unique_ptr<IMoveHandler> m_DoNotMoveHandler;
	bool m_IsLeaning = false;
	bool m_CrouchTransitionRunning = false;
	bool m_IsMovingOverObstacle = false;
	engine::Vector3 m_OldPosition; // before it leaned
	engine::Vector3 m_TargetLeanPosition;
	int m_LeanTaskID = 0;
};

// Plays a pain sound on some hits.
class SoldierSoundActions final : public engine::Component
{
public:
	void HandleEnabled() override;

private:
	void HumanStatusOnDamageReceived(float, float, float inRemainingHP, DestructionDefs::DamageType, const HitInfo*,
	                                 bool);
};

// Forwards animation events. Sits beside the animator.
class SoldierAnimationForwarder final : public engine::Component
{
public:
	void OnGrenadeThrow();

	static void Describe(engine::TypeDescription& outType);
};
