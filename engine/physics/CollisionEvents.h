#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{

class Collider;
struct ColliderProxy;

// Two touching colliders with at least one listener: an overlap with a trigger, or a contact of solid colliders.
struct CollisionPair
{
	ColliderProxy* A; // nullptr once it has ended
	ColliderProxy* B;
	bool IsContact;
	bool HasRaisedBegin = false; // the begin event has been raised
	bool HasEnded = false;       // the end event is due
	std::uint64_t Seen = 0;      // last step in which they touched

	std::vector<Vector3> Points{}; // contacts only
	Vector3 Normal{};              // from B toward A
};

// Collision events and trigger events: finds touching colliders and calls the components that listen.
class CollisionEvents
{
public:
	static CollisionEvents& The();

	// Reports a contact point of two solid colliders, in every step in which they touch.
	void AddContact(ColliderProxy& inA, ColliderProxy& inB, const Vector3& inPoint, const Vector3& inNormal);
	// Updates the overlaps of all changed colliders, then raises the events.
	void Step();
	// Raises the trigger events of the collider's new overlaps now instead of in the next step.
	void BeginAround(ColliderProxy& ioProxy);
	// For a disabled collider. Raises HandleTriggerLeft for the other colliders, but not for its own object.
	void Remove(ColliderProxy& ioProxy);

private:
	CollisionPair& FindOrBegin(ColliderProxy& inA, ColliderProxy& inB, bool inIsContact);
	void Detach(CollisionPair& ioPair);
	void FindTouches(ColliderProxy& ioProxy);
	void UpdateTouches(ColliderProxy& ioProxy);
	void EndContacts();
	void NotifyAll();
	void NotifyEnd(CollisionPair& ioPair);

	std::vector<std::unique_ptr<CollisionPair>> m_Pairs;
	std::uint64_t m_Step = 1;
};

} // namespace engine
