#pragma once

#include "engine/core/Event.h"
#include "engine/core/Template.h"
#include "game/core/scene/ComponentSingleton.h"

#include <vector>

class BasicBrain;

// Knows whether a fight is going on, from the characters that fight against team 1: those that are ready to, those that
// do, and the spawners that still send some. A scene may be without one.
class BattleManager : public Singletons::ComponentSingleton<BattleManager>
{
public:
	engine::Event<int> OnBattleStart;                     // how many fight
	engine::Event<int> OnBattleUpdate;                    // how many fight now
	engine::Event<int, BasicBrain&, BasicBrain*> OnDeath; // how many are left, the dead, his killer or none
	engine::Event<> OnBattleEnd;

	bool IsBattleRunning() const { return m_IsBattleRunning; }

	// False for those who don't count, or are in that list already.
	virtual bool RegisterSpawner(engine::Component& inSpawner);
	virtual bool UnregisterSpawner(engine::Component& inSpawner);
	virtual bool RegisterReady(BasicBrain& inBrain);
	virtual bool RegisterToBattle(BasicBrain& inBrain);
	virtual bool Unregister(BasicBrain& inBrain);
	virtual int GetCombatantsCount() const { return AgentsInBattleCountInternal(); }
	// Nobody is left who could begin it again.
	virtual bool CanBeBattleStopped() const;
	virtual void NotifyDeath(BasicBrain& inBrain, BasicBrain* inKilledByBrain);

	int AgentsInBattleCountInternal() const { return static_cast<int>(m_AgentsInBattle.size()); }
	int AgentsReadyCountInternal() const { return static_cast<int>(m_AgentsReady.size()); }
	int SpawnersCountInternal() const { return static_cast<int>(m_Spawners.size()); }

	void HandleEnabled() override;
	void HandleDisabled() override;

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

// The same in a networked match: the server keeps the lists, the others are told its counts.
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
	engine::Template m_SynchronizationTemplate; // carries the counts to the clients
};
