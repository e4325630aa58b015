#pragma once

#include "engine/core/Component.h"

// What the local player aims at.
class AimPointUpdater : public engine::Component
{
public:
	bool IsAimingNearEnemy() const { return m_IsAimingNearEnemy; }

private:
	bool m_IsAimingNearEnemy = false;
};
