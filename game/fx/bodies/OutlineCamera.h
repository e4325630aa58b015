#pragma once

#include "engine/core/Component.h"

#include <string>

namespace engine
{
class Camera;
}

// Stands on the player's camera and adds those that draw over its picture: the outlines of his side-mates, what is
// see-through before them, and, where the quality allows it, the level's look for all of it.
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
	engine::Ref<engine::Camera> m_ThirdCamera; // none at lower qualities
};
