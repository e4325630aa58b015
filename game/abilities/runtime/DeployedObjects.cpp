#include "game/abilities/runtime/DeployedObjects.h"

#include "engine/core/SceneObject.h"
#include "game/abilities/runtime/AbilityBase.h"

#include <utility>

void DeployedObjects::Add(engine::SceneObject& inThing)
{
	std::erase_if(m_Things, [](const engine::Ref<engine::SceneObject>& inEach) { return !inEach; });
	m_Things.emplace_back(inThing);
}

void DeployedObjects::Destroy()
{
	for (const engine::Ref<engine::SceneObject>& thing : std::exchange(m_Things, {}))
	{
		AbilityBase::DestroyWithMultiplayer(thing.Get());
	}
}
