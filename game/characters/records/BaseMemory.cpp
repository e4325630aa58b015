#include "game/characters/records/BaseMemory.h"

#include "engine/physics/CharacterController.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/characters/records/BasicBrain.h"

void BaseMemory::Release()
{
	OwnerBrain = nullptr;
	RootTransform = nullptr;
	ObjectStatus = nullptr;
	CharacterController = nullptr;
}
