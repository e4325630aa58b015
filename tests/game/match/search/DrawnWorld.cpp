/*
 * Turns rendered meshes into colliders on a layer of their own. AddAll first switches off that
 * layer's collisions, then hands each renderer it finds to Add, which skips what nobody sees,
 * picks the triangles part by part and hangs them on a new scene object. The copies don't follow
 * their originals, so whatever is to move or vanish must do so before.
 */
#include "tests/game/match/search/DrawnWorld.h"

#include "engine/core/Scene.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsLayers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/ShaderTable.h"

#include <iterator>

namespace
{

// Falls back to "Lit" for an empty material, and for parts beyond the end of the material list.
const engine::ShaderTraits& ShaderOf(const engine::MeshRenderer& inRenderer, std::size_t inPart)
{
	const auto& materials = inRenderer.SharedMaterials();
	const engine::Material* material = inPart < materials.size() ? materials[inPart].get() : nullptr;
	return engine::ShaderTable::Find(material != nullptr ? material->Shader() : "Lit");
}

} // namespace

void DrawnWorld::Add(const engine::MeshRenderer& inRenderer, Glass inGlass)
{
	const bool isUnseen = inRenderer.IsOnlyShadow() || inRenderer.Holder().Layer() == PROBES;
	if (isUnseen || inRenderer.Mesh() == nullptr || inRenderer.Mesh()->Indices().empty())
	{
		return;
	}
	const engine::Mesh& mesh = *inRenderer.Mesh();
	auto drawn = std::make_shared<engine::CollisionMesh>();
	for (const engine::MeshVertex& vertex : mesh.Vertices())
	{
		// In world coordinates, since the new object is given no position.
		drawn->Vertices.push_back(inRenderer.Holder().TransformPoint(vertex.Position));
	}
	std::vector<engine::Mesh::Part> parts = mesh.Parts();
	if (parts.empty())
	{
		// A mesh without parts counts as a single one: 36 indices give {0, 36}.
		parts.push_back({0, static_cast<std::uint32_t>(mesh.Indices().size())});
	}
	for (std::size_t i = 0; i < parts.size(); ++i)
	{
		const engine::ShaderTraits& shader = ShaderOf(inRenderer, i);
		if (inGlass == Glass::LetsThrough && shader.Blend != engine::ShaderBlend::None)
		{
			continue;
		}
		const auto first = mesh.Indices().begin() + parts[i].First;
		const auto last = first + parts[i].Count;
		drawn->Triangles.insert(drawn->Triangles.end(), first, last);
		if (shader.IsTwoSided)
		{
			// Reading the range backwards also flips each triangle: 0 1 2, 2 1 3 becomes 3 1 2, 2
			// 1 0. Rays then hit both sides.
			drawn->Triangles.insert(drawn->Triangles.end(), std::reverse_iterator(last), std::reverse_iterator(first));
		}
	}
	if (!drawn->Triangles.empty())
	{
		engine::SceneObject& object = engine::SceneObject::Create("Drawn " + inRenderer.Holder().Name());
		object.SetLayer(LAYER);
		object.AddComponent<engine::MeshCollider>().SetMesh(std::move(drawn));
	}
}

void DrawnWorld::AddAll(Glass inGlass)
{
	engine::PhysicsLayers::DisableCollisions(1 << LAYER, engine::PhysicsWorld::ALL_LAYERS);
	for (const engine::MeshRenderer* renderer : engine::FindComponents<engine::MeshRenderer>())
	{
		Add(*renderer, inGlass);
	}
}
