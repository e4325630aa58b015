#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Camera;
class Material;
class Projector;
class Renderer;
class RenderTexture;
} // namespace engine

namespace Settings
{
enum class ShadowQuality;
}

class BasicBrain;

namespace FX::Shadows
{

// Casts the shadow of one character without a shadow map: a small camera draws his outline, and a projector above him,
// where the light comes from, throws it on the ground.
class ShadowRenderer : public engine::Component
{
public:
	using ShadowQuality = Settings::ShadowQuality;

	engine::Ref<engine::SceneObject> TargetTransform;
	std::vector<engine::Ref<engine::Renderer>> TargetRenderers;
	int MaximumLODLevel = 0; // the finest one that the outline is drawn with

	ShadowRenderer();
	~ShadowRenderer() override;

	void SetShadowQuality(ShadowQuality inQuality);
	// It stays dark until the outline has been drawn.
	void EnableProjector(bool inIsOn);
	// Draws the outline, whenever the character is about to be drawn.
	void RenderCamera(const engine::Bounds&, BasicBrain*);
	// Once a frame: follows the character and the light.
	void UpdateShadow();
	static std::shared_ptr<engine::RenderTexture> CreateRenderTexture(int inSize);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	void ReleaseRenderTexture();
	void CreateAndSetupRenderTexture();
	void SetShadowColor(const engine::Color& inColor) const;
	engine::Vector3 GetProjectorPosition(const engine::Vector3& inTarget, const engine::Vector3& inLight) const;

	float m_Offset = 3.0f; // from the character towards the light
	engine::Ref<engine::Camera> m_Camera;
	std::string m_DepthGeneratorShader = "Silhouette";
	engine::Ref<engine::Projector> m_Projector;
	int m_RenderTextureSize = 128;

	std::shared_ptr<engine::RenderTexture> m_RenderTexture;
	std::shared_ptr<engine::Material> m_ProjectorMaterial;
	bool m_IsShadowReady = false;
};

class ShadowRenderer_Wrapper final : public ShadowRenderer
{
};

} // namespace FX::Shadows
