#pragma once

#include "engine/core/Component.h"

// What the local player aims at.
class AimPointUpdater : public engine::Component
{
public:
	bool IsAimingNearEnemy() const { return m_IsAimingNearEnemy; }
	// From the camera.
	float Distance() const { return m_Distance; }
	void SetDistance(float inDistance) { m_Distance = inDistance; }

private:
	bool m_IsAimingNearEnemy = false;
	float m_Distance = 0.0f;
};
