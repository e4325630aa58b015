#pragma once

#include "engine/window/GlObject.h"

#include <array>
#include <cstdint>

namespace engine
{

class Mesh;

// What differs between copies of a mesh that are drawn in one call.
struct MeshInstance
{
	// Of the matrix into the world; for a skinned mesh only the place of its first bone's rows in their block.
	std::array<float, 12> Rows{};
	std::array<std::uint8_t, 4> Color{};                       // alpha included
	std::array<std::uint8_t, 4> Emission{};                    // its strength last
	std::array<std::uint8_t, 4> Lights = {255, 255, 255, 255}; // by their place in the view's list; 255 ends them
	std::array<std::array<float, 4>, 3> Around{};              // the baked or ambient light, as a probe's planes
	std::uint32_t ReflectionProbe = 0;                         // that it mirrors
};

// Places of the vertex attributes in the programs.
enum VertexAttribute
{
	POSITION_ATTRIBUTE,
	NORMAL_ATTRIBUTE,
	UV_ATTRIBUTE,
	COLOR_ATTRIBUTE,
	BONES_ATTRIBUTE,
	FINISH_ATTRIBUTE,
	ROWS_ATTRIBUTE, // three of them
	INSTANCE_COLOR_ATTRIBUTE = ROWS_ATTRIBUTE + 3,
	EMISSION_ATTRIBUTE,
	LIGHTS_ATTRIBUTE,
	AMBIENT_ATTRIBUTE, // three of them
	REFLECTION_PROBE_ATTRIBUTE = AMBIENT_ATTRIBUTE + 3
};

// Brings meshes to the graphics card when they are first drawn, and their changes later.
class MeshCache
{
public:
	// The same shape of triangles of a few metres for a body of that length; for light that only reaches corners.
	// The mesh itself when it is small or fine enough.
	static const Mesh& Tessellate(const Mesh& inMesh, float inLength);
	// Makes the mesh the one that is drawn next.
	static void Bind(const Mesh& inMesh);
	// The instances begin at that byte of the buffer that is bound for vertices.
	static void PointAtInstances(std::size_t inOffset);
};

} // namespace engine
