#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <memory>

namespace engine
{

class BakedLight;
class Camera;
class Light;

// The air and light of a scene: sky, sun, ambient light and fog. The one that was switched on last counts. One beside a
// camera counts for what that camera shows, and for nothing else.
class RenderSettings final : public Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	// Without any in the scene, a plain day.
	static const RenderSettings& Current();
	static const RenderSettings& Of(const Camera& inCamera);
	// The scene's baked light as a copy that nobody shares, to be changed while it is played; none without any.
	static BakedLight* ChangeBaked();
	// Whether lightmaps come with the directions of their light.
	static inline bool HasLightDirections = false;

	// None takes the brightest directional light that shines on the default layer.
	Ref<Light> Sun;

	Color SkyTop{0.27f, 0.47f, 0.78f, 1.0f};
	Color SkyHorizon{0.75f, 0.83f, 0.90f, 1.0f};
	Color SkyBottom{0.36f, 0.37f, 0.40f, 1.0f};
	// Light from above and from below on everything.
	Color AmbientTop{0.50f, 0.56f, 0.66f, 1.0f};
	Color AmbientBottom{0.28f, 0.26f, 0.25f, 1.0f};

	// What was worked out beforehand takes the place of the ambient light. Others may share it.
	std::shared_ptr<BakedLight> Baked;
	// From behind and above on what moves, where there is baked light.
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
