#pragma once

#include "engine/core/Component.h"

#include <vector>

// Sets the radius of the object's sphere collider. Nothing else: avoidance isn't implemented.
class LocalAvoidance final : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override { m_Others.clear(); }
	void HandleDisabled() override { m_Others.clear(); }

private:
	float m_Radius = 0.35f; // metres
	float m_ForceMultiplier = 2.0f;
	std::vector<engine::Ref<engine::SceneObject>> m_Others; // unused
};
