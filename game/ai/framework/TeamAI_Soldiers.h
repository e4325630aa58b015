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

// Squad AI of one team's bots: target selection (target assignment) by distance and recent damage, last known positions
// to attack when no enemy can be shot at, and voice lines about what happens.
class TeamAI_Soldiers
{
public:
	using Brains = std::vector<HumanBrain*>;

	// With inSetupPusher, one bot leads the advance. Replies to voice lines run as tasks of inOwner.
	TeamAI_Soldiers(TeamAIDefs::Side inSide, TeamAIManager& inManager, engine::Component& inOwner, bool inSetupPusher);
	~TeamAI_Soldiers();

	const std::shared_ptr<::TeamMemory>& TeamMemory() const { return m_TeamMemory; }

	void Tick(const Brains& inBrains, float inDeltaTime);

	// Chooses the bot that leads the advance: the last one while it is healthy, otherwise a healthy one, preferably
	// with a short-range weapon.
	static HumanBrain* SetPusher(const Brains& inBrains, HumanBrain* inLastPusher);

private:
	struct BrainDesirabilityInfo
	{
		HumanBrain* m_HumanBrainSource;
		BasicBrain* m_HumanBrainTarget;
		float m_Desirability;
	};
	// A bot that can throw a grenade to where an enemy was last seen.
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
	// outAreAllLost tells whether all enemies have left the places where they were last seen.
	static std::optional<TargetPosition> FindWhoCanShootAtLastPosition(const Brains& inBrains, bool& outAreAllLost);
	void InvalidateLastRecommendedTargetPosition();

	// Calls out new enemies, kills and deaths.
	void HandleCounts(int inEnemyCount, const Brains& inBrains);
	void HandleSearchingArea(const Brains& inBrains);
	// Another bot confirms it with the probability inConfirmation.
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
