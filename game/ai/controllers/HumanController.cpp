#include "game/ai/controllers/HumanController.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "game/abilities/runtime/AssetLoader_Abilities.h"
#include "game/ai/framework/BaseBrain_Component.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/nodes/abilities/AbilityWrapper.h"
#include "game/ai/paths/AIAgentPath.h"
#include "game/characters/animation/HumanAnimator.h"
#include "game/characters/health/HitInfo.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/ragdoll/RagdollController.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/fx/audio/HumanAudioHolder.h"
#include "game/weapons/explosives/ExplosiveObject.h"
#include "game/weapons/holders/Weapon3PVManipulator.h"

#include <utility>

namespace
{

using engine::Vector3;

constexpr float LYING_SHARE = 0.4f;      // of the height of a standing body
constexpr float DAMAGE_FADE = 5.0f;      // per frame
constexpr float FARTHEST_END2 = 4.0f;    // from path end to target, squared metres
constexpr float FARTHEST_START2 = 36.0f; // from path start to body, squared metres
constexpr int FAILED_AT_ONCE = 3;
constexpr int RESETS_UNTIL_DEATH = 3;
constexpr float SECONDS_UNTIL_RESET = 3.0f;

} // namespace

void HumanController::Describe(engine::TypeDescription& outType)
{
	AIController::Describe(outType);
	outType.Field("m_MoveParameters", &HumanController::m_MoveParameters);
}

void HumanController::HandleCreated()
{
	AIController::HandleCreated();
	m_HumanAnimator = GetComponent<HumanAnimator>();
	m_HumanStatus = GetComponent<HumanStatus>();
	m_RagdollController = GetComponentInChildren<RagdollController>(true);
	m_Weapon3PVManipulator = GetComponent<Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulator>();
	if (m_CharacterController)
	{
		m_OriginalColliderOffset = m_CharacterController->Center();
		m_OriginalColliderHeight = m_CharacterController->Height();
	}
}

void HumanController::HandleStarted()
{
	if (m_Weapon3PVManipulator && m_Memory != nullptr)
	{
		m_Weapon3PVManipulator->SetOwner(m_Memory->HumanBrain.Get(), m_CharacterController.Get());
	}
	if (auto* abilities = GetComponentInChildren<Fetchwell::AssetLoading::AssetLoaders::AssetLoader_AIAbilities>())
	{
		abilities->OnAbilityLoaded.Add(this, &HumanController::HandleAbilityLoaded);
	}
}

void HumanController::SetupBrainMemory()
{
	AIController::SetupBrainMemory();
	if (m_Memory != nullptr)
	{
		m_Memory->HumanResources = m_Resources;
		m_Memory->Audio.AudioHolder = GetComponentInChildren<HumanAudioHolder>(true);
	}
}

void HumanController::HandleEnabled()
{
	AIController::HandleEnabled();
	ListenToBody();
	auto& status = m_Memory->Status;
	status.IsInRagdoll = false;
	status.CanStand = m_HumanAnimator->MovementData().m_CanStand;
	status.CanLieProne = m_HumanAnimator->MovementData().m_CanLieProne;
	status.CanJumpStandart = m_HumanAnimator->JumpData().m_CanJumpStandart;
	status.CanJumpToProne = m_HumanAnimator->JumpData().m_CanJumpToProne;
	status.CanScream = m_HumanAnimator->AttackMeleeData().m_CanScream;
	status.CanVomit = m_HumanAnimator->AttackMeleeData().m_CanVomit;
	status.CanSpitDistance = m_HumanAnimator->AttackShootData().m_CanSpit;
	m_IsResettingRunning = false;
	m_PathSearchFails = 0;
}

void HumanController::HandleDisabled()
{
	++m_DisableBrainComponentTaskID;
	++m_RagdollTaskID;
}

void HumanController::ListenToBody()
{
	if (m_AIAgentPath)
	{
		Listen(m_AIAgentPath->OnPathCompleted, &HumanController::AIAgentPathOnPathCompleted);
		Listen(m_AIAgentPath->OnPathFailed, &HumanController::AIAgentPathOnPathFailed);
	}
	if (m_HumanStatus)
	{
		Listen(m_HumanStatus->OnDamageReceived, &HumanController::HumanStatusOnDamageReceived);
		Listen(m_HumanStatus->OnDestruction, &HumanController::HumanStatusOnDestruction);
		Listen(m_HumanStatus->OnForceReceived, &HumanController::HandleForce);
		Listen(m_HumanStatus->OnBodyPartDestroyed, &HumanController::HandleBodyPartDestroyed);
		ListenToBodyParts();
	}
	Listen(m_Memory->Script.ScriptAnimation.OnValueChanged, &HumanController::HandleScriptAnimation);
	if (m_HumanAnimator)
	{
		HumanAnimator& animator = *m_HumanAnimator;
		Listen(animator.OnCustomAnimationChanged, &HumanController::HandleCustomAnimationState);
		Listen(animator.PartHitReactions()->OnTakingHitsChanged, &HumanController::HandleTakingHits);
		Listen(animator.PartScript()->OnScriptAnimationChanged, &HumanController::HandleScriptAnimationState);
		Listen(animator.PartMovement()->OnRagdollStateChanged, &HumanController::HandleRagdollState);
		Listen(animator.PartAttackMelee()->OnTryAOEHitChanged, &HumanController::HandleTryAOEHit);
		Listen(animator.PartAttackMelee()->OnAttackStateChanged, &HumanController::HandleMeleeState);
		Listen(animator.PartAttackShoot()->OnAttackStateChanged, &HumanController::HandleShootState);
	}
	HumanResourcesInternal& resources = *m_ResourcesInternal;
	Listen(resources.m_RequestedMoveSpeed.OnValueChanged, &HumanController::HandleRequestedMoveSpeed);
	Listen(resources.m_ActualPose.OnValueChanged, &HumanController::SetCollider);
	Listen(resources.m_UsePathFromMemory.OnValueChanged, &HumanController::HandleUsePathFromMemory);
	Listen(resources.m_AttackMelee.OnValueChanged, &HumanController::HandleAttackMelee);
	Listen(resources.m_AttackShoot.OnValueChanged, &HumanController::HandleAttackShoot);
	Listen(resources.m_AttackBlind.OnValueChanged, &HumanController::HandleAttackBlind);
	Listen(resources.m_AttackPower.OnValueChanged, &HumanController::HandleAttackPower);
	Listen(resources.m_AttackSide.OnValueChanged, &HumanController::HandleAttackSide);
	Listen(resources.m_Crouch.OnValueChanged, &HumanController::HandleCrouch);
	Listen(resources.m_MoveSpeed.OnValueChanged, &HumanController::HandleMoveSpeed);
	Listen(resources.m_ThrowGrenade.OnValueChanged, &HumanController::HandleThrowGrenade);
}

void HumanController::HandleLateUpdate()
{
	AIController::HandleLateUpdate();
	if (std::exchange(m_MustStopFire, false) && m_Weapon3PVManipulator)
	{
		m_Weapon3PVManipulator->StopFire();
	}
	if (m_Memory == nullptr || !m_Memory->RootTransform)
	{
		return;
	}
	m_Memory->Movement.m_ControllerVelocity = m_CharacterController->Velocity();
	m_ResourcesInternal->m_DamageInfoList.GetValue()->ReduceDamage(DAMAGE_FADE);
	m_ResourcesInternal->m_LastNPathPositions.GetValue()->Update(m_Memory->RootTransform->Position());
}

void HumanController::HandleRequestedMoveSpeed(EnemyDefs::TargetHumanMoveSpeed inValue)
{
	if (inValue != EnemyDefs::TargetHumanMoveSpeed::LetAIDecide)
	{
		m_ResourcesInternal->m_MoveSpeed.SetValue(inValue == EnemyDefs::TargetHumanMoveSpeed::Slow
		                                              ? EnemyDefs::ActualHumanMoveSpeed::Slow
		                                              : EnemyDefs::ActualHumanMoveSpeed::Fast);
	}
}

void HumanController::HandleMoveSpeed(EnemyDefs::ActualHumanMoveSpeed inValue)
{
	m_HumanAnimator->PartMovement()->SetHumanMoveSpeed(inValue);
}

void HumanController::SetCollider(EnemyDefs::ActualHumanPosition inPose)
{
	const float share = inPose == EnemyDefs::ActualHumanPosition::LieProne ? LYING_SHARE : 1.0f;
	m_CharacterController->SetCenter(m_OriginalColliderOffset * share);
	m_CharacterController->SetHeight(m_OriginalColliderHeight * share);
}

void HumanController::HandleUsePathFromMemory(bool inValue)
{
	if (!inValue)
	{
		return;
	}
	if (const auto& path = m_Memory->Targets.LastComputedPathOutOfAgent.Value())
	{
		m_AIAgentPath->ForceSetPath(path);
	}
	m_ResourcesInternal->m_UsePathFromMemory.SetValue(false);
}

void HumanController::HandleAttackMelee(bool inValue)
{
	m_HumanAnimator->PartAttackMelee()->SetAttack(inValue);
}

void HumanController::HandleAttackShoot(bool inValue)
{
	m_HumanAnimator->PartMovement()->ForceWalk();
	m_HumanAnimator->PartAttackShoot()->SetShoot(inValue);
	// Not at once: in the same brain tick, another behaviour may go on shooting. The animator wouldn't notice the
	// interruption, so nothing would start the gun again.
	m_MustStopFire = !inValue;
}

void HumanController::HandleAttackBlind(bool inValue)
{
	m_HumanAnimator->PartAttackShoot()->SetShootBlind(inValue);
}

void HumanController::HandleAttackPower(EnemyDefs::AttackPower inValue)
{
	m_HumanAnimator->PartAttackMelee()->SetAttackPower(inValue);
}

void HumanController::HandleAttackSide(EnemyDefs::AttackSide inValue)
{
	m_HumanAnimator->PartAttackMelee()->SetAttackSide(inValue);
}

void HumanController::HandleCrouch(bool inValue)
{
	m_Crouching.Stop();
	if (inValue)
	{
		m_Crouching = StartTask(CrouchIfItLasts());
	}
	else
	{
		m_HumanAnimator->PartMovement()->SetIsCrouching(false);
	}
}

// Crouches only if the request lasts. After vaulting, a character crouches behind the obstacle, but its brain mostly
// makes it stand up again within a few ticks. Clients show the landing later and would skip such a short crouch, so
// their players would shoot over the character.
engine::Task HumanController::CrouchIfItLasts()
{
	constexpr double SECONDS_TO_LAST = 0.5;
	do
	{
		co_await engine::Seconds(SECONDS_TO_LAST);
	} while (m_Memory->Script.IsBarAnimationRunning); // may be vaulting the next obstacle already
	if (m_ResourcesInternal->m_Crouch.GetValue() && !m_HumanStatus->IsDeath())
	{
		m_HumanAnimator->PartMovement()->SetIsCrouching(true);
	}
}

void HumanController::HandleThrowGrenade(EnemyDefs::GrenadeAttackType inValue)
{
	m_HumanAnimator->PartGrenade()->SetThrowGrenade(static_cast<int>(inValue));
}

void HumanController::HandleScriptAnimation(EnemyDefs::ScriptEventType inValue)
{
	const Progress progress = m_ResourcesInternal->m_ScriptAnimationProgress.GetValue();
	if (inValue != EnemyDefs::ScriptEventType::None && progress != Progress::Unknown && progress != Progress::Ended)
	{
		engine::Log::Error("Some Animation is already playing!");
		return;
	}
	m_HumanAnimator->PartScript()->SetScriptAnimation(inValue, m_Memory->Script.ScriptAnimationParameter);
}

void HumanController::HandleCustomAnimationState(Progress inProgress)
{
	m_ResourcesInternal->m_ScriptAnimationProgress.SetValue(inProgress);
}

void HumanController::HandleScriptAnimationState(Progress inProgress)
{
	m_Memory->Script.IsPOIAnimationRunning = inProgress == Progress::Began;
}

void HumanController::HandleMeleeState(EnemyDefs::AttackPower, Progress inProgress)
{
	m_ResourcesInternal->m_IsAttacking.SetValue(inProgress == Progress::Began ? EnemyDefs::AttackType::Melee
	                                                                          : EnemyDefs::AttackType::None);
}

void HumanController::HandleShootState(PartAttackShoot::ShootingState inState)
{
	const bool isShooting =
	    inState != PartAttackShoot::ShootingState::None && inState != PartAttackShoot::ShootingState::Starting;
	m_ResourcesInternal->m_IsAttacking.SetValue(isShooting ? EnemyDefs::AttackType::Shoot
	                                                       : EnemyDefs::AttackType::None);
}

void HumanController::HandleTryAOEHit(float inDamage, float inRadius, float inForce)
{
	BasicBrain* const brain = GetBrain();
	const TeamAIManager* const manager = TeamAIManager_Component::Instance();
	if (brain == nullptr || manager == nullptr)
	{
		return;
	}
	std::vector<DistanceInfo> enemies;
	manager->GetMyEnemiesInRange(brain->GetID().Side, Holder(), inRadius, enemies);
	const ExplosionProperties explosion{.Radius = inRadius, .Damage = inDamage, .Force = inForce};
	for (const DistanceInfo& enemy : enemies)
	{
		ExplosiveObject::DamageBrain(brain, Holder(), Holder().Position(), *enemy.Brain(), explosion,
		                             WeaponDefs::WeaponID::Error);
	}
}

void HumanController::HandleAbilityLoaded(AIAbilityBase& inAbility)
{
	m_ResourcesInternal->m_Ability.SetValue(std::make_shared<AbilityWrapper>(inAbility));
}

void HumanController::SetMoveSpeed(EnemyDefs::TargetHumanMoveSpeed inSpeed)
{
	m_ResourcesInternal->m_RequestedMoveSpeed.SetValue(inSpeed);
}

void HumanController::SetPose(EnemyDefs::TargetHumanPosition inPose)
{
	using enum EnemyDefs::TargetHumanPosition;
	const bool canStand = m_HumanAnimator->MovementData().m_CanStand;
	const bool canLieProne = m_HumanAnimator->MovementData().m_CanLieProne;
	if (!canStand && !canLieProne)
	{
		engine::Log::Error(Holder().Name() + " - Invalid Pose Request: " + std::string(engine::EnumName(inPose)));
		return;
	}
	inPose = canStand ? inPose : LieProne;
	m_ResourcesInternal->m_RequestedPose.SetValue(canLieProne ? inPose : Standing);
}

void HumanController::HumanStatusOnDamageReceived(float, float, float inRemainingHP, DamageType, const HitInfo* inHit,
                                                  bool)
{
	if (inHit != nullptr && inHit->m_SourceBrain && inHit->m_SourceBrain != m_Memory->OwnerBrain)
	{
		m_ResourcesInternal->m_HurtTimeStamp.SetValue(engine::Time::Now());
	}
	m_HumanAnimator->SetRelativeHP(inRemainingHP / m_HumanStatus->MaximumHP());
}

void HumanController::HumanStatusOnDestruction(float, DamageType, const HitInfo*)
{
	m_HumanAnimator->SetIsDeath(true);
	m_HumanAnimator->PartAttackShoot()->SetShoot(false);
	SwitchHandler(nullptr);
	StartTask(DisableBrainComponent(++m_DisableBrainComponentTaskID));
}

engine::Task HumanController::DisableBrainComponent(int inTaskID)
{
	co_await engine::Seconds(1.0);
	if (inTaskID == m_DisableBrainComponentTaskID && m_BrainComponent)
	{
		m_BrainComponent->SetEnabled(false);
	}
}

void HumanController::AIAgentPathOnPathCompleted(const Vector3& inStart, const Vector3& inEnd,
                                                 const std::vector<Vector3>& inPoints)
{
	if (inPoints.empty())
	{
		return;
	}
	const auto isFarFrom = [](const Vector3& inPoint, const Vector3& inWanted, float inLimit2) {
		return !(inWanted == Vector3::Zero()) && (inPoint - inWanted).SquaredLength() > inLimit2;
	};
	const bool hasFailed = isFarFrom(inPoints.back(), inEnd, FARTHEST_END2) ||
	                       (inPoints.size() > 1 && isFarFrom(inPoints.front(), inStart, FARTHEST_START2));
	if (hasFailed)
	{
		AIAgentPathOnPathFailed(FAILED_AT_ONCE);
	}
	else
	{
		++m_ResetTaskID;
	}
}

void HumanController::AIAgentPathOnPathFailed(int inCount)
{
	if (inCount % 2 != 0 && !m_IsResettingRunning)
	{
		StartTask(MoveToStartingPosition(++m_ResetTaskID));
	}
}

// Repeats the path search a few times. Then the body is killed, so that it respawns where there are paths.
engine::Task HumanController::MoveToStartingPosition(int inTaskID)
{
	m_IsResettingRunning = true;
	co_await engine::Seconds(SECONDS_UNTIL_RESET);
	if (inTaskID == m_ResetTaskID)
	{
		if (m_PathSearchFails >= RESETS_UNTIL_DEATH && WeightCategory() == EnemyDefs::WeightCategories::Normal)
		{
			m_HumanStatus->ForceDeath(-1.0f, DamageType::Script, nullptr);
		}
		else
		{
			m_AIAgentPath->SearchAgain();
		}
		++m_PathSearchFails;
	}
	m_IsResettingRunning = false;
}
