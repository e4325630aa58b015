#pragma once

#include "engine/maths/Vector.h"

#include <vector>

class HumanGameData;

// Turns what the controls say into degrees: evens out the last few movements, whatever the frame rate, lets quick ones
// turn further, and makes aiming slower.
class LookSmooth final
{
public:
	static constexpr float MOUSE_ACCELERATION_THRESHOLD = 0.2f;

	struct Settings
	{
		float Sensitivity = 0.0f; // degrees for a movement of 1
		int SmoothSteps = 5;
		float SmoothWeight = 1.0f; // how much less each older movement counts, 0 to 1
		bool IsAccelerationEnabled = true;
		float AccelerationMultiplier = 0.0f;
		bool IsVerticalInverted = false;
	};

	LookSmooth(const HumanGameData& inPlayer, const Settings& inSettings);

	engine::Vector2 ComputeSmoothedMousePosition(const engine::Vector2& inDelta, float inDeltaTime);

	// Settings that change while somebody plays.
	float m_MouseSensitivity;
	float m_YAxisMultiplier;
	float m_MouseAccelerationMultiplier;
	float m_MouseSmoothWeight;

private:
	float Sensitivity() const;

	const HumanGameData& m_PlayerGameData;
	std::vector<engine::Vector2> m_MouseSmoothBuffer; // the oldest first
	std::size_t m_MouseSmoothSteps;
	bool m_IsAccelerationEnabled;
};
