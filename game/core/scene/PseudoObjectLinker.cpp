/*
 * Stores the object's pose relative to its target when linked, and applies it to the target's
 * current pose in each late update.
 */
#include "game/core/scene/PseudoObjectLinker.h"

#include "engine/core/ComponentType.h"

namespace
{
const engine::Registration<PseudoObjectLinker> PSEUDO_OBJECT_LINKER_REGISTRATION("PseudoObjectLinker");
const engine::Registration<PseudoObjectLinker_Wrapper>
    PSEUDO_OBJECT_LINKER_WRAPPER_REGISTRATION("PseudoObjectLinker_Wrapper");
} // namespace

void PseudoObjectLinker::LinkToObject(engine::SceneObject* inParentTransform)
{
	m_LinkedTransform = inParentTransform;
	if (inParentTransform != nullptr)
	{
		m_LocalPosition = inParentTransform->InverseTransformPoint(Holder().Position());
		// Multiplying the target's rotation by this gives back the holder's own, so linking causes
		// no jump.
		m_LocalRotation = inParentTransform->Rotation().Inverse() * Holder().Rotation();
	}
}

void PseudoObjectLinker::HandleLateUpdate()
{
	// Without a target the object stays where it was last placed.
	if (m_LinkedTransform)
	{
		Holder().SetPose(m_LinkedTransform->TransformPoint(m_LocalPosition),
		                 m_LinkedTransform->Rotation() * m_LocalRotation);
	}
}
