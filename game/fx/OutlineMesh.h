#pragma once

#include <memory>
#include <vector>

namespace engine
{
class Material;
class Renderer;
} // namespace engine

class OutlineMesh
{
public:
	// Gives the renderers copies of their materials, so that nobody else sees what is changed on them. Renderers that
	// shared a material share its copy. Returns the copies.
	static std::vector<std::shared_ptr<engine::Material>>
	CreateNewSharedMaterials(const std::vector<engine::Renderer*>& inRenderers);
};
