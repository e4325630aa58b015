#pragma once

#include "engine/core/SceneObject.h"

// Keeps an object out of every camera's sight for as long as this lives: what is put together is only seen when it is
// complete, and yet it is switched on, as loading pictures and animators need it.
class ScopedHide
{
public:
	explicit ScopedHide(engine::Ref<engine::SceneObject> outObject) : m_Object(std::move(outObject)) { Move(HEIGHT); }
	~ScopedHide() { Move(-HEIGHT); }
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
