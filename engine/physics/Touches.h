#pragma once

#include "engine/maths/Vector.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine
{

class Collider;
struct ColliderPlace;

// Two colliders of which somebody wants to know that they touch: one of them a trigger, or both solid.
struct ColliderTouch
{
	ColliderPlace* A; // none once it is over
	ColliderPlace* B;
	bool IsContact;
	bool IsTold = false;    // that it began
	bool HasEnded = false;  // and that is still to be told
	std::uint64_t Seen = 0; // in that step, for the last time

	std::vector<Vector3> Points{}; // of a contact
	Vector3 Normal{};              // from B toward A
};

// Finds out who touches whom, and calls the components that listen.
class Touches
{
public:
	static Touches& The();

	// Solid colliders that touch, reported point by point in every step.
	void AddContact(ColliderPlace& inA, ColliderPlace& inB, const Vector3& inPoint, const Vector3& inNormal);
	// Looks again at everything that has changed, and calls everybody.
	void Step();
	// Before the next step: what the collider touches where it is now, and did not before.
	void BeginAround(ColliderPlace& ioPlace);
	// The collider was switched off: those that it leaves hear of it, its own object does not.
	void Remove(ColliderPlace& ioPlace);

private:
	ColliderTouch& FindOrBegin(ColliderPlace& inA, ColliderPlace& inB, bool inIsContact);
	void Detach(ColliderTouch& ioTouch);
	void FindTouches(ColliderPlace& ioPlace);
	void LookAround(ColliderPlace& ioPlace);
	void EndContacts();
	void Tell();
	void TellEnd(ColliderTouch& ioTouch);

	std::vector<std::unique_ptr<ColliderTouch>> m_Touches;
	std::uint64_t m_Step = 1;
};

} // namespace engine
