#pragma once

#include "engine/core/Event.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/presentation/quality/LODDefs.h"

#include <vector>

// The one place that changes the levels of quality. They outlive every scene.
class LODManager : public Singletons::ComponentSingleton<LODManager>
{
public:
	// What an effect on a finished picture needs to know of each pixel.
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
	static LODDefs::LOD CurrentShaderLOD() { return m_CurrentShaderLOD; }
	static LODDefs::LOD CurrentEffectLOD() { return m_CurrentEffectLOD; }
	static bool UseHDR() { return m_UseHDR; }
	static bool UseSSAO() { return m_UseSSAO; }
	static bool UseDOF() { return m_UseDOF; }

	// A change of the models or effects switches what the sectors show, and lets go of what nobody uses any more.
	void SetCurrentModelLOD(LODDefs::LOD inValue);
	void SetCurrentShaderLOD(LODDefs::LOD inValue);
	void SetCurrentEffectLOD(LODDefs::LOD inValue);
	// These tell their listeners also when nothing changes.
	void SetUseHDR(bool inValue);
	void SetUseSSAO(bool inValue);
	void SetUseDOF(bool inValue);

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
