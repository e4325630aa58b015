#include "game/characters/appearance/EquipSkin.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "game/characters/appearance/OutlineMesh.h"

namespace
{
const engine::Registration<EquipSkin> EQUIP_SKIN_REGISTRATION("EquipSkin");
} // namespace

void EquipSkin::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_RootName", &EquipSkin::m_RootName);
	outType.Field("m_Renderers", &EquipSkin::m_Renderers);
}

void EquipSkin::SetSkinMaterial(engine::SceneObject* inObject, int inSkinID)
{
	if (inObject == nullptr)
	{
		engine::Log::Warning("SetSkin Failed. SceneObject is null!");
		return;
	}
	const EquipSkin* skin = inObject->GetComponentInChildren<EquipSkin>(true);
	if (skin == nullptr)
	{
		engine::Log::Warning("equip skin is null..-");
		return;
	}
	const std::string path = skin->PathOf(inSkinID);
	const std::shared_ptr<engine::Material> material = engine::Resources::Load<engine::Material>(path);
	if (material == nullptr)
	{
		engine::Log::Error("material == null on path: " + path);
		return;
	}
	for (engine::Renderer* renderer : skin->Renderers())
	{
		renderer->SetSharedMaterial(material);
	}
}

void EquipSkin::SetSkinTexture(engine::SceneObject& inObject, int inSkinID)
{
	const EquipSkin* skin = inObject.GetComponentInChildren<EquipSkin>(true);
	if (skin == nullptr)
	{
		return;
	}
	const std::string path = skin->PathOf(inSkinID);
	const std::shared_ptr<engine::Texture> texture = engine::Resources::Load<engine::Texture>(path);
	if (texture == nullptr)
	{
		engine::Log::Error("texture == null on path: " + path);
		return;
	}
	for (const std::shared_ptr<engine::Material>& material : OutlineMesh::CreateNewSharedMaterials(skin->Renderers()))
	{
		material->SetMainTexture(texture);
	}
}

std::string EquipSkin::PathOf(int inSkinID) const
{
	return WeaponsSkins + m_RootName + "_" + std::to_string(inSkinID);
}

std::vector<engine::Renderer*> EquipSkin::Renderers() const
{
	std::vector<engine::Renderer*> renderers;
	for (const engine::Ref<engine::Renderer>& renderer : m_Renderers)
	{
		if (renderer)
		{
			renderers.push_back(renderer.Get());
		}
	}
	return renderers;
}
