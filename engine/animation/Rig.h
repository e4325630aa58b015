#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/core/Trackable.h"

#include <unordered_map>

namespace engine
{

class SceneObject;

// The objects below an animated one that clips move, with their places at rest. A pose is put together layer by layer:
// `Begin`, then for each layer any number of `Add` and one `EndLayer`, then `Apply`.
class Rig
{
public:
	// With the bones of a body a rig has those too that no clip moves: scripts bend them on top of every new pose.
	Rig(SceneObject& inRoot, bool inHasBody) : m_Root(inRoot), m_HasBody(inHasBody) {}

	// The clips to come, in place of all others. Their objects are found by name at any depth, but not below another
	// animator, or by a path. Where an object stands when it is first met is its place at rest.
	void SetClips(const std::vector<const AnimationClip*>& inClips);

	void Begin();
	void Add(const AnimationClip& inClip, float inTime, float inWeight);
	// An additive layer turns and moves what the lower ones have made.
	void EndLayer(float inWeight, bool inIsAdditive);
	// Objects that no layer touched go back to rest, or stay where they are.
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

		// The pose so far, and what the present layer adds up.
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
	// For each clip the bones of its tracks; -1 where there is no such object.
	std::unordered_map<const AnimationClip*, std::vector<int>> m_TrackBones;
};

} // namespace engine
