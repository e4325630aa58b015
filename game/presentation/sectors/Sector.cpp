#include "game/presentation/sectors/Sector.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "game/presentation/quality/LODManager.h"
#include "game/presentation/sectors/SectorGraph.h"

namespace
{

const engine::Registration<Sector_Wrapper> SECTOR_REGISTRATION("Sector_Wrapper");

bool IsInMask(const engine::Collider& inCollider, int inLayerMask)
{
	return (Physics::Bit(inCollider.Holder().Layer()) & inLayerMask) != 0;
}

template <class Shared>
void Count(const std::vector<std::shared_ptr<Shared>>& inShared, bool inIsOn)
{
	for (const std::shared_ptr<Shared>& shared : inShared)
	{
		if (shared->GetObject() != nullptr)
		{
			inIsOn ? shared->AddRefCount() : shared->RemRefCount();
		}
	}
}

template <class Shared, class Object>
void SwitchObjects(const Sector::ObjectHolder<Shared, Object>& inHolder, bool inIsOn)
{
	for (const engine::Ref<Object>& object : inHolder.m_Objects)
	{
		if (object)
		{
			Shared::SwitchAlone(*object, inIsOn);
		}
	}
	Count(inHolder.m_LinkedObjects, inIsOn);
}

template <class Shared, class Object>
void StartObjects(Sector::ObjectHolder<Shared, Object>& outHolder)
{
	for (const engine::Ref<Object>& object : outHolder.m_Objects)
	{
		if (object)
		{
			Shared::SwitchAlone(*object, false);
		}
	}
	for (const engine::Ref<Object>& object : outHolder.m_SharedObjects)
	{
		if (object)
		{
			outHolder.m_LinkedObjects.push_back(SharedObjectManager<Shared, Object>::GetObjectFor(*object));
			Shared::SwitchAlone(*object, false);
		}
	}
}

template <class Shared, class Object>
void RemoveObjects(Sector::ObjectHolder<Shared, Object>& outHolder)
{
	for (const std::shared_ptr<Shared>& shared : outHolder.m_LinkedObjects)
	{
		SharedObjectManager<Shared, Object>::RemoveObject(shared);
	}
	outHolder.m_LinkedObjects.clear();
}

// Disables the renderer, and adds its shared switch to outLinked unless that is nullptr.
void StartRenderer(const engine::Ref<engine::Renderer>& inRenderer,
                   std::vector<std::shared_ptr<SharedRenderer>>* outLinked)
{
	if (!inRenderer)
	{
		engine::Log::Error("<size=13><color=red><b>Fatal error while starting MeshRenderers - ReGenerate Gatecast "
		                   "Sectors!</b></color></size>");
		return;
	}
	inRenderer->SetEnabled(false);
	if (outLinked != nullptr)
	{
		outLinked->push_back(SharedRendererManager::GetSharedRendererFor(*inRenderer));
	}
}

} // namespace

template <class Visit>
void Sector::VisitObjectHolders(Visit inVisit)
{
	inVisit(m_Lights);
	inVisit(m_AudioSources);
	inVisit(m_Animations);
	inVisit(m_Scripts);
	inVisit(m_OtherComponents);
}

// --- Creation and destruction ---

void Sector::HandleCreated()
{
	if (auto* volume = GetComponent<engine::Renderer>())
	{
		volume->SetEnabled(false);
	}
	for (const engine::Ref<PortalBase>& portal : m_ClosePortalWhenLeaving)
	{
		portal->GroupClose();
	}
}

void Sector::HandleStarted()
{
	StartMeshRenderers();
	VisitObjectHolders([](auto& outHolders) {
		for (auto& holder : outHolders)
		{
			StartObjects(holder);
		}
	});
	m_IsShown = false;
	SectorGraph::AddSector(*this, m_UseOcclusionCulling);
}

void Sector::StartMeshRenderers()
{
	for (MeshRendererHolder& holder : m_MeshRenderers)
	{
		for (const engine::Ref<engine::Renderer>& renderer : holder.m_MeshRenderers)
		{
			StartRenderer(renderer, nullptr);
		}
		for (const engine::Ref<engine::Renderer>& renderer : holder.m_SharedMeshRenderers)
		{
			StartRenderer(renderer, &holder.m_LinkedSharedMeshRenderers);
		}
		for (const engine::Ref<engine::Renderer>& renderer : holder.m_ExclusiveMeshRenderers)
		{
			StartRenderer(renderer, &holder.m_LinkedExclusiveMeshRenderers);
		}
	}
}

void Sector::HandleDestroyed()
{
	Hide(); // releases the objects shared with other sectors
	SectorGraph::RemoveSector(*this);
	for (MeshRendererHolder& holder : m_MeshRenderers)
	{
		for (auto* linked : {&holder.m_LinkedSharedMeshRenderers, &holder.m_LinkedExclusiveMeshRenderers})
		{
			for (const std::shared_ptr<SharedRenderer>& shared : *linked)
			{
				SharedRendererManager::RemoveSharedRenderer(shared);
			}
		}
	}
	VisitObjectHolders([](auto& outHolders) {
		for (auto& holder : outHolders)
		{
			RemoveObjects(holder);
		}
	});
}

bool Sector::AddConnection(Sector& inOther, Portal* inPortal)
{
	for (const SConnectionInfo& connection : m_Neighbours)
	{
		if (connection.m_Sector.Get() != &inOther)
		{
			continue;
		}
		if (connection.m_Portal.Get() != inPortal)
		{
			engine::Log::Error("More than one portal[" +
			                   (inPortal != nullptr ? inPortal->Holder().Name() : std::string()) +
			                   "] is connecting same sectors! [" + inOther.Holder().Name() + "]");
		}
		return false;
	}
	m_Neighbours.push_back({inPortal, &inOther});
	return true;
}

// --- Viewer inside ---

void Sector::HandleTriggerEntered(engine::Collider& inCollider)
{
	if (!IsInMask(inCollider, m_LayerMask))
	{
		return;
	}
	++m_SectorExitTaskID;
	// A sector that was still closing hasn't left the graph.
	const SectorState before = std::exchange(m_SectorState, SectorState::Opened);
	if (before == SectorState::Closed)
	{
		HandleEnteringSector();
		HandleCollisionEntering(inCollider);
		SectorGraph::EnteringSector(*this);
	}
}

void Sector::HandleTriggerLeft(engine::Collider& inCollider)
{
	if (IsInMask(inCollider, m_LayerMask) && m_SectorState != SectorState::Closed)
	{
		m_SectorState = SectorState::Closing;
		StartTask(CloseSectorDelayed(++m_SectorExitTaskID));
		HandleCollisionLeaving(inCollider);
	}
}

engine::Task Sector::CloseSectorDelayed(int inTaskID)
{
	co_await engine::NextFrame();
	if (m_SectorState == SectorState::Closing && inTaskID == m_SectorExitTaskID)
	{
		HandleLeavingSector();
		SectorGraph::LeavingSector(*this);
		m_SectorState = SectorState::Closed;
	}
}

void Sector::HandleEnteringSector()
{
	for (const engine::Ref<PortalBase>& portal : m_OpenPortalWhenEntering)
	{
		portal->Open();
	}
	for (const engine::Ref<PortalBase>& portal : m_ClosePortalWhenEntering)
	{
		portal->Close();
	}
	for (const engine::Ref<PortalBase>& portal : m_ClosePortalWhenLeaving)
	{
		portal->GroupOpen();
	}
	SwitchExclusiveRenderers(true);
}

void Sector::HandleLeavingSector()
{
	for (const engine::Ref<PortalBase>& portal : m_OpenPortalWhenEntering)
	{
		portal->Close();
	}
	for (const engine::Ref<PortalBase>& portal : m_ClosePortalWhenEntering)
	{
		portal->Open();
	}
	for (const engine::Ref<PortalBase>& portal : m_ClosePortalWhenLeaving)
	{
		portal->GroupClose();
	}
	SwitchExclusiveRenderers(false);
}

// --- Contents ---

void Sector::Show()
{
	if (!m_IsShown)
	{
		Switch(true, LODManager::CurrentModelLOD(), LODManager::CurrentEffectLOD());
		m_IsShown = true;
	}
}

void Sector::Hide()
{
	if (m_IsShown)
	{
		Switch(false, LODManager::CurrentModelLOD(), LODManager::CurrentEffectLOD());
		m_IsShown = false;
	}
}

void Sector::Switch(bool inIsOn, LOD inGraphicLOD, LOD inEffectLOD)
{
	SwitchMeshRenderers(inIsOn, LOD::Always);
	SwitchMeshRenderers(inIsOn, inGraphicLOD);
	VisitObjectHolders([&](auto& outHolders) {
		SwitchObjects(outHolders[static_cast<std::size_t>(LOD::Always)], inIsOn);
		SwitchObjects(outHolders[static_cast<std::size_t>(inEffectLOD)], inIsOn);
	});
}

void Sector::SwitchMeshRenderers(bool inIsOn, LOD inLOD)
{
	const MeshRendererHolder& holder = m_MeshRenderers[static_cast<std::size_t>(inLOD)];
	for (const engine::Ref<engine::Renderer>& renderer : holder.m_MeshRenderers)
	{
		if (renderer)
		{
			renderer->SetEnabled(inIsOn);
		}
	}
	Count(holder.m_LinkedSharedMeshRenderers, inIsOn);
}

void Sector::SwitchExclusiveRenderers(bool inIsOn)
{
	for (const LOD level : {LOD::Always, LODManager::CurrentModelLOD()})
	{
		Count(m_MeshRenderers[static_cast<std::size_t>(level)].m_LinkedExclusiveMeshRenderers, inIsOn);
	}
}

// --- Data files ---

void Sector::SConnectionInfo::Describe(engine::RecordDescription<SConnectionInfo>& outRecord)
{
	outRecord.Field("m_Portal", &SConnectionInfo::m_Portal);
	outRecord.Field("m_Sector", &SConnectionInfo::m_Sector);
}

void Sector::MeshRendererHolder::Describe(engine::RecordDescription<MeshRendererHolder>& outRecord)
{
	outRecord.Field("m_MeshRenderers", &MeshRendererHolder::m_MeshRenderers);
	outRecord.Field("m_SharedMeshRenderers", &MeshRendererHolder::m_SharedMeshRenderers);
	outRecord.Field("m_ExclusiveMeshRenderers", &MeshRendererHolder::m_ExclusiveMeshRenderers);
}

void Sector::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LayerMask", &Sector::m_LayerMask);
	outType.Field("m_OpenPortalWhenEntering", &Sector::m_OpenPortalWhenEntering);
	outType.Field("m_ClosePortalWhenEntering", &Sector::m_ClosePortalWhenEntering);
	outType.Field("m_ClosePortalWhenLeaving", &Sector::m_ClosePortalWhenLeaving);
	outType.Field("m_UseOcclusionCulling", &Sector::m_UseOcclusionCulling);
	outType.Field("m_Neighbours", &Sector::m_Neighbours);
	outType.Field("m_MeshRenderers", &Sector::m_MeshRenderers);
	outType.Field("m_Lights", &Sector::m_Lights);
	outType.Field("m_AudioSources", &Sector::m_AudioSources);
	outType.Field("m_Animations", &Sector::m_Animations);
	outType.Field("m_Scripts", &Sector::m_Scripts);
	outType.Field("m_OtherComponents", &Sector::m_OtherComponents);
	outType.Field("m_DrawGizmo", &Sector::m_DrawGizmo);
}

void Sector_Wrapper::Describe(engine::TypeDescription& outType)
{
	Sector::Describe(outType);
	outType.Field("m_Color", &Sector_Wrapper::m_Color);
}
