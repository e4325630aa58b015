#include "game/ai/framework/BaseMemory.h"

#include "engine/physics/CharacterController.h"
#include "game/ai/framework/BasicBrain.h"
#include "game/characters/health/ObjectStatus.h"

void BaseMemory::Release()
{
	OwnerBrain = nullptr;
	RootTransform = nullptr;
	ObjectStatus = nullptr;
	CharacterController = nullptr;
}
