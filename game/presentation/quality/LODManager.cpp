/*
 * Holds the current quality levels and post-processing switches, and announces their changes.
 * Model and effect levels go through SwitchLOD, which lets the sectors react before and after; the
 * shader level is only announced. Effects that need depth textures register in one list per mode,
 * and the cameras are updated after each change.
 */
#include "game/presentation/quality/LODManager.h"

#include "engine/core/Log.h"
#include "engine/core/Resources.h"
#include "game/presentation/sectors/SectorGraph.h"

#include <algorithm>
#include <stdexcept>

// --- Levels ---

void LODManager::SwitchLOD(LODDefs::LOD inModelLOD, LODDefs::LOD inEffectLOD)
{
	// Has to run while the old levels are still set. Unloading comes last, when the sectors have
	// already reacted to the new ones.
	SectorGraph::OnBeforeLODChange();
	m_CurrentModelLOD = inModelLOD;
	m_CurrentEffectLOD = inEffectLOD;
	SectorGraph::OnAfterLODChange();
	engine::Resources::UnloadUnused();
}

void LODManager::SetCurrentModelLOD(LODDefs::LOD inValue)
{
	// Setting the same level again skips the costly switch and the notification.
	if (inValue != m_CurrentModelLOD)
	{
		SwitchLOD(inValue, m_CurrentEffectLOD);
		OnModelLODChanged(inValue);
	}
}

void LODManager::SetCurrentEffectLOD(LODDefs::LOD inValue)
{
	if (inValue != m_CurrentEffectLOD)
	{
		SwitchLOD(m_CurrentModelLOD, inValue);
		OnEffectLODChanged(inValue);
	}
}

void LODManager::SetCurrentShaderLOD(LODDefs::LOD inValue)
{
	if (inValue != m_CurrentShaderLOD)
	{
		m_CurrentShaderLOD = inValue;
		OnShaderLODChanged(inValue);
	}
}

// --- Post-processing ---

void LODManager::SetUseHDR(bool inValue)
{
	m_UseHDR = inValue;
	// Notifies even if the value is the same, unlike the level setters.
	OnUseHDRChanged(inValue);
}

void LODManager::SetUseSSAO(bool inValue)
{
	m_UseSSAO = inValue;
	OnUseSSAOChanged(inValue);
}

void LODManager::SetUseDOF(bool inValue)
{
	m_UseDOF = inValue;
	OnUseDOFChanged(inValue);
}

void LODManager::RegisterForRenderMode(DepthTextureMode inDepthTextureMode, engine::Component& inEffect)
{
	switch (inDepthTextureMode)
	{
	case DepthTextureMode::Depth:
		AddDepthRequest(m_DepthRequests, inEffect);
		break;
	case DepthTextureMode::DepthNormals:
		AddDepthRequest(m_DepthNormalRequests, inEffect);
		break;
	default:
		throw std::out_of_range("inDepthTextureMode");
	}
	UpdateCameras();
}

void LODManager::UnregisterForRenderMode(engine::Component& inEffect)
{
	// The caller doesn't name a mode, so both lists are searched.
	for (Requests* requests : {&m_DepthRequests, &m_DepthNormalRequests})
	{
		std::erase_if(*requests, [&](const auto& inRequest) { return inRequest.Get() == &inEffect; });
	}
	UpdateCameras();
}

void LODManager::AddDepthRequest(Requests& outRequests, engine::Component& inEffect)
{
	// Registrations aren't counted: a repeated one is logged and dropped, so unregistering once is
	// enough.
	if (std::any_of(outRequests.begin(), outRequests.end(),
	                [&](const auto& inRequest) { return inRequest.Get() == &inEffect; }))
	{
		engine::Log::Error("PostProcessEffect is already registered: " + inEffect.LogName());
		return;
	}
	outRequests.emplace_back(&inEffect);
}
