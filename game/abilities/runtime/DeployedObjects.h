#pragma once

#include "engine/core/Trackable.h"

#include <vector>

namespace engine
{
class SceneObject;
}

// What an ability has left in the world. Several things may stand there at once, and all of them end with it.
class DeployedObjects
{
public:
	void Add(engine::SceneObject& inThing);
	// On the server.
	void Destroy();

private:
	std::vector<engine::Ref<engine::SceneObject>> m_Things;
};
