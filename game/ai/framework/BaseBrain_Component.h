#pragma once

#include "game/characters/records/BasicBrain.h"
#include "game/characters/records/BrainHolder.h"
#include "game/defs/characters/DestructionDefs.h"

#include <memory>

class AIController;
class BrainManager;
struct HitInfo;

// Gives the character that it stands on, or below, a brain for as long as it lives. While it is switched on, the brain
// is known to all who deal with brains. The first enemy that the character notices wakes it up.
class BaseBrain_Component : public BrainHolder
{
public:
	BaseBrain_Component();
	~BaseBrain_Component() override;

	BasicBrain* GetBrain() const override { return m_Brain.get(); }
	BaseMemory* GetMemory() const;
	// Before it is switched on: whoever is neutral then notices nobody.
	void SetSide(TeamAIDefs::Side inSide);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

protected:
	virtual std::shared_ptr<BasicBrain> CreateBrain(GameDefs::EnemyType inType, TeamAIDefs::Side inSide) = 0;
	virtual void SetupMemory(BasicBrain& outBrain);
	// Whom it noticed, and how.
	virtual void BrainOnEventNotification(BasicBrain& inBrain, BasicBrain::EventType inEventType);

private:
	void ObjectStatusOnDamageReceived(float, float, float, DestructionDefs::DamageType, const HitInfo*, bool);
	void UnregisterSoundAndSightEvents();
	void UnregisterDamageEvents();

	TeamAIDefs::Side m_Side = TeamAIDefs::Side::Zombies;
	GameDefs::EnemyType m_Type = GameDefs::EnemyType::ZombieStandart;
	std::shared_ptr<BasicBrain> m_Brain; // its manager has a hand in it as well
	engine::Ref<BrainManager> m_Manager; // the next map brings its own, which does not know this brain
};
