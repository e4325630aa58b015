#pragma once

#include "game/core/scene/Physics.h"
#include "game/match/triggers/MessageReceiver.h"
#include "game/weapons/holders/IWeaponPreloadSource.h"

class EnemySpawningTriggerMessageReceiver;
class PooledEnemy;

// Activates its spawners when the first player enters. Doors can wait for the first enemy, and stay locked until the
// battle is over.
class EnemySpawningTrigger final : public MessageReceiver, public IWeaponPreloadSource
{
public:
	using Receivers = std::vector<engine::Ref<EnemySpawningTriggerMessageReceiver>>;

	const Receivers& MessageReceivers() const { return m_MessageReceivers; }
	std::vector<std::vector<WeaponDefs::WeaponID>> WeaponsToPreload() const override;

	static void Describe(engine::TypeDescription& outType);
	void HandleTriggerEntered(engine::Collider& inOther) override;

protected:
	void OnTriggerMessage(TriggerDefs::Message inMessage, engine::SceneObject* inSource) override;

private:
	void Fire(engine::SceneObject* inSource);
	engine::Task FireReceivers(engine::Ref<engine::SceneObject> inSource);
	void HoldDoorUntilFirstEnemy(EnemySpawningTriggerMessageReceiver* inFirst);
	engine::Task SendStandBy(int inTaskID);
	void HandleFirstEnemy(PooledEnemy&);
	void LockUntilEndOfFight();
	void HandleEndOfFight();
	void SendToLocked(TriggerDefs::Message inMessage);

	// --- From the level ---
	int m_LayerMask = Physics::AllTriggerColliders; // layers of the colliders that activate it
	Receivers m_MessageReceivers;
	engine::Ref<MessageReceiver> m_ObjectToDisableUntilLoadIsFinished;
	std::vector<engine::Ref<MessageReceiver>> m_ObjectsToDisableUntilEndOfFight;

	// --- State ---
	bool m_WasFired = false;
	int m_DoorMessageTaskID = 0;
};
