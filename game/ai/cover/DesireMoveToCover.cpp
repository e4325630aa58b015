#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/cover/MoveToCoverNodes.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/ai/nodes/reactions/AIThrowableHelper.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/ai/paths/SoldierABPath.h"
#include "game/characters/health/ObjectStatus.h"

#include <algorithm>

using engine::Vector3;

namespace
{

constexpr int RESULT_COUNT = 3;

// Seconds.
constexpr double RETRY_AFTER_FAILED_SEARCH = 0.9;
constexpr double RETRY_AFTER_SUCCESSFUL_SEARCH = 7.0;
constexpr double RETRY_AFTER_REACHING_COVER = 5.0;
constexpr double RECOVER_TIME = 10.0;

} // namespace

std::uint32_t DesireMoveToCover::GetTagMask(TeamAIDefs::Side inSide)
{
	constexpr std::uint32_t ALL_BUT_2 = ~(1u << 2);
	constexpr std::uint32_t ALL_BUT_2_AND_3 = ~(1u << 2 | 1u << 3);
	return inSide == TeamAIDefs::Side::Androids || inSide == TeamAIDefs::Side::Zombies ? ALL_BUT_2 : ALL_BUT_2_AND_3;
}

float DesireMoveToCover::GetWeaponDistanceMultiplier(WeaponDefs::WeaponID inWeapon)
{
	switch (WeaponDefs::GetWeaponTypeCategory(inWeapon))
	{
	case WeaponDefs::WeaponTypeCategory::Pistol:
	case WeaponDefs::WeaponTypeCategory::Revolver:
		return 0.7f;
	case WeaponDefs::WeaponTypeCategory::Shotgun:
		return 0.5f;
	default:
		return 1.0f;
	}
}

void DesireMoveToCover::OnCreate()
{
	constexpr float RANGE_OF_WAYS = 0.75f; // of the distance to enemies
	constexpr float IDEAL_COVER_DISTANCE = 3.0f;
	const float ideal = m_Settings.EnemyIdealDistance;
	if (Brain() != nullptr && m_HumanMemory.RootTransform)
	{
		m_CoverSearch =
		    std::make_unique<CoverSearch>(*Brain(), 0.25f * ideal, 2.0f * ideal, IDEAL_COVER_DISTANCE, ideal);
		m_MultiTargetPathSearch = std::make_unique<MultiTargetPathSearch>(
		    *m_HumanMemory.RootTransform, RESULT_COUNT, RANGE_OF_WAYS * ideal, GetTagMask(m_HumanMemory.AI_ID.Side));
		m_MultiTargetPathSearch->OnPathCompleted.Add(this, &DesireMoveToCover::HandlePathsCompleted);
	}
}

void DesireMoveToCover::OnActivate()
{
	HumanDesire::OnActivate();
	m_IsDesireRunning = true;
	m_IsBehaviorRunning = false;
	m_AdditionalIdealDistance = 0.0f;
	m_PreviousRelativeHP = 1.0f;
	auto& targets = m_HumanMemory.Targets;
	HandlePusher(targets.IsPusher.Value());
	targets.IsInValidPosition.OnValueChanged.Add(this, &DesireMoveToCover::HandleValidPosition);
	targets.IsPusher.OnValueChanged.Add(this, &DesireMoveToCover::HandlePusher);
}

void DesireMoveToCover::OnDeactivate()
{
	m_IsDesireRunning = false;
	HumanDesire::OnDeactivate();
	auto& targets = m_HumanMemory.Targets;
	targets.IsInValidPosition.OnValueChanged.Remove(this, &DesireMoveToCover::HandleValidPosition);
	targets.IsPusher.OnValueChanged.Remove(this, &DesireMoveToCover::HandlePusher);
	if (m_HumanMemory.Script.ScriptOverride && m_RecoverDesirabilityTimeStamp == engine::Time::Now())
	{
		// A script took the body away. It may take up its cover again afterwards.
		m_RecoverDesirabilityTimeStamp += RECOVER_TIME;
		m_NextCheckTimeStamp = m_MinimalNextCheckTimeStamp = m_RecoverDesirabilityTimeStamp;
		return;
	}
	m_NextCheckTimeStamp = m_MinimalNextCheckTimeStamp = 0.0;
	m_HasNewCover = false;
	m_IsSearching = false;
	ClearData();
}

void DesireMoveToCover::OnDestroy()
{
	ClearData();
	m_CoverSearch.reset();
	if (m_MultiTargetPathSearch != nullptr)
	{
		m_MultiTargetPathSearch->Release();
		m_MultiTargetPathSearch.reset();
	}
}

// Whoever goes ahead for his squad keeps closer to the enemy, and rather shoots than hides.
void DesireMoveToCover::HandlePusher(bool inIsPusher)
{
	if (m_CoverSearch == nullptr || m_MultiTargetPathSearch == nullptr)
	{
		return;
	}
	const float distance = (inIsPusher ? 0.5f : 1.0f) * m_Settings.EnemyIdealDistance *
	                       GetWeaponDistanceMultiplier(m_HumanMemory.Status.WeaponID);
	m_CoverSearch->SetIdealEnemyDistance(distance);
	m_CoverSearch->SetCoverBonusMultiplier(m_Settings.CoverBonusMultiplier);
	m_CoverSearch->SetShootBonusMultiplier(inIsPusher ? 7.0f : 3.0f);
	m_MultiTargetPathSearch->SetIdealEnemyDistance(0.75f * distance);
}

void DesireMoveToCover::HandleInCover(bool inIsInCover)
{
	if (inIsInCover)
	{
		m_HasNewCover = false;
	}
}

void DesireMoveToCover::HandleValidPosition(bool inIsValid)
{
	if (!inIsValid)
	{
		m_NextCheckTimeStamp = m_MinimalNextCheckTimeStamp = -1.0;
	}
}

void DesireMoveToCover::OnDesireWin()
{
	m_IsBehaviorRunning = true;
	m_HumanMemory.Targets.IsInValidPosition.OnValueChanged.Remove(this, &DesireMoveToCover::HandleValidPosition);
	if (Resources() != nullptr)
	{
		Resources()->IsInCover.OnValueChanged.Add(this, &DesireMoveToCover::HandleInCover);
		if (AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory))
		{
			Offer(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Fast);
		}
	}
	ApplyChangesToBehavior(m_IsRecover);
}

void DesireMoveToCover::OnDesireLost()
{
	m_IsBehaviorRunning = false;
	m_HumanMemory.Targets.IsInValidPosition.OnValueChanged.Add(this, &DesireMoveToCover::HandleValidPosition);
	m_HumanMemory.Targets.LastComputedPathOutOfAgent.SetValue(nullptr);
	if (m_HumanMemory.Script.ScriptOverride)
	{
		m_RecoverDesirabilityTimeStamp = engine::Time::Now();
	}
	if (Resources() != nullptr)
	{
		Resources()->IsInCover.OnValueChanged.Remove(this, &DesireMoveToCover::HandleInCover);
		Offer(Resources()->IsMovingToCover, false);
	}
}

void DesireMoveToCover::OnTick(float inBrainDeltaTime)
{
	constexpr float ENEMY_IS_HERE = 3.0f; // metres
	const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory);
	if (Resources() == nullptr || m_CoverSearch == nullptr || Resources()->IsReactingOnFlash.GetValue() ||
	    Resources()->IsMovingToTarget.GetValue() ||
	    (enemy != nullptr && engine::Distance(RootPositionOf(*enemy), RootPositionOf(m_HumanMemory)) < ENEMY_IS_HERE) ||
	    !AIUtils::HasTimeStampPassed(Resources()->NextMoveToCoverTimeStamp, *this))
	{
		m_ActualDesirability = 0;
		return;
	}
	const bool isInCover = Resources()->IsInCover.GetValue();
	const bool isValid = m_HumanMemory.Targets.IsInValidPosition.Value();
	HandleActualDesirability(isInCover);
	if (isValid)
	{
		m_NextCheckTimeStamp = DecreaseNextCheckTimeStamp(m_NextCheckTimeStamp, isInCover);
	}
	else
	{
		m_NextCheckTimeStamp = m_MinimalNextCheckTimeStamp = 0.0;
	}
	SearchAndSwitch(false, Resources()->IsAfterMovingToCoverNearSafe.GetValue(), isValid, inBrainDeltaTime);
}

void DesireMoveToCoverNearSafe::OnTick(float inBrainDeltaTime)
{
	if (Resources() == nullptr || m_CoverSearch == nullptr || Resources()->IsReactingOnFlash.GetValue() ||
	    !Resources()->IsNearSafe.GetValue() || Resources()->IsMovingToTarget.GetValue())
	{
		m_ActualDesirability = 0;
		return;
	}
	const bool isInCover = Resources()->IsInCover.GetValue();
	HandleActualDesirability(isInCover);
	m_NextCheckTimeStamp = DecreaseNextCheckTimeStamp(m_NextCheckTimeStamp, isInCover);
	if (std::max(m_NextCheckTimeStamp, m_MinimalNextCheckTimeStamp) <= engine::Time::Now())
	{
		SearchAndSwitch(true, false, true, inBrainDeltaTime);
	}
	else if (isInCover)
	{
		UpdateActualCoverData();
	}
}

void DesireMoveToCover::HandleActualDesirability(bool inIsInCover)
{
	const double now = engine::Time::Now();
	m_IsRecover = now < m_RecoverDesirabilityTimeStamp;
	if (m_IsRecover)
	{
		m_ActualDesirability = m_Settings.DesireValue;
		m_RecoverDesirabilityTimeStamp = std::min(m_RecoverDesirabilityTimeStamp, now + 1.0);
	}
	if (m_ActualDesirability < 1)
	{
		return;
	}
	if (m_Found.Cover && !IsFree(*m_Found.Cover))
	{
		// Somebody else was faster.
		m_NextCheckTimeStamp = m_MinimalNextCheckTimeStamp = -1.0;
		m_HasNewCover = false;
		m_ActualDesirability = 0;
		m_Found = {};
	}
	else if (inIsInCover && !m_HasNewCover)
	{
		m_ActualDesirability = 0;
		m_NextCheckTimeStamp = now + RETRY_AFTER_REACHING_COVER;
		m_MinimalNextCheckTimeStamp = now + (m_HumanMemory.Targets.IsPusher.Value() ? 2.5 : 1.0);
	}
}

// Wounds and an enemy at hand make it look for another cover sooner.
double DesireMoveToCover::DecreaseNextCheckTimeStamp(double inNextCheck, bool inIsInCover)
{
	constexpr float ENEMY_IS_HERE = 2.0f; // metres
	if (m_CachedResults.empty())
	{
		return inNextCheck;
	}
	float decrease = 0.0f;
	const ObjectStatus* const status = m_HumanMemory.ObjectStatus.Get();
	if (inIsInCover && status != nullptr && status->MaximumHP() > 0.0f)
	{
		const float health = status->ActualHP() / status->MaximumHP();
		decrease = (m_PreviousRelativeHP - health) * 10.0f;
		m_PreviousRelativeHP = health;
	}
	const Vector3 me = RootPositionOf(m_HumanMemory);
	for (const BasicBrain* enemy : m_CoverSearch->GetCachedEnemyBrains())
	{
		const Vector3 way = RootPositionOf(enemy->Memory()) - me;
		const float distance = way.Length();
		if (enemy->IsActive() && distance <= ENEMY_IS_HERE && distance > 0.0f)
		{
			const float towards = engine::Dot(way / distance, m_HumanMemory.Movement.m_ControllerVelocity);
			decrease = std::max(decrease, (towards >= 0.0f ? std::max(towards, 0.1f) : towards) * 15.0f / distance);
		}
	}
	return inNextCheck - decrease;
}

void DesireMoveToCover::UpdateActualCoverData()
{
	if (m_Actual.Data != nullptr)
	{
		std::erase_if(*m_Actual.Data,
		              [](const CoverData& inData) { return !inData.m_Brain || !inData.m_Brain->IsActive(); });
		std::for_each(m_Actual.Data->begin(), m_Actual.Data->end(), &Cover::UpdateFlags);
	}
}

void DesireMoveToCover::SearchCover(Cover* inOldCover, bool inIgnoreEnemy, bool inIsAfterNearSafe)
{
	constexpr float ADDITIONAL_START_DISTANCE = 10.0f; // metres
	// The side may have changed since the last time.
	const TeamAIDefs::Side side = m_HumanMemory.AI_ID.Side;
	if (inOldCover == nullptr)
	{
		m_CoverSearch->SearchStartingCovers(side, CoverDefs::CoverType::Ground, ADDITIONAL_START_DISTANCE, RESULT_COUNT,
		                                    m_CachedResults, inIgnoreEnemy, inIsAfterNearSafe);
	}
	else
	{
		m_CoverSearch->Search(side, inOldCover, CoverDefs::CoverType::Ground, m_AdditionalIdealDistance, RESULT_COUNT,
		                      m_CachedResults, inIgnoreEnemy);
	}
}

void DesireMoveToCover::SearchAndSwitch(bool inIgnoreEnemy, bool inIsAfterNearSafe, bool inIsValidPosition,
                                        float inBrainDeltaTime)
{
	constexpr float NEAR_ENEMY_STEP = 3.0f; // metres from cover to cover
	constexpr float FAR_ENEMY = 30.0f;
	if (m_IsSearching)
	{
		return;
	}
	float step = NEAR_ENEMY_STEP;
	if (m_Actual.Cover && m_Actual.Data != nullptr && !m_Actual.Data->empty() && m_Actual.Data->front().m_Brain)
	{
		const Vector3 enemy = RootPositionOf(m_Actual.Data->front().m_Brain->Memory());
		const float distance = engine::Distance(enemy, RootPositionOf(m_HumanMemory)) / FAR_ENEMY;
		step = std::lerp(NEAR_ENEMY_STEP, 2.0f * m_Settings.EnemyIdealDistance, std::min(distance * distance, 1.0f));
	}
	m_CoverSearch->SetIdealCoverToCoverDistance(step);
	const Cover* const oldCover = m_Actual.Cover.Get();
	m_CachedResults.clear();
	SearchCover(m_Actual.Cover.Get(), inIgnoreEnemy || AITutorialUtils::IsTutorialActive(), inIsAfterNearSafe);
	FilterCovers(m_CachedResults);
	HandleSearchResult(inBrainDeltaTime);

	const bool isOnlyOld = m_CachedResults.size() == 1 && m_CachedResults.front().m_Cover.Get() == oldCover;
	if (!m_CachedResults.empty() && !(isOnlyOld && inIsValidPosition))
	{
		if (inIgnoreEnemy || !Resources()->IsMovingToCover.GetValue())
		{
			SearchPaths(oldCover, inIsValidPosition);
		}
	}
	else if (!inIgnoreEnemy && !m_IsRecover)
	{
		// Near a safe it goes on to the cover that it has chosen.
		m_ActualDesirability = 0;
	}
}

void DesireMoveToCover::HandleSearchResult(float inBrainDeltaTime)
{
	constexpr float FARTHER_EACH_SECOND = 0.2f; // metres
	m_NextCheckTimeStamp = m_MinimalNextCheckTimeStamp = engine::Time::Now() + RETRY_AFTER_FAILED_SEARCH;
	m_AdditionalIdealDistance += inBrainDeltaTime * FARTHER_EACH_SECOND;
	m_ActualDesirability = m_HasNewCover || m_IsRecover ? m_Settings.DesireValue : 0;
	if (!m_CachedResults.empty() && m_Actual.Cover && m_CachedResults.front().m_Cover.Get() == m_Actual.Cover.Get())
	{
		m_Actual.Data = m_CachedResults.front().m_CoverData;
		if (m_IsBehaviorRunning)
		{
			m_HumanMemory.Targets.RecommendedCoverData = m_Actual.Data;
		}
	}
}

void DesireMoveToCover::SearchPaths(const Cover* inOldCover, bool inIsValidPosition)
{
	std::vector<Vector3> targets;
	for (CoverSearch::CoverSearchResult& result : m_CachedResults)
	{
		const bool isOld = inOldCover != nullptr && result.m_Cover.Get() == inOldCover;
		result.m_PathIndex = -1;
		if (result.m_Cover && (!isOld || (!inIsValidPosition && m_CachedResults.size() == 1)))
		{
			result.m_PathIndex = static_cast<int>(targets.size());
			targets.push_back(result.m_Cover->Position());
		}
	}
	m_IsSearching = m_MultiTargetPathSearch->SearchPath(targets, m_CoverSearch->GetCachedEnemyBrains(),
	                                                    m_Settings.ComputeDistanceCost);
	if (!m_IsSearching)
	{
		engine::Log::Error("Failed to Create Path!");
	}
}

void DesireMoveToCover::HandlePathsCompleted(const MultiTargetPathSearch::Paths& inPaths)
{
	m_IsSearching = false;
	const int best = m_IsDesireRunning ? GetBestPathIndex(inPaths) : -1;
	if (best >= 0)
	{
		const CoverSearch::CoverSearchResult& result = m_CachedResults[static_cast<std::size_t>(best)];
		HandleCoverSwitch(result, inPaths[static_cast<std::size_t>(result.m_PathIndex)]);
	}
}

bool DesireMoveToCover::IsDifferentThanActualCover(const Cover* inCover) const
{
	return !m_Actual.Cover || (inCover != m_Actual.Cover.Get() && inCover != m_Actual.Cover->LinkedCover());
}

bool DesireMoveToCover::IsFree(const Cover& inCover) const
{
	return !inCover.IsLocked() || (inCover.IsLockedBy(Brain()) && !IsDifferentThanActualCover(&inCover));
}

int DesireMoveToCover::GetBestPathIndex(const MultiTargetPathSearch::Paths& inPaths)
{
	constexpr float COST_OF_A_POINT = 900.0f;
	int best = -1;
	for (std::size_t i = 0; i < m_CachedResults.size(); ++i)
	{
		CoverSearch::CoverSearchResult& result = m_CachedResults[i];
		const auto index = static_cast<std::size_t>(result.m_PathIndex);
		if (index >= inPaths.size() || inPaths[index]->HasError || !result.m_Cover)
		{
			continue;
		}
		result.m_Value -= inPaths[index]->Cost / COST_OF_A_POINT;
		if (IsFree(*result.m_Cover) &&
		    (best < 0 || result.m_Value > m_CachedResults[static_cast<std::size_t>(best)].m_Value))
		{
			best = static_cast<int>(i);
		}
	}
	return best;
}

void DesireMoveToCover::HandleCoverSwitch(const CoverSearch::CoverSearchResult& inResult,
                                          std::shared_ptr<engine::NavigationPath> inPath)
{
	const double now = engine::Time::Now();
	const bool isPusher = m_HumanMemory.Targets.IsPusher.Value();
	m_NextCheckTimeStamp = now + RETRY_AFTER_SUCCESSFUL_SEARCH;
	m_MinimalNextCheckTimeStamp = now + (isPusher ? 1.0 : 0.65) * m_Settings.MinimalNextCheckDuration;
	m_AdditionalIdealDistance = 0.0f;
	if (!IsDifferentThanActualCover(inResult.m_Cover.Get()))
	{
		return;
	}
	m_Found = {dynamic_cast<GroundCover*>(inResult.m_Cover.Get()), inResult.m_CoverData, std::move(inPath)};
	m_HasNewCover = true;
	m_ActualDesirability = m_Settings.DesireValue;
	if (m_IsBehaviorRunning)
	{
		ApplyChangesToBehavior(false);
	}
}

void DesireMoveToCover::ApplyChangesToBehavior(bool inIsRecover)
{
	if (!inIsRecover)
	{
		ReleaseActualCover();
		if (m_Found.Cover)
		{
			m_Found.Cover->Lock(Brain());
		}
		m_Actual = m_Found;
	}
	auto& targets = m_HumanMemory.Targets;
	targets.RecommendedCoverData = m_Actual.Data;
	targets.RecommendedCover.SetValue(m_Actual.Cover);
	targets.LastUsedCover.SetValue(m_Actual.Cover);
	targets.LastComputedPathOutOfAgent.SetValue(m_Actual.Path);
}

void DesireMoveToCover::ReleaseActualCover()
{
	if (m_Actual.Cover && m_Actual.Cover->IsLockedBy(Brain()))
	{
		m_Actual.Cover->Unlock(Brain());
	}
}

void DesireMoveToCover::ClearData()
{
	ReleaseActualCover();
	m_Actual = {};
	m_Found = {};
	m_HumanMemory.Targets.RecommendedCover.SetValue(nullptr);
	m_HumanMemory.Targets.RecommendedCoverData = nullptr;
}
