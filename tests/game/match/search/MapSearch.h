#pragma once

#include "engine/maths/Shapes.h"
#include "tests/game/match/search/Legs.h"
#include "tests/game/match/search/MapFaults.h"
#include "tests/game/match/search/MapThrows.h"
#include "tests/game/match/search/ReachedPlaces.h"

#include <unordered_set>

// Goes everywhere on a map, and looks round there.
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

	// Wherever bots can go, so many metres apart, and wherever that leads. False when so many steps were too few.
	bool Go(float inEvery, long inMostSteps);

	// Grenades from all over the reached places.
	void Throw(int inTimes) { MapThrows(m_Places).Throw(inTimes, m_Faults); }

	// What is wrong, for people; empty when all is well.
	std::string Faults() const { return m_Faults.Text(m_Map, m_Places); }
	const ReachedPlaces& Places() const { return m_Places; }

private:
	// With all doors open and all panes broken. All that is drawn is there for rays.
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
	const engine::Vector3* FindWhoSeesNothing(const engine::Vector3& inEye, std::size_t inAsked,
	                                          int inFewPercent) const;

	std::string m_Map;
	OpenMap m_OpenMap;
	Legs m_Legs;
	ReachedPlaces m_Places;
	MapFaults m_Faults;
	std::vector<engine::Bounds> m_Sectors;
	std::unordered_set<std::int64_t> m_KnownEyes; // cells that an eye has been in
	std::vector<engine::Vector3> m_People;        // where bots go, and other players
};
