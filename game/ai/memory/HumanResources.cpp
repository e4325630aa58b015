#include "game/ai/memory/HumanResources.h"

#include "game/ai/cover/GroundCover.h"
#include "game/ai/nodes/abilities/AbilityWrapper.h"

HumanResourcesInternal::HumanResourcesInternal() = default;
HumanResourcesInternal::~HumanResourcesInternal() = default;

void HumanResourcesInternal::InitializeResources()
{
#define INITIALIZE(Type, Name, ...) m_##Name.SetValue(Type(__VA_ARGS__));
#define LEAVE(Type, Name)
	HUMAN_RESOURCES(INITIALIZE, LEAVE, INITIALIZE, INITIALIZE)
#undef INITIALIZE
#undef LEAVE
}

void HumanResourcesInternal::ForceUnlockAll()
{
#define UNLOCK(Type, Name, ...) m_##Name.ForceUnlock();
#define LEAVE(Type, Name, ...)
	HUMAN_RESOURCES(UNLOCK, UNLOCK, LEAVE, UNLOCK)
#undef UNLOCK
#undef LEAVE
}

#define BIND(Type, Name, ...) Name(inResources.m_##Name),
HumanResources::HumanResources(HumanResourcesInternal& inResources)
    : HUMAN_RESOURCES(BIND, BIND, BIND, BIND) m_Internal(inResources)
{
}
#undef BIND
