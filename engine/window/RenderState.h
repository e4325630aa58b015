#pragma once

#include "engine/maths/Shapes.h"
#include "engine/render/ShaderTable.h"

#include <array>
#include <cstdint>

namespace engine
{

class Material;
class Texture;

// What must be the same for everything that is drawn in one call.
struct RenderState
{
	std::uint32_t Features = 0;
	ShaderBlend Blend = ShaderBlend::None;
	const engine::Texture* Texture = nullptr; // the material keeps it alive
	const engine::Texture* CutoffTexture = nullptr;
	// In place of the scene's lightmap, each with its weight.
	static constexpr std::size_t MAX_LIGHTMAPS = 5;
	std::array<const engine::Texture*, MAX_LIGHTMAPS> Lightmaps{};
	std::array<float, MAX_LIGHTMAPS> LightmapWeights{};
	std::array<float, 4> TextureArea = {0.0f, 0.0f, 1.0f, 1.0f};
	// 0: gloss, cut-off, field-of-view factor, depth factor; 1: edge of the cut, outline or shape; 2: rim, or the
	// outline's width; 3: moving light and its speed, or the plane that cuts.
	std::array<float, 16> Extra{};
	bool IsOutlined = false; // also by another camera's shader
	std::uint32_t Hash = 0;  // of all this

	bool operator==(const RenderState&) const = default;
};

// A material as the programs need it.
struct GpuMaterial
{
	RenderState Surface;
	Color MainColor;
	std::array<std::uint8_t, 4> Emission{};
	int Queue = 0;
	int Version = 0;
	const ShaderTraits* Shader = nullptr;

	// Drawn by its own shader or by another one. Kept with the material until that changes.
	static const GpuMaterial& Find(const Material& inMaterial, const ShaderTraits* inShader = nullptr);
};

} // namespace engine
