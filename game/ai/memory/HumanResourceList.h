#pragma once

// All resources of a humanoid body, one a line: who may write it, its type, its name, and what a new life begins with.
//
//     LOCK   nodes write it under a lock, the body as it likes
//     KEPT   the same, but a new life begins with the old value
//     BODY   only the body writes it
//     OPEN   like LOCK, and whoever holds it may write without a lock
//
// Points in time are seconds of game time, -1 is none. Those that begin with Next hold a desire back until then.
#define HUMAN_RESOURCES(LOCK, KEPT, BODY, OPEN)                                                                        \
	/* Where to go and how */                                                                                          \
	LOCK(engine::Vector3, MovePosition, {})                                                                            \
	LOCK(bool, UsePathFinding, true)                                                                                   \
	LOCK(EnemyDefs::ActualHumanMoveSpeed, MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Slow)                            \
	BODY(EnemyDefs::TargetHumanMoveSpeed, RequestedMoveSpeed, EnemyDefs::TargetHumanMoveSpeed::LetAIDecide)            \
	LOCK(bool, UsePathFromMemory, false) /* the path that the memory's targets keep; falls back to false */            \
	OPEN(std::shared_ptr<AIPathHistory>, LastNPathPositions, std::make_shared<AIPathHistory>(25, 1.0f))                \
	/* Where to look and aim */                                                                                        \
	LOCK(engine::Vector3, LookDirection, {})                                                                           \
	LOCK(engine::Ref<engine::SceneObject>, LookTransform, nullptr) /* before the direction */                          \
	LOCK(bool, Aim, false)                                                                                             \
	OPEN(engine::Vector3, WindowTargetTransform, {}) /* the point in a window that is to be shot out */                \
	/* The pose */                                                                                                     \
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
	LOCK(double, EnemySeenTimeStamp, -1.0)  /* anybody whom it could shoot, the last time */                           \
	LOCK(double, HasReactedTimeStamp, -1.0) /* to him; from then on it fires */                                        \
	LOCK(bool, AttackBlind, false)          /* over the edge of a cover */                                             \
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
	LOCK(double, MoveSlowAfterThrowingGrenadeUntilTimestamp, -1.0)                                                     \
	LOCK(double, NextAllowedShootingAfterGrenadeThrowTimestamp, -1.0)                                                  \
	KEPT(double, NextThrowTimeStamp)                                                                                   \
	LOCK(bool, IsShootingOnWindow, false)                                                                              \
	LOCK(EnemyDefs::WeaponType, CurrentWeapon, EnemyDefs::WeaponType::Primary)                                         \
	/* Covers */                                                                                                       \
	LOCK(bool, IsInCover, false)                                                                                       \
	KEPT(bool, IsMovingToCover)                                                                                        \
	LOCK(engine::Ref<GroundCover>, LatestCover, nullptr) /* where it arrived last */                                   \
	LOCK(bool, IsAfterMovingToCoverNearSafe, false)                                                                    \
	LOCK(double, NextMoveToCoverTimeStamp, -1.0)                                                                       \
	/* Safes */                                                                                                        \
	LOCK(bool, IsNearSafe, false)                                                                                      \
	LOCK(bool, IsDrilling, false)                                                                                      \
	LOCK(bool, IsGuardingSafe, false)                                                                                  \
	LOCK(bool, IsAfterGuardingSafe, false)                                                                             \
	LOCK(double, NextMoveToSafeTimeStamp, -1.0)                                                                        \
	LOCK(double, NextMoveToNearSafeTimeStamp, -1.0)                                                                    \
	/* Towards the enemy and away from him */                                                                          \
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
	BODY(double, HurtTimeStamp, -1.0)       /* by somebody else, the last time */                                      \
	OPEN(double, ShotPassedTimeStamp, -1.0) /* an enemy's and close by, the last time */                               \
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
