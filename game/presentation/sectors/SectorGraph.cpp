/*
 * Keeps the sectors as nodes of a graph and walks it depth first from the places the viewer is in.
 * Calls for entering and leaving edit the two lists of inside sectors and portals, then run
 * UpdateGraph, which marks the nodes it can reach and shows or hides each sector by its mark.
 * Links between nodes are positions in m_NodeList, so adding and removing a sector must keep them
 * in step with that list.
 */
#include "game/presentation/sectors/SectorGraph.h"

#include "engine/core/Log.h"
#include "game/presentation/sectors/Portal.h"
#include "game/presentation/sectors/Sector.h"

#include <algorithm>

namespace
{

template <class T>
void AddOnce(std::vector<T*>& outList, T& inEntry)
{
	if (std::find(outList.begin(), outList.end(), &inEntry) == outList.end())
	{
		outList.push_back(&inEntry);
	}
}

} // namespace

SectorGraph::Node* SectorGraph::FindNode(const Sector* inSector)
{
	const auto found = std::find_if(m_NodeList.begin(), m_NodeList.end(),
	                                [&](const Node& inNode) { return inNode.m_Sector == inSector; });
	return found != m_NodeList.end() ? &*found : nullptr;
}

bool SectorGraph::AddSector(Sector& inSector, bool inUseOcclusionCulling)
{
	if (FindNode(&inSector) != nullptr)
	{
		return false;
	}
	// The position that the new node gets when it is appended below. Until then FindNode does not
	// find it, so a sector that lists itself gets no link.
	const std::size_t index = m_NodeList.size();
	Node node;
	node.m_Sector = &inSector;
	node.m_UseOcclusionCulling = inUseOcclusionCulling;
	for (const Sector::SConnectionInfo& connection : inSector.Neighbours())
	{
		// A neighbour that has not been added yet is skipped. The later of two sectors makes the
		// link, in both directions, so a pair that list each other is linked once.
		Node* neighbour = connection.m_Sector ? FindNode(connection.m_Sector.Get()) : nullptr;
		if (neighbour != nullptr)
		{
			node.m_Neighbours.push_back(static_cast<std::size_t>(neighbour - m_NodeList.data()));
			neighbour->m_Neighbours.push_back(index);
		}
	}
	m_NodeList.push_back(std::move(node));
	UpdateGraph();
	return true;
}

bool SectorGraph::RemoveSector(Sector& inSector)
{
	const Node* node = FindNode(&inSector);
	if (node == nullptr)
	{
		return false;
	}
	const auto removed = node - m_NodeList.data();
	m_NodeList.erase(m_NodeList.begin() + removed);
	// Otherwise UpdateGraph would look for a node that is gone, and log an error.
	std::erase(m_InsideSectors, &inSector);
	for (Node& other : m_NodeList)
	{
		std::erase(other.m_Neighbours, static_cast<std::size_t>(removed));
		for (std::size_t& neighbour : other.m_Neighbours)
		{
			// The nodes behind the gap have moved down by one: after node 2 is removed, a link to
			// 5 becomes 4, and a link to 1 stays.
			neighbour -= neighbour > static_cast<std::size_t>(removed) ? 1 : 0;
		}
	}
	UpdateGraph();
	return true;
}

void SectorGraph::EnteringSector(Sector& inSector)
{
	AddOnce(m_InsideSectors, inSector);
	UpdateGraph();
}

void SectorGraph::LeavingSector(Sector& inSector)
{
	std::erase(m_InsideSectors, &inSector);
	UpdateGraph();
}

void SectorGraph::EnteringPortal(Portal& inPortal)
{
	AddOnce(m_InsidePortals, inPortal);
	UpdateGraph();
}

void SectorGraph::LeavingPortal(Portal& inPortal)
{
	std::erase(m_InsidePortals, &inPortal);
	UpdateGraph();
}

void SectorGraph::UpdateGraph()
{
	// The marks have to be cleared first, because the walk stops at a marked node.
	for (Node& node : m_NodeList)
	{
		node.m_ShowSector = false;
	}
	bool wantOcclusionCulling = false;
	for (const Sector* sector : m_InsideSectors)
	{
		ShowSectorAndItsChildren(FindNode(sector), wantOcclusionCulling);
	}
	for (const Portal* portal : m_InsidePortals)
	{
		for (const engine::Ref<Sector>& sector : portal->NeighborSectors())
		{
			// While a level is unloaded, sectors are destroyed before their portals.
			if (Node* node = FindNode(sector.Get()))
			{
				ShowSectorAndItsChildren(node, wantOcclusionCulling);
			}
		}
	}
	WantUseOcclusionCulling.SetValue(wantOcclusionCulling);
	for (std::size_t i = 0; i < m_NodeList.size(); ++i)
	{
		m_NodeList[i].m_ShowSector ? m_NodeList[i].m_Sector->Show() : m_NodeList[i].m_Sector->Hide();
	}
}

void SectorGraph::ShowSectorAndItsChildren(Node* ioNode, bool& ioWantOcclusionCulling)
{
	if (ioNode == nullptr)
	{
		engine::Log::Error("Invalid Node Index");
		return;
	}
	// Ends the walk where rooms form a loop, such as A to B and back to A.
	if (ioNode->m_ShowSector)
	{
		return;
	}
	ioNode->m_ShowSector = true;
	ioWantOcclusionCulling = ioWantOcclusionCulling || ioNode->m_UseOcclusionCulling;
	for (const std::size_t neighbour : ioNode->m_Neighbours)
	{
		const Portal* portal = GetTraversalPortal(*ioNode, neighbour);
		if (portal == nullptr || portal->InOpened())
		{
			ShowSectorAndItsChildren(&m_NodeList[neighbour], ioWantOcclusionCulling);
		}
	}
}

const Portal* SectorGraph::GetTraversalPortal(const Node& inNode, std::size_t inNeighbour)
{
	const auto& connections = inNode.m_Sector->Neighbours();
	const auto found = std::find_if(connections.begin(), connections.end(), [&](const auto& inConnection) {
		return inConnection.m_Sector.Get() == m_NodeList[inNeighbour].m_Sector;
	});
	return found != connections.end() ? found->m_Portal.Get() : nullptr;
}

void SectorGraph::OnBeforeLODChange()
{
	for (Sector* sector : m_InsideSectors)
	{
		// m_InsideSectors itself is not changed here, since OnAfterLODChange goes through it again
		// to enter the same sectors.
		sector->HandleLeavingSector();
	}
	for (const Node& node : m_NodeList)
	{
		node.m_Sector->Hide();
	}
}

void SectorGraph::OnAfterLODChange()
{
	UpdateGraph();
	for (Sector* sector : m_InsideSectors)
	{
		sector->HandleEnteringSector();
	}
}
