#pragma once

#include "game/core/messages/SmartValue.h"

#include <vector>

class Portal;
class Sector;

// Portal culling: determines which sectors of a level the viewer could see, which are those around the viewer and all
// that can be reached from there through open portals. All others are hidden. Updated whenever the viewer enters or
// leaves a volume, or a portal opens or closes. Persists across scenes; sectors add and remove themselves.
class SectorGraph
{
public:
	// Whether a visible sector has so many objects that occlusion culling is worth its cost.
	static inline SmartData::Observed::SmartValueStruct<bool> WantUseOcclusionCulling{false};

	static bool AddSector(Sector& inSector, bool inUseOcclusionCulling);
	static bool RemoveSector(Sector& inSector);
	static void EnteringSector(Sector& inSector);
	static void LeavingSector(Sector& inSector);
	static void EnteringPortal(Portal& inPortal);
	static void LeavingPortal(Portal& inPortal);
	static void UpdateGraph();

	// Call them before and after a change of the quality level: they hide everything at the old level, and show it at
	// the new one.
	static void OnBeforeLODChange();
	static void OnAfterLODChange();

private:
	struct Node
	{
		Sector* m_Sector = nullptr;
		std::vector<std::size_t> m_Neighbours; // indices in m_NodeList
		bool m_ShowSector = false;
		bool m_UseOcclusionCulling = false;
	};

	static Node* FindNode(const Sector* inSector);
	static void ShowSectorAndItsChildren(Node* ioNode, bool& ioWantOcclusionCulling);
	static const Portal* GetTraversalPortal(const Node& inNode, std::size_t inNeighbour);

	static inline std::vector<Sector*> m_InsideSectors;
	static inline std::vector<Portal*> m_InsidePortals;
	static inline std::vector<Node> m_NodeList;
};
