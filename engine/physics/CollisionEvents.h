#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{

class Collider;
struct ColliderProxy;

// Two colliders of which somebody wants to know that they touch: one of them a trigger, or both solid.
struct CollisionPair
{
	ColliderProxy* A; // none once it is over
	ColliderProxy* B;
	bool IsContact;
	bool IsTold = false;    // that it began
	bool HasEnded = false;  // and that is still to be told
	std::uint64_t Seen = 0; // in that step, for the last time

	std::vector<Vector3> Points{}; // of a contact
	Vector3 Normal{};              // from B toward A
};

// Finds out who touches whom, and calls the components that listen.
class CollisionEvents
{
public:
	static CollisionEvents& The();

	// Solid colliders that touch, reported point by point in every step.
	void AddContact(ColliderProxy& inA, ColliderProxy& inB, const Vector3& inPoint, const Vector3& inNormal);
	// Looks again at everything that has changed, and calls everybody.
	void Step();
	// Before the next step: what the collider touches where it is now, and did not before.
	void BeginAround(ColliderProxy& ioProxy);
	// The collider was switched off: those that it leaves hear of it, its own object does not.
	void Remove(ColliderProxy& ioProxy);

private:
	CollisionPair& FindOrBegin(ColliderProxy& inA, ColliderProxy& inB, bool inIsContact);
	void Detach(CollisionPair& ioPair);
	void FindTouches(ColliderProxy& ioProxy);
	void UpdateTouches(ColliderProxy& ioProxy);
	void EndContacts();
	void Tell();
	void TellEnd(CollisionPair& ioPair);

	std::vector<std::unique_ptr<CollisionPair>> m_Pairs;
	std::uint64_t m_Step = 1;
};

} // namespace engine
