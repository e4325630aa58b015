#pragma once

#include "engine/core/Trackable.h"

#include <vector>

namespace engine
{
class SceneObject;
}

// The objects that an ability has deployed, possibly several at once. They are destroyed with the ability.
class DeployedObjects
{
public:
	void Add(engine::SceneObject& inThing);
	// Server only.
	void Destroy();

private:
	std::vector<engine::Ref<engine::SceneObject>> m_Things;
};
