#include "game/fx/bodies/OutlineMesh.h"

#include "engine/core/ComponentType.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

#include <map>

namespace
{
const engine::Registration<OutlineMesh> OUTLINE_MESH_REGISTRATION("OutlineMesh");
} // namespace

std::vector<std::shared_ptr<engine::Material>>
OutlineMesh::CreateNewSharedMaterials(const std::vector<engine::Renderer*>& inRenderers)
{
	std::map<const engine::Material*, std::shared_ptr<engine::Material>> copyOf;
	std::vector<std::shared_ptr<engine::Material>> copies;
	for (engine::Renderer* renderer : inRenderers)
	{
		std::vector<std::shared_ptr<engine::Material>> materials = renderer->SharedMaterials();
		for (std::shared_ptr<engine::Material>& material : materials)
		{
			if (material == nullptr)
			{
				continue;
			}
			std::shared_ptr<engine::Material>& copy = copyOf[material.get()];
			if (copy == nullptr)
			{
				copy = std::make_shared<engine::Material>(*material);
				copies.push_back(copy);
			}
			material = copy;
		}
		renderer->SetSharedMaterials(std::move(materials));
	}
	return copies;
}
