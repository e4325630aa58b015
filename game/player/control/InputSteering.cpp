#include "game/player/control/InputSteering.h"

#include "engine/core/ComponentType.h"
#include "game/input/actions/InputManager.h"
#include "game/settings/controls/Controlls.h"

#include <algorithm>
#include <utility>

using Action = Settings::ActionControlType;

namespace
{

const engine::Registration<InputSteering> INPUT_STEERING_REGISTRATION("InputSteering");

constexpr float TURN = 240.0f; // degrees, for a look axis of 1 in one frame and the highest sensitivity
constexpr float STEERED_PITCH_LIMIT = 80.0f;

} // namespace

void InputSteering::HandleUpdate()
{
	InputSystem::InputManager* input = InputSystem::InputManager::Instance();
	if (input == nullptr)
	{
		return;
	}
	// The axes tell how far to turn in this frame, and more frames are drawn than steered.
	const float degrees = TURN * Settings::Controlls::m_AimSensitivity.Value();
	const float up = Settings::Controlls::m_InvertVertical.Value() ? -degrees : degrees;
	m_Turn += input->GetAimAxisInfo().m_AxisHorizontal.m_ActualValue * degrees;
	m_Pitch = std::clamp(m_Pitch + input->GetAimAxisInfo().m_AxisVertical.m_ActualValue * up, -STEERED_PITCH_LIMIT,
	                     STEERED_PITCH_LIMIT);
}

BodyWish InputSteering::Steer(const engine::SceneObject& inBody)
{
	BodyWish wish;
	wish.Yaw = inBody.Euler().Y + std::exchange(m_Turn, 0.0f);
	wish.Pitch = m_Pitch;
	InputSystem::InputManager* input = InputSystem::InputManager::Instance();
	if (input == nullptr)
	{
		return wish;
	}
	wish.Move = {input->GetMoveAxisInfo().m_AxisHorizontal.m_ActualValue,
	             input->GetMoveAxisInfo().m_AxisVertical.m_ActualValue};
	wish.IsCrouching = input->IsButtonPressed(Action::Crouch);
	wish.IsSprinting = input->IsButtonPressed(Action::Sprint);
	wish.IsShooting = input->IsButtonPressed(Action::Fire);
	wish.IsUsing = input->IsButtonPressed(Action::UseInteraction);
	return wish;
}
