/*
 * Blends clips into poses for scene objects. SetClips maps each clip's tracks to bones; Add then
 * mixes clips into a weighted mean per bone, EndLayer folds that mean into the pose of the layers
 * below, and Apply writes the result to the objects. Poses are offsets from the rest pose until
 * Apply combines the two.
 */
#include "engine/animation/Rig.h"

#include "engine/animation/Animator.h"
#include "engine/core/EnumNames.h"
#include "engine/core/SceneObject.h"

namespace engine
{

void Rig::SetClips(const std::vector<const AnimationClip*>& inClips)
{
	std::unordered_map<std::string_view, SceneObject*> named;
	CollectNames(m_Root, named);
	// Bones themselves are kept, so an object that was found before keeps its first rest pose, not
	// one that an animation has since changed.
	m_TrackBones.clear();
	for (const AnimationClip* clip : inClips)
	{
		std::vector<int>& bones = m_TrackBones[clip];
		for (const BoneTrack& track : clip->Bones)
		{
			// Root motion is no part of the pose; the animator applies it.
			if (track.Name == BoneTrack::ROOT)
			{
				// The -1 keeps this list parallel to the clip's tracks; Add uses one index for
				// both.
				bones.push_back(-1);
				continue;
			}
			const auto found = named.find(track.Name);
			SceneObject* object = found != named.end() ? found->second : m_Root.Find(track.Name);
			bones.push_back(object != nullptr ? FindOrAddBone(*object) : -1);
		}
	}
	for (const auto& [name, object] : named)
	{
		if (m_HasBody && EnumFromName<BodyBone>(name))
		{
			FindOrAddBone(*object);
		}
	}
}

void Rig::CollectNames(SceneObject& inObject, std::unordered_map<std::string_view, SceneObject*>& outNamed) const
{
	for (SceneObject* child : inObject.Children())
	{
		if (child->GetComponent<Animator>() == nullptr)
		{
			// Of several objects with the same name, the first one met is kept, a parent before
			// its children.
			outNamed.emplace(child->Name(), child);
			CollectNames(*child, outNamed);
		}
	}
}

int Rig::FindOrAddBone(SceneObject& inObject)
{
	for (std::size_t i = 0; i < m_Bones.size(); ++i)
	{
		if (m_Bones[i].Object == &inObject)
		{
			return static_cast<int>(i);
		}
	}
	Bone& bone = m_Bones.emplace_back();
	bone.Object = inObject;
	bone.Rest = {inObject.LocalPosition(), inObject.LocalRotation(), inObject.LocalScale()};
	return static_cast<int>(m_Bones.size()) - 1;
}

void Rig::Begin()
{
	for (Bone& bone : m_Bones)
	{
		bone.Pose = {};
		bone.Weight = 0.0f;
		bone.IsTouched = false;
	}
}

void Rig::Add(const AnimationClip& inClip, float inTime, float inWeight)
{
	if (inWeight <= 0.0f)
	{
		return;
	}
	// The clip must have been passed to the last SetClips; at() throws for others.
	const std::vector<int>& bones = m_TrackBones.at(&inClip);
	for (std::size_t i = 0; i < bones.size(); ++i)
	{
		if (bones[i] < 0)
		{
			continue;
		}
		Bone& bone = m_Bones[bones[i]];
		const BonePose pose = inClip.Bones[i].At(inTime);
		if (bone.Weight <= 0.0f)
		{
			bone.Sum = pose;
			bone.Weight = inWeight;
			continue;
		}
		// A running mean: values 0, 4 and 10 with weights 0.25, 0.25 and 0.5 get shares 0.5 and
		// 0.5 after the first, giving 2, then 6.
		bone.Weight += inWeight;
		const float share = inWeight / bone.Weight;
		bone.Sum = {Lerp(bone.Sum.Position, pose.Position, share), Lerp(bone.Sum.Rotation, pose.Rotation, share),
		            Lerp(bone.Sum.Scale, pose.Scale, share)};
	}
}

void Rig::EndLayer(float inWeight, bool inIsAdditive)
{
	for (Bone& bone : m_Bones)
	{
		if (bone.Weight <= 0.0f)
		{
			continue;
		}
		BonePose target = bone.Sum;
		if (inIsAdditive)
		{
			target = {bone.Pose.Position + bone.Sum.Position, bone.Pose.Rotation * bone.Sum.Rotation,
			          Scale(bone.Pose.Scale, bone.Sum.Scale)};
		}
		// If the clips that move this bone add up to 0.3, a full layer moves it just 30% of the
		// way.
		const float weight = bone.Weight * inWeight;
		bone.Pose = {Lerp(bone.Pose.Position, target.Position, weight),
		             Lerp(bone.Pose.Rotation, target.Rotation, weight), Lerp(bone.Pose.Scale, target.Scale, weight)};
		bone.Weight = 0.0f;
		bone.IsTouched = true;
	}
}

void Rig::Apply(bool inRestsOthers)
{
	for (const Bone& bone : m_Bones)
	{
		SceneObject* object = bone.Object.Get();
		if (object != nullptr && (bone.IsTouched || inRestsOthers))
		{
			object->SetLocalPosition(bone.Rest.Position + bone.Pose.Position);
			object->SetLocalRotation(bone.Rest.Rotation * bone.Pose.Rotation);
			object->SetLocalScale(Scale(bone.Rest.Scale, bone.Pose.Scale));
		}
	}
}

} // namespace engine
