#include "unused/menus/tooltips/TooltipButtons.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/ui/Selectable.h"
#include "game/menus/tooltips/TooltipManager.h"
#include "game/menus/tooltips/TooltipTrigger.h"

namespace Tipvane
{

namespace
{

const engine::Registration<TooltipTap> TOOLTIP_TAP("TooltipTap");
const engine::Registration<HideAllTooltips> HIDE_ALL_TOOLTIPS("HideAllTooltips");

} // namespace

void TooltipTap::Describe(engine::TypeDescription& outType)
{
	outType.Operation("ButtonPressed", &TooltipTap::ButtonPressed);
}

void TooltipTap::HandleStarted()
{
	m_Trigger = GetComponent<TooltipTrigger>();
}

void TooltipTap::ButtonPressed()
{
	constexpr float SECONDS = 10.0f;
	engine::Log::Warning("ButtonPressed {}", engine::Time::FrameCount());
	if (m_Trigger)
	{
		m_Trigger->Popup(SECONDS);
	}
}

void HideAllTooltips::HandleStarted()
{
	if (auto* button = GetComponent<engine::Button>())
	{
		button->OnClicked.Add(&TooltipManager::HideAll);
	}
}

} // namespace Tipvane
