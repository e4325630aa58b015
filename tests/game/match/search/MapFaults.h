#pragma once

#include "engine/maths/Vector.h"

#include <map>
#include <string>
#include <vector>

class ReachedPlaces;

// What is wrong with a map. What lies side by side is told as one.
class MapFaults
{
public:
	struct Kind
	{
		const char* Words;
		std::size_t Fewest = 1; // places side by side: fewer are a corner that sticks out, and no fault
	};
	struct Sight
	{
		engine::Vector3 Place; // of the feet
		engine::Vector3 LookAt;
		int From; // the reached place that led there
	};

	void Add(const Kind& inKind, const Sight& inSight);
	// For people: what is wrong where, how one gets there, and the command that puts one there. Empty when all is well.
	std::string Text(const std::string& inMap, const ReachedPlaces& inPlaces) const;

private:
	struct Fault
	{
		std::size_t Fewest;
		std::vector<Sight> Sights;
	};
	std::map<std::string, Fault> m_Faults;
};
