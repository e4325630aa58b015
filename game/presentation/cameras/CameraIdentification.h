#pragma once

#include "game/presentation/cameras/CameraProfileManager.h"

// Tells the scene's camera manager what the camera beside it is for.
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

// The same for the camera that draws the HUD.
class HUDCameraIdentification final : public CameraIdentification
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	float m_HUDCameraZPlane = 5.0f;
};
