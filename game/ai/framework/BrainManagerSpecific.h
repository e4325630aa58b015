#pragma once

#include "game/ai/framework/BrainManager.h"

// Registers all desires and behaviours that brain definitions can use, by name.
class BrainManagerSpecific : public BrainManager
{
public:
	explicit BrainManagerSpecific(const std::vector<BrainTreeBuilder::BrainPair>& inBrainDefs);

private:
	void RegisterGeneralDesires();
	void RegisterFightDesires();
	void RegisterGeneralBehaviors();
	void RegisterFightBehaviors();
	void RegisterAbilities();
	void RegisterTutorial();
};
