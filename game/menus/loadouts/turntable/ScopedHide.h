#pragma once

#include "engine/core/SceneObject.h"

// RAII: moves an object out of view while it is being assembled. It stays active, because texture loading and animators
// need that. Returns it in its final pose, without the transition to it.
class ScopedHide
{
public:
	explicit ScopedHide(engine::Ref<engine::SceneObject> outObject) : m_Object(std::move(outObject)) { Move(HEIGHT); }
	~ScopedHide();
	ScopedHide(const ScopedHide&) = delete;
	ScopedHide& operator=(const ScopedHide&) = delete;

private:
	static constexpr float HEIGHT = 500.0f;

	void Move(float inHeight)
	{
		if (m_Object)
		{
			m_Object->SetPosition(m_Object->Position() + engine::Vector3(0.0f, inHeight, 0.0f));
		}
	}

	engine::Ref<engine::SceneObject> m_Object;
};
