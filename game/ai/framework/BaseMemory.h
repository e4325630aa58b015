#pragma once

#include "engine/core/Trackable.h"
#include "game/ai/framework/AI_ID.h"

namespace engine
{
class SceneObject;
}

class BasicBrain;
class ObjectStatus;

// What a brain knows of the body that it belongs to. All of it may be gone.
class BaseMemory
{
public:
	explicit BaseMemory(TeamAIDefs::Side inSide) : AI_ID(inSide) {}
	virtual ~BaseMemory() = default;

	::AI_ID AI_ID;
	engine::Ref<BasicBrain> OwnerBrain;
	engine::Ref<engine::SceneObject> RootTransform; // the body's topmost object: where the character is
	engine::Ref<::ObjectStatus> ObjectStatus;

	// Where the character counts as being, for distances.
	virtual engine::SceneObject* GetReferenceTransform() const { return RootTransform.Get(); }
	// Where others aim at.
	virtual engine::SceneObject* GetShootAtTransform() const { return RootTransform.Get(); }
	virtual engine::SceneObject* GetCriticalShootAtTransform() const { return RootTransform.Get(); }
};
