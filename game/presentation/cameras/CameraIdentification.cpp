/*
 * Announces the camera on its own object to the scene's camera manager when it is created, and
 * withdraws it when it is destroyed, under the type set in m_CameraType.
 */
#include "game/presentation/cameras/CameraIdentification.h"

#include "engine/core/Fields.h"
#include "engine/render/Camera.h"

namespace
{
const engine::Registration<CameraIdentification> CAMERA_IDENTIFICATION_REGISTRATION("CameraIdentification");
} // namespace

void CameraIdentification::HandleCreated()
{
	m_Camera = GetComponent<engine::Camera>();
	// Objects in the world can't be tapped.
	m_Camera->SetPointerMask(0);
	if (CameraProfileManagerBase* manager = CameraProfileManagerBase::Instance())
	{
		manager->RegisterCameraType(m_CameraType, *m_Camera);
	}
}

void CameraIdentification::HandleDestroyed()
{
	CameraProfileManagerBase* manager = CameraProfileManagerBase::Instance();
	// Either may be gone by now: the manager, or the camera that HandleCreated stored.
	if (manager != nullptr && m_Camera)
	{
		manager->UnregisterCameraType(m_CameraType, *m_Camera);
	}
}

void CameraIdentification::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_CameraType", &CameraIdentification::m_CameraType);
}
