#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/presentation/quality/LODDefs.h"

// The one place that changes the levels of quality. They outlive every scene.
class LODManager : public Singletons::ComponentSingleton<LODManager>
{
public:
	engine::Event<LODDefs::LOD> OnModelLODChanged;
	engine::Event<LODDefs::LOD> OnEffectLODChanged;

	static LODDefs::LOD CurrentModelLOD() { return s_CurrentModelLOD; }
	static LODDefs::LOD CurrentEffectLOD() { return s_CurrentEffectLOD; }

	// STAND-IN: what the sectors and the renderer do at a change, and the player's settings, are still missing.
	void SetCurrentModelLOD(LODDefs::LOD inValue);
	void SetCurrentEffectLOD(LODDefs::LOD inValue);

private:
	static inline LODDefs::LOD s_CurrentModelLOD = LODDefs::LOD::High;
	static inline LODDefs::LOD s_CurrentEffectLOD = LODDefs::LOD::High;
};
