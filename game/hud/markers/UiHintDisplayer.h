#pragma once

#include "engine/core/Component.h"

// A line with a hint for players who wait.
// STAND-IN: the hints come with the match's display.
class UiHintDisplayer : public engine::Component
{
public:
	float HintDuration = 5.0f; // seconds

	virtual void ShowNewHint() = 0;
};
