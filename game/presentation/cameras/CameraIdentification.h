#pragma once

#include "game/presentation/cameras/CameraProfileManager.h"

// Registers the camera on the same object with the scene's camera manager, by its purpose.
class CameraIdentification : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleDestroyed() override;

	static void Describe(engine::TypeDescription& outType);

private:
	CameraProfileManagerBase::CameraType m_CameraType = CameraProfileManagerBase::CameraType::Player;
	engine::Ref<engine::Camera> m_Camera;
};
