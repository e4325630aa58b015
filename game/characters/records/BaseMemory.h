#pragma once

#include "engine/core/Trackable.h"
#include "engine/maths/Vector.h"
#include "game/characters/records/AI_ID.h"

namespace engine
{
class CharacterController;
class SceneObject;
} // namespace engine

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
	engine::Ref<engine::CharacterController> CharacterController;
	// Where its enemies last saw this character; zero: nowhere.
	engine::Vector3 LastSeenPosition;

	// Forgets everything but the body: a new life, or a new owner.
	virtual void Initialize() { LastSeenPosition = {}; }
	// The character is gone for good.
	virtual void Release();

	// Where the character counts as being, for distances.
	virtual engine::SceneObject* GetReferenceTransform() const { return RootTransform.Get(); }
	// Where others aim at.
	virtual engine::SceneObject* GetShootAtTransform() const { return RootTransform.Get(); }
	virtual engine::SceneObject* GetCriticalShootAtTransform() const { return RootTransform.Get(); }
};
