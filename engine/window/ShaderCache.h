#pragma once

#include "engine/window/GlProgram.h"

#include <cstdint>

namespace engine
{

// What the surface programs can do. Each feature defines the word of the same name in their text.
enum SurfaceFeature : std::uint32_t
{
	SKINNED = 1u << 0,
	TEXTURED = 1u << 1,
	WORLD_UV = 1u << 2, // the texture lies in the world, a metre each time, however large the body is
	CUTOUT = 1u << 3,
	LIT = 1u << 4,
	SHADOWS = 1u << 5,
	SOFT_SHADOWS = 1u << 6,
	LIGHTS = 1u << 7, // lamps, for every pixel
	SPOTS = 1u << 8,
	GLOSS = 1u << 9,
	RIM = 1u << 10,
	GLASS = 1u << 11,
	SHINE = 1u << 12,
	HELD = 1u << 13, // the weapon in hand
	TWO_SIDED = 1u << 14,
	SEE_THROUGH = 1u << 15,
	PROJECTED = 1u << 16,
	OUTLINE = 1u << 17,
	SILHOUETTE = 1u << 18,
	DEPTH_ONLY = 1u << 19,
	COAT = 1u << 20,          // lies close on another surface
	VERTEX_LIGHTS = 1u << 21, // lamps, only for the corners of triangles
	FILL = 1u << 22,          // of an outline: what is inside
	FOG = 1u << 23,
	LIGHTMAPPED = 1u << 24,
	BAKED_SUN = 1u << 25,      // the lightmap knows where the sun reaches
	MIRRORS = 1u << 26,        // the room, and a rim of light on what moves
	VERTEX_MIRRORS = 1u << 27, // the room, only for the corners of triangles
	BLENDED_LIGHT = 1u << 28,  // several lightmaps at once
	ADDED_LIGHT = 1u << 29,    // the corners' colours are no paint, but light that is added
	DYED = 1u << 30,           // the texture takes the place of the paint, but for its upper left quarter
	VERTEX_SHADOWS = 1u << 31  // only for the corners of triangles
};

// A surface program with the places of what is written between two calls.
struct SurfaceProgram
{
	explicit SurfaceProgram(std::uint32_t inFeatures);

	GlProgram Program;
	GLint Extra;
	GLint TextureArea;
	GLint Projector;
	GLint LightmapWeights;
};

class ShaderCache
{
public:
	// Compiled when first asked for. That is logged for whoever looks for faults, since the picture waits for it.
	static const SurfaceProgram& Surface(std::uint32_t inFeatures);
	// Of lines, trails and particles.
	static const GlProgram& Billboard(bool inIsAdditive);
	// Compiles the next one of data/Settings/Surfaces.txt that the present quality needs, if one is left.
	static void PrecompileNext();
	// With the context.
	static void Clear();
};

} // namespace engine
