#pragma once

#include "game/ai/framework/BrainManager.h"

// The game's brain manager: knows every name that a brain definition may use.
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
