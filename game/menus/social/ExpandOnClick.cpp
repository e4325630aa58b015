#include "game/menus/social/ExpandOnClick.h"

#include "engine/core/Fields.h"
#include "engine/ui/VirtualizedList.h"

namespace
{

const engine::Registration<ExpandOnClick> EXPAND_ON_CLICK("ExpandOnClick");

} // namespace

void ExpandOnClick::Describe(engine::TypeDescription& outType)
{
	outType.Field("Details", &ExpandOnClick::Details);
	outType.Field("ExpandedSize", &ExpandOnClick::ExpandedSize);
	outType.Operation("OnClicked", &ExpandOnClick::OnClicked);
}

void ExpandOnClick::OnClicked()
{
	auto* list = GetComponentInParents<engine::VirtualizedList>();
	const int item = list != nullptr ? list->ItemOf(Holder()) : -1;
	if (item >= 0)
	{
		const bool isExpanded = list->RowHeight(item) > list->DefaultRowHeight();
		list->SetRowHeight(item, isExpanded ? list->DefaultRowHeight() : ExpandedSize);
		SetExpanded(!isExpanded);
	}
}

void ExpandOnClick::SetExpanded(bool inIsExpanded)
{
	Details->SetActive(inIsExpanded);
}
