#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <vector>

// Area of the HUD that markers and hints avoid while it is shown: a notice, a touch button or the display of a drill.
class MarkerExclusionArea final : public engine::Component
{
public:
	// Returns the areas, in pixels, that the centre of a marker with this half size must avoid. Leaves out inPart
	// itself.
	static std::vector<engine::Rect> AvoidedAreas(engine::Vector2 inReach, const engine::SceneObject* inPart = nullptr);

	void HandleEnabled() override;
	void HandleDisabled() override;
};
