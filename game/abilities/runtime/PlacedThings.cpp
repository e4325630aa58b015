#include "game/abilities/runtime/PlacedThings.h"

#include "engine/core/SceneObject.h"
#include "game/abilities/runtime/AbilityBase.h"

#include <utility>

void PlacedThings::Add(engine::SceneObject& inThing)
{
	std::erase_if(m_Things, [](const engine::Ref<engine::SceneObject>& inEach) { return !inEach; });
	m_Things.emplace_back(inThing);
}

void PlacedThings::Destroy()
{
	for (const engine::Ref<engine::SceneObject>& thing : std::exchange(m_Things, {}))
	{
		AbilityBase::DestroyWithMultiplayer(thing.Get());
	}
}
