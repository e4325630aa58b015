#pragma once

#include "game/ai/nodes/HumanNodes.h"

// Keeps whoever fights in the open on his feet: now a step to one side, now to the other, as long as his enemy sees
// him.
class BehaviorSidestep final : public HumanBehavior
{
public:
	explicit BehaviorSidestep(BaseMemory& inMemory) : HumanBehavior(inMemory) {}

	void OnTick(float inBrainDeltaTime) override;

private:
	bool IsSeen() const;
	// Zero when there is no room on either side.
	engine::Vector3 FindStep() const;

	double m_NextStepTimeStamp = 0.0;
};
