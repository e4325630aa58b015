#pragma once

#include <string_view>

namespace engine
{

class Mesh;

// Fills a mesh with a simple shape, one unit in size and centred on the origin.
using MeshShape = void (*)(Mesh& outMesh);

// "Box", "Sphere", "Cylinder", "Cone", "Quad" (vertical, facing forward) or "Plane" (a quad on the ground). Returns
// nullptr for other names.
MeshShape FindMeshShape(std::string_view inName);

} // namespace engine
