#pragma once

#include "engine/window/GlObject.h"

#include <array>
#include <cstdint>

namespace engine
{

class Mesh;

// Per-instance data for instanced rendering.
struct MeshInstance
{
	// First three rows of the object-to-world matrix. For a skinned mesh, only the index of its first bone row in the
	// uniform block.
	std::array<float, 12> Rows{};
	std::array<std::uint8_t, 4> Color{};                       // RGBA
	std::array<std::uint8_t, 4> Emission{};                    // alpha: bloom strength
	std::array<std::uint8_t, 4> Lights = {255, 255, 255, 255}; // indices in ViewLights; 255 ends the list
	std::array<std::array<float, 4>, 3> Irradiance{};          // LinearIrradiance() of the baked or ambient light
	std::uint32_t ReflectionProbe = 0;                         // index in BakedLight::ReflectionProbes()
};

// Locations of the vertex attributes in the shaders.
enum VertexAttribute
{
	POSITION_ATTRIBUTE,
	NORMAL_ATTRIBUTE,
	UV_ATTRIBUTE,
	COLOR_ATTRIBUTE,
	BONES_ATTRIBUTE,
	FINISH_ATTRIBUTE,
	ROWS_ATTRIBUTE, // first of three
	INSTANCE_COLOR_ATTRIBUTE = ROWS_ATTRIBUTE + 3,
	EMISSION_ATTRIBUTE,
	LIGHTS_ATTRIBUTE,
	AMBIENT_ATTRIBUTE, // first of three
	REFLECTION_PROBE_ATTRIBUTE = AMBIENT_ATTRIBUTE + 3
};

// Uploads meshes to the GPU on first use, and again after changes.
class MeshCache
{
public:
	// For per-vertex lighting of an object of that length: returns the mesh subdivided into triangles of a few metres,
	// or the mesh itself if it is small or fine enough.
	static const Mesh& Tessellate(const Mesh& inMesh, float inLength);
	// Binds the mesh for the next draw call.
	static void Bind(const Mesh& inMesh);
	// Sets the byte offset of the first instance in the bound vertex buffer.
	static void PointAtInstances(std::size_t inOffset);
};

} // namespace engine
