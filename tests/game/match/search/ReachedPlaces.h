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

class SimulatedPlayer;

// Finds all places of a map that a player can reach by walking, running and jumping, from objects and along railings.
// The search starts wherever bots can go, and continues from the places where they can't.
class ReachedPlaces
{
public:
	// How the player gets from one place to the next.
	enum class Movement
	{
		Walk,
		Jump,
		RunAndJump,
		Wander
	};
	struct Way
	{
		int To;
		Movement How;
	};
	struct Place
	{
		engine::Vector3 At;
		bool HasBots = false; // bots can get there, too
		bool IsKnown = false; // the search has continued from there
		bool LeadsBack = false;
		std::vector<Way> Ways;
		// The last step of the shortest way from a place that bots reach.
		int From = -1;
		Movement How = Movement::Walk;
	};
	// Called after each step from a place.
	using Look = std::function<void(int inFrom)>;

	ReachedPlaces(SimulatedPlayer& ioPlayer, Look inLook);

	// Starts from all places that bots reach, inEvery metres apart.
	void BeginWithBots(float inEvery);
	// Starts from a single place.
	void BeginAt(const engine::Vector3& inPlace);
	// Continues until no new places are found. Returns false if inMostSteps weren't enough.
	bool Search(long inMostSteps);
	// Finds the shortest ways from places that bots reach, and whether a way leads back.
	void FindWays();

	const std::vector<Place>& All() const { return m_Places; }
	const std::vector<int>& Bottomless() const { return m_Bottomless; } // places from which a player falls endlessly
	long Steps() const { return m_Steps; }
	// Describes the way there from a place that bots reach.
	std::string DescribeWay(int inPlace) const;

	// Returns the same number for all positions within a cube of that size.
	static std::int64_t CellOf(const engine::Vector3& inPlace, float inSize);

private:
	void Note(int inFrom, Movement inHow);
	void GoOnFrom(int inPlace);
	// The directions are numbered clockwise from north.
	bool Walk(int inPlace, int inWay);
	void Jump(int inPlace, int inWay, int inRunUp);
	void Wander(int inPlace);
	// Continues until the player lands, dies or falls endlessly.
	void Land(int inPlace, int inWay, Movement inHow);
	bool IsDeadly(const engine::Vector3& inPlace) const;
	void Step(int inPlace, int inWay, bool inJumps = false);

	SimulatedPlayer& m_Player;
	Look m_Look;
	std::vector<engine::Bounds> m_DeadZones;
	std::vector<Place> m_Places;
	std::vector<int> m_Bottomless;
	std::unordered_map<std::int64_t, int> m_ByCell;
	std::unordered_map<std::int64_t, int> m_Neighbours; // number of places per wider cell
	// Places to continue from, the most unusual first: those with few neighbours, out of reach for bots, and high up.
	std::set<std::tuple<int, bool, int, int>> m_Open;
	std::mt19937 m_Chance{7};
	long m_Steps = 0;
};
