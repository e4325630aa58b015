#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

namespace engine
{
class MeshRenderer;
}

// Settings in a scene for a tool that bakes its light. The game's own tools don't read them.

namespace Lumora
{

// Blocks light while a level is baked. Invisible in the game.
class LightMapBlocker : public engine::Component
{
public:
	void HandleCreated() override;

	static void Describe(engine::TypeDescription& outType);

private:
	bool m_DrawGizmo = true;
};

class LightMapBlocker_Wrapper final : public LightMapBlocker
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	engine::Color m_Color;
};

// Overrides the lightmap resolution within its box.
class LightMapResolutionOverride : public engine::Component
{
public:
	bool HasRendererInside(const engine::MeshRenderer& inRenderer) const;

	static void Describe(engine::TypeDescription& outType);

private:
	float m_Resolution = 2.0f;
	float m_OverrideBackfaceTolerance = -1.0f;
	bool m_DrawGizmo = true;
};

class LightMapResolutionOverride_Wrapper final : public LightMapResolutionOverride
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	engine::Color m_Color{1.0f, 0.0f, 0.0f, 0.2f};
};

// Volume that the tools fill with light probes.
class LightProbeRegion final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	float hDensity = 1.0f;
	float wDensity = 3.0f;
	float dDensity = 3.0f;
	bool ShowDensityField = false;
	bool m_DrawGizmo = true;
	engine::Color m_Color{0.0f, 0.0f, 1.0f, 0.2f};
};

} // namespace Lumora

// Marks an object whose lightmap may be reduced in size.
class LightmapOptimizer final : public engine::Component
{
};
