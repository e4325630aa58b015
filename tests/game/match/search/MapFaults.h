#pragma once

#include "engine/maths/Vector.h"

#include <map>
#include <string>
#include <vector>

class ReachedPlaces;

// Collects the faults of a map. Adjacent ones of the same kind are reported as one.
class MapFaults
{
public:
	struct Kind
	{
		const char* Words;
		std::size_t Fewest = 1; // adjacent places; fewer are a harmless protruding corner
	};
	struct Sight
	{
		engine::Vector3 Place; // of the feet
		engine::Vector3 LookAt;
		int From; // index of the reached place before it
	};

	void Add(const Kind& inKind, const Sight& inSight);
	// Returns a readable report: each fault, where it is, how to get there, and the command that shows it. Empty if
	// there are no faults.
	std::string Text(const std::string& inMap, const ReachedPlaces& inPlaces) const;

private:
	struct Fault
	{
		std::size_t Fewest;
		std::vector<Sight> Sights;
	};
	std::map<std::string, Fault> m_Faults;
};
