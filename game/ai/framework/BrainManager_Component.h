#pragma once

#include "game/ai/framework/BrainManagerSpecific.h"
#include "game/core/scene/ComponentSingleton.h"

// Creates the brain manager of a scene, and ticks it on the server or in an offline game.
class BrainManager_Component final : public Singletons::ComponentSingletonBase<BrainManagerSpecific>
{
public:
	BrainManagerSpecific* SetupInstance() override { return m_BrainManagerSpecific.get(); }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDestroyed() override;

private:
	engine::Task TickBrains();
	void HandleThinkingChanged(bool inIsThinking);

	std::vector<BrainTreeBuilder::BrainPair> m_BrainDefs;
	std::unique_ptr<BrainManagerSpecific> m_BrainManagerSpecific;
};
