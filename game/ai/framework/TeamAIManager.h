#pragma once

#include "game/ai/framework/DistanceInfo.h"
#include "game/characters/records/BrainRegistry.h"
#include "game/core/scene/ComponentSingleton.h"

#include <memory>
#include <vector>

class HumanBrain;
class TeamAI_Soldiers;

// Registry of all active brains by side, with searches. These append their results to the list, side after side, and
// leave out no brain: a search from a character's own position finds that character, too. The bots of each team form a
// squad, which assigns targets.
class TeamAIManager final : public BrainRegistry
{
public:
	using DistanceList = std::vector<DistanceInfo>;
	static constexpr float NO_LIMIT = 3.402823466e+38f;

	// Delayed actions of the squads run as tasks of inOwner.
	explicit TeamAIManager(engine::Component& inOwner);
	~TeamAIManager();

	void RegisterBrain(BasicBrain& inBrain);
	void ChangeBrainSide(BasicBrain& inBrain, TeamAIDefs::Side inSide);

	using BrainRegistry::GetBrains;
	// Only for Team1, Team2, Zombies, Soldiers and Androids. Throws std::out_of_range for other sides.
	void GetBrains(TeamAIDefs::Side inSide, std::vector<HumanBrain*>& outResult) const;
	void GetMyEnemies(TeamAIDefs::Side inMySide, std::vector<BasicBrain*>& outResult) const;
	void GetMyEnemiesInRange(TeamAIDefs::Side inMySide, const engine::SceneObject& inTransform, float inRange,
	                         DistanceList& outResult) const;
	void GetMyFriendliesInRange(TeamAIDefs::Side inMySide, const engine::SceneObject& inTransform, float inRange,
	                            DistanceList& outResult) const;
	void GetBrainsInRange(const engine::SceneObject& inTransform, float inRange, DistanceList& outResult) const;
	void GetBrainsInRange(TeamAIDefs::Side inSide, const engine::SceneObject& inTransform, float inRange,
	                      DistanceList& outResult) const;

	static float GetDistance2(const BasicBrain& inBrain, const engine::Vector3& inPosition);

	void TickTeamBrains(float inDeltaTime);

	// --- Not called yet ---
	// Counts zombies, soldiers and androids.
	int GetCountOfFightingEnemyBrains() const;

private:
	TeamAI_Soldiers* SquadOf(TeamAIDefs::Side inSide) const;
	std::vector<HumanBrain*> BrainsOfSquad(TeamAIDefs::Side inSide, TeamAIDefs::Side inSoloSide) const;
	void AddInRange(TeamAIDefs::Side inSide, const engine::SceneObject& inTransform, float inRange,
	                DistanceList& outResult) const;

	std::unique_ptr<TeamAI_Soldiers> m_Team1AISoldiers;
	std::unique_ptr<TeamAI_Soldiers> m_Team2AISoldiers;
};

// Owns the TeamAIManager. A scene may have none.
class TeamAIManager_Component final : public Singletons::ComponentSingletonBase<TeamAIManager>
{
public:
	TeamAIManager* SetupInstance() override { return &m_TeamAIManager; }

	void HandleEnabled() override;

private:
	engine::Task TickBrain();

	TeamAIManager m_TeamAIManager{*this};
};
