#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"

#include <string_view>
#include <vector>

namespace engine
{
class SkinnedRenderer;
template <class Record>
class RecordDescription;
} // namespace engine

// Refers to the main skinned mesh of a character's model. Armour is bound to its bones.
class SkinnedMeshPointer final : public engine::Component
{
public:
	engine::SkinnedRenderer* SkinnedMesheRenderer() const { return m_SkinnedMesheRenderer.Get(); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SkinnedRenderer> m_SkinnedMesheRenderer;
};

// Binds the skinned meshes of other models to the character's bones when it starts.
class SkinnedMeshLinker final : public engine::Component
{
public:
	struct SkinnedMeshHolder
	{
		engine::Template m_Template;
		engine::Ref<engine::SceneObject> m_Bone;

		static void Describe(engine::RecordDescription<SkinnedMeshHolder>& outRecord);
	};

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<SkinnedMeshHolder> m_SkinnedMeshes;
	engine::Ref<engine::SkinnedRenderer> m_SkinnedMesheRenderer;
};

// Puts armour on characters: moves its skinned meshes to the character's model and binds them to the bones of the same
// names.
namespace ArmorLinker
{

void CreateArmorPart(engine::SkinnedRenderer& inTarget, engine::SceneObject& outPlayerModel,
                     const engine::Template& inArmor, int inSkinID);
// Returns nullptr if not found. Without a target, also logs an error.
engine::SceneObject* GetBoneByName(engine::SkinnedRenderer* inTarget, std::string_view inName);
engine::SceneObject* GetBone(engine::SkinnedRenderer* inTarget, const engine::SceneObject* inSourceBone);
// Bones that the target lacks become nullptr.
void LinkBones(engine::SkinnedRenderer* inTarget, engine::SkinnedRenderer& outSource);
void LinkLODs(engine::SceneObject& outPlayerModel, engine::SceneObject& outArmor);

} // namespace ArmorLinker
