#pragma once

#include "game/ai/framework/BaseBrain_Component.h"

class HumanBrain;

// Gives a human its brain.
class HumanBrain_Component : public BaseBrain_Component
{
public:
	HumanBrain* GetBrainSpecific() const;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	std::unique_ptr<BasicBrain> CreateBrain(GameDefs::EnemyType inType, TeamAIDefs::Side inSide) override;
	void SetupMemory(BasicBrain& outBrain) override;

private:
	// Where others aim at.
	engine::Ref<engine::SceneObject> m_ChestTransform;
	engine::Ref<engine::SceneObject> m_HeadTransform;
};
