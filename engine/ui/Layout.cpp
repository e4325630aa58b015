/*
 * Sizes and arranges the rectangles of the UI once a frame. The pass walks each root canvas from
 * the top down: at every active rectangle the fitter runs first, then the layout group, and then
 * the children are visited, so a child is reached after its parent has its size. Fitters and
 * groups enter themselves in their rectangle's parts when enabled, and the walk finds them there.
 * PreferredSize answers fitters and groups that ask how much room some content wants.
 */
#include "engine/ui/Layout.h"

#include "engine/core/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"

#include <algorithm>

namespace engine
{

namespace
{

const Registration<LayoutElement> LAYOUT_ELEMENT("LayoutElement");
const Registration<SizeFitter> SIZE_FITTER("SizeFitter");
const Registration<AspectFitter> ASPECT_FITTER("AspectFitter");

} // namespace

void LayoutElement::Describe(TypeDescription& outType)
{
	outType.Field("MinSize", &LayoutElement::m_MinSize);
	outType.Field("PreferredSize", &LayoutElement::m_PreferredSize);
	outType.Field("Flexible", &LayoutElement::m_Flexible);
	outType.Field("IsIgnored", &LayoutElement::m_IsIgnored);
}

void RectFitter::HandleEnabled()
{
	// There is one slot per rectangle, so the fitter enabled last is the one that runs.
	UiRect::Get(Holder()).m_Parts.Fitter = this;
}

void RectFitter::HandleDisabled()
{
	UiRect::Get(Holder()).m_Parts.Fitter = nullptr;
}

void SizeFitter::Fit()
{
	UiRect& area = UiRect::Get(Holder());
	// Width first, because the height of a text depends on it.
	if (m_FitsWidth)
	{
		area.SetSize({Layout::PreferredSize(area).X, area.Size().Y});
	}
	if (m_FitsHeight)
	{
		area.SetSize({area.Size().X, Layout::PreferredSize(area).Y});
	}
}

void SizeFitter::Describe(TypeDescription& outType)
{
	outType.Field("FitsWidth", &SizeFitter::m_FitsWidth);
	outType.Field("FitsHeight", &SizeFitter::m_FitsHeight);
}

void AspectFitter::Fit()
{
	const SceneObject* parent = Holder().Parent();
	UiRect* around = parent != nullptr ? UiRect::Find(*parent) : nullptr;
	// Without a parent rectangle the size stays as it is. The aspect must be positive, because the
	// width is divided by it below.
	if (around == nullptr || m_Aspect <= 0.0f)
	{
		return;
	}
	const Vector2 room = around->Size();
	const bool isWider = room.X > room.Y * m_Aspect;
	// In a room of 200 x 100 with aspect 1, fitting takes the height and gives 100 x 100, while
	// covering takes the width and gives 200 x 200.
	const bool takesWidth = isWider == m_Covers;
	UiRect::Get(Holder()).SetSize(takesWidth ? Vector2{room.X, room.X / m_Aspect} : Vector2{room.Y * m_Aspect, room.Y});
}

void AspectFitter::Describe(TypeDescription& outType)
{
	outType.Field("Aspect", &AspectFitter::m_Aspect);
	outType.Field("Covers", &AspectFitter::m_Covers);
}

Vector2 Layout::PreferredSize(UiRect& inElement)
{
	const UiRect::UiParts& parts = inElement.Parts();
	// A group takes precedence over a graphic on the same object; with neither, the current size
	// counts as preferred.
	Vector2 size = parts.Layout != nullptr    ? parts.Layout->PreferredSize()
	               : parts.Graphic != nullptr ? parts.Graphic->PreferredSize()
	                                          : inElement.Size();
	if (const auto* element = inElement.GetComponent<LayoutElement>())
	{
		const Vector2 preferred = element->PreferredSize();
		// A preferred value of 0 counts as set; only negative ones fall back to the content. The
		// minimum applies last: content of 80 with a minimum of 120 gives 120.
		size.X = std::max(preferred.X >= 0.0f ? preferred.X : size.X, element->MinSize().X);
		size.Y = std::max(preferred.Y >= 0.0f ? preferred.Y : size.Y, element->MinSize().Y);
	}
	return size;
}

void Layout::Rebuild(SceneObject& inObject)
{
	if (!inObject.IsActive())
	{
		return;
	}
	if (UiRect* rect = UiRect::Find(inObject))
	{
		rect->Size();
		if (rect->Parts().Fitter != nullptr)
		{
			// Has to come before Arrange, which divides up the size that results here.
			rect->Parts().Fitter->Fit();
		}
		if (rect->Parts().Layout != nullptr)
		{
			rect->Parts().Layout->Arrange();
		}
	}
	// Children of objects without a rectangle are visited too, so a plain object in between does
	// not end the walk.
	for (SceneObject* child : inObject.Children())
	{
		Rebuild(*child);
	}
}

void Layout::ArrangeAll()
{
	Canvas::UpdateAreas();
	for (const Canvas* canvas : Canvas::All())
	{
		if (canvas->IsRoot())
		{
			Rebuild(canvas->Holder());
		}
	}
}

} // namespace engine
