/*
 * Starts a fight once, either when a collider on an accepted layer enters or when a TriggerEnter
 * message arrives. Both ways lead through Fire to a task that activates one receiver per frame.
 * Before the first receiver is activated, the task subscribes to its first enemy for the waiting
 * door and locks the other objects until BattleManager reports the end of the battle.
 */
#include "unused/ai/spawning/EnemySpawningTrigger.h"

#include "engine/core/Fields.h"
#include "engine/physics/Collider.h"
#include "game/match/modes/BattleManager.h"
#include "unused/ai/spawning/EnemyEmitter.h"

using TriggerDefs::Message;

namespace
{
const engine::Registration<EnemySpawningTrigger> ENEMY_SPAWNING_TRIGGER("EnemySpawningTrigger");
} // namespace

void EnemySpawningTrigger::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LayerMask", &EnemySpawningTrigger::m_LayerMask);
	outType.Field("m_MessageReceivers", &EnemySpawningTrigger::m_MessageReceivers);
	outType.Field("m_ObjectToDisableUntilLoadIsFinished", &EnemySpawningTrigger::m_ObjectToDisableUntilLoadIsFinished);
	outType.Field("m_ObjectsToDisableUntilEndOfFight", &EnemySpawningTrigger::m_ObjectsToDisableUntilEndOfFight);
}

std::vector<std::vector<WeaponDefs::WeaponID>> EnemySpawningTrigger::WeaponsToPreload() const
{
	std::vector<WeaponDefs::WeaponID> weapons;
	for (const auto& receiver : m_MessageReceivers)
	{
		// Receivers of other kinds are skipped. The result is a single group, in which a weapon
		// appears once for each emitter that uses it.
		if (const auto* emitter = dynamic_cast<const EnemyEmitterBase*>(receiver.Get()))
		{
			weapons.push_back(emitter->WeaponToEquip());
		}
	}
	return {weapons};
}

void EnemySpawningTrigger::HandleTriggerEntered(engine::Collider& inOther)
{
	// Tests the layer's bit. With a mask of 5 (binary 101), layer 2 gives 5 >> 2 = 1 and fires,
	// while layer 1 gives 2, whose lowest bit is 0.
	if ((m_LayerMask >> inOther.Holder().Layer() & 1) != 0)
	{
		Fire(&inOther.Holder());
	}
}

void EnemySpawningTrigger::OnTriggerMessage(Message inMessage, engine::SceneObject* inSource)
{
	if (inMessage == Message::TriggerEnter)
	{
		Fire(inSource);
	}
}

void EnemySpawningTrigger::Fire(engine::SceneObject* inSource)
{
	if (!m_WasFired)
	{
		// Set before the task starts, so that further colliders entering while it runs don't start
		// a second one.
		m_WasFired = true;
		StartTask(FireReceivers(inSource));
	}
}

engine::Task EnemySpawningTrigger::FireReceivers(engine::Ref<engine::SceneObject> inSource)
{
	if (m_MessageReceivers.empty())
	{
		co_return;
	}
	// Has to come before the loop, or an enemy spawned at once by the first receiver would be
	// missed. The check above makes front() valid.
	HoldDoorUntilFirstEnemy(m_MessageReceivers.front().Get());
	LockUntilEndOfFight();
	for (std::size_t i = 0; i < m_MessageReceivers.size(); ++i)
	{
		if (m_MessageReceivers[i])
		{
			m_MessageReceivers[i]->FireTriggerMessage(Message::Oneshot, inSource.Get());
		}
		co_await engine::NextFrame();
	}
}

void EnemySpawningTrigger::HoldDoorUntilFirstEnemy(EnemySpawningTriggerMessageReceiver* inFirst)
{
	if (m_ObjectToDisableUntilLoadIsFinished && inFirst != nullptr)
	{
		// The task keeps the new ID. If the first enemy appears within its two frames,
		// HandleFirstEnemy raises the counter and StandBy is not sent, so it can't arrive after
		// Enable.
		StartTask(SendStandBy(++m_DoorMessageTaskID));
		inFirst->OnEnemySpawned.Add(this, &EnemySpawningTrigger::HandleFirstEnemy);
	}
}

engine::Task EnemySpawningTrigger::SendStandBy(int inTaskID)
{
	co_await engine::NextFrame();
	co_await engine::NextFrame();
	if (inTaskID == m_DoorMessageTaskID && m_ObjectToDisableUntilLoadIsFinished)
	{
		m_ObjectToDisableUntilLoadIsFinished->FireTriggerMessage(Message::StandBy, &Holder());
	}
}

void EnemySpawningTrigger::HandleFirstEnemy(PooledEnemy&)
{
	++m_DoorMessageTaskID;
	// Only the first enemy matters to the door, so later ones must not send Enable again.
	m_MessageReceivers.front()->OnEnemySpawned.Remove(this, &EnemySpawningTrigger::HandleFirstEnemy);
	if (m_ObjectToDisableUntilLoadIsFinished)
	{
		m_ObjectToDisableUntilLoadIsFinished->FireTriggerMessage(Message::Enable, &Holder());
	}
}

// Without a BattleManager, they would never be unlocked.
void EnemySpawningTrigger::LockUntilEndOfFight()
{
	if (BattleManager* battle = BattleManager::Instance();
	    battle != nullptr && !m_ObjectsToDisableUntilEndOfFight.empty())
	{
		SendToLocked(Message::Disable);
		battle->OnBattleEnd.Add(this, &EnemySpawningTrigger::HandleEndOfFight);
	}
}

void EnemySpawningTrigger::HandleEndOfFight()
{
	// Unsubscribes first, so the objects are unlocked once and not again by later battles.
	BattleManager::Instance()->OnBattleEnd.Remove(this, &EnemySpawningTrigger::HandleEndOfFight);
	SendToLocked(Message::Enable);
}

void EnemySpawningTrigger::SendToLocked(Message inMessage)
{
	for (const engine::Ref<MessageReceiver>& receiver : m_ObjectsToDisableUntilEndOfFight)
	{
		if (receiver)
		{
			receiver->FireTriggerMessage(inMessage, &Holder());
		}
	}
}
