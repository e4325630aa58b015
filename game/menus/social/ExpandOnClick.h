#pragma once

#include "engine/core/Component.h"

// A row of a recycling list that opens and closes, for what is seldom needed.
class ExpandOnClick final : public engine::Component
{
public:
	void OnClicked();
	// Only shows it; the list keeps the row's height.
	void SetExpanded(bool inIsExpanded);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> Details; // seen in an open row
	float ExpandedSize = 220.0f;
};
