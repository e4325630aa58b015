#pragma once

#include <string_view>

namespace engine
{

class Mesh;

// Fills a mesh with the triangles of a simple shape, one unit large around its middle.
using MeshShape = void (*)(Mesh& outMesh);

// "Box", "Sphere", "Cylinder", "Cone", "Quad", which is upright and looks forward, or "Plane", a quad on the ground;
// none for other names.
MeshShape FindMeshShape(std::string_view inName);

} // namespace engine
