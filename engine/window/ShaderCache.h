#pragma once

#include "engine/window/GlProgram.h"

#include <cstdint>

namespace engine
{

// Features of the surface shader, which select its variants (permutations). Each defines the macro of the same name.
enum SurfaceFeature : std::uint32_t
{
	SKINNED = 1u << 0,
	TEXTURED = 1u << 1,
	WORLD_UV = 1u << 2, // texture in world space, repeated every metre
	CUTOUT = 1u << 3,
	LIT = 1u << 4,
	SHADOWS = 1u << 5,
	SOFT_SHADOWS = 1u << 6,
	LIGHTS = 1u << 7, // per-pixel lights
	SPOTS = 1u << 8,
	GLOSS = 1u << 9,
	RIM = 1u << 10,
	GLASS = 1u << 11,
	SHINE = 1u << 12,
	HELD = 1u << 13, // weapon in hand
	TWO_SIDED = 1u << 14,
	SEE_THROUGH = 1u << 15,
	PROJECTED = 1u << 16,
	OUTLINE = 1u << 17,
	SILHOUETTE = 1u << 18,
	DEPTH_ONLY = 1u << 19,
	COAT = 1u << 20,          // decal close to another surface
	VERTEX_LIGHTS = 1u << 21, // per-vertex lights
	FILL = 1u << 22,          // interior of an outline
	FOG = 1u << 23,
	LIGHTMAPPED = 1u << 24,
	BAKED_SUN = 1u << 25,      // lightmap alpha is a shadow mask
	MIRRORS = 1u << 26,        // per-pixel reflections; rim light on dynamic objects
	VERTEX_MIRRORS = 1u << 27, // per-vertex reflections
	BLENDED_LIGHT = 1u << 28,  // several lightmaps at once
	ADDED_LIGHT = 1u << 29,    // vertex colours are added light, not albedo
	DYED = 1u << 30,           // texture replaces vertex colours, except in upper-left quarter
	VERTEX_SHADOWS = 1u << 31  // per-vertex shadows
};

// A variant of the surface shader, with the uniforms that change between draw calls.
struct SurfaceProgram
{
	explicit SurfaceProgram(std::uint32_t inFeatures);

	GlProgram Program;
	GLint Extra;
	GLint TextureArea;
	GLint Projector;
	GLint LightmapWeights;
};

// Shader cache for meshes and billboards, with shader precompilation against stutter.
class ShaderCache
{
public:
	// Compiled on first use. The frame has to wait for that, so it is logged.
	static const SurfaceProgram& Surface(std::uint32_t inFeatures);
	// For lines, trails and particles.
	static const GlProgram& Billboard(bool inIsAdditive);
	// Compiles the next shader of data/Settings/Surfaces.txt that the current quality needs, if one is left.
	static void PrecompileNext();
	// Call it before the context is destroyed.
	static void Clear();
};

} // namespace engine
