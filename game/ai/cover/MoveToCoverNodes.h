#pragma once

#include "game/ai/cover/CoverSearch.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/ai/paths/MultiTargetPathSearch.h"

// Wants to get into a cover as soon as it has found a good one that is free and can be reached. Whoever wins with it
// holds the cover.
class DesireMoveToCover : public HumanDesire, public engine::Trackable
{
public:
	struct Settings
	{
		int DesireValue = 0;
		float EnemyIdealDistance = 8.0f; // metres
		float CoverBonusMultiplier = 1.0f;
		bool ComputeDistanceCost = true;
		float MinimalNextCheckDuration = 3.0f; // seconds
	};

	DesireMoveToCover(const Settings& inSettings, BaseMemory& inMemory) : HumanDesire(inMemory), m_Settings(inSettings)
	{
	}

	void OnCreate() override;
	void OnActivate() override;
	void OnDeactivate() override;
	void OnDestroy() override;
	void OnDesireWin() override;
	void OnDesireLost() override;
	void OnTick(float inBrainDeltaTime) override;

protected:
	using Results = CoverSearch::Results;

	virtual void FilterCovers(Results&) {}
	virtual void SearchCover(Cover* inOldCover, bool inIgnoreEnemy, bool inIsAfterNearSafe);

	void HandleActualDesirability(bool inIsInCover);
	double DecreaseNextCheckTimeStamp(double inNextCheck, bool inIsInCover);
	void UpdateActualCoverData();
	// Looks for covers, and for the ways to them. In a good position the old cover alone is no reason to go.
	void SearchAndSwitch(bool inIgnoreEnemy, bool inIsAfterNearSafe, bool inIsValidPosition, float inBrainDeltaTime);

	Settings m_Settings;
	std::unique_ptr<CoverSearch> m_CoverSearch;
	Results m_CachedResults;
	float m_AdditionalIdealDistance = 0.0f;
	double m_NextCheckTimeStamp = 0.0;
	double m_MinimalNextCheckTimeStamp = 0.0;
	bool m_IsSearching = false; // for the ways

private:
	struct Choice
	{
		engine::Ref<GroundCover> Cover;
		CoverSearch::CoverDataList Data;
		std::shared_ptr<engine::NavigationPath> Path;
	};

	// Navigation tags that the ways may use.
	static std::uint32_t GetTagMask(TeamAIDefs::Side inSide);
	static float GetWeaponDistanceMultiplier(WeaponDefs::WeaponID inWeapon);

	BasicBrain* Brain() const { return m_HumanMemory.OwnerBrain.Get(); }
	void HandlePusher(bool inIsPusher);
	void HandleInCover(bool inIsInCover);
	void HandleValidPosition(bool inIsValid);
	bool IsDifferentThanActualCover(const Cover* inCover) const;
	bool IsFree(const Cover& inCover) const;
	void HandleSearchResult(float inBrainDeltaTime);
	void SearchPaths(const Cover* inOldCover, bool inIsValidPosition);
	void HandlePathsCompleted(const MultiTargetPathSearch::Paths& inPaths);
	int GetBestPathIndex(const MultiTargetPathSearch::Paths& inPaths);
	void HandleCoverSwitch(const CoverSearch::CoverSearchResult& inResult,
	                       std::shared_ptr<engine::NavigationPath> inPath);
	void ApplyChangesToBehavior(bool inIsRecover);
	void ReleaseActualCover();
	void ClearData();

	std::unique_ptr<MultiTargetPathSearch> m_MultiTargetPathSearch;
	Choice m_Actual; // that it holds or moves to
	Choice m_Found;  // of the last search, not applied yet
	bool m_HasNewCover = false;
	bool m_IsBehaviorRunning = false;
	bool m_IsDesireRunning = false;
	bool m_IsRecover = false;
	float m_PreviousRelativeHP = 1.0f;
	double m_RecoverDesirabilityTimeStamp = 0.0;
};

// The same close to a safe that it guards: it minds no enemies, and looks for covers only now and then.
class DesireMoveToCoverNearSafe final : public DesireMoveToCover
{
public:
	using DesireMoveToCover::DesireMoveToCover;

	void OnTick(float inBrainDeltaTime) override;
};

// Takes the body into the cover.
class BehaviorMoveToCover : public HumanBehavior
{
public:
	struct Settings
	{
		bool SetupLookDirection = true;
		bool ForceAimToFalse = false;
	};

	BehaviorMoveToCover(const Settings& inSettings, BaseMemory& inMemory)
	    : HumanBehavior(inMemory), m_Settings(inSettings)
	{
	}

	void OnActivate() override;
	void OnTick(float inBrainDeltaTime) override;

protected:
	// False while the body cannot go yet.
	bool PrepareMove();
	// Whether the cover is near.
	bool SetupTargetPosition();

private:
	void SelectMoveSpeed();
	void LoseSight();
	void HandleArrival();
	void SetupMoveResources(bool inIsNear);

	Settings m_Settings;
	engine::Vector3 m_OldTarget;
	int m_TicksAfterActivate = 0;
};

class BehaviorMoveToCoverNearSafe final : public BehaviorMoveToCover
{
public:
	using BehaviorMoveToCover::BehaviorMoveToCover;

	void OnTick(float inBrainDeltaTime) override;
};
