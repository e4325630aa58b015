#include "game/presentation/sectors/Portal.h"

#include "engine/core/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/render/OcclusionPortal.h"
#include "game/presentation/sectors/Sector.h"
#include "game/presentation/sectors/SectorGraph.h"

#include <algorithm>

namespace
{
const engine::Registration<Portal_Wrapper> PORTAL_REGISTRATION("Portal_Wrapper");

bool IsInLayerMask(const engine::Collider& inCollider, int inLayerMask)
{
	return (Physics::Bit(inCollider.Holder().Layer()) & inLayerMask) != 0;
}
} // namespace

// --- Open and closed ---

void Portal::HandleCreated()
{
	m_OcclusionPortal = GetComponent<engine::OcclusionPortal>();
	UpdateOcclusionPortal();
	Holder().AddComponent<engine::BoxCollider>().SetTrigger(true);
}

void Portal::UpdateOcclusionPortal()
{
	if (m_OcclusionPortal)
	{
		m_OcclusionPortal->IsOpen = InOpened();
	}
}

void Portal::Open()
{
	++m_IsOpened;
	SectorGraph::UpdateGraph();
	UpdateOcclusionPortal();
}

void Portal::Close()
{
	--m_IsOpened;
	SectorGraph::UpdateGraph();
	UpdateOcclusionPortal();
}

void Portal::GroupOpen()
{
	if (m_IsOpenedGroup++ == m_IsOpenedGroupMin)
	{
		Open();
	}
}

void Portal::GroupClose()
{
	if (--m_IsOpenedGroup == m_IsOpenedGroupMin)
	{
		Close();
	}
	m_IsOpenedGroupMin = std::min(m_IsOpenedGroupMin, m_IsOpenedGroup);
}

// --- Viewer inside ---

void Portal::HandleTriggerEntered(engine::Collider& inCollider)
{
	if (!IsInLayerMask(inCollider, m_LayerMask))
	{
		return;
	}
	OnTriggerEnteredEvent(inCollider);
	if (!m_OpenNeighborSectorsWhenInside)
	{
		return;
	}
	++m_PortalExitTaskID;
	const SectorState before = std::exchange(m_PortalState, SectorState::Opened);
	if (before == SectorState::Closed)
	{
		SectorGraph::EnteringPortal(*this);
	}
}

void Portal::HandleTriggerLeft(engine::Collider& inCollider)
{
	if (!IsInLayerMask(inCollider, m_LayerMask))
	{
		return;
	}
	OnTriggerLeavedEvent(inCollider);
	if (m_OpenNeighborSectorsWhenInside && m_PortalState != SectorState::Closed)
	{
		m_PortalState = SectorState::Closing;
		StartTask(ClosePortalDelayed(++m_PortalExitTaskID));
	}
}

engine::Task Portal::ClosePortalDelayed(int inTaskID)
{
	co_await engine::NextFrame();
	if (m_PortalState == SectorState::Closing && inTaskID == m_PortalExitTaskID)
	{
		SectorGraph::LeavingPortal(*this);
		m_PortalState = SectorState::Closed;
	}
}

void Portal::HandleDestroyed()
{
	SectorGraph::LeavingPortal(*this);
}

void Portal::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_OpenNeighborSectorsWhenInside", &Portal::m_OpenNeighborSectorsWhenInside);
	outType.Field("m_LayerMask", &Portal::m_LayerMask);
	outType.Field("m_NeighborSectors", &Portal::m_NeighborSectors);
	outType.Field("m_DrawGizmo", &Portal::m_DrawGizmo);
}

void Portal_Wrapper::Describe(engine::TypeDescription& outType)
{
	Portal::Describe(outType);
	outType.Field("m_Color", &Portal_Wrapper::m_Color);
}
