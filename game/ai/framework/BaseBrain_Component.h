#pragma once

#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/BrainHolder.h"
#include "game/defs/characters/DestructionDefs.h"

#include <memory>

class AIController;
class BrainManager;
struct HitInfo;

// Creates and owns the brain of a character; sits on the character's object or below. While enabled, the brain is
// registered with all AI managers. The first enemy that it notices alerts it.
class BaseBrain_Component : public BrainHolder
{
public:
	BaseBrain_Component();
	~BaseBrain_Component() override;

	BasicBrain* GetBrain() const override { return m_Brain.get(); }
	BaseMemory* GetMemory() const;
	// Call it before the component is enabled: neutral brains don't see or hear enemies.
	void SetSide(TeamAIDefs::Side inSide);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

protected:
	virtual std::shared_ptr<BasicBrain> CreateBrain(GameDefs::EnemyType inType, TeamAIDefs::Side inSide) = 0;
	virtual void SetupMemory(BasicBrain& outBrain);
	// Called when the brain notices an enemy.
	virtual void BrainOnEventNotification(BasicBrain& inBrain, BasicBrain::EventType inEventType);

private:
	void ObjectStatusOnDamageReceived(float, float, float, DestructionDefs::DamageType, const HitInfo*, bool);
	void UnregisterSoundAndSightEvents();
	void UnregisterDamageEvents();

	TeamAIDefs::Side m_Side = TeamAIDefs::Side::Zombies;
	GameDefs::EnemyType m_Type = GameDefs::EnemyType::ZombieStandart;
	std::shared_ptr<BasicBrain> m_Brain; // shared with its BrainManager
	engine::Ref<BrainManager> m_Manager; // the next map's manager doesn't know this brain
};
