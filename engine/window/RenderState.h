#pragma once

#include "engine/maths/Shapes.h"
#include "engine/render/ShaderTable.h"

#include <array>
#include <cstdint>

namespace engine
{

class Material;
class Texture;

// Render state that everything in a draw call shares.
struct RenderState
{
	std::uint32_t Features = 0;
	ShaderBlend Blend = ShaderBlend::None;
	const engine::Texture* Texture = nullptr; // the material keeps it alive
	const engine::Texture* CutoffTexture = nullptr;
	// Used instead of the scene's lightmap, each with its weight.
	static constexpr std::size_t MAX_LIGHTMAPS = 5;
	std::array<const engine::Texture*, MAX_LIGHTMAPS> Lightmaps{};
	std::array<float, MAX_LIGHTMAPS> LightmapWeights{};
	std::array<float, 4> TextureArea = {0.0f, 0.0f, 1.0f, 1.0f};
	// Shader constants, in four vectors. 0: gloss or strength of a projected shadow, cutoff, field-of-view factor,
	// depth factor; 1: colour of the cutoff edge, outline or silhouette; 2: rim colour, or width and fading distance of
	// an outline; 3: colour and speed of the moving highlight, cutting plane, or fill colour of an outline.
	std::array<float, 16> Extra{};
	bool IsOutlined = false; // whether cameras with the outline shader render it
	std::uint32_t Hash = 0;  // of all members above

	bool operator==(const RenderState&) const = default;
};

// A material's data as the shaders need it.
struct GpuMaterial
{
	RenderState Surface;
	Color MainColor;
	std::array<std::uint8_t, 4> Emission{};
	int Queue = 0;
	int Version = 0;
	const ShaderTraits* Shader = nullptr;

	// Returns the data for the material's own shader or for another one. Cached with the material until that changes.
	static const GpuMaterial& Find(const Material& inMaterial, const ShaderTraits* inShader = nullptr);
};

} // namespace engine
