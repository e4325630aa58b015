#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class Camera;
}

// Adds overlay cameras to the player's camera: for the outlines of teammates, for transparent objects on top of them,
// and, at high quality, for the level's post-processing.
class OutlineCamera final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleLateUpdate() override;

private:
	engine::Camera& CreateCamera(const char* inName, int inLayerMask, float inDepthAdd) const;

	engine::Ref<engine::Camera> m_Camera;
	std::string m_OutlineShader = "Outline";
	int m_MaskOutline = -1;
	int m_MaskTransparent = -1;

	engine::Ref<engine::Camera> m_OutllineCamera;
	engine::Ref<engine::Camera> m_TransparencyCamera;
	engine::Ref<engine::Camera> m_ThirdCamera; // null at lower qualities
};
