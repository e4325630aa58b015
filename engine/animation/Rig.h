#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/core/Trackable.h"

#include <unordered_map>

namespace engine
{

class SceneObject;

// Skeleton: the objects that clips move, with their rest pose (bind pose). Compute a pose layer by layer: `Begin`, then
// for each layer any number of `Add` and one `EndLayer`, then `Apply`.
class Rig
{
public:
	// `inHasBody` includes all body bones, even if no clip moves them: scripts bend them after each new pose.
	Rig(SceneObject& inRoot, bool inHasBody) : m_Root(inRoot), m_HasBody(inHasBody) {}

	// Replaces all clips. Their objects are found by name at any depth, but not below another animator, or by a path.
	// An object's pose when it is first found is its rest pose.
	void SetClips(const std::vector<const AnimationClip*>& inClips);

	void Begin();
	void Add(const AnimationClip& inClip, float inTime, float inWeight);
	// An additive layer is applied on top of the lower ones; other layers replace them.
	void EndLayer(float inWeight, bool inIsAdditive);
	// `inRestsOthers` returns objects that no layer moved to their rest pose; otherwise they stay as they are.
	void Apply(bool inRestsOthers);

	template <class Visit>
	void ForEachObject(Visit inVisit) const
	{
		for (const Bone& bone : m_Bones)
		{
			if (SceneObject* object = bone.Object.Get())
			{
				inVisit(*object);
			}
		}
	}

private:
	struct Bone
	{
		Ref<SceneObject> Object;
		BonePose Rest;

		// The pose of the finished layers, and the weighted mean of the current layer.
		BonePose Pose;
		BonePose Sum;
		float Weight = 0.0f;
		bool IsTouched = false;
	};

	void CollectNames(SceneObject& inObject, std::unordered_map<std::string_view, SceneObject*>& outNamed) const;
	int FindOrAddBone(SceneObject& inObject);

	SceneObject& m_Root;
	bool m_HasBody;
	std::vector<Bone> m_Bones;
	// Bone indices of each clip's tracks; -1 for root motion and missing objects.
	std::unordered_map<const AnimationClip*, std::vector<int>> m_TrackBones;
};

} // namespace engine
