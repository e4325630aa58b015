#pragma once

#include "engine/core/Component.h"

namespace Tipvane
{

class TooltipTrigger;

// Opens the tooltip of the trigger on the same object for ten seconds, when a button is clicked.
class TooltipTap final : public engine::Component
{
public:
	void ButtonPressed();

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<TooltipTrigger> m_Trigger;
};

// Closes all tooltips when the button on the same object is clicked.
class HideAllTooltips final : public engine::Component
{
public:
	void HandleStarted() override;
};

} // namespace Tipvane
