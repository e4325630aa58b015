#include "game/player/control/ControllerLook.h"

#include "engine/core/SceneObject.h"
#include "engine/maths/Scalar.h"

namespace
{
constexpr float PITCH_LIMIT = 80.0f;
} // namespace

ControllerLook::ControllerLook(engine::SceneObject& inBody, engine::Ref<engine::SceneObject> inLook)
    : m_TransformMove(inBody), m_TransformLook(std::move(inLook))
{
}

void ControllerLook::SetAngle(float inYaw, float inPitch)
{
	ApplyYawPitchToTransforms(engine::DeltaAngle(0.0f, inYaw), std::clamp(inPitch, -PITCH_LIMIT, PITCH_LIMIT));
}

void ControllerLook::ApplyYawPitchToTransforms(float inYaw, float inPitch)
{
	m_Yaw = inYaw;
	m_Pitch = inPitch;
	m_TransformMove.SetEuler({0.0f, inYaw, 0.0f});
	if (m_TransformLook)
	{
		m_TransformLook->SetLocalEuler({-inPitch, 0.0f, 0.0f});
	}
}
