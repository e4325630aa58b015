#include "game/weapons/thirdperson/BendModelAccordingAim.h"

#include "engine/animation/Animator.h"
#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "game/core/scene/Extensions.h"

using engine::Quaternion;

namespace
{
const engine::Registration<BendModelAccordingAim> BEND_REGISTRATION("BendModelAccordingAim");
} // namespace

void BendModelAccordingAim::AddTarget(engine::SceneObject& inModel)
{
	engine::SceneObject* spine = Extensions::GetSceneObjectInChildren(inModel, "Spine", false, true);
	if (spine == nullptr || spine->Children().empty())
	{
		engine::Log::Error(inModel.Name() + " has no Spine bone with children");
		return;
	}
	m_Transforms.push_back(
	    {inModel, spine, spine->Children().front(), inModel.GetComponentInChildren<engine::Animator>(true)});
}

void BendModelAccordingAim::RemoveTarget(const engine::SceneObject& inModel)
{
	std::erase_if(m_Transforms, [&](const TransformHolder& inEach) {
		return !inEach.m_PlayerTransform || inEach.m_PlayerTransform.Get() == &inModel;
	});
}

void BendModelAccordingAim::HandleLateUpdate()
{
	const Quaternion half = Quaternion::FromEuler(-0.5f * m_Pitch, 0.0f, 0.0f);
	for (const TransformHolder& holder : m_Transforms)
	{
		if (!holder.m_PlayerTransform || !holder.m_3PVSpine || !holder.m_3PVSpine2)
		{
			continue;
		}
		// Only a running animation resets the bones each frame. In a ragdoll, the rotation would accumulate.
		if (holder.m_Animator && !holder.m_Animator->IsRunning())
		{
			continue;
		}
		const Quaternion model = holder.m_PlayerTransform->Rotation();
		const Quaternion turn = model * half * model.Inverse();
		for (engine::SceneObject* bone : {holder.m_3PVSpine.Get(), holder.m_3PVSpine2.Get()})
		{
			bone->SetRotation(turn * bone->Rotation());
		}
	}
}
