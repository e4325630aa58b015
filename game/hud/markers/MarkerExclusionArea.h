#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <vector>

// Marks and hints go round this part of the display while it is shown: a notice, a thumb's button, what a drill tells.
class MarkerExclusionArea final : public engine::Component
{
public:
	// Where the middle of a mark may not be that reaches so far to each side. Pixels. A part does not stand in its own
	// way.
	static std::vector<engine::Rect> TakenFrom(engine::Vector2 inReach, const engine::SceneObject* inPart = nullptr);

	void HandleEnabled() override;
	void HandleDisabled() override;
};
