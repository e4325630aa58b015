#include "game/ai/controllers/SoldierController.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/physics/CharacterController.h"
#include "engine/tween/Ease.h"
#include "game/ai/controllers/EnemyInitializer.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/framework/HumanMemory.h"
#include "game/ai/paths/AIAgentPath.h"
#include "game/characters/health/HumanStatus.h"
#include "game/characters/moves/SoldierAnimator.h"
#include "game/defs/characters/EnemyDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/fx/audio/SoldierAudioManager.h"
#include "game/weapons/holders/Weapon3PVManipulatorWithLoader.h"
#include "game/weapons/thirdperson/ObjectThrower3PV.h"

#include <cmath>

namespace
{

const engine::Registration<SoldierController> SOLDIER_CONTROLLER("SoldierController");
const engine::Registration<SoldierSoundActions> SOLDIER_SOUND_ACTIONS("SoldierSoundActions");
const engine::Registration<SoldierAnimationForwarder> SOLDIER_ANIMATION_FORWARDER("SoldierAnimationForwarder");

using EnemyDefs::LeanPose;
using engine::Vector3;

constexpr float LARGEST_LEAN_DOT = 0.7f;
// A lean speeds up for this time, then slows down for as long.
constexpr float LEAN_SECONDS = 0.7f;
constexpr float LEAN_SPEED = 2.0f;
constexpr float LEAN_APPROACH = 1.8f;
constexpr float PAIN_PROBABILITY = 0.2f;

Vector3 FlatDirection(const Vector3& inVector)
{
	return Vector3{inVector.X, 0.0f, inVector.Z}.Normalized();
}

} // namespace

void SoldierController::HandleCreated()
{
	HumanController::HandleCreated();
	m_SoldierAnimator = GetComponent<SoldierAnimator>();
	m_ResourcesInternal->m_IsCrouching.SetValue(EnemyDefs::ActualCrouch::Standing);
}

void SoldierController::SetupMoveHandlers()
{
	m_StandardMoveHandler = std::make_unique<StandardMoveHandler>(
	    *m_SoldierAnimator, *m_AIAgentPath, *m_CharacterController, *m_Memory, GetMoveParameters());
	m_DoNotMoveHandler = std::make_unique<SoldierDontMovehandler>(
	    *m_SoldierAnimator, *m_AIAgentPath, *m_CharacterController, *m_Memory, GetMoveParameters());
}

void SoldierController::HandleEnabled()
{
	HumanController::HandleEnabled();
	m_IsLeaning = m_CrouchTransitionRunning = m_IsMovingOverObstacle = false;
	ListenToResources();
	ListenToAnimator();
	HandleRequestedPose(m_ResourcesInternal->m_RequestedPose.GetValue());
	if (m_Weapon3PVManipulator)
	{
		HandleCanShoot(m_Weapon3PVManipulator->CanShoot());
		HandleCanReload(m_Weapon3PVManipulator->CanReload());
		HandleIsReloading(m_Weapon3PVManipulator->IsReloading());
	}
	const auto* const holder =
	    dynamic_cast<const Fetchwell::AssetLoading::AssetLoaders::Weapon3PVManipulatorWithLoader*>(
	        m_Weapon3PVManipulator.Get());
	m_Memory->Status.WeaponID = holder != nullptr ? holder->m_MainWeaponToUse : WeaponDefs::WeaponID::Hands;
	SwitchHandler(m_StandardMoveHandler.get());
	m_StandardMoveHandler->SetIsInjured(false);
}

void SoldierController::HandleDisabled()
{
	++m_LeanTaskID;
	HumanController::HandleDisabled();
	m_AnimatorSubscriptions.End();
	SwitchHandler(nullptr);
}

void SoldierController::ListenToResources()
{
	HumanResourcesInternal& resources = *m_ResourcesInternal;
	Listen(resources.m_RequestedPose.OnValueChanged, &SoldierController::HandleRequestedPose);
	Listen(resources.m_Reload.OnValueChanged, &SoldierController::HandleReload);
	Listen(resources.m_Aim.OnValueChanged, &SoldierController::HandleAim);
	Listen(resources.m_LeanPose.OnValueChanged, &SoldierController::HandleLeanPose);
	if (m_Weapon3PVManipulator)
	{
		Listen(m_Weapon3PVManipulator->OnCanShootChanged, &SoldierController::HandleCanShoot);
		Listen(m_Weapon3PVManipulator->OnCanReloadChanged, &SoldierController::HandleCanReload);
		Listen(m_Weapon3PVManipulator->OnIsReloadingChanged, &SoldierController::HandleIsReloading);
	}
	Listen(m_HumanStatus->OnBodyPartDestroyed, &SoldierController::HandleLimbLost);
}

void SoldierController::ListenToAnimator()
{
	const auto listen = [this](auto& outEvent, auto inHandler) {
		m_AnimatorSubscriptions.Add(outEvent, this, inHandler);
	};
	m_AnimatorSubscriptions.End();
	SoldierAnimator& animator = *m_SoldierAnimator;
	listen(animator.PartMovement()->OnChangingPose, &SoldierController::HandleChangingPose);
	listen(animator.PartMovement()->OnLeanStateChanged, &SoldierController::HandleLeanState);
	listen(animator.PartMovement()->OnCrouchStateChanged, &SoldierController::HandleCrouchState);
	listen(animator.PartGrenade()->OnThrowGrenadeStateChanged, &SoldierController::HandleThrowState);
	listen(animator.PartAttackMelee()->OnAttackStateChanged, &SoldierController::HandleSoldierMeleeState);
	listen(animator.PartScript()->OnObstacleStateChanged, &SoldierController::HandleObstacleState);
}

void SoldierController::SelectMoveHandler()
{
	const bool isBusy = m_CrouchTransitionRunning || m_IsLeaning || m_IsMovingOverObstacle;
	SwitchHandler(isBusy ? m_DoNotMoveHandler.get() : m_StandardMoveHandler.get());
}

void SoldierController::HandleUpdate()
{
	CheckLean();
}

// Shows the lean only while the body faces its look target, within about 45 degrees.
void SoldierController::CheckLean()
{
	EnemyDefs::LeanPose lean = m_ResourcesInternal->m_LeanPose.GetValue();
	if (lean == LeanPose::None)
	{
		return;
	}
	const engine::SceneObject* const lookAt = m_ResourcesInternal->m_LookTransform.GetValue().Get();
	const Vector3 look =
	    lookAt != nullptr ? lookAt->Position() - Holder().Position() : m_ResourcesInternal->m_LookDirection.GetValue();
	if (engine::Dot(FlatDirection(look), Holder().Forward()) <= LARGEST_LEAN_DOT)
	{
		lean = LeanPose::None;
	}
	if (m_SoldierAnimator->PartMovement()->LeanPose() != lean)
	{
		m_SoldierAnimator->PartMovement()->SetLeanPose(lean);
	}
}

void SoldierController::HandleLateUpdate()
{
	HumanController::HandleLateUpdate();
	if (ActualMoveHandler() != nullptr && m_Weapon3PVManipulator)
	{
		AimUpperBody();
	}
}

void SoldierController::AimUpperBody()
{
	engine::SceneObject* const lookAt = m_ResourcesInternal->m_LookTransform.GetValue().Get();
	m_Weapon3PVManipulator->SetTargetTransform(lookAt);
	m_Weapon3PVManipulator->SetTargetPosition(m_Memory->Targets.RecommendedTargetPosition);
	const engine::SceneObject* const chest = m_Memory->GetShootAtTransform();
	const Vector3 aim = lookAt != nullptr && chest != nullptr ? EnemyDefs::GetAimDirection(*chest, *lookAt)
	                                                          : m_ResourcesInternal->m_LookDirection.GetValue();
	if (!(aim == Vector3::Zero()))
	{
		m_HumanAnimator->ForceAimInDirection(aim);
	}
}

void SoldierController::HandleRequestedPose(EnemyDefs::TargetHumanPosition inValue)
{
	if (inValue != EnemyDefs::TargetHumanPosition::LetAIDecideStartStanding &&
	    inValue != EnemyDefs::TargetHumanPosition::Standing)
	{
		engine::Log::Warning("Not Implemented starting pose: " + std::string(engine::EnumName(inValue)));
	}
	m_ResourcesInternal->m_ActualPose.SetValue(EnemyDefs::ActualHumanPosition::Standing);
}

void SoldierController::HandleReload(bool inValue)
{
	m_SoldierAnimator->PartAttackShoot()->SetReload(inValue);
}

void SoldierController::HandleAim(bool inValue)
{
	m_SoldierAnimator->PartAttackShoot()->SetAim(inValue);
}

void SoldierController::HandleLeanPose(EnemyDefs::LeanPose inValue)
{
	const GroundCover* const cover = m_Memory->Targets.RecommendedCover.Value().Get();
	if (inValue == LeanPose::None)
	{
		m_SoldierAnimator->PartMovement()->SetLeanPose(LeanPose::None);
		Lean(LeanPose::None, m_TargetLeanPosition, m_OldPosition);
	}
	else if (cover != nullptr && (inValue == LeanPose::Left || inValue == LeanPose::Right))
	{
		m_OldPosition = cover->Position();
		m_TargetLeanPosition = inValue == LeanPose::Left ? cover->PositionLeft() : cover->PositionRight();
		Lean(inValue, m_OldPosition, m_TargetLeanPosition);
	}
}

void SoldierController::Lean(EnemyDefs::LeanPose inPose, const Vector3& inFrom, const Vector3& inTo)
{
	StartTask(LeanTask(inPose, inFrom, inTo, ++m_LeanTaskID));
}

engine::Task SoldierController::LeanTask(EnemyDefs::LeanPose inPose, Vector3 inFrom, Vector3 inTo, int inTaskID)
{
	HandleLeanState(inPose, Progress::InProgress);
	const Vector3 direction = (inTo - inFrom).Normalized();
	const bool hasCover = static_cast<bool>(m_Memory->Targets.RecommendedCover.Value());
	const double start = engine::Time::Now();
	for (float time = 0.0f; time < 2.0f * LEAN_SECONDS && inTaskID == m_LeanTaskID;
	     time = static_cast<float>(engine::Time::Now() - start))
	{
		const float share = 1.0f - std::abs(time / LEAN_SECONDS - 1.0f);
		const float speed = LEAN_SPEED * engine::ApplyEase(engine::Ease::QuadInOut, share);
		// The standard handler would move the body along its path.
		if (ActualMoveHandler() == m_DoNotMoveHandler.get())
		{
			ActualMoveHandler()->Update(direction * speed, Holder().Forward());
		}
		// Without an earlier lean, the positions aren't set.
		if (hasCover && !(direction == Vector3::Zero()))
		{
			Holder().SetPosition(engine::Lerp(Holder().Position(), inTo, engine::Time::Delta() * LEAN_APPROACH));
		}
		co_await engine::NextFrame();
	}
	if (inTaskID == m_LeanTaskID)
	{
		HandleLeanState(inPose, Progress::Ended);
	}
}

void SoldierController::HandleChangingPose(Progress, EnemyDefs::ActualHumanPosition inPose)
{
	m_ResourcesInternal->m_ActualPose.SetValue(inPose);
}

void SoldierController::HandleLeanState(EnemyDefs::LeanPose inPose, Progress inProgress)
{
	const bool hasEnded = inProgress == Progress::Ended;
	ResourceReadOnlyInstance<EnemyDefs::LeanPose>& actual = m_ResourcesInternal->m_ActualLeanPose;
	switch (inPose)
	{
	case LeanPose::Left:
		actual.SetValue(hasEnded ? LeanPose::Left : LeanPose::MovingToLeft);
		break;
	case LeanPose::Right:
		actual.SetValue(hasEnded ? LeanPose::Right : LeanPose::MovingToRight);
		break;
	case LeanPose::None:
		actual.SetValue(hasEnded ? LeanPose::None : LeanPose::MovingToNone);
		m_IsLeaning = m_IsLeaning && !hasEnded;
		break;
	default:
		break;
	}
	m_IsLeaning |= inPose != LeanPose::None && inProgress == Progress::Began;
	SelectMoveHandler();
}

void SoldierController::HandleCrouchState(bool inIsCrouching, Progress inProgress)
{
	const bool hasEnded = inProgress == Progress::Ended;
	using enum EnemyDefs::ActualCrouch;
	const auto down = hasEnded ? Crouching : MovingToCrouch;
	const auto up = hasEnded ? Standing : MovingToStand;
	m_ResourcesInternal->m_IsCrouching.SetValue(inIsCrouching ? down : up);
	m_CrouchTransitionRunning = !hasEnded;
	SelectMoveHandler();
}

void SoldierController::HandleThrowState(Progress inProgress)
{
	m_ResourcesInternal->m_IsThrowingGrenade.SetValue(inProgress == Progress::Began);
}

void SoldierController::HandleSoldierMeleeState(EnemyDefs::AttackPower, Progress inProgress)
{
	SwitchHandler(inProgress == Progress::Began ? m_DoNotMoveHandler.get() : m_StandardMoveHandler.get());
}

void SoldierController::HandleObstacleState(Progress inProgress)
{
	m_IsMovingOverObstacle = inProgress != Progress::Ended;
	SelectMoveHandler();
	if (inProgress == Progress::Ended)
	{
		m_ResourcesInternal->m_Crouch.SetValue(true);
		m_ResourcesInternal->m_Aim.SetValue(true);
	}
}

void SoldierController::HandleCanShoot(bool inValue)
{
	m_ResourcesInternal->m_CanAttack.SetValue(inValue);
}

void SoldierController::HandleCanReload(bool inValue)
{
	m_ResourcesInternal->m_CanReload.SetValue(inValue);
	m_ResourcesInternal->m_IsMagazineLow.SetValue(m_Weapon3PVManipulator->IsMagazineLow());
}

void SoldierController::HandleIsReloading(bool inValue)
{
	m_ResourcesInternal->m_IsReloading.SetValue(inValue);
	m_ResourcesInternal->m_IsMagazineLow.SetValue(m_Weapon3PVManipulator->IsMagazineLow());
}

void SoldierController::HumanStatusOnDamageReceived(float inDamage, float inRemainingSP, float inRemainingHP,
                                                    DamageType inType, const HitInfo* inHit, bool inIsTransferred)
{
	HumanController::HumanStatusOnDamageReceived(inDamage, inRemainingSP, inRemainingHP, inType, inHit,
	                                             inIsTransferred);
	if (inRemainingHP / m_HumanStatus->MaximumHP() < EnemyDefs::LOW_HP_THRESHOLD)
	{
		m_StandardMoveHandler->SetIsInjured(true);
	}
}

void SoldierController::HandleLimbLost(engine::BodyBone inBone, DamageType inType, const HitInfo* inHit)
{
	if (inBone != engine::BodyBone::Head)
	{
		m_HumanStatus->ForceKillHuman(inType, inHit);
	}
}

void SoldierController::HumanStatusOnDestruction(float inRemainingHP, DamageType inType, const HitInfo* inHit)
{
	++m_LeanTaskID;
	m_AnimatorSubscriptions.End();
	HumanController::HumanStatusOnDestruction(inRemainingHP, inType, inHit);
}

void SoldierSoundActions::HandleEnabled()
{
	if (HumanStatus* status = GetComponentInParents<HumanStatus>())
	{
		Listen(status->OnDamageReceived, &SoldierSoundActions::HumanStatusOnDamageReceived);
	}
}

void SoldierSoundActions::HumanStatusOnDamageReceived(float, float, float inRemainingHP, DestructionDefs::DamageType,
                                                      const HitInfo*, bool)
{
	const AIController* const controller = GetComponentInParents<AIController>();
	const HumanMemory* const memory = controller != nullptr ? controller->MemorySpecific() : nullptr;
	if (inRemainingHP > 0.0f && memory != nullptr && engine::Random::Value() < PAIN_PROBABILITY)
	{
		SoldierAudioManager::PlaySound(HumanAudioHolder::Category::TakingHits, memory->Audio.AudioHolder.Get());
	}
}

void SoldierAnimationForwarder::Describe(engine::TypeDescription& outType)
{
	outType.Operation("OnGrenadeThrow", &SoldierAnimationForwarder::OnGrenadeThrow);
}

void SoldierAnimationForwarder::OnGrenadeThrow()
{
	if (HumanAnimator* animator = GetComponent<HumanAnimator>())
	{
		animator->OnGrenadeThrow();
	}
	if (ObjectThrower3PV* thrower = GetComponentInParents<ObjectThrower3PV>())
	{
		thrower->Launch();
	}
}
