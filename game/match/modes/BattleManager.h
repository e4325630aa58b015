#pragma once

#include "engine/core/Event.h"
#include "engine/core/Template.h"
#include "game/core/scene/ComponentSingleton.h"

#include <vector>

class BasicBrain;

// Knows whether a battle is going on. Counts the opponents of team 1: those ready to fight, those fighting, and the
// spawners that still send more. A scene may have none.
class BattleManager : public Singletons::ComponentSingleton<BattleManager>
{
public:
	engine::Event<int> OnBattleStart;                     // number of combatants
	engine::Event<int> OnBattleUpdate;                    // current number of combatants
	engine::Event<int, BasicBrain&, BasicBrain*> OnDeath; // combatants left, victim, killer or nullptr
	engine::Event<> OnBattleEnd;

	// Return false if nothing changed, also because that brain doesn't count in battles.
	virtual bool RegisterSpawner(engine::Component& inSpawner);
	virtual bool UnregisterSpawner(engine::Component& inSpawner);
	virtual bool RegisterReady(BasicBrain& inBrain);
	virtual bool RegisterToBattle(BasicBrain& inBrain);
	virtual bool Unregister(BasicBrain& inBrain);
	virtual int GetCombatantsCount() const { return AgentsInBattleCountInternal(); }
	// Whether no opponent is left who could start the battle again.
	virtual bool CanBeBattleStopped() const;
	virtual void NotifyDeath(BasicBrain& inBrain, BasicBrain* inKilledByBrain);

	int AgentsInBattleCountInternal() const { return static_cast<int>(m_AgentsInBattle.size()); }
	int AgentsReadyCountInternal() const { return static_cast<int>(m_AgentsReady.size()); }
	int SpawnersCountInternal() const { return static_cast<int>(m_Spawners.size()); }

	void HandleEnabled() override;
	void HandleDisabled() override;

	// --- Not called yet ---
	bool IsBattleRunning() const { return m_IsBattleRunning; }

private:
	using BrainList = std::vector<engine::Ref<BasicBrain>>;

	engine::Task ProcessChanges(int inTaskID);
	void Compare(int inPreviousCount, int inCount);

	BrainList m_AgentsInBattle;
	BrainList m_AgentsReady;
	std::vector<engine::Ref<engine::Component>> m_Spawners;
	bool m_IsBattleRunning = false;
	int m_TaskID = 0;
};

// For networked matches: the server keeps the lists and replicates their counts to the clients.
class BattleManagerMultiplayer final : public BattleManager
{
public:
	int AgentsInBattleCount = 0;
	int AgentsReadyCount = 0;
	int SpawnersCount = 0;

	static bool IsOwner();

	bool RegisterSpawner(engine::Component& inSpawner) override;
	bool UnregisterSpawner(engine::Component& inSpawner) override;
	bool RegisterReady(BasicBrain& inBrain) override;
	bool RegisterToBattle(BasicBrain& inBrain) override;
	bool Unregister(BasicBrain& inBrain) override;
	int GetCombatantsCount() const override;
	bool CanBeBattleStopped() const override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	engine::Template m_SynchronizationTemplate; // replicates the counts to the clients
};
