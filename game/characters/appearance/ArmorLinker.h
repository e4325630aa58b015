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

// Names the main skin of a character's model: what the character wears is bound to the bones of that one.
class SkinnedMeshPointer final : public engine::Component
{
public:
	engine::SkinnedRenderer* SkinnedMesheRenderer() const { return m_SkinnedMesheRenderer.Get(); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SkinnedRenderer> m_SkinnedMesheRenderer;
};

// Binds skins of other models to the character's own bones when it starts.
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

// Dresses characters: the skins of an armour, made for the same skeleton, move onto the character's model and follow
// its bones, which are found by name.
namespace ArmorLinker
{

void CreateArmorPart(engine::SkinnedRenderer& inTarget, engine::SceneObject& outPlayerModel,
                     const engine::Template& inArmor, int inSkinID);
// None, and a logged error, without a target.
engine::SceneObject* GetBoneByName(engine::SkinnedRenderer* inTarget, std::string_view inName);
engine::SceneObject* GetBone(engine::SkinnedRenderer* inTarget, const engine::SceneObject* inSourceBone);
// A bone that the target lacks is left out.
void LinkBones(engine::SkinnedRenderer* inTarget, engine::SkinnedRenderer& outSource);
void LinkLODs(engine::SceneObject& outPlayerModel, engine::SceneObject& outArmor);

} // namespace ArmorLinker
