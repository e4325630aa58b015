#pragma once

#include "engine/core/Trackable.h"
#include "engine/maths/Vector.h"

#include <cstdint>
#include <vector>

namespace engine
{

class NavigationLink;

// A way from one place to another, first as a question, then as the answer. Whoever needs it longer holds it.
class NavigationPath
{
public:
	NavigationPath(int inOwnerID, const Vector3& inStart, const Vector3& inEnd)
	    : OwnerID(inOwnerID), StartPoint(inStart), EndPoint(inEnd)
	{
	}
	virtual ~NavigationPath() = default;

	int OwnerID; // tells links who asks
	Vector3 StartPoint;
	Vector3 EndPoint;

	// --- Filled by the search ---
	bool HasError = false;
	std::vector<Vector3> Points; // from start to end, or to the reachable place next to it
	std::vector<Ref<NavigationLink>> Links;
	// Thousandths of a metre, plus what the links add. Of a path that was not found, the dearest there is.
	float Cost = 0.0f;
};

} // namespace engine
