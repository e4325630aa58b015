#pragma once

#include "engine/core/Event.h"
#include "game/ai/framework/DistanceInfo.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/defs/match/TeamAIDefs.h"

#include <array>
#include <memory>
#include <vector>

class HumanBrain;
class TeamAI_Soldiers;

// Registry of all active brains by side. Searches append their results to the list, side after side, and leave out no
// brain: a search from a character's own position finds that character, too. The bots of each team form a squad, which
// assigns targets.
class TeamAIManager
{
public:
	using DistanceList = std::vector<DistanceInfo>;
	static constexpr float NO_LIMIT = 3.402823466e+38f;

	engine::Event<BasicBrain&> OnBrainRegistered;
	engine::Event<BasicBrain&> OnBrainUnregistered;

	// Delayed actions of the squads run as tasks of inOwner.
	explicit TeamAIManager(engine::Component& inOwner);
	~TeamAIManager();

	void RegisterBrain(BasicBrain& inBrain);
	void UnregisterBrain(BasicBrain& inBrain);
	void ChangeBrainSide(BasicBrain& inBrain, TeamAIDefs::Side inSide);

	void GetBrains(TeamAIDefs::Side inSide, std::vector<BasicBrain*>& outResult) const;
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
	template <class Visit>
	void IterateThroughBrainsFromSide(TeamAIDefs::Side inSide, Visit inVisit) const;
	template <class Visit>
	void IterateThroughAllBrains(Visit inVisit) const;
	// Counts zombies, soldiers and androids.
	int GetCountOfFightingEnemyBrains() const;

	static float GetDistance2(const BasicBrain& inBrain, const engine::Vector3& inPosition);

	void TickTeamBrains(float inDeltaTime);

private:
	using BrainList = std::vector<engine::Ref<BasicBrain>>;

	BrainList& ListOf(const BasicBrain& inBrain);
	TeamAI_Soldiers* SquadOf(TeamAIDefs::Side inSide) const;
	std::vector<HumanBrain*> BrainsOfSquad(TeamAIDefs::Side inSide, TeamAIDefs::Side inSoloSide) const;
	void AddInRange(TeamAIDefs::Side inSide, const engine::SceneObject& inTransform, float inRange,
	                DistanceList& outResult) const;

	std::array<BrainList, TeamAIDefs::SIDE_COUNT> m_Sides; // in the order of their registration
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

template <class Visit>
void TeamAIManager::IterateThroughBrainsFromSide(TeamAIDefs::Side inSide, Visit inVisit) const
{
	for (const engine::Ref<BasicBrain>& brain : m_Sides.at(static_cast<std::size_t>(inSide)))
	{
		if (brain)
		{
			inVisit(*brain);
		}
	}
}

template <class Visit>
void TeamAIManager::IterateThroughAllBrains(Visit inVisit) const
{
	for (int side = 0; side < TeamAIDefs::SIDE_COUNT; ++side)
	{
		IterateThroughBrainsFromSide(static_cast<TeamAIDefs::Side>(side), inVisit);
	}
}
