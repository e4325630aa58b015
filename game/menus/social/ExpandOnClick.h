#pragma once

#include "engine/core/Component.h"

// Expandable row of a virtualized list.
class ExpandOnClick final : public engine::Component
{
public:
	void OnClicked();
	// Only changes the display. The list stores the row's height.
	void SetExpanded(bool inIsExpanded);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> Details; // visible in an expanded row
	float ExpandedSize = 220.0f;
};
