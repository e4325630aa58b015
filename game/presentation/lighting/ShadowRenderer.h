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

// Projector shadow of one character, without a shadow map: a small camera renders their silhouette, and a projector
// above them, in the direction of the light, casts it on the ground.
class ShadowRenderer : public engine::Component
{
public:
	using ShadowQuality = Settings::ShadowQuality;

	engine::Ref<engine::SceneObject> TargetTransform;
	std::vector<engine::Ref<engine::Renderer>> TargetRenderers;
	int MaximumLODLevel = 0; // finest LOD level for the silhouette

	ShadowRenderer();
	~ShadowRenderer() override;

	void SetShadowQuality(ShadowQuality inQuality);
	// Stays off until the silhouette has been rendered.
	void EnableProjector(bool inIsOn);
	// Renders the silhouette. Called whenever the character is about to be rendered.
	void RenderCamera(const engine::Bounds&, BasicBrain*);
	// Call it once a frame: follows the character and the light.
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

	float m_Offset = 3.0f; // distance from the character towards the light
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
