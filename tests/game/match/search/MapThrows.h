#pragma once

#include "engine/maths/Shapes.h"

#include <random>
#include <vector>

namespace engine
{
class RigidBody;
} // namespace engine

class MapFaults;
class ReachedPlaces;

// Throws grenades from all over a map at all angles, and reports those that get into a closed room through a wall or a
// ceiling. Needs DrawnWorld::AddAll, without glass.
class MapThrows
{
public:
	explicit MapThrows(const ReachedPlaces& inPlaces);
	~MapThrows();
	MapThrows(const MapThrows&) = delete;
	MapThrows& operator=(const MapThrows&) = delete;

	void Throw(int inTimes, MapFaults& outFaults);

private:
	struct Grenade
	{
		engine::RigidBody* Body = nullptr;
		int From = 0;
		engine::Vector3 Last;
		engine::Vector3 Hole; // where it has flown through something drawn
		bool HasCrossed = false;
	};

	void Launch(Grenade& outGrenade);
	static void Watch(Grenade& ioGrenade);
	int ClosedRoomOf(const engine::Vector3& inPlace) const;

	const ReachedPlaces& m_Places;
	std::vector<engine::Bounds> m_ClosedRooms;
	std::vector<Grenade> m_Grenades;
	std::mt19937 m_Chance{11};
};
