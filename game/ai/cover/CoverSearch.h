#pragma once

#include "game/ai/cover/Cover.h"
#include "game/ai/cover/CoverGroup.h"
#include "game/defs/match/TeamAIDefs.h"

#include <limits>
#include <memory>
#include <unordered_set>
#include <vector>

class HumanMemory;

// Finds the best cover points around a soldier, rated against all enemies.
class CoverSearch
{
public:
	using CoverDataList = std::shared_ptr<Cover::CoverDataList>;

	struct CoverSearchResult
	{
		engine::Ref<Cover> m_Cover;
		float m_Value = 0.0f;
		CoverDataList m_CoverData;
		float m_OldCoverValue = std::numeric_limits<float>::lowest(); // of the current cover
		int m_PathIndex = -1;                                         // index among the requested paths; -1: none
	};
	using Results = std::vector<CoverSearchResult>;

	CoverSearch(BasicBrain& inOwnerBrain, float inMinDistance, float inMaxDistance, float inIdealCover2CoverDistance,
	            float inIdealEnemyDistance);

	void SetIdealEnemyDistance(float inDistance) { m_IdealEnemyDistance = inDistance; }
	void SetIdealCoverToCoverDistance(float inDistance);
	void SetCoverBonusMultiplier(float inMultiplier) { m_CoverBonusMultiplier = inMultiplier; }
	void SetShootBonusMultiplier(float inMultiplier) { m_ShootBonusMultiplier = inMultiplier; }
	// Enemies of the last search that still exist.
	const std::vector<BasicBrain*>& GetCachedEnemyBrains();

	// Returns the best covers; the current one is a candidate. With inIgnoreEnemy, only nearby covers count.
	void Search(TeamAIDefs::Side inSide, Cover* inOldCover, CoverDefs::CoverType inType, float inAdditionalDistance,
	            int inResultCount, Results& outResults, bool inIgnoreEnemy);
	// Searches covers for a soldier who isn't in one.
	void SearchStartingCovers(TeamAIDefs::Side inSide, CoverDefs::CoverType inType, float inAdditionalDistance,
	                          int inResultCount, Results& outResults, bool inIgnoreEnemy, bool inIsAfterNearSafe);

	// Rates the distance to a cover: 5 at the ideal distance, 0 at twice that, and negative beyond.
	static float GetDistanceBonus(float inDistance, float inIdealDistance);

private:
	struct CoverInfo
	{
		Cover* m_Cover;
		float m_SumValue;
		CoverDataList m_CoverData;
	};
	using Candidates = std::vector<Cover*>;

	bool GetSuitableCovers(CoverDefs::CoverType inType, float inMaxDistance2, bool inIgnoreEnemy,
	                       bool inIsAfterNearSafe);
	Candidates GatherAround(CoverGroup& inGroup) const;
	void GetCoversByDepth(CoverGroup& inGroup, int inDepth, std::unordered_set<CoverGroup*>& ioVisited,
	                      Candidates& outCovers) const;
	CoverGroup* GetClosestCoverGroup(CoverGroup& inAnyGroup) const;
	void RemoveNonSuitableCovers(const Candidates& inCovers, CoverDefs::CoverType inType, float inMaxDistance2,
	                             bool inIgnoreEnemy);
	bool IsCoverValid(const Cover& inCover, CoverDefs::CoverType inType, float inMaxDistance2) const;
	void FindEnemies(TeamAIDefs::Side inSide);
	// Returns the value of the selected cover, or the lowest float if it isn't among the candidates.
	float ComputeCoversValue(const Cover* inSelected, float inAdditionalDistance);
	float ComputeDotBonus(const Cover& inCover, const Cover* inSelected) const;
	void GetFirstNResult(float inOldCoverValue, int inCount, Results& outResults);
	engine::Vector3 OwnerPosition() const;

	BasicBrain& m_OwnerBrain;
	engine::Ref<engine::SceneObject> m_RootTransform;
	float m_MinDistance;
	float m_MaxDistance;
	float m_IdealCover2CoverDistance;
	float m_IdealEnemyDistance;
	float m_CoverBonusMultiplier = 1.0f;
	float m_ShootBonusMultiplier = 1.0f;
	std::vector<engine::Ref<BasicBrain>> m_CachedEnemyBrains;
	std::vector<BasicBrain*> m_Enemies; // scratch list; may dangle between calls
	std::vector<CoverInfo> m_CacheCovers;
};
