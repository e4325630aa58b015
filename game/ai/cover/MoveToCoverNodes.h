#pragma once

#include "game/ai/cover/CoverSearch.h"
#include "game/ai/nodes/HumanNodes.h"
#include "game/ai/paths/MultiTargetPathSearch.h"

// Desire to take cover: finds a good cover that is free and can be reached, locks it on winning, goes there and stays.
// The character is in cover while it stands at the cover that it has locked.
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

	void UpdateCoverState();
	// Searches for covers and for paths to them.
	void SearchAndSwitch(bool inIgnoreEnemy, bool inIsAfterNearSafe, float inBrainDeltaTime);
	bool WantsToGo() const { return m_IsGoing || m_Found.Cover; }

	Settings m_Settings;
	std::unique_ptr<CoverSearch> m_CoverSearch;
	Results m_CachedResults;
	float m_AdditionalIdealDistance = 0.0f;
	bool m_IsGoing = false; // to the locked cover
	// Earliest time of the next search near a safe. Damage and close enemies shorten only the first of these pauses.
	double m_PauseUntil = 0.0;
	double m_PauseAtLeastUntil = 0.0;
	float m_PreviousRelativeHP = 1.0f;

private:
	struct Choice
	{
		engine::Ref<GroundCover> Cover;
		CoverSearch::CoverDataList Data;
		std::shared_ptr<engine::NavigationPath> Path;
	};

	// Navigation tags that the paths may use.
	static std::uint32_t GetTagMask(TeamAIDefs::Side inSide);
	static float GetWeaponDistanceMultiplier(WeaponDefs::WeaponID inWeapon);

	BasicBrain* Brain() const { return m_HumanMemory.OwnerBrain.Get(); }
	void HandlePusher(bool inIsPusher);
	bool IsDifferentThanActualCover(const Cover* inCover) const;
	bool IsFree(const Cover& inCover) const;
	void HandleArrival();
	bool CanFightFromHere() const;
	bool IsWorthGoingTo(const Cover& inCover) const;
	void SearchPaths();
	void HandlePathsCompleted(const MultiTargetPathSearch::Paths& inPaths);
	int GetBestPathIndex(const MultiTargetPathSearch::Paths& inPaths);
	void ReleaseActualCover();
	void ResetActualCover();
	void ClearData();

	std::unique_ptr<MultiTargetPathSearch> m_MultiTargetPathSearch;
	Choice m_Actual;            // locked: on the way there or in it
	Choice m_Found;             // the next one, or m_Actual to return there
	bool m_IsSearching = false; // for paths
	double m_LostTimeStamp = -1.0;
	double m_KeepCoverUntil = -1.0;
};

// Variant for guarding a safe: ignores enemies when it chooses a cover, and searches only now and then.
class DesireMoveToCoverNearSafe final : public DesireMoveToCover
{
public:
	using DesireMoveToCover::DesireMoveToCover;

	void OnTick(float inBrainDeltaTime) override;

private:
	void ShortenPause();
};

// Moves the character into the cover that DesireMoveToCover has chosen.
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
	// Returns false while the body can't move yet.
	bool PrepareMove();
	// Sets the cover as destination. Returns whether it is near.
	bool SetupTargetPosition();

private:
	void SelectMoveSpeed();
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
