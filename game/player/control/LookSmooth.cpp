#include "game/player/control/LookSmooth.h"

#include "game/characters/records/HumanGameData.h"

#include <algorithm>

namespace
{

constexpr int MAX_SMOOTH_STEPS = 20;
constexpr float USUAL_FRAMES_PER_SECOND = 60.0f;
constexpr float SNIPER_SENSITIVITY = 0.15f;
constexpr float AIMING_SENSITIVITY = 0.4f;

} // namespace

LookSmooth::LookSmooth(const HumanGameData& inPlayer, const Settings& inSettings)
    : m_MouseSensitivity(inSettings.Sensitivity), m_YAxisMultiplier(inSettings.IsVerticalInverted ? -1.0f : 1.0f),
      m_MouseAccelerationMultiplier(inSettings.AccelerationMultiplier),
      m_MouseSmoothWeight(std::clamp(inSettings.SmoothWeight, 0.0f, 1.0f)), m_PlayerGameData(inPlayer),
      m_MouseSmoothSteps(static_cast<std::size_t>(std::clamp(inSettings.SmoothSteps, 1, MAX_SMOOTH_STEPS))),
      m_IsAccelerationEnabled(inSettings.IsAccelerationEnabled)
{
	m_MouseSmoothBuffer.reserve(m_MouseSmoothSteps + 1);
}

engine::Vector2 LookSmooth::ComputeSmoothedMousePosition(const engine::Vector2& inDelta, float inDeltaTime)
{
	while (m_MouseSmoothBuffer.size() > m_MouseSmoothSteps)
	{
		m_MouseSmoothBuffer.erase(m_MouseSmoothBuffer.begin());
	}
	m_MouseSmoothBuffer.push_back(inDelta);

	const float slowness = std::max(m_MouseSmoothWeight, USUAL_FRAMES_PER_SECOND * inDeltaTime);
	engine::Vector2 sum;
	float total = 0.0f;
	float weight = 1.0f;
	for (auto delta = m_MouseSmoothBuffer.rbegin(); delta != m_MouseSmoothBuffer.rend(); ++delta)
	{
		sum += *delta * weight;
		total += weight;
		weight *= m_MouseSmoothWeight / slowness;
	}
	const engine::Vector2 smoothed = sum / std::max(1.0f, total);

	const float speed = smoothed.Length() / slowness;
	const bool isAccelerated = m_IsAccelerationEnabled && speed > MOUSE_ACCELERATION_THRESHOLD;
	const float factor = (isAccelerated ? speed * m_MouseAccelerationMultiplier + 1.0f : 1.0f) * Sensitivity();
	return {smoothed.X * factor, smoothed.Y * factor * m_YAxisMultiplier};
}

float LookSmooth::Sensitivity() const
{
	if (!m_PlayerGameData.IsAiming())
	{
		return m_MouseSensitivity;
	}
	// By the class, because sniper rifles have the same type as all rifles.
	const WeaponDefs::WeaponClass weapon = WeaponDefs::GetWeaponClass(m_PlayerGameData.CurrentWeapon());
	const bool isSniper = weapon == WeaponDefs::WeaponClass::SniperRifle;
	return m_MouseSensitivity * (isSniper ? SNIPER_SENSITIVITY : AIMING_SENSITIVITY);
}
