#pragma once

#include "game/ai/framework/HumanBrain_Component.h"

// The brain by which others find a mine. Nobody knows of it while it is being armed.
class TripMineBrain_Component final : public HumanBrain_Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	engine::Task RegisterBrain(int inTaskID);

	int m_TaskID = 0;
	bool m_IsRegistered = false;
};
