#include "game/ai/framework/HumanMemory.h"

#include "engine/navigation/NavigationPath.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/memory/HumanResources.h"
#include "game/ai/nodes/abilities/AbilityHint.h"
#include "game/ai/nodes/abilities/AbilityWrapper.h"
#include "game/fx/audio/HumanAudioHolder.h"
#include "game/match/heist/Drill.h"

void HumanMemory::Targets::SetRecommendedMovePosition(const engine::Vector3& inPosition)
{
	m_RecommendedMovePosition = inPosition;
	OnRecommendMovePositionChanged(inPosition);
}

// Resets the observed values instead of replacing them, so that they keep their listeners.
void HumanMemory::Targets::Initialize()
{
	RecommendedTarget = nullptr;
	RecommendedTargetPosition = {};
	RecommendedTargetDesirability = 0.0f;
	SetRecommendedMovePosition({});
	RecommendedCover.SetValue({});
	RecommendedDrill.SetValue({});
	LastUsedCover.SetValue({});
	LastComputedPathOutOfAgent.SetValue({});
	RecommendedCoverData = nullptr;
	RecommendedMovePositionDistance = nullptr;
	IsInValidPosition.SetValue(true);
	IsPusher.SetValue(false);
}

int HumanMemory::Status::GetDamageTakenFrom(const BasicBrain& inFromBrain, const BasicBrain& inToBrain)
{
	const auto* brain = dynamic_cast<const ::HumanBrain*>(&inFromBrain);
	const ::HumanResources* resources = brain != nullptr ? brain->HumanMemory().HumanResources.get() : nullptr;
	const auto list = resources != nullptr ? resources->DamageInfoList.GetValue() : nullptr;
	return list != nullptr ? static_cast<int>(list->GetDamage(&inToBrain)) : 0;
}

void HumanMemory::Script::Initialize()
{
	SideSwitched = false;
	IsBarAnimationRunning = false;
	ActualPOI = nullptr;
	IsPOIAnimationRunning = false;
	ScriptAnimation.SetValue(EnemyDefs::ScriptEventType::None);
	LookDirection = {};
	WeaponStatus.SetValue(WeaponStatuses::Unknown);
	SimulateDeath.SetValue(NO_DAMAGE_TYPE);
}

HumanMemory::HumanMemory(TeamAIDefs::Side inSide) : BaseMemory(inSide)
{
}
HumanMemory::~HumanMemory() = default;

// Unsubscribes first, because clearing the targets also raises the event, but sets no new destination.
void HumanMemory::ForgetTargets()
{
	Targets.OnRecommendMovePositionChanged.Remove(this, &HumanMemory::HandleRecommendedMovePosition);
	Targets.Initialize();
	Status.IsInIdle = false;
	Status.IsInRagdoll = false;
	Script.Initialize();
	Movement.m_ControllerVelocity = {};
}

void HumanMemory::Initialize()
{
	ForgetTargets();
	Targets.OnRecommendMovePositionChanged.Add(this, &HumanMemory::HandleRecommendedMovePosition);
}

void HumanMemory::Release()
{
	BaseMemory::Release();
	ForgetTargets();
	Audio.AudioHolder = nullptr;
}

void HumanMemory::HandleRecommendedMovePosition(engine::Vector3 inPosition)
{
	std::shared_ptr<DistanceInfo2>& distance = Targets.RecommendedMovePositionDistance;
	if (RootTransform && !(inPosition == engine::Vector3::Zero()))
	{
		distance = std::make_shared<DistanceInfo2>(*RootTransform, inPosition);
	}
	else if (distance != nullptr)
	{
		distance->SetIsValid(false);
	}
}

engine::SceneObject* HumanMemory::GetReferenceTransform() const
{
	return Status.IsInRagdoll && ChestTransform ? ChestTransform.Get() : RootTransform.Get();
}

void HumanMemory::RefreshAbilityWrapperIfMissing()
{
	if (HumanResources == nullptr || HumanResources->Ability.GetValue() != nullptr || !RootTransform)
	{
		return;
	}
	if (AIAbilityBase* ability = RootTransform->GetComponentInChildren<AIAbilityBase>())
	{
		HumanResources->Ability.SetValue(std::make_shared<AbilityWrapper>(*ability));
	}
}
