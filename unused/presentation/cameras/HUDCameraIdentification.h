#pragma once

#include "game/presentation/cameras/CameraIdentification.h"

// Registers the camera that renders the HUD.
class HUDCameraIdentification final : public CameraIdentification
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	float m_HUDCameraZPlane = 5.0f;
};
