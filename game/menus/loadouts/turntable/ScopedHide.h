#pragma once

#include "engine/core/SceneObject.h"

// RAII: moves an object out of view while it is being assembled. It stays active, because texture loading and animators
// need that. Returns it in its final pose, without the transition to it.
class ScopedHide
{
public:
	explicit ScopedHide(engine::Ref<engine::SceneObject> outObject);
	~ScopedHide();
	ScopedHide(const ScopedHide&) = delete;
	ScopedHide& operator=(const ScopedHide&) = delete;

private:
	engine::Ref<engine::SceneObject> m_Object;
	engine::Vector3 m_Offset; // relative to the parent, whose scale changes with the size of the window
};
