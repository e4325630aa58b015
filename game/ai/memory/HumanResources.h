#pragma once

#include "engine/core/SceneObject.h"
#include "game/ai/memory/BodyRecords.h"
#include "game/ai/memory/HumanResourceList.h"
#include "game/ai/memory/Resource.h"
#include "game/defs/characters/EnemyDefs.h"
#include "game/defs/characters/ReactionDefs.h"

#include <memory>

class AbilityHint;
class AbilityWrapper;
class GroundCover;

// Blackboard of a humanoid body or a sentry gun, with write access for its controller.
class HumanResourcesInternal final
{
public:
#define DECLARE_INSTANCE(Type, Name, ...) ResourceInstance<Type> m_##Name;
#define DECLARE_READ_ONLY_INSTANCE(Type, Name, ...) ResourceReadOnlyInstance<Type> m_##Name;
	HUMAN_RESOURCES(DECLARE_INSTANCE, DECLARE_INSTANCE, DECLARE_READ_ONLY_INSTANCE, DECLARE_INSTANCE)
#undef DECLARE_INSTANCE
#undef DECLARE_READ_ONLY_INSTANCE

	HumanResourcesInternal();
	~HumanResourcesInternal();

	// Resets the values for a respawn. Raises all change events.
	void InitializeResources();
	void ForceUnlockAll();
};

// The blackboard as behaviour nodes see it, with limited write access.
class HumanResources final
{
public:
#define DECLARE_LOCKABLE(Type, Name, ...) Resource<Type>& Name;
#define DECLARE_READABLE(Type, Name, ...) ResourceRead<Type>& Name;
#define DECLARE_OPEN(Type, Name, ...) ResourceInstance<Type>& Name;
	HUMAN_RESOURCES(DECLARE_LOCKABLE, DECLARE_LOCKABLE, DECLARE_READABLE, DECLARE_OPEN)
#undef DECLARE_LOCKABLE
#undef DECLARE_READABLE
#undef DECLARE_OPEN

	explicit HumanResources(HumanResourcesInternal& inResources);

private:
	[[maybe_unused]] HumanResourcesInternal& m_Internal; // follows the last comma of the generated initializers
};
