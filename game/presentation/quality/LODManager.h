#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/presentation/quality/LODDefs.h"

#include <vector>

// The only class that changes the quality levels (LOD). The levels persist across scenes.
class LODManager : public Singletons::ComponentSingleton<LODManager>
{
public:
	// What a post-processing effect needs to know about each pixel. No effect registers at present.
	enum class DepthTextureMode
	{
		None = 0,
		Depth = 1,
		DepthNormals = 2
	};

	engine::Event<LODDefs::LOD> OnModelLODChanged;
	engine::Event<LODDefs::LOD> OnShaderLODChanged;
	engine::Event<LODDefs::LOD> OnEffectLODChanged;
	engine::Event<bool> OnUseHDRChanged;
	engine::Event<bool> OnUseSSAOChanged;
	engine::Event<bool> OnUseDOFChanged;

	static LODDefs::LOD CurrentModelLOD() { return m_CurrentModelLOD; }
	static LODDefs::LOD CurrentEffectLOD() { return m_CurrentEffectLOD; }
	static bool UseSSAO() { return m_UseSSAO; }

	// A change of the model or effect level hides all sectors at the old level, shows the visible ones at the new
	// level, and unloads unused resources.
	void SetCurrentModelLOD(LODDefs::LOD inValue);
	void SetCurrentShaderLOD(LODDefs::LOD inValue);
	void SetCurrentEffectLOD(LODDefs::LOD inValue);
	// HDR and depth of field aren't implemented: nothing reads these switches or listens to their events. The setters
	// raise the events even if nothing changes.
	void SetUseHDR(bool inValue);
	void SetUseSSAO(bool inValue);
	void SetUseDOF(bool inValue);

	// --- Not called yet ---
	static LODDefs::LOD CurrentShaderLOD() { return m_CurrentShaderLOD; }
	static bool UseHDR() { return m_UseHDR; }
	static bool UseDOF() { return m_UseDOF; }
	void RegisterForRenderMode(DepthTextureMode inDepthTextureMode, engine::Component& inEffect);
	void UnregisterForRenderMode(engine::Component& inEffect);

protected:
	using Requests = std::vector<engine::Ref<engine::Component>>;

	virtual void UpdateCameras(bool inWantDepth, bool inWantDepthNormals) = 0;

private:
	static void SwitchLOD(LODDefs::LOD inModelLOD, LODDefs::LOD inEffectLOD);
	static void AddDepthRequest(Requests& outRequests, engine::Component& inEffect);
	void UpdateCameras() { UpdateCameras(!m_DepthRequests.empty(), !m_DepthNormalRequests.empty()); }

	Requests m_DepthRequests;
	Requests m_DepthNormalRequests;

	static inline LODDefs::LOD m_CurrentModelLOD = LODDefs::LOD::High;
	static inline LODDefs::LOD m_CurrentShaderLOD = LODDefs::LOD::High;
	static inline LODDefs::LOD m_CurrentEffectLOD = LODDefs::LOD::High;
	static inline bool m_UseHDR = false;
	static inline bool m_UseSSAO = false;
	static inline bool m_UseDOF = false;
};
