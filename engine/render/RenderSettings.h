#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <memory>

namespace engine
{

class BakedLight;
class Camera;
class Light;

// Sky, sun, ambient light and fog of a scene. Enable only one per scene: of several, the one enabled last applies, but
// that order is lost once any of them is disabled. On a camera's object, it applies to that camera only.
class RenderSettings final : public Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	// Plain daylight if the scene has none.
	static const RenderSettings& Current();
	static const RenderSettings& Of(const Camera& inCamera);
	// Returns the scene's baked light as a private copy, which can be changed at run time; nullptr if it has none.
	static BakedLight* ChangeBaked();
	// Whether lightmaps have directions. Rendering does not use them.
	static inline bool HasLightDirections = false;

	// By default, the brightest directional light that lights the default layer.
	Ref<Light> Sun;

	Color SkyTop{0.27f, 0.47f, 0.78f, 1.0f};
	Color SkyHorizon{0.75f, 0.83f, 0.90f, 1.0f};
	Color SkyBottom{0.36f, 0.37f, 0.40f, 1.0f};
	// Hemisphere light: ambient light from above and from below.
	Color AmbientTop{0.50f, 0.56f, 0.66f, 1.0f};
	Color AmbientBottom{0.28f, 0.26f, 0.25f, 1.0f};

	// Replaces the ambient light. May be shared; see ChangeBaked.
	std::shared_ptr<BakedLight> Baked;
	// Rim light on dynamic objects, from behind and above. Only used with baked light.
	Color RimColor{0.87f, 0.95f, 1.0f, 1.0f};

	bool HasFog = true;
	Color FogColor{0.70f, 0.78f, 0.86f, 1.0f};
	float FogStart = 40.0f;
	float FogEnd = 160.0f;

	static void Describe(TypeDescription& outType);

private:
	bool m_HasOwnBaked = false;
};

} // namespace engine
