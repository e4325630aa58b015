#pragma once

#include "game/ai/framework/HumanBrain_Component.h"

// Brain of a trip mine, by which enemies find it. Not registered until the mine is armed.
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
