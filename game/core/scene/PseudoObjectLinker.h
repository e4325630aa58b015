#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Quaternion.h"

// Makes an object follow another one without being its child, so that it outlives the other.
class PseudoObjectLinker : public engine::Component
{
public:
	// Keeps the current offset and rotation. nullptr stops following.
	void LinkToObject(engine::SceneObject* inParentTransform);

	void HandleLateUpdate() override;
	void HandleDisabled() override { m_LinkedTransform = nullptr; }

	// --- Not called yet ---
	engine::SceneObject* LinkedTransform() const { return m_LinkedTransform.Get(); }
	void SetLinkedTransform(engine::SceneObject* inTransform) { m_LinkedTransform = inTransform; }

private:
	engine::Ref<engine::SceneObject> m_LinkedTransform;
	engine::Vector3 m_LocalPosition;
	engine::Quaternion m_LocalRotation;
};

class PseudoObjectLinker_Wrapper final : public PseudoObjectLinker
{
};
