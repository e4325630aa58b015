#pragma once

#include "engine/maths/Shapes.h"

#include <cstdint>
#include <functional>
#include <random>
#include <set>
#include <string>
#include <tuple>
#include <unordered_map>
#include <vector>

class Legs;

// All places of a map that a player can get to: on foot, running and jumping, from things and along railings. The
// search begins wherever bots can go, and goes on from the places where they can't.
class ReachedPlaces
{
public:
	// How one gets from a place to the next.
	enum class Deed
	{
		Walk,
		Jump,
		RunAndJump,
		Wander
	};
	struct Way
	{
		int To;
		Deed How;
	};
	struct Place
	{
		engine::Vector3 At;
		bool HasBots = false; // they can come as well
		bool IsKnown = false; // the search has gone on from there
		bool LeadsBack = false;
		std::vector<Way> Ways;
		// The last step of the shortest way from where bots go.
		int From = -1;
		Deed How = Deed::Walk;
	};
	// After each step from a place.
	using Look = std::function<void(int inFrom)>;

	ReachedPlaces(Legs& ioLegs, Look inLook);

	// Wherever bots can go, so many metres apart.
	void BeginWithBots(float inEvery);
	// Or at one place alone.
	void BeginAt(const engine::Vector3& inPlace);
	// Ends when nothing is new any more, or after so many steps. False in the second case.
	bool Search(long inMostSteps);
	// From where bots go, and back there.
	void FindWays();

	const std::vector<Place>& All() const { return m_Places; }
	const std::vector<int>& Bottomless() const { return m_Bottomless; } // one falls from there, and nothing ends it
	long Steps() const { return m_Steps; }
	// How one gets there, from where bots go.
	std::string TellWay(int inPlace) const;

	// The same number for all that lies in the same cube of that size.
	static std::int64_t CellOf(const engine::Vector3& inPlace, float inSize);

private:
	void Note(int inFrom, Deed inHow);
	void GoOnFrom(int inPlace);
	// The ways are numbered from the north to the east and on.
	bool Walk(int inPlace, int inWay);
	void Jump(int inPlace, int inWay, int inRunUp);
	void Wander(int inPlace);
	// Flies on until the legs stand on something, or have died.
	void Land(int inPlace, int inWay, Deed inHow);
	bool IsDeadly(const engine::Vector3& inPlace) const;
	void Step(int inPlace, int inWay, bool inJumps = false);

	Legs& m_Legs;
	Look m_Look;
	std::vector<engine::Bounds> m_DeadZones;
	std::vector<Place> m_Places;
	std::vector<int> m_Bottomless;
	std::unordered_map<std::int64_t, int> m_ByCell;
	std::unordered_map<std::int64_t, int> m_Neighbours; // how many places there are in a wider cell
	// Still to go on from, the strangest first: with few neighbours, where no bot comes, and high up.
	std::set<std::tuple<int, bool, int, int>> m_Open;
	std::mt19937 m_Chance{7};
	long m_Steps = 0;
};
