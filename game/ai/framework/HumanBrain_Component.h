#pragma once

#include "game/ai/framework/BaseBrain_Component.h"

class HumanBrain;

// Creates the brain of a human. Humans are idle until an enemy alerts them; then they join the battle.
class HumanBrain_Component : public BaseBrain_Component
{
public:
	HumanBrain* GetBrainSpecific() const;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

protected:
	std::shared_ptr<BasicBrain> CreateBrain(GameDefs::EnemyType inType, TeamAIDefs::Side inSide) override;
	void SetupMemory(BasicBrain& outBrain) override;
	void BrainOnEventNotification(BasicBrain& inBrain, BasicBrain::EventType inEventType) override;

	// Aim points for enemies.
	engine::Ref<engine::SceneObject> m_ChestTransform;
	engine::Ref<engine::SceneObject> m_HeadTransform;

private:
	engine::Task SwitchToBattle(int inTaskID, float inDelay);
	void GoToBattle();
	void HandleSimulateDeath(DestructionDefs::DamageType inType);

	int m_BattleTaskID = 0;
};
