#include "game/presentation/quality/LODManager.h"

#include "engine/core/ComponentType.h"

namespace
{
const engine::Registration<LODManager> LOD_MANAGER_REGISTRATION("LODManager");
} // namespace

void LODManager::SetCurrentModelLOD(LODDefs::LOD inValue)
{
	if (inValue != s_CurrentModelLOD)
	{
		s_CurrentModelLOD = inValue;
		OnModelLODChanged(inValue);
	}
}

void LODManager::SetCurrentEffectLOD(LODDefs::LOD inValue)
{
	if (inValue != s_CurrentEffectLOD)
	{
		s_CurrentEffectLOD = inValue;
		OnEffectLODChanged(inValue);
	}
}
