#include "game/player/control/PlayerController.h"

#include "engine/core/Fields.h"
#include "engine/physics/CharacterController.h"
#include "game/characters/health/PlayerStatus.h"
#include "game/characters/records/PlayerGameData.h"

namespace
{
const engine::Registration<PlayerController> PLAYER_CONTROLLER_REGISTRATION("PlayerController");
} // namespace

void PlayerController::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Movement", &PlayerController::m_Movement);
	outType.Field("m_TransformLook", &PlayerController::m_TransformLook);
}

void PlayerController::HandleCreated()
{
	auto* data = GetComponent<PlayerGameData>();
	auto* body = GetComponent<engine::CharacterController>();
	if (data == nullptr || body == nullptr)
	{
		return;
	}
	data->SetHumanTransform(Holder());
	data->SetPlayerController(body);
	data->SetPlayerState(GetComponent<PlayerStatus>());
	m_ControllerMove = std::make_unique<::ControllerMove>(*data, m_Movement, *body);
	m_ControllerLook = std::make_unique<::ControllerLook>(Holder(), m_TransformLook);
}

void PlayerController::SetAngle(float inYaw, float inPitch)
{
	if (m_ControllerLook != nullptr)
	{
		m_ControllerLook->SetAngle(inYaw, inPitch);
	}
	else
	{
		Holder().SetEuler({0.0f, inYaw, 0.0f});
	}
}
