#include "game/characters/appearance/ArmorLinker.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/render/LodGroup.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/assets/bundles/ResourceLoaders.h"
#include "game/characters/appearance/EquipSkin.h"
#include "game/characters/appearance/OutlineMesh.h"
#include "game/core/scene/Extensions.h"

using engine::SceneObject;
using engine::SkinnedRenderer;

namespace
{

const engine::Registration<SkinnedMeshPointer> SKINNED_MESH_POINTER_REGISTRATION("SkinnedMeshPointer");

// Adds an outline for the armour, with the settings of its template.
OutlineMesh* CopyOutlineMesh(const SceneObject& inSource, SceneObject& outTarget)
{
	const auto* source = inSource.GetComponent<OutlineMesh>();
	if (source == nullptr)
	{
		return nullptr;
	}
	auto& copy = outTarget.AddComponent<OutlineMesh>();
	source->CopyLookTo(copy);
	return &copy;
}

void LinkSMRs(SkinnedRenderer& inTarget, SceneObject& outModel, const SceneObject& inArmor)
{
	OutlineMesh* const outline = CopyOutlineMesh(inArmor, outModel);
	const std::vector<SkinnedRenderer*> renderers = inArmor.GetComponentsInChildren<SkinnedRenderer>();
	auto* loader = inArmor.GetComponentInChildren<ResourceLoader_Texture>();
	for (SkinnedRenderer* renderer : renderers)
	{
		ArmorLinker::LinkRenderer(&inTarget, outModel, *renderer);
		if (outline != nullptr)
		{
			outline->m_Meshes.emplace_back(renderer);
		}
	}
	if (loader != nullptr && loader->GetComponent<SkinnedRenderer>() == nullptr)
	{
		Extensions::LinkAndResetTransform(loader->Holder(),
		                                  renderers.empty() ? &outModel : &renderers.front()->Holder());
	}
	if (outline != nullptr)
	{
		if (loader != nullptr)
		{
			outline->m_ResourceLoaders.emplace_back(loader);
		}
		outline->Reset();
		// The outline needs a few frames. Until then, the body's would show the body through the armour.
		for (const std::shared_ptr<engine::Material>& material :
		     OutlineMesh::CreateNewSharedMaterials({renderers.begin(), renderers.end()}))
		{
			material->SetOverrideTag("RenderType", "Outline");
		}
	}
}

} // namespace

void SkinnedMeshPointer::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SkinnedMesheRenderer", &SkinnedMeshPointer::m_SkinnedMesheRenderer);
}

void ArmorLinker::CreateArmorPart(SkinnedRenderer& inTarget, SceneObject& outPlayerModel,
                                  const engine::Template& inArmor, int inSkinID)
{
	SceneObject* armor = inArmor.Instantiate();
	if (armor == nullptr)
	{
		return;
	}
	EquipSkin::SetSkinMaterial(armor, inSkinID);
	LinkSMRs(inTarget, outPlayerModel, *armor);
	LinkLODs(outPlayerModel, *armor);
	armor->Destroy();
}

void ArmorLinker::LinkRenderer(SkinnedRenderer* inTarget, SceneObject& outParent, SkinnedRenderer& outRenderer)
{
	Extensions::LinkAndResetTransform(outRenderer.Holder(), &outParent);
	outRenderer.SetRootBone(GetBone(inTarget, outRenderer.RootBone()));
	LinkBones(inTarget, outRenderer);
}

SceneObject* ArmorLinker::GetBoneByName(SkinnedRenderer* inTarget, std::string_view inName)
{
	if (inTarget == nullptr)
	{
		engine::Log::Error("Target renderer is null!");
		return nullptr;
	}
	for (const engine::Ref<SceneObject>& bone : inTarget->Bones())
	{
		if (bone && bone->Name() == inName)
		{
			return bone.Get();
		}
	}
	return nullptr;
}

SceneObject* ArmorLinker::GetBone(SkinnedRenderer* inTarget, const SceneObject* inSourceBone)
{
	return inSourceBone != nullptr ? GetBoneByName(inTarget, inSourceBone->Name()) : nullptr;
}

void ArmorLinker::LinkBones(SkinnedRenderer* inTarget, SkinnedRenderer& outSource)
{
	std::vector<engine::Ref<SceneObject>> bones;
	for (const engine::Ref<SceneObject>& bone : outSource.Bones())
	{
		if (!bone)
		{
			engine::Log::Error("Failed to remap bone! Bone is NULL!");
		}
		bones.emplace_back(GetBone(inTarget, bone.Get()));
	}
	outSource.SetBones(std::move(bones));
}

void ArmorLinker::LinkLODs(SceneObject& outPlayerModel, SceneObject& outArmor)
{
	auto* own = outPlayerModel.GetComponent<engine::LodGroup>();
	auto* others = outArmor.GetComponent<engine::LodGroup>();
	for (const auto& [group, object] : {std::pair{others, &outArmor}, std::pair{own, &outPlayerModel}})
	{
		if (group == nullptr)
		{
			engine::Log::Error("No LODs on " + object->Name());
			return;
		}
	}
	std::vector<engine::LodGroup::Level> levels = own->Levels();
	const std::vector<engine::LodGroup::Level> added = others->Levels();
	if (levels.size() != added.size())
	{
		engine::Log::Error("Diffrent count of LODs on " + outArmor.Name() + " and " + outPlayerModel.Name());
		return;
	}
	for (std::size_t i = 0; i < levels.size(); ++i)
	{
		levels[i].Renderers.insert(levels[i].Renderers.end(), added[i].Renderers.begin(), added[i].Renderers.end());
	}
	others->SetLevels({});
	own->SetLevels(std::move(levels));
}
