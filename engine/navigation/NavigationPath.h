#pragma once

#include "engine/core/Trackable.h"
#include "engine/maths/Vector.h"

#include <cstdint>
#include <vector>

namespace engine
{

class NavigationLink;

// A path request, which the search turns into its result.
class NavigationPath
{
public:
	NavigationPath(int inOwnerID, const Vector3& inStart, const Vector3& inEnd)
	    : OwnerID(inOwnerID), StartPoint(inStart), EndPoint(inEnd)
	{
	}
	virtual ~NavigationPath() = default;

	int OwnerID; // passed to NavigationLink::GetConnectionCostMultiplier
	Vector3 StartPoint;
	Vector3 EndPoint;

	// --- Filled by the search ---
	bool HasError = false;
	std::vector<Vector3> Points; // ends at the reachable position nearest to EndPoint
	std::vector<Ref<NavigationLink>> Links;
	// In thousandths of a metre, plus the costs of the links. The largest float if the search has failed.
	float Cost = 0.0f;
};

} // namespace engine
