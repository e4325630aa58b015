#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Pointer.h"

// Opens the links in the label beside it. Their ids are web addresses; anything else opens nothing.
class ClickableText final : public engine::Component, public engine::ClickTarget
{
public:
	void HandlePointerClick(const engine::PointerEvent& inEvent) override;
};
