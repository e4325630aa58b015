#pragma once

#include "engine/core/Component.h"

namespace engine
{

// Narrows a path's portals before string pulling, so that agents can keep to lanes.
class FunnelModifier : public Component
{
public:
	// The first and the last portal are the path's ends.
	virtual void ModifyPoints(Vector3& /*ioLeft*/, Vector3& /*ioRight*/, int /*inIndex*/, int /*inLeftCount*/,
	                          int /*inRightCount*/)
	{
	}
};

} // namespace engine
