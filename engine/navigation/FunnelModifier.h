#pragma once

#include "engine/core/Component.h"

namespace engine
{

// Narrows the doorways that a path leads through before it is drawn tight, so that walkers can keep lanes.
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
