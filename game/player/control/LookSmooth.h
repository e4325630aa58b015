#pragma once

#include "engine/maths/Vector.h"

#include <vector>

class HumanGameData;

// Mouse smoothing and mouse acceleration: converts look input to degrees. Averages the last few movements independently
// of the frame rate, amplifies quick ones, and reduces the sensitivity while aiming.
class LookSmooth final
{
public:
	static constexpr float MOUSE_ACCELERATION_THRESHOLD = 0.2f;

	struct Settings
	{
		float Sensitivity = 0.0f; // degrees per unit of movement
		int SmoothSteps = 5;
		float SmoothWeight = 1.0f; // weight factor per older movement, 0 to 1
		bool IsAccelerationEnabled = true;
		float AccelerationMultiplier = 0.0f;
		bool IsVerticalInverted = false;
	};

	LookSmooth(const HumanGameData& inPlayer, const Settings& inSettings);

	engine::Vector2 ComputeSmoothedMousePosition(const engine::Vector2& inDelta, float inDeltaTime);

	// Settings that can change during play.
	float m_MouseSensitivity;
	float m_YAxisMultiplier;
	float m_MouseAccelerationMultiplier;
	float m_MouseSmoothWeight;

private:
	float Sensitivity() const;

	const HumanGameData& m_PlayerGameData;
	std::vector<engine::Vector2> m_MouseSmoothBuffer; // oldest first
	std::size_t m_MouseSmoothSteps;
	bool m_IsAccelerationEnabled;
};
