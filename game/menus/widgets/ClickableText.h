#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Pointer.h"

// Opens the links in the label on the same object. Link IDs that aren't web addresses are ignored.
class ClickableText final : public engine::Component, public engine::ClickTarget
{
public:
	void HandlePointerClick(const engine::PointerEvent& inEvent) override;
};
