#pragma once

#include "engine/core/Component.h"
#include "game/defs/match/TeamAIDefs.h"
#include "game/fx/audio/HumanAudioHolder.h"

#include <memory>
#include <optional>
#include <vector>

class BasicBrain;
class HumanBrain;
class TeamAIManager;
struct TeamMemory;

// The bots of one team. They share out their enemies by distance and by who hurt whom, know what to do when all enemies
// are out of sight, and call out what happens.
class TeamAI_Soldiers
{
public:
	using Brains = std::vector<HumanBrain*>;

	// With the pusher option one bot goes ahead of the others. The owner runs the answers to what is called out.
	TeamAI_Soldiers(TeamAIDefs::Side inSide, TeamAIManager& inManager, engine::Component& inOwner, bool inSetupPusher);
	~TeamAI_Soldiers();

	const std::shared_ptr<::TeamMemory>& TeamMemory() const { return m_TeamMemory; }

	void Tick(const Brains& inBrains, float inDeltaTime);

	// Who goes ahead: the last one while he is well, else the first healthy one with a weapon for short distances.
	static HumanBrain* SetPusher(const Brains& inBrains, HumanBrain* inLastPusher);

private:
	struct BrainDesirabilityInfo
	{
		HumanBrain* m_HumanBrainSource;
		BasicBrain* m_HumanBrainTarget;
		float m_Desirability;
	};
	// A bot that can throw something to where an enemy was seen last.
	struct TargetPosition
	{
		engine::Ref<HumanBrain> m_Brain;
		engine::Vector3 m_Position;
		double m_NextCheckTimeStamp;
	};

	void CreateCombinations(const Brains& inBrains, const std::vector<BasicBrain*>& inEnemies);
	void ComputeDesirability();
	void DistributeTargets();
	static void ClearTargets(const Brains& inBrains);

	void HandleTargetLost(const Brains& inBrains);
	static bool CanShootSomebody(const Brains& inBrains);
	// The flag tells whether all enemies are lost and far away.
	static std::optional<TargetPosition> FindWhoCanShootAtLastPosition(const Brains& inBrains, bool& outAreAllLost);
	void InvalidateLastRecommendedTargetPosition();

	// The count changes and what is said about them.
	void HandleCounts(int inEnemyCount, const Brains& inBrains);
	void HandleSearchingArea(const Brains& inBrains);
	// Somebody else confirms it with that probability.
	void PlayOnRandomBrain(HumanAudioHolder::Category inCategory, float inConfirmation, const Brains& inBrains);
	static HumanBrain* PickRandomBrain(const Brains& inBrains);
	static engine::Task Confirm(engine::Ref<HumanBrain> inBrain, float inDelay);

	TeamAIDefs::Side m_Side;
	TeamAIManager& m_TeamAIManager;
	engine::Component& m_Owner;
	bool m_SetupPusher;

	std::shared_ptr<::TeamMemory> m_TeamMemory;
	std::vector<BrainDesirabilityInfo> m_CombinationCache;
	std::vector<BasicBrain*> m_CachedBrains;
	std::optional<TargetPosition> m_LastRecommendedTargetPosition;
	engine::Ref<HumanBrain> m_LastPusher;
	int m_PreviousEnemiesCount = 0;
	int m_PreviousFriendsCount = 0;
};
