#include "game/match/modes/BattleManager.h"

#include "engine/core/Fields.h"
#include "engine/net/Network.h"
#include "game/characters/records/BasicBrain.h"
#include "game/core/scene/NetworkingUtilities.h"

#include <algorithm>

namespace
{

const engine::Registration<BattleManager> BATTLE_MANAGER("BattleManager");
const engine::Registration<BattleManagerMultiplayer> BATTLE_MANAGER_MULTIPLAYER("BattleManagerMultiplayer");

constexpr float SECONDS_BETWEEN_PASSES = 0.5f;
constexpr int PASSES_BETWEEN_CLEANINGS = 21;

// Team 1, its allies and neutral characters don't count.
bool CountsInBattle(const BasicBrain& inBrain)
{
	using enum TeamAIDefs::Side;
	const TeamAIDefs::Side side = inBrain.GetID().Side;
	return side != Team1 && side != Team1AI && side != Team1SoloAI && side != Neutral;
}

template <class T>
bool AddOnce(std::vector<engine::Ref<T>>& outList, T& inEntry)
{
	if (std::find(outList.begin(), outList.end(), &inEntry) != outList.end())
	{
		return false;
	}
	outList.emplace_back(inEntry);
	return true;
}

template <class T>
bool RemoveFrom(std::vector<engine::Ref<T>>& outList, const T& inEntry)
{
	return std::erase_if(outList, [&](const engine::Ref<T>& inEach) { return inEach.Get() == &inEntry; }) != 0;
}

} // namespace

bool BattleManager::RegisterSpawner(engine::Component& inSpawner)
{
	return AddOnce(m_Spawners, inSpawner);
}

bool BattleManager::UnregisterSpawner(engine::Component& inSpawner)
{
	return RemoveFrom(m_Spawners, inSpawner);
}

bool BattleManager::RegisterReady(BasicBrain& inBrain)
{
	return CountsInBattle(inBrain) && AddOnce(m_AgentsReady, inBrain);
}

bool BattleManager::RegisterToBattle(BasicBrain& inBrain)
{
	if (!CountsInBattle(inBrain) || !AddOnce(m_AgentsInBattle, inBrain))
	{
		return false;
	}
	RemoveFrom(m_AgentsReady, inBrain);
	return true;
}

bool BattleManager::Unregister(BasicBrain& inBrain)
{
	const bool wasReady = RemoveFrom(m_AgentsReady, inBrain);
	return RemoveFrom(m_AgentsInBattle, inBrain) || wasReady;
}

bool BattleManager::CanBeBattleStopped() const
{
	return m_AgentsReady.empty() && m_Spawners.empty();
}

void BattleManager::NotifyDeath(BasicBrain& inBrain, BasicBrain* inKilledByBrain)
{
	OnDeath(GetCombatantsCount() - 1, inBrain, inKilledByBrain);
}

void BattleManager::HandleEnabled()
{
	StartTask(ProcessChanges(++m_TaskID));
}

void BattleManager::HandleDisabled()
{
	++m_TaskID;
}

engine::Task BattleManager::ProcessChanges(int inTaskID)
{
	int previous = 0;
	for (int pass = 1; inTaskID == m_TaskID; ++pass)
	{
		const int count = GetCombatantsCount();
		Compare(previous, count);
		previous = count;
		if (pass % PASSES_BETWEEN_CLEANINGS == 0)
		{
			const auto isGone = [](const engine::Ref<BasicBrain>& inBrain) { return !inBrain; };
			std::erase_if(m_AgentsReady, isGone);
			std::erase_if(m_AgentsInBattle, isGone);
		}
		co_await engine::Seconds(SECONDS_BETWEEN_PASSES);
	}
}

void BattleManager::Compare(int inPreviousCount, int inCount)
{
	if (inCount > 0 && !m_IsBattleRunning)
	{
		m_IsBattleRunning = true;
		OnBattleStart(inCount);
	}
	else if (inCount == 0 && m_IsBattleRunning && CanBeBattleStopped())
	{
		m_IsBattleRunning = false;
		OnBattleEnd();
	}
	if (inCount != inPreviousCount)
	{
		OnBattleUpdate(inCount);
	}
}

void BattleManagerMultiplayer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SynchronizationTemplate", &BattleManagerMultiplayer::m_SynchronizationTemplate);
}

bool BattleManagerMultiplayer::IsOwner()
{
	return NetworkingUtilities::HasAuthority();
}

void BattleManagerMultiplayer::HandleCreated()
{
	BattleManager::HandleCreated();
	if (NetworkingUtilities::IsServer() && m_SynchronizationTemplate)
	{
		engine::Network::Instantiate(m_SynchronizationTemplate);
	}
}

bool BattleManagerMultiplayer::RegisterSpawner(engine::Component& inSpawner)
{
	return !IsOwner() || BattleManager::RegisterSpawner(inSpawner);
}

bool BattleManagerMultiplayer::UnregisterSpawner(engine::Component& inSpawner)
{
	return !IsOwner() || BattleManager::UnregisterSpawner(inSpawner);
}

bool BattleManagerMultiplayer::RegisterReady(BasicBrain& inBrain)
{
	return !IsOwner() || BattleManager::RegisterReady(inBrain);
}

bool BattleManagerMultiplayer::RegisterToBattle(BasicBrain& inBrain)
{
	return !IsOwner() || BattleManager::RegisterToBattle(inBrain);
}

bool BattleManagerMultiplayer::Unregister(BasicBrain& inBrain)
{
	return !IsOwner() || BattleManager::Unregister(inBrain);
}

int BattleManagerMultiplayer::GetCombatantsCount() const
{
	return IsOwner() ? BattleManager::GetCombatantsCount() : AgentsInBattleCount;
}

bool BattleManagerMultiplayer::CanBeBattleStopped() const
{
	return IsOwner() ? BattleManager::CanBeBattleStopped() : AgentsReadyCount == 0 && SpawnersCount == 0;
}
