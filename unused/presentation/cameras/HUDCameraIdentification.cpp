#include "unused/presentation/cameras/HUDCameraIdentification.h"

#include "engine/core/Fields.h"

namespace
{
const engine::Registration<HUDCameraIdentification> HUD_CAMERA_IDENTIFICATION_REGISTRATION("HUDCameraIdentification");
} // namespace

void HUDCameraIdentification::HandleCreated()
{
	CameraIdentification::HandleCreated();
	CameraProfileManagerBase::HUDCameraZPlane = m_HUDCameraZPlane;
}

void HUDCameraIdentification::Describe(engine::TypeDescription& outType)
{
	CameraIdentification::Describe(outType);
	outType.Field("m_HUDCameraZPlane", &HUDCameraIdentification::m_HUDCameraZPlane);
}
