#include "engine/animation/AnimatorPose.h"

namespace engine
{

void AnimatorPose::SetMachine(std::shared_ptr<AnimationStateMachine> inMachine)
{
	DetachFromBones();
	m_Machine = std::move(inMachine);
	m_Rig.SetClips(m_Machine->Controller().Clips());
}

void AnimatorPose::Invalidate()
{
	if (!m_IsDirty)
	{
		m_IsDirty = true;
		// Listeners may read any bone immediately, so all bones need their pose source first.
		m_Rig.ForEachObject([this](SceneObject& inBone) { inBone.SetPoseSource(this); });
		m_Rig.ForEachObject([](SceneObject& inBone) { inBone.MarkPoseChanged(); });
	}
}

void AnimatorPose::ApplyPose()
{
	DetachFromBones();
	m_Rig.Begin();
	const std::vector<AnimationStateMachine::Layer>& layers = m_Machine->Layers();
	for (std::size_t i = 0; i < layers.size(); ++i)
	{
		const AnimatorLayer& plan = m_Machine->Controller().Layers()[i];
		const float progress = layers[i].Progress();
		AddState(plan, layers[i].Current, 1.0f - progress);
		AddState(plan, layers[i].Next, progress);
		m_Rig.EndLayer(layers[i].Weight, plan.IsAdditive);
	}
	m_Rig.Apply(true);
}

void AnimatorPose::AddState(const AnimatorLayer& inLayer, const AnimationStateMachine::Playing& inPlaying,
                            float inWeight)
{
	if (inPlaying.State < 0 || inWeight <= 0.0f)
	{
		return;
	}
	const AnimatorState& state = inLayer.States[inPlaying.State];
	const AnimationStateMachine::Weights& weights = m_Machine->BlendWeights(state);
	for (std::size_t i = 0; i < state.Motions.size(); ++i)
	{
		const AnimationClip& clip = *state.Motions[i].Clip;
		m_Rig.Add(clip, clip.Wrap(inPlaying.Time * clip.Length), weights[i] * inWeight);
	}
}

void AnimatorPose::DetachFromBones()
{
	if (m_IsDirty)
	{
		m_IsDirty = false;
		m_Rig.ForEachObject([this](SceneObject& inBone) {
			// Another animator may have taken over the bone.
			if (inBone.AwaitedPoseSource() == this)
			{
				inBone.SetPoseSource(nullptr);
			}
		});
	}
}

} // namespace engine
