#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"

#include <string_view>

namespace engine
{
class SkinnedRenderer;
}

// Refers to the main skinned mesh of a character's model. Armour is bound to its bones.
class SkinnedMeshPointer final : public engine::Component
{
public:
	engine::SkinnedRenderer* SkinnedMesheRenderer() const { return m_SkinnedMesheRenderer.Get(); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SkinnedRenderer> m_SkinnedMesheRenderer;
};

// Puts armour on characters: moves its skinned meshes to the character's model and binds them to the bones of the same
// names.
namespace ArmorLinker
{

void CreateArmorPart(engine::SkinnedRenderer& inTarget, engine::SceneObject& outPlayerModel,
                     const engine::Template& inArmor, int inSkinID);
// Moves the renderer below outParent and binds it to the target's bones.
void LinkRenderer(engine::SkinnedRenderer* inTarget, engine::SceneObject& outParent,
                  engine::SkinnedRenderer& outRenderer);
// Returns nullptr if not found. Without a target, also logs an error.
engine::SceneObject* GetBoneByName(engine::SkinnedRenderer* inTarget, std::string_view inName);
engine::SceneObject* GetBone(engine::SkinnedRenderer* inTarget, const engine::SceneObject* inSourceBone);
// Bones that the target lacks become nullptr.
void LinkBones(engine::SkinnedRenderer* inTarget, engine::SkinnedRenderer& outSource);
void LinkLODs(engine::SceneObject& outPlayerModel, engine::SceneObject& outArmor);

} // namespace ArmorLinker
