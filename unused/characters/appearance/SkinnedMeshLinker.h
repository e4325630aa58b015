#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"

#include <vector>

namespace engine
{
class SkinnedRenderer;
template <class Record>
class RecordDescription;
} // namespace engine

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

// Marks a bone that must be kept when a model's skeleton is simplified.
class KeepBoneMarker final : public engine::Component
{
};
