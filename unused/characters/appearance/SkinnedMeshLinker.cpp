/*
 * Creates an object from each listed template when the component starts and passes its skinned
 * renderer to ArmorLinker, together with the character's own renderer and object. KeepBoneMarker
 * is only registered by name here.
 */
#include "unused/characters/appearance/SkinnedMeshLinker.h"

#include "engine/core/Fields.h"
#include "engine/render/Renderer.h"
#include "game/characters/appearance/ArmorLinker.h"

namespace
{
const engine::Registration<SkinnedMeshLinker> SKINNED_MESH_LINKER_REGISTRATION("SkinnedMeshLinker");
const engine::Registration<KeepBoneMarker> KEEP_BONE_MARKER_REGISTRATION("KeepBoneMarker");
} // namespace

void SkinnedMeshLinker::SkinnedMeshHolder::Describe(engine::RecordDescription<SkinnedMeshHolder>& outRecord)
{
	outRecord.Field("m_Template", &SkinnedMeshHolder::m_Template);
	outRecord.Field("m_Bone", &SkinnedMeshHolder::m_Bone);
}

void SkinnedMeshLinker::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_SkinnedMeshes", &SkinnedMeshLinker::m_SkinnedMeshes);
	outType.Field("m_SkinnedMesheRenderer", &SkinnedMeshLinker::m_SkinnedMesheRenderer);
}

void SkinnedMeshLinker::HandleStarted()
{
	for (const SkinnedMeshHolder& holder : m_SkinnedMeshes)
	{
		const engine::SceneObject* made = holder.m_Template.Instantiate();
		// A template that yields no object, or an object without a skinned renderer, is passed
		// over, and the remaining ones are still linked.
		auto* renderer = made != nullptr ? made->GetComponentInChildren<engine::SkinnedRenderer>() : nullptr;
		if (renderer != nullptr)
		{
			ArmorLinker::LinkRenderer(m_SkinnedMesheRenderer.Get(), Holder(), *renderer);
		}
	}
}
