/*
 * Moves a soldier from cover to cover. While the soldier isn't on the way, a tick may rate covers
 * with CoverSearch and start a path search, whose callback later puts the best reachable cover
 * into m_Found. OnDesireWin turns m_Found into m_Actual and locks it; UpdateCoverState notices the
 * arrival, which starts the pauses before the next move. Results and paths are matched by
 * m_PathIndex, so m_CachedResults must not be refilled while m_IsSearching is set; once it is
 * cleared, a late callback finds nothing to choose.
 */
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/cover/MoveToCoverNodes.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAIManager.h"
#include "game/ai/nodes/objectives/AISafeHelper.h"
#include "game/ai/nodes/objectives/AIUtils.h"
#include "game/ai/nodes/reactions/AIThrowableHelper.h"
#include "game/ai/nodes/tutorial/AITutorialUtils.h"
#include "game/ai/paths/SoldierABPath.h"
#include "game/characters/health/ObjectStatus.h"

#include <algorithm>
#include <cmath>
#include <utility>

using engine::Vector3;

namespace
{

constexpr int RESULT_COUNT = 8;
constexpr std::size_t PATH_COUNT = 3; // paths searched to the best sensible covers

// Seconds.
constexpr double PAUSE_AFTER_SEARCH = 0.9;
constexpr double PAUSE_AFTER_CHOICE = 7.0;
constexpr double PAUSE_IN_COVER = 5.0;
constexpr double KEPT_FOR_SCRIPT = 10.0;

} // namespace

std::uint32_t DesireMoveToCover::GetTagMask(TeamAIDefs::Side inSide)
{
	// Every bit is set except bit 2, and in the second mask bit 3 as well, so tags outside these
	// two are allowed for all sides.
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
	constexpr float PATH_RANGE_SHARE = 0.75f; // share of the ideal distance to enemies
	constexpr float IDEAL_COVER_DISTANCE = 3.0f;
	m_IsSearching = false; // results of an earlier search are lost
	const float ideal = m_Settings.EnemyIdealDistance;
	if (Brain() != nullptr && m_HumanMemory.RootTransform)
	{
		// Covers count from a quarter of the ideal enemy distance up to twice that: from 5 to 40
		// metres for an ideal of 20.
		m_CoverSearch =
		    std::make_unique<CoverSearch>(*Brain(), 0.25f * ideal, 2.0f * ideal, IDEAL_COVER_DISTANCE, ideal);
		m_MultiTargetPathSearch =
		    std::make_unique<MultiTargetPathSearch>(*m_HumanMemory.RootTransform, static_cast<int>(PATH_COUNT),
		                                            PATH_RANGE_SHARE * ideal, GetTagMask(m_HumanMemory.AI_ID.Side));
		m_MultiTargetPathSearch->OnPathCompleted.Add(this, &DesireMoveToCover::HandlePathsCompleted);
	}
}

void DesireMoveToCover::OnActivate()
{
	HumanDesire::OnActivate();
	m_AdditionalIdealDistance = 0.0f;
	m_PreviousRelativeHP = 1.0f;
	auto& isPusher = m_HumanMemory.Targets.IsPusher;
	// The event reports just later changes, so the current value is applied by hand first.
	HandlePusher(isPusher.Value());
	isPusher.OnValueChanged.Add(this, &DesireMoveToCover::HandlePusher);
	// Within the time granted to a script, the old cover is still locked and is simply chosen
	// again. Later the lock is given up, so that others can use the cover.
	if (engine::Time::Now() < m_KeepCoverUntil)
	{
		m_Found = m_Actual;
	}
	else
	{
		ReleaseActualCover();
	}
}

void DesireMoveToCover::OnDeactivate()
{
	HumanDesire::OnDeactivate();
	m_HumanMemory.Targets.IsPusher.OnValueChanged.Remove(this, &DesireMoveToCover::HandlePusher);
	m_CachedResults.clear(); // pending path searches will be ignored
	// The times are equal only if OnDesireLost ran at this very moment, which means that this
	// desire was in control until the script took over. The cover then stays locked.
	if (m_HumanMemory.Script.ScriptOverride && m_LostTimeStamp == engine::Time::Now())
	{
		// A script took control of the body, which may return to its cover afterwards.
		m_KeepCoverUntil = m_LostTimeStamp + KEPT_FOR_SCRIPT;
		return;
	}
	m_PauseUntil = m_PauseAtLeastUntil = 0.0;
	ClearData();
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->IsInCover, false);
	}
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

// A pusher leads the squad's advance: it goes closer to the enemy, and rates shooting higher than protection.
void DesireMoveToCover::HandlePusher(bool inIsPusher)
{
	if (m_CoverSearch == nullptr || m_MultiTargetPathSearch == nullptr)
	{
		return;
	}
	// A pusher with a shotgun and an ideal distance of 20 metres gets 0.5 * 20 * 0.5 = 5 metres,
	// and the path search 3.75.
	const float distance = (inIsPusher ? 0.5f : 1.0f) * m_Settings.EnemyIdealDistance *
	                       GetWeaponDistanceMultiplier(m_HumanMemory.Status.WeaponID);
	m_CoverSearch->SetIdealEnemyDistance(distance);
	m_CoverSearch->SetCoverBonusMultiplier(m_Settings.CoverBonusMultiplier);
	m_CoverSearch->SetShootBonusMultiplier(inIsPusher ? 7.0f : 3.0f);
	m_MultiTargetPathSearch->SetIdealEnemyDistance(0.75f * distance);
}

void DesireMoveToCover::OnDesireWin()
{
	// The old cover must be unlocked before m_Actual is overwritten, or nobody would know which
	// lock to remove. If the same cover was chosen again, it is locked anew below.
	ReleaseActualCover();
	// Taking the choice out of m_Found keeps it from being used a second time after the soldier
	// has arrived.
	m_Actual = std::exchange(m_Found, {});
	m_IsGoing = true;
	if (m_Actual.Cover)
	{
		m_Actual.Cover->Lock(Brain());
	}
	auto& targets = m_HumanMemory.Targets;
	targets.RecommendedCoverData = m_Actual.Data;
	targets.RecommendedCover.SetValue(m_Actual.Cover);
	targets.LastUsedCover.SetValue(m_Actual.Cover);
	targets.LastComputedPathOutOfAgent.SetValue(m_Actual.Path);
	if (Resources() != nullptr && AIThrowableHelper::CanMoveFastAfterThrowingObject(m_HumanMemory))
	{
		TryWrite(Resources()->MoveSpeed, EnemyDefs::ActualHumanMoveSpeed::Fast);
	}
}

void DesireMoveToCover::OnDesireLost()
{
	// OnDeactivate compares this with its own time to recognize a script that took over.
	m_LostTimeStamp = engine::Time::Now();
	m_HumanMemory.Targets.LastComputedPathOutOfAgent.SetValue(nullptr);
	if (Resources() != nullptr)
	{
		TryWrite(Resources()->IsMovingToCover, false);
		if (m_IsGoing && !Resources()->IsInCover.GetValue())
		{
			// Interrupted on the way: chooses the same cover again.
			m_Found = m_Actual;
		}
	}
	m_IsGoing = false;
}

void DesireMoveToCover::OnTick(float inBrainDeltaTime)
{
	constexpr float ENEMY_IS_HERE = 3.0f; // metres
	// With 0 as the starting value, each early return below means that the soldier doesn't want to
	// move.
	m_ActualDesirability = 0;
	if (Resources() == nullptr || m_CoverSearch == nullptr)
	{
		return;
	}
	// Comes before the early returns, so that the cover state and the lock stay current even while
	// the soldier is flashed or an enemy is at hand.
	UpdateCoverState();
	const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory);
	if (Resources()->IsReactingOnFlash.GetValue() || Resources()->IsMovingToTarget.GetValue() ||
	    (enemy != nullptr && engine::Distance(RootPositionOf(*enemy), RootPositionOf(m_HumanMemory)) < ENEMY_IS_HERE))
	{
		return;
	}
	// Once on its way, it goes on until it arrives.
	if (!m_IsGoing)
	{
		// The pause between two covers is for fighting. A soldier who reloads in the open skips it.
		const bool isDefenceless = AIUtils::IsReloadingInOpen(*Resources());
		// Reloading in the open lifts just the time limit. A soldier who can fight from the
		// present cover stays in either case.
		if ((!isDefenceless && !AIUtils::HasTimeStampPassed(Resources()->NextMoveToCoverTimeStamp, *this)) ||
		    CanFightFromHere())
		{
			return;
		}
		SearchAndSwitch(false, Resources()->IsAfterMovingToCoverNearSafe.GetValue(), inBrainDeltaTime);
	}
	m_ActualDesirability = WantsToGo() ? m_Settings.DesireValue : 0;
}

void DesireMoveToCoverNearSafe::OnTick(float inBrainDeltaTime)
{
	m_ActualDesirability = 0;
	if (Resources() == nullptr || m_CoverSearch == nullptr || Resources()->IsReactingOnFlash.GetValue() ||
	    !Resources()->IsNearSafe.GetValue() || Resources()->IsMovingToTarget.GetValue())
	{
		return;
	}
	UpdateCoverState();
	ShortenPause();
	// Both times must have passed. ShortenPause changes just m_PauseUntil, so m_PauseAtLeastUntil
	// is the limit that no damage or enemy can shorten.
	if (!m_IsGoing && std::max(m_PauseUntil, m_PauseAtLeastUntil) <= engine::Time::Now())
	{
		// Enemies are ignored here, so nearby covers qualify whatever their type or lock; IsFree
		// still keeps out those that others hold.
		SearchAndSwitch(true, false, inBrainDeltaTime);
	}
	m_ActualDesirability = WantsToGo() ? m_Settings.DesireValue : 0;
}

// Updates whether the soldier is in cover, and which enemies can be shot at from there. Also drops a choice that is no
// longer good, frees a cover that the soldier has left, and sends back a soldier who was pushed out.
void DesireMoveToCover::UpdateCoverState()
{
	HumanResources& resources = *Resources();
	auto& targets = m_HumanMemory.Targets;
	if (m_Found.Cover && !IsFree(*m_Found.Cover))
	{
		// A teammate has taken it.
		m_Found = {};
		// With the pauses gone, a replacement can be searched for without waiting.
		m_PauseUntil = m_PauseAtLeastUntil = 0.0;
	}
	// The choice may be seconds old, and the soldier somewhere else by now.
	if (!m_IsGoing && m_Found.Cover && (m_HumanMemory.Script.IsBarAnimationRunning || !IsWorthGoingTo(*m_Found.Cover)))
	{
		m_Found = {};
	}
	// Leaning moves the body away from the cover's position and back.
	const GroundCover* const place = m_Actual.Cover ? targets.RecommendedCover.Value().Get() : nullptr;
	const bool isLeaning = resources.LeanPose.GetValue() != EnemyDefs::LeanPose::None ||
	                       resources.ActualLeanPose.GetValue() != EnemyDefs::LeanPose::None;
	const bool wasInCover = resources.IsInCover.GetValue();
	// Leaning counts only for a soldier who was in cover before, so leaning next to a cover
	// doesn't put anyone into it.
	const bool isInCover =
	    place != nullptr && ((wasInCover && isLeaning) || place->IsPlaceOf(RootPositionOf(m_HumanMemory)));
	TryWrite(resources.IsInCover, isInCover);
	if (!isInCover)
	{
		if (wasInCover && !targets.IsInValidPosition.Value())
		{
			m_Found = m_Actual; // pushed out of the cover: goes back
		}
		else if (!m_IsGoing && m_Found.Cover != m_Actual.Cover)
		{
			// A choice that equals the current cover is a planned return, so the lock is kept for
			// it. Any other choice, or none, means that the old cover is no longer needed.
			ResetActualCover(); // not pushed, but walked away: frees the cover
		}
		return;
	}
	// In the chosen cover there is nowhere left to go, so a choice of the same cover is dropped
	// while one of another cover stays.
	m_Found = m_Found.Cover == m_Actual.Cover ? Choice() : m_Found;
	if (m_IsGoing)
	{
		HandleArrival();
	}
	if (m_Actual.Data != nullptr)
	{
		// Brains that are gone or inactive must leave the list before the flags of the remaining
		// ones are updated.
		std::erase_if(*m_Actual.Data,
		              [](const CoverData& inData) { return !inData.m_Brain || !inData.m_Brain->IsActive(); });
		std::for_each(m_Actual.Data->begin(), m_Actual.Data->end(), &Cover::UpdateFlags);
	}
}

// Starts the pauses before the next move.
void DesireMoveToCover::HandleArrival()
{
	HumanResources& resources = *Resources();
	m_IsGoing = false;
	m_PauseUntil = engine::Time::Now() + PAUSE_IN_COVER;
	// The first pause may be shortened by damage or close enemies, but not below this one: 2.5
	// seconds for a pusher, 1 for others.
	m_PauseAtLeastUntil = engine::Time::Now() + (m_HumanMemory.Targets.IsPusher.Value() ? 2.5 : 1.0);
	TryWrite(resources.LatestCover, m_Actual.Cover);
	TryWrite(resources.IsMovingToCover, false);
	// Just a time stamp that has passed is renewed, so a pause that is still running isn't
	// restarted by the arrival.
	if (AIUtils::HasTimeStampPassed(resources.NextMoveToTargetTimeStamp, *this))
	{
		AIUtils::SetNextTimeStamp(resources.NextMoveToTargetTimeStamp, *this, 3, 7);
	}
	if (AIUtils::HasTimeStampPassed(resources.NextMoveToCoverTimeStamp, *this))
	{
		const bool isTutorial = AITutorialUtils::IsTutorialActive();
		AIUtils::SetNextTimeStamp(resources.NextMoveToCoverTimeStamp, *this, isTutorial ? 2 : 5, isTutorial ? 3 : 8);
	}
}

// Whether the soldier is in cover from an enemy who can be shot at from there.
bool DesireMoveToCover::CanFightFromHere() const
{
	// Both flags must belong to the same enemy. Protection from one and a free shot at another
	// isn't enough to stay.
	return Resources()->IsInCover.GetValue() && m_Actual.Data != nullptr &&
	       std::any_of(m_Actual.Data->begin(), m_Actual.Data->end(),
	                   [](const CoverData& inData) { return inData.m_CoveredFlags != 0 && inData.m_ShootFlags != 0; });
}

// Damage and close enemies shorten the pause before the next search.
void DesireMoveToCoverNearSafe::ShortenPause()
{
	constexpr float ENEMY_IS_HERE = 2.0f; // metres
	if (m_CachedResults.empty())
	{
		return;
	}
	float decrease = 0.0f;
	const ObjectStatus* const status = m_HumanMemory.ObjectStatus.Get();
	if (Resources()->IsInCover.GetValue() && status != nullptr && status->MaximumHP() > 0.0f)
	{
		const float health = status->ActualHP() / status->MaximumHP();
		// A loss of 20 percent of the maximum health takes 2 seconds off the pause. Healing gives
		// a negative number, which makes the pause longer.
		decrease = (m_PreviousRelativeHP - health) * 10.0f;
		m_PreviousRelativeHP = health;
	}
	const Vector3 me = RootPositionOf(m_HumanMemory);
	for (const BasicBrain* enemy : m_CoverSearch->GetCachedEnemyBrains())
	{
		const Vector3 way = RootPositionOf(enemy->Memory()) - me;
		const float distance = way.Length();
		// A distance of 0 is left out, since it would divide by zero.
		if (enemy->IsActive() && distance <= ENEMY_IS_HERE && distance > 0.0f)
		{
			const float towards = engine::Dot(way / distance, m_HumanMemory.Movement.m_ControllerVelocity);
			// The speed towards the enemy counts, with at least 0.1 if the soldier isn't moving
			// away. Standing 1.5 metres from an enemy takes off 0.1 * 15 / 1.5 = 1 second in each
			// tick. The largest value counts, not the sum.
			decrease = std::max(decrease, (towards >= 0.0f ? std::max(towards, 0.1f) : towards) * 15.0f / distance);
		}
	}
	m_PauseUntil -= decrease;
}

void DesireMoveToCover::SearchCover(Cover* inOldCover, bool inIgnoreEnemy, bool inIsAfterNearSafe)
{
	constexpr float ADDITIONAL_START_DISTANCE = 10.0f; // metres
	// The side may have changed since the last search.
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

void DesireMoveToCover::SearchAndSwitch(bool inIgnoreEnemy, bool inIsAfterNearSafe, float inBrainDeltaTime)
{
	constexpr float NEAR_ENEMY_STEP = 3.0f; // metres from cover to cover
	constexpr float FAR_ENEMY = 30.0f;
	constexpr float FARTHER_EACH_SECOND = 0.2f; // metres
	// A second search would replace the results that the pending paths refer to.
	if (m_IsSearching)
	{
		return;
	}
	float step = NEAR_ENEMY_STEP;
	if (m_Actual.Cover && m_Actual.Data != nullptr && !m_Actual.Data->empty() && m_Actual.Data->front().m_Brain)
	{
		const Vector3 enemy = RootPositionOf(m_Actual.Data->front().m_Brain->Memory());
		const float distance = engine::Distance(enemy, RootPositionOf(m_HumanMemory)) / FAR_ENEMY;
		// The step grows with the square of the distance. With an ideal of 20 metres, an enemy at
		// 15 metres gives 0.25 and a step of 3 + 0.25 * 37 = 12.25 metres; from 30 metres on, it
		// is 40. CoverSearch then clamps the step to its own limits.
		step = std::lerp(NEAR_ENEMY_STEP, 2.0f * m_Settings.EnemyIdealDistance, std::min(distance * distance, 1.0f));
	}
	m_CoverSearch->SetIdealCoverToCoverDistance(step);
	m_CachedResults.clear();
	SearchCover(m_Actual.Cover.Get(), inIgnoreEnemy || AITutorialUtils::IsTutorialActive(), inIsAfterNearSafe);
	FilterCovers(m_CachedResults);
	m_PauseUntil = m_PauseAtLeastUntil = engine::Time::Now() + PAUSE_AFTER_SEARCH;
	// Each search without a usable path makes the next one from a cover look a little farther
	// away. HandlePathsCompleted resets this once it finds a path.
	m_AdditionalIdealDistance += inBrainDeltaTime * FARTHER_EACH_SECOND;
	SearchPaths();
}

// Whether the cover is worth the way. Its rating ignores what it costs to get there.
bool DesireMoveToCover::IsWorthGoingTo(const Cover& inCover) const
{
	constexpr float BLAST = 5.0f; // metres
	constexpr float SIXTY_DEGREES = 0.5f;
	constexpr float WALKS = 1.0f;     // metres a second
	constexpr float FARTHEST = 12.0f; // metres; the fight would be over
	constexpr float FEW_STEPS = 3.0f;
	const Vector3 me = RootPositionOf(m_HumanMemory);
	const Vector3 way = inCover.Position() - me;
	const Vector3& velocity = m_HumanMemory.Movement.m_ControllerVelocity;
	if (way.Length() > FARTHEST)
	{
		return false;
	}
	// The dot is below -0.5 when the way is more than 120 degrees off the present movement. Slow
	// soldiers may turn freely.
	if (velocity.Length() > WALKS && engine::Dot(way.Normalized(), velocity.Normalized()) < -SIXTY_DEGREES)
	{
		return false; // no sudden turning back
	}
	if (const HumanMemory* const enemy = TargetHumanOf(m_HumanMemory))
	{
		const Vector3 toEnemy = RootPositionOf(*enemy) - me;
		// With an enemy inside the ideal distance, a way of more than 3 metres must not lead
		// within 60 degrees of that enemy. Shorter ways are exempt.
		const bool isAtHand = toEnemy.Length() < m_Settings.EnemyIdealDistance && way.Length() > FEW_STEPS;
		if (engine::Distance(inCover.Position(), RootPositionOf(*enemy)) < way.Length() || // the enemy is closer
		    (isAtHand && engine::Dot(way.Normalized(), toEnemy.Normalized()) > SIXTY_DEGREES))
		{
			return false;
		}
	}
	const TeamAIManager* const manager = TeamAIManager_Component::Instance();
	std::vector<DistanceInfo> mates;
	if (manager != nullptr)
	{
		manager->GetBrainsInRange(m_HumanMemory.AI_ID.Side, inCover.Holder(), BLAST, mates);
	}
	// A cover with a mine among the brains found around it is refused.
	return std::none_of(mates.begin(), mates.end(), [](const DistanceInfo& inMate) {
		return inMate.Brain()->Type == GameDefs::EnemyType::TripMine;
	});
}

void DesireMoveToCover::SearchPaths()
{
	std::vector<Vector3> targets;
	for (CoverSearch::CoverSearchResult& result : m_CachedResults)
	{
		result.m_PathIndex = -1;
		if (result.m_Cover && result.m_Cover != m_Actual.Cover && targets.size() < PATH_COUNT &&
		    IsWorthGoingTo(*result.m_Cover))
		{
			// Indices count just the requested paths. If results 1 and 3 qualify but 0 and 2
			// don't, the four indices are -1, 0, -1 and 1.
			result.m_PathIndex = static_cast<int>(targets.size());
			targets.push_back(result.m_Cover->Position());
		}
	}
	if (targets.empty())
	{
		return;
	}
	// If the request fails, the flag stays false and a later tick can search again.
	m_IsSearching = m_MultiTargetPathSearch->SearchPath(targets, m_CoverSearch->GetCachedEnemyBrains(),
	                                                    m_Settings.ComputeDistanceCost);
	if (!m_IsSearching)
	{
		engine::Log::Error("Failed to Create Path!");
	}
}

void DesireMoveToCover::HandlePathsCompleted(const MultiTargetPathSearch::Paths& inPaths)
{
	// Cleared before anything is decided, because a rejected outcome would otherwise block all
	// further searches.
	m_IsSearching = false;
	// During a vault, the paths may begin on either side of the bar.
	const int best = m_IsGoing || m_HumanMemory.Script.IsBarAnimationRunning ? -1 : GetBestPathIndex(inPaths);
	if (best < 0)
	{
		return;
	}
	const CoverSearch::CoverSearchResult& result = m_CachedResults[static_cast<std::size_t>(best)];
	const double now = engine::Time::Now();
	m_PauseUntil = now + PAUSE_AFTER_CHOICE;
	m_PauseAtLeastUntil =
	    now + (m_HumanMemory.Targets.IsPusher.Value() ? 1.0 : 0.65) * m_Settings.MinimalNextCheckDuration;
	m_AdditionalIdealDistance = 0.0f;
	// If the best cover is merely linked to the current one, the pauses start but nothing new is
	// chosen.
	if (IsDifferentThanActualCover(result.m_Cover.Get()))
	{
		// For a cover that isn't a GroundCover the cast gives null, and the choice then counts as
		// empty.
		m_Found = {dynamic_cast<GroundCover*>(result.m_Cover.Get()), result.m_CoverData,
		           inPaths[static_cast<std::size_t>(result.m_PathIndex)]};
	}
}

bool DesireMoveToCover::IsDifferentThanActualCover(const Cover* inCover) const
{
	// Linked covers count as the same place, so the soldier doesn't hop between them. Without a
	// current cover, every other one is different.
	return !m_Actual.Cover || (inCover != m_Actual.Cover.Get() && inCover != m_Actual.Cover->LinkedCover());
}

bool DesireMoveToCover::IsFree(const Cover& inCover) const
{
	constexpr float ROOM = 0.6f; // metres
	// Players don't lock their covers.
	const std::vector<HumanBrain*> mates = AIUtils::GetBrains(AISafeHelper::SideOf(m_HumanMemory), true);
	const bool isPlayerThere = std::any_of(mates.begin(), mates.end(), [&](const HumanBrain* inMate) {
		const HumanMemory& mate = inMate->HumanMemory();
		// A living brain without HumanResources is taken for a player, who is found by position
		// instead of by lock.
		return mate.HumanResources == nullptr && inMate->IsAlive() &&
		       engine::Distance(RootPositionOf(mate), inCover.Position()) < ROOM;
	});
	// The soldier's own lock makes a cover free only if it is the current cover or linked to it.
	return !isPlayerThere &&
	       (!inCover.IsLocked() || (inCover.IsLockedBy(Brain()) && !IsDifferentThanActualCover(&inCover)));
}

int DesireMoveToCover::GetBestPathIndex(const MultiTargetPathSearch::Paths& inPaths)
{
	constexpr float COST_OF_A_POINT = 900.0f;
	constexpr float AT_BAR = 4.0f; // metres
	// Otherwise soldiers would vault over a bar and back again.
	const Vector3& landing = m_HumanMemory.Script.BarEndPosition;
	// A landing position of zero means that there was no vault.
	const bool hasVaulted =
	    !(landing == Vector3::Zero()) && engine::Distance(landing, RootPositionOf(m_HumanMemory)) < AT_BAR;
	int best = -1;
	for (std::size_t i = 0; i < m_CachedResults.size(); ++i)
	{
		CoverSearch::CoverSearchResult& result = m_CachedResults[i];
		const auto index = static_cast<std::size_t>(result.m_PathIndex);
		// An index of -1 turns into the largest unsigned number, so the first comparison also
		// skips results without a path. After a vault, paths with links are skipped too.
		if (index >= inPaths.size() || inPaths[index]->HasError || !result.m_Cover ||
		    (hasVaulted && !inPaths[index]->Links.empty()))
		{
			continue;
		}
		// A cost of 1800 takes 2 points off the rating, so a slightly worse cover with a much
		// shorter way can win. On equal values the earlier result stays.
		result.m_Value -= inPaths[index]->Cost / COST_OF_A_POINT;
		if (IsFree(*result.m_Cover) &&
		    (best < 0 || result.m_Value > m_CachedResults[static_cast<std::size_t>(best)].m_Value))
		{
			best = static_cast<int>(i);
		}
	}
	return best;
}

void DesireMoveToCover::ReleaseActualCover()
{
	// A cover that someone else has locked in the meantime must keep that lock.
	if (m_Actual.Cover && m_Actual.Cover->IsLockedBy(Brain()))
	{
		m_Actual.Cover->Unlock(Brain());
	}
}

void DesireMoveToCover::ClearData()
{
	ResetActualCover();
	m_Found = {};
}

void DesireMoveToCover::ResetActualCover()
{
	// Must come first, since it needs m_Actual to find the lock. LastUsedCover is left as it is,
	// and CoverSearch still uses it as a starting point.
	ReleaseActualCover();
	m_Actual = {};
	m_HumanMemory.Targets.RecommendedCover.SetValue(nullptr);
	m_HumanMemory.Targets.RecommendedCoverData = nullptr;
}
