#include "game/player/InputSteering.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Time.h"
#include "game/input/InputManager.h"
#include "game/settings/Controlls.h"

#include <algorithm>

using Action = Settings::ActionControlType;

namespace
{

const engine::Registration<InputSteering> REGISTRATION("InputSteering");

constexpr float TURN_SPEED = 240.0f; // degrees a second, with everything at its most
constexpr float PITCH_LIMIT = 80.0f;

} // namespace

BodyWish InputSteering::Steer(const engine::SceneObject& inBody)
{
	BodyWish wish;
	wish.Yaw = inBody.Euler().Y;
	wish.Pitch = m_Pitch;
	InputSystem::InputManager* input = InputSystem::InputManager::Instance();
	if (input == nullptr)
	{
		return wish;
	}
	wish.Move = {input->GetMoveAxisInfo().m_AxisHorizontal.m_ActualValue,
	             input->GetMoveAxisInfo().m_AxisVertical.m_ActualValue};
	const float degrees =
	    TURN_SPEED * Settings::Controlls::m_AimSensitivity.Value() * static_cast<float>(engine::Time::SERVER_FRAME);
	const float up = Settings::Controlls::m_InvertVertical.Value() ? -degrees : degrees;
	wish.Yaw += input->GetAimAxisInfo().m_AxisHorizontal.m_ActualValue * degrees;
	m_Pitch =
	    std::clamp(m_Pitch + input->GetAimAxisInfo().m_AxisVertical.m_ActualValue * up, -PITCH_LIMIT, PITCH_LIMIT);
	wish.Pitch = m_Pitch;
	wish.IsCrouching = input->IsButtonPressed(Action::Crouch);
	wish.IsSprinting = input->IsButtonPressed(Action::Sprint);
	wish.IsShooting = input->IsButtonPressed(Action::Fire);
	wish.IsUsing = input->IsButtonPressed(Action::UseInteraction);
	return wish;
}
