#pragma once

#include "game/match/triggers/MessageReceiver.h"
#include "game/weapons/holders/IWeaponPreloadSource.h"

class EnemySpawningTriggerMessageReceiver;
class PooledEnemy;

// Lets the enemies of its emitters in when the first player comes. Doors can wait for them, and stay shut until the
// fight is over.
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
	void HandOverDoor(EnemySpawningTriggerMessageReceiver* inFirst);
	engine::Task SendStandBy(int inTaskID);
	void HandleFirstEnemy(PooledEnemy&);
	void LockUntilEndOfFight();
	void HandleEndOfFight();
	void SendToLocked(TriggerDefs::Message inMessage);

	// --- From the level ---
	int m_LayerMask = 0x1E000; // the layers of what is meant for triggers
	Receivers m_MessageReceivers;
	engine::Ref<MessageReceiver> m_ObjectToDisableUntilLoadIsFinished;
	std::vector<engine::Ref<MessageReceiver>> m_ObjectsToDisableUntilEndOfFight;

	// --- While playing ---
	bool m_WasFired = false;
	int m_DoorMessageTaskID = 0;
};
