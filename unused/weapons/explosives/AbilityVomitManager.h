/*
 * Holds a list of spheres, each centred on the current position of a scene object, and tells
 * whether a point lies outside them.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"
#include "unused/core/scene/LazyComponentSingleton.h"

#include <vector>

// Registry of vomit puddles, and of areas where vomiting is blocked.
class AbilityVomitManager final : public Singletons::LazyComponentSingleton<AbilityVomitManager>
{
public:
	void RegisterVomit(engine::SceneObject& inTransform, float inRadius);
	void UnregisterVomit(const engine::SceneObject& inTransform);
	bool CanVomit(const engine::Vector3& inPosition) const;

private:
	struct VomitHolder
	{
		engine::Ref<engine::SceneObject> m_Transform;
		// Square of the registered radius, for comparison with squared distances.
		float m_SizeRadius2 = 0.0f;
	};

	std::vector<VomitHolder> m_VomitList;
};
