/*
 * Gathers candidate covers, rates them and returns the best. Both search methods first call
 * GetSuitableCovers, which fills m_CacheCovers from the groups around a starting group or from all
 * lists of the CoverManager. Only then does FindEnemies refresh m_Enemies, which
 * ComputeCoversValue needs for its ratings, and GetFirstNResult sorts and copies. The caches are
 * members that the next search overwrites. Enemies are also kept as references in
 * m_CachedEnemyBrains, because the raw pointers may not outlive the call.
 */
#include "game/ai/cover/CoverSearch.h"

#include "game/ai/cover/CoverManager.h"
#include "game/ai/cover/GroundCover.h"
#include "game/ai/framework/HumanBrain.h"
#include "game/ai/framework/TeamAIManager.h"

#include <algorithm>
#include <cmath>

namespace
{

constexpr float MINIMAL_LOCKED_DISTANCE_BONUS = 3.0f;
constexpr int MAXIMAL_GROUP_DEPTH = 2;
constexpr float MAXIMAL_GROUP_DISTANCE = 10.0f;
constexpr float MAXIMAL_FLOOR_DIFFERENCE = 3.5f;
constexpr float NEAR_RANGE = 7.0f;
constexpr float NEAR_RANGE_WITHOUT_ENEMY = 4.0f;
constexpr float TARGET_RANGE = 30.0f;
constexpr float VALUE_WITHOUT_COVER = -100.0f;

bool IsWithin(const engine::Vector3& inA, const engine::Vector3& inB, float inRange)
{
	// The height has its own limit because a cover one floor above can be close in a straight line
	// and still be a long walk away.
	return (inA - inB).SquaredLength() <= inRange * inRange && std::abs(inA.Y - inB.Y) <= MAXIMAL_FLOOR_DIFFERENCE;
}

const HumanMemory* HumanMemoryOf(const BasicBrain* inBrain)
{
	// The cast gives null both for a null brain and for one that isn't human, so callers need just
	// one check.
	const auto* human = dynamic_cast<const HumanBrain*>(inBrain);
	return human != nullptr ? &human->HumanMemory() : nullptr;
}

} // namespace

CoverSearch::CoverSearch(BasicBrain& inOwnerBrain, float inMinDistance, float inMaxDistance,
                         float inIdealCover2CoverDistance, float inIdealEnemyDistance)
    : m_OwnerBrain(inOwnerBrain), m_RootTransform(inOwnerBrain.Memory().RootTransform), m_MinDistance(inMinDistance),
      m_MaxDistance(inMaxDistance), m_IdealCover2CoverDistance(inIdealCover2CoverDistance),
      m_IdealEnemyDistance(inIdealEnemyDistance)
{
}

void CoverSearch::SetIdealCoverToCoverDistance(float inDistance)
{
	// Needs a minimum that isn't above the maximum. With limits of 5 and 40, a wish for 3 metres
	// becomes 5.
	m_IdealCover2CoverDistance = std::clamp(inDistance, m_MinDistance, m_MaxDistance);
}

engine::Vector3 CoverSearch::OwnerPosition() const
{
	return m_RootTransform ? m_RootTransform->Position() : engine::Vector3::Zero();
}

const std::vector<BasicBrain*>& CoverSearch::GetCachedEnemyBrains()
{
	// Rebuilds the raw pointers from the references, which drops brains destroyed since the
	// search. The returned list is the shared scratch member, so the next call or search changes
	// it.
	m_Enemies.clear();
	for (const engine::Ref<BasicBrain>& brain : m_CachedEnemyBrains)
	{
		if (brain)
		{
			m_Enemies.push_back(brain.Get());
		}
	}
	return m_Enemies;
}

void CoverSearch::Search(TeamAIDefs::Side inSide, Cover* inOldCover, CoverDefs::CoverType inType,
                         float inAdditionalDistance, int inResultCount, Results& outResults, bool inIgnoreEnemy)
{
	outResults.clear();
	// If nothing is suitable, the results stay empty and the enemies of the previous search stay
	// cached.
	if (GetSuitableCovers(inType, m_MaxDistance * m_MaxDistance, inIgnoreEnemy, false))
	{
		FindEnemies(inSide);
		GetFirstNResult(ComputeCoversValue(inOldCover, inAdditionalDistance), inResultCount, outResults);
	}
}

void CoverSearch::SearchStartingCovers(TeamAIDefs::Side inSide, CoverDefs::CoverType inType, float inAdditionalDistance,
                                       int inResultCount, Results& outResults, bool inIgnoreEnemy,
                                       bool inIsAfterNearSafe)
{
	outResults.clear();
	// The extra distance widens the limit here as well as the ideal distance, whereas Search
	// changes just the ideal.
	const float reach = m_MaxDistance + inAdditionalDistance;
	if (GetSuitableCovers(inType, reach * reach, inIgnoreEnemy, inIsAfterNearSafe))
	{
		FindEnemies(inSide);
		// The return value is dropped: without a current cover there is nothing to compare, so
		// VALUE_WITHOUT_COVER stands in as the old value.
		ComputeCoversValue(nullptr, inAdditionalDistance);
		GetFirstNResult(VALUE_WITHOUT_COVER, inResultCount, outResults);
	}
}

void CoverSearch::FindEnemies(TeamAIDefs::Side inSide)
{
	m_Enemies.clear();
	if (const TeamAIManager* manager = TeamAIManager_Component::Instance())
	{
		manager->GetMyEnemies(inSide, m_Enemies);
	}
	m_CachedEnemyBrains.assign(m_Enemies.begin(), m_Enemies.end());
}

bool CoverSearch::GetSuitableCovers(CoverDefs::CoverType inType, float inMaxDistance2, bool inIgnoreEnemy,
                                    bool inIsAfterNearSafe)
{
	m_CacheCovers.clear();
	const HumanMemory* const memory = HumanMemoryOf(&m_OwnerBrain);
	const GroundCover* const lastCover = memory != nullptr ? memory->Targets.LastUsedCover.Value().Get() : nullptr;
	Candidates covers;
	// The last used cover is the cheapest way into the group graph. It isn't used when enemies are
	// ignored or after near-safe movement; then the group closest to the owner is the start.
	if (!inIgnoreEnemy && !inIsAfterNearSafe && lastCover != nullptr && lastCover->ParentCoverGroup() != nullptr)
	{
		covers = GatherAround(*lastCover->ParentCoverGroup());
	}
	else
	{
		const CoverManager::CoverLists* const lists = CoverManager::GetActiveCovers();
		if (lists == nullptr)
		{
			return false;
		}
		// Any cover with a parent group serves as an entry to the graph, from which
		// GetClosestCoverGroup walks on. If the very first one can't serve, all registered covers
		// become candidates.
		const bool hasFirst = !lists->empty() && !lists->front()->empty() && lists->front()->front() &&
		                      lists->front()->front()->ParentCoverGroup() != nullptr;
		if ((inIgnoreEnemy || inIsAfterNearSafe) && hasFirst)
		{
			covers = GatherAround(*GetClosestCoverGroup(*lists->front()->front()->ParentCoverGroup()));
		}
		else
		{
			for (const auto& list : *lists)
			{
				for (const engine::Ref<Cover>& cover : *list)
				{
					covers.push_back(cover.Get());
				}
			}
		}
	}
	RemoveNonSuitableCovers(covers, inType, inMaxDistance2, inIgnoreEnemy);
	return !m_CacheCovers.empty();
}

CoverSearch::Candidates CoverSearch::GatherAround(CoverGroup& inGroup) const
{
	Candidates covers;
	std::unordered_set<CoverGroup*> visited;
	GetCoversByDepth(inGroup, 0, visited, covers);
	return covers;
}

void CoverSearch::GetCoversByDepth(CoverGroup& inGroup, int inDepth, std::unordered_set<CoverGroup*>& ioVisited,
                                   Candidates& outCovers) const
{
	// The starting group is exempt from the distance limit, so its covers are gathered even if the
	// owner has moved away.
	const bool isTooFar =
	    inDepth > 0 && engine::Distance(inGroup.Holder().Position(), OwnerPosition()) > MAXIMAL_GROUP_DISTANCE;
	// Depths 0 and 1 pass, which means the starting group and its direct neighbours. The insertion
	// comes last, so just groups that are really gathered are marked, and groups that name each
	// other as neighbours don't yield their covers twice.
	if (inDepth >= MAXIMAL_GROUP_DEPTH || isTooFar || !ioVisited.insert(&inGroup).second)
	{
		return;
	}
	for (const engine::Ref<Cover>& cover : inGroup.GetCovers())
	{
		outCovers.push_back(cover.Get());
	}
	for (const engine::Ref<CoverGroup>& neighbour : inGroup.NeighbouringGroups())
	{
		if (neighbour)
		{
			GetCoversByDepth(*neighbour, inDepth + 1, ioVisited, outCovers);
		}
	}
}

// Walks all groups that can be reached over neighbour links and keeps the one nearest to the
// owner. Groups without a link to the starting group are not found.
CoverGroup* CoverSearch::GetClosestCoverGroup(CoverGroup& inAnyGroup) const
{
	std::unordered_set<CoverGroup*> seen{&inAnyGroup};
	std::vector<CoverGroup*> waiting{&inAnyGroup};
	CoverGroup* closest = &inAnyGroup;
	float shortest = std::numeric_limits<float>::max();
	while (!waiting.empty())
	{
		CoverGroup* const group = waiting.back();
		waiting.pop_back();
		const float distance2 = (group->Holder().Position() - OwnerPosition()).SquaredLength();
		if (distance2 < shortest)
		{
			closest = group;
			shortest = distance2;
		}
		for (const engine::Ref<CoverGroup>& neighbour : group->NeighbouringGroups())
		{
			// Marking a group when it is queued, not when it is visited, keeps it from being
			// queued twice and ends the walk on circular links.
			if (neighbour && seen.insert(neighbour.Get()).second)
			{
				waiting.push_back(neighbour.Get());
			}
		}
	}
	return closest;
}

void CoverSearch::RemoveNonSuitableCovers(const Candidates& inCovers, CoverDefs::CoverType inType, float inMaxDistance2,
                                          bool inIgnoreEnemy)
{
	const HumanMemory* const memory = HumanMemoryOf(&m_OwnerBrain);
	// The zero vector means that the position is unknown, and the distance test to the owner below
	// is then skipped.
	const engine::Vector3 owner = memory != nullptr ? OwnerPosition() : engine::Vector3::Zero();
	const GroundCover* const last = memory != nullptr ? memory->Targets.LastUsedCover.Value().Get() : nullptr;
	const HumanMemory* const target =
	    last != nullptr ? HumanMemoryOf(memory->Targets.RecommendedTarget.Get()) : nullptr;
	const engine::SceneObject* const enemy = target != nullptr ? target->RootTransform.Get() : nullptr;
	const float range = inIgnoreEnemy ? NEAR_RANGE_WITHOUT_ENEMY : NEAR_RANGE;
	for (Cover* cover : inCovers)
	{
		if (cover == nullptr)
		{
			continue;
		}
		const engine::Vector3& place = cover->Position();
		// A cover near the recommended target qualifies even if it is far from the owner, but it
		// must be on the owner's floor as well as the target's.
		const bool isNearTarget = !inIgnoreEnemy && enemy != nullptr &&
		                          IsWithin(enemy->Position(), place, TARGET_RANGE) &&
		                          std::abs(owner.Y - place.Y) <= MAXIMAL_FLOOR_DIFFERENCE;
		// A missing last cover or owner position passes its half of the test, so a soldier without
		// either isn't left without candidates.
		const bool isNear = (inIgnoreEnemy || last == nullptr || IsWithin(last->Position(), place, range)) &&
		                    (owner == engine::Vector3::Zero() || IsWithin(owner, place, range));
		// With inIgnoreEnemy, closeness alone decides: type, lock and minimum distance aren't
		// looked at.
		if ((isNearTarget || isNear) && (inIgnoreEnemy || IsCoverValid(*cover, inType, inMaxDistance2)))
		{
			m_CacheCovers.push_back({cover, 0.0f, std::make_shared<Cover::CoverDataList>()});
		}
	}
}

bool CoverSearch::IsCoverValid(const Cover& inCover, CoverDefs::CoverType inType, float inMaxDistance2) const
{
	if (inCover.GetCoverType() != inType || inCover.IsLocked())
	{
		// The owner's own cover is valid at any distance. Otherwise the minimum distance would
		// remove it while the soldier stands in it.
		return inCover.GetCoverType() == inType && inCover.IsLockedBy(&m_OwnerBrain);
	}
	const float distance2 = (OwnerPosition() - inCover.Position()).SquaredLength();
	return distance2 >= m_MinDistance * m_MinDistance && distance2 <= inMaxDistance2;
}

float CoverSearch::ComputeCoversValue(const Cover* inSelected, float inAdditionalDistance)
{
	float selectedValue = std::numeric_limits<float>::lowest();
	const float ideal = m_IdealCover2CoverDistance + inAdditionalDistance;
	for (CoverInfo& info : m_CacheCovers)
	{
		const float value = info.m_Cover->ComputeCoverValueAndData(m_Enemies, *info.m_CoverData, m_IdealEnemyDistance,
		                                                           m_CoverBonusMultiplier, m_ShootBonusMultiplier);
		float distance = GetDistanceBonus(engine::Distance(info.m_Cover->Position(), OwnerPosition()), ideal);
		float direction = 0.0f;
		if (info.m_Cover->IsLockedBy(&m_OwnerBrain))
		{
			// In the own cover the distance is about 0, which rates about 0. The lower limit of 3
			// makes staying worthwhile, so small differences don't cause a move.
			distance = std::max(distance, MINIMAL_LOCKED_DISTANCE_BONUS);
		}
		else
		{
			direction = ComputeDotBonus(*info.m_Cover, inSelected);
		}
		info.m_SumValue = direction + value + distance;
		if (info.m_Cover == inSelected)
		{
			selectedValue = info.m_SumValue;
		}
	}
	return selectedValue;
}

// Prefers covers that an enemy sees in the same direction as the current one: crossing the line of fire costs.
float CoverSearch::ComputeDotBonus(const Cover& inCover, const Cover* inSelected) const
{
	float bonus = 0.0f;
	for (const BasicBrain* enemy : m_Enemies)
	{
		const engine::SceneObject* const root = enemy->Memory().RootTransform.Get();
		if (inSelected != nullptr && root != nullptr)
		{
			// The same direction gives a dot of 1 and a bonus of about 5, a right angle about
			// -11.7 and the opposite side about -28.3. The bonuses of several enemies add up.
			const float dot = engine::Dot((inCover.Position() - root->Position()).Normalized(),
			                              (inSelected->Position() - root->Position()).Normalized());
			bonus += (dot - 0.7f) * 16.666666f;
		}
	}
	return bonus;
}

float CoverSearch::GetDistanceBonus(float inDistance, float inIdealDistance)
{
	const float ideal2 = inIdealDistance * inIdealDistance;
	const float off = inDistance - inIdealDistance;
	// With an ideal of 3 metres, a distance of 4.5 gives (2.25 - 9) / 9 = -0.75 and a bonus of
	// about 2.1, but 9 metres give 3 and -135. The ideal must not be 0, as it divides.
	const float share = (off * off - ideal2) / ideal2;
	return -5.0f * share * share * share;
}

void CoverSearch::GetFirstNResult(float inOldCoverValue, int inCount, Results& outResults)
{
	std::sort(m_CacheCovers.begin(), m_CacheCovers.end(),
	          [](const CoverInfo& inA, const CoverInfo& inB) { return inA.m_SumValue > inB.m_SumValue; });
	for (std::size_t i = 0; i < m_CacheCovers.size() && static_cast<int>(i) < inCount; ++i)
	{
		const CoverInfo& info = m_CacheCovers[i];
		// The path index starts at -1 and is filled in by whoever requests paths for the results.
		outResults.push_back({info.m_Cover, info.m_SumValue, info.m_CoverData, inOldCoverValue, -1});
	}
}
