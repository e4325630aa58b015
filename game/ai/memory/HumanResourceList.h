#pragma once

// The blackboard of a humanoid body: one value per line, with its access, type, name and initial value.
//
//     LOCK   nodes write it under a lock, the body without one
//     KEPT   like LOCK, but a respawn doesn't reset it
//     BODY   only the body writes it
//     OPEN   like LOCK, but other code may also write it without a lock
//
// Time stamps are seconds of game time; -1: not set. Those that begin with Next block a desire until then.
#define HUMAN_RESOURCES(LOCK, KEPT, BODY, OPEN)                                                                        \
	/* Movement */                                                                                                     \
	LOCK(engine::Vector3, MovePosition, {})                                                                            \
	LOCK(bool, UsePathFinding, true)                                                                                   \
	LOCK(EnemyDefs::ActualHumanMoveSpeed, MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Slow)                            \
	BODY(EnemyDefs::TargetHumanMoveSpeed, RequestedMoveSpeed, EnemyDefs::TargetHumanMoveSpeed::LetAIDecide)            \
	LOCK(bool, UsePathFromMemory, false) /* takes LastComputedPathOutOfAgent; resets itself */                         \
	OPEN(std::shared_ptr<AIPathHistory>, LastNPathPositions, std::make_shared<AIPathHistory>(25, 1.0f))                \
	/* Looking and aiming */                                                                                           \
	LOCK(engine::Vector3, LookDirection, {})                                                                           \
	LOCK(engine::Ref<engine::SceneObject>, LookTransform, nullptr) /* has priority over LookDirection */               \
	LOCK(bool, Aim, false)                                                                                             \
	OPEN(engine::Vector3, WindowTargetTransform, {}) /* centre of the window to shoot out */                           \
	/* Pose */                                                                                                         \
	LOCK(bool, Crouch, false)                                                                                          \
	BODY(EnemyDefs::ActualCrouch, IsCrouching, EnemyDefs::ActualCrouch::Standing)                                      \
	LOCK(EnemyDefs::LeanPose, LeanPose, EnemyDefs::LeanPose::None)                                                     \
	BODY(EnemyDefs::LeanPose, ActualLeanPose, EnemyDefs::LeanPose::None)                                               \
	BODY(EnemyDefs::TargetHumanPosition, RequestedPose, EnemyDefs::TargetHumanPosition::Standing)                      \
	LOCK(EnemyDefs::ActualHumanPosition, ActualPose, EnemyDefs::ActualHumanPosition::Standing)                         \
	LOCK(bool, Jump, false)                                                                                            \
	BODY(bool, IsJumping, false)                                                                                       \
	/* Attacks */                                                                                                      \
	LOCK(bool, AttackMelee, false)                                                                                     \
	LOCK(bool, AttackShoot, false)                                                                                     \
	LOCK(double, EnemySeenTimeStamp, -1.0)  /* last sight of an enemy whom it could shoot */                           \
	LOCK(double, HasReactedTimeStamp, -1.0) /* end of the reaction time */                                             \
	LOCK(bool, AttackBlind, false)          /* blind fire over a cover */                                              \
	LOCK(EnemyDefs::AttackPower, AttackPower, EnemyDefs::AttackPower::Unknown)                                         \
	LOCK(EnemyDefs::AttackSide, AttackSide, EnemyDefs::AttackSide::Unknown)                                            \
	BODY(EnemyDefs::AttackType, IsAttacking, EnemyDefs::AttackType::None)                                              \
	BODY(EnemyDefs::AttackType, IsAttackingOnMine, EnemyDefs::AttackType::None)                                        \
	BODY(bool, CanAttack, false)                                                                                       \
	LOCK(bool, Reload, false)                                                                                          \
	BODY(bool, IsReloading, false)                                                                                     \
	BODY(bool, CanReload, false)                                                                                       \
	BODY(bool, IsMagazineLow, false)                                                                                   \
	LOCK(EnemyDefs::GrenadeAttackType, ThrowGrenade, EnemyDefs::GrenadeAttackType::None)                               \
	BODY(bool, IsThrowingGrenade, false)                                                                               \
	LOCK(double, MoveSlowAfterThrowingGrenadeUntilTimestamp, -1.0)    /* also for a mine */                            \
	LOCK(double, NextAllowedShootingAfterGrenadeThrowTimestamp, -1.0) /* also for a syringe or a mine */               \
	KEPT(double, NextThrowTimeStamp)                                                                                   \
	LOCK(bool, IsShootingOnWindow, false)                                                                              \
	LOCK(EnemyDefs::WeaponType, CurrentWeapon, EnemyDefs::WeaponType::Primary)                                         \
	/* Covers */                                                                                                       \
	LOCK(bool, IsInCover, false)                                                                                       \
	KEPT(bool, IsMovingToCover)                                                                                        \
	LOCK(engine::Ref<GroundCover>, LatestCover, nullptr) /* the last one that it reached */                            \
	LOCK(bool, IsAfterMovingToCoverNearSafe, false)                                                                    \
	LOCK(double, NextMoveToCoverTimeStamp, -1.0)                                                                       \
	/* Safes */                                                                                                        \
	LOCK(bool, IsNearSafe, false)                                                                                      \
	LOCK(bool, IsDrilling, false)                                                                                      \
	LOCK(bool, IsGuardingSafe, false)                                                                                  \
	LOCK(bool, IsAfterGuardingSafe, false)                                                                             \
	LOCK(double, NextMoveToSafeTimeStamp, -1.0)                                                                        \
	LOCK(double, NextMoveToNearSafeTimeStamp, -1.0)                                                                    \
	/* Approach and retreat */                                                                                         \
	LOCK(bool, IsNearTarget, false)                                                                                    \
	KEPT(bool, IsMovingToTarget)                                                                                       \
	LOCK(bool, IsMovingBack, false)                                                                                    \
	LOCK(bool, IsFarEnoughFromTarget, false)                                                                           \
	LOCK(double, NextMoveToTargetTimeStamp, -1.0)                                                                      \
	LOCK(double, NextGoBackTimeStamp, -1.0)                                                                            \
	LOCK(double, NextBattleTimeStamp, -1.0)                                                                            \
	/* Hits and flashes */                                                                                             \
	BODY(bool, IsTakingHits, false)                                                                                    \
	BODY(std::shared_ptr<::DamageInfoList>, DamageInfoList, std::make_shared<::DamageInfoList>())                      \
	BODY(double, HurtTimeStamp, -1.0)       /* last damage by another character */                                     \
	OPEN(double, ShotPassedTimeStamp, -1.0) /* last near miss by an enemy */                                           \
	LOCK(bool, IsReactingOnFlash, false)                                                                               \
	LOCK(bool, ReactionTargetSet, false)                                                                               \
	OPEN(engine::Vector3, FlashPosition, {})                                                                           \
	OPEN(double, FlashHitTimestamp, -1.0)                                                                              \
	OPEN(double, FlashHitDuration, -1.0)                                                                               \
	BODY(bool, LeftLegDestroyed, false)                                                                                \
	BODY(bool, RightLegDestroyed, false)                                                                               \
	BODY(bool, LeftArmDestroyed, false)                                                                                \
	BODY(bool, RightArmDestroyed, false)                                                                               \
	/* Scripts, voices and abilities */                                                                                \
	BODY(ReactionDefs::AnimatorStateProgress, ScriptAnimationProgress, ReactionDefs::AnimatorStateProgress::Unknown)   \
	LOCK(bool, Scream, false)                                                                                          \
	BODY(bool, IsScreaming, false)                                                                                     \
	LOCK(bool, Vomit, false)                                                                                           \
	LOCK(bool, Spit, false)                                                                                            \
	BODY(bool, IsSpitting, false)                                                                                      \
	BODY(EnemyDefs::CloakStatus, CloakStatus, EnemyDefs::CloakStatus::Unknown)                                         \
	OPEN(std::shared_ptr<AbilityWrapper>, Ability, {})                                                                 \
	OPEN(engine::Ref<AbilityHint>, TargetAbilityHint, nullptr)                                                         \
	KEPT(double, NextAmmoDropTimeStamp)
