#include "game/menus/widgets/ClickableText.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Device.h"
#include "engine/ui/Label.h"

namespace
{

const engine::Registration<ClickableText> CLICKABLE_TEXT("ClickableText");

} // namespace

void ClickableText::HandlePointerClick(const engine::PointerEvent& inEvent)
{
	auto* label = GetComponent<engine::Label>();
	if (label == nullptr || inEvent.Button != engine::PointerButton::Left)
	{
		return;
	}
	if (const std::string link = label->FindLink(inEvent.Position); engine::Device::IsWebAddress(link))
	{
		engine::Device::OpenPage(link);
	}
}
