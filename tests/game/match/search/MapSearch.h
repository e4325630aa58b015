#pragma once

#include "engine/maths/Shapes.h"
#include "tests/game/match/search/MapFaults.h"
#include "tests/game/match/search/MapThrows.h"
#include "tests/game/match/search/ReachedPlaces.h"
#include "tests/game/match/search/SimulatedPlayer.h"

#include <unordered_set>

// Searches a map for faults, from everywhere that a player can get to.
class MapSearch
{
public:
	// What all drills stand at: a finished drill opens its vault or safe, and vanishes with the colliders around it.
	enum class Vaults
	{
		Open,
		BeingDrilled
	};

	// Loads the map into the running server.
	explicit MapSearch(std::string inMap, Vaults inVaults = Vaults::Open);

	// Explores the map, starting from points inEvery metres apart on the navigation mesh. Returns false if inMostSteps
	// weren't enough.
	bool Go(float inEvery, long inMostSteps);

	// Throws grenades from random places among those reached.
	void Throw(int inTimes) { MapThrows(m_Places).Throw(inTimes, m_Faults); }

	// Returns a readable report of the faults, or an empty string.
	std::string Faults() const { return m_Faults.Text(m_Map, m_Places); }
	const ReachedPlaces& Places() const { return m_Places; }

private:
	// Loads the map with all doors open and all glass broken, and adds colliders for everything that is rendered.
	struct OpenMap
	{
		OpenMap(const std::string& inMap, Vaults inVaults);
		~OpenMap();
		OpenMap(const OpenMap&) = delete;
		OpenMap& operator=(const OpenMap&) = delete;
	};

	void LookRound(int inFrom);
	bool IsMapDrawnFor(const engine::Vector3& inEye) const;
	void Judge(int inPlace);
	const engine::Vector3* FindOneSidedGeometry(const engine::Vector3& inEye, std::size_t inAsked,
	                                            int inFewPercent) const;

	std::string m_Map;
	OpenMap m_OpenMap;
	SimulatedPlayer m_Player;
	ReachedPlaces m_Places;
	MapFaults m_Faults;
	std::vector<engine::Bounds> m_Sectors;
	std::unordered_set<std::int64_t> m_KnownEyes; // cells that were checked as eye positions
	std::vector<engine::Vector3> m_People;        // places of bots and other players
};
