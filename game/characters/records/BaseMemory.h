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

// References to the body that a brain belongs to. Any of them can be nullptr.
class BaseMemory
{
public:
	explicit BaseMemory(TeamAIDefs::Side inSide) : AI_ID(inSide) {}
	virtual ~BaseMemory() = default;

	::AI_ID AI_ID;
	engine::Ref<BasicBrain> OwnerBrain;
	engine::Ref<engine::SceneObject> RootTransform; // root object of the character
	engine::Ref<::ObjectStatus> ObjectStatus;
	engine::Ref<engine::CharacterController> CharacterController;
	// Where enemies last saw this character. Zero if they haven't.
	engine::Vector3 LastSeenPosition;

	// Clears everything except the references to the body, for a respawn or a new owner.
	virtual void Initialize() { LastSeenPosition = {}; }
	// Clears the references. Called when the character is gone for good.
	virtual void Release();

	// Position of the character for distances.
	virtual engine::SceneObject* GetReferenceTransform() const { return RootTransform.Get(); }
	// What attackers aim at.
	virtual engine::SceneObject* GetShootAtTransform() const { return RootTransform.Get(); }
	virtual engine::SceneObject* GetCriticalShootAtTransform() const { return RootTransform.Get(); }
};
