#pragma once

#include "game/core/messages/SmartValue.h"

#include <vector>

class Portal;
class Sector;

// Which sectors of a level the viewer could see: those that he is in, and all that lie behind open portals from there.
// Whenever he crosses a border or a portal opens or closes, all others are hidden. Outlives every scene; sectors come
// and go by themselves.
class SectorGraph
{
public:
	// Whether a sector that is seen has so much in it that looking for what hides what pays.
	static inline SmartData::Observed::SmartValueStruct<bool> WantUseOcclusionCulling{false};

	static bool AddSector(Sector& inSector, bool inUseOcclusionCulling);
	static bool RemoveSector(Sector& inSector);
	static void EnteringSector(Sector& inSector);
	static void LeavingSector(Sector& inSector);
	static void EnteringPortal(Portal& inPortal);
	static void LeavingPortal(Portal& inPortal);
	static void UpdateGraph();

	// Around a change of the quality: hides all at the old levels, shows it at the new ones.
	static void OnBeforeLODChange();
	static void OnAfterLODChange();

private:
	struct Node
	{
		Sector* m_Sector = nullptr;
		std::vector<std::size_t> m_Neighbours; // places in the list of nodes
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
