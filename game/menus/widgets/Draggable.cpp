#include "game/menus/widgets/Draggable.h"

#include "engine/core/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"

namespace Ui::Common
{

namespace
{

const engine::Registration<Draggable> DRAGGABLE_REGISTRATION("Draggable");

// If an element is larger than its area, inLow is greater than inHigh. Then inLow is checked first.
float Limit(float inValue, float inLow, float inHigh)
{
	return inValue < inLow ? inLow : inValue > inHigh ? inHigh : inValue;
}

} // namespace

void Draggable::HandleDragBegan(const engine::PointerEvent& inEvent)
{
	if (const engine::Canvas* canvas = engine::Canvas::Find(Holder()))
	{
		m_DraggingPlane = canvas->RootCanvas().Area();
		HandleDragged(inEvent);
	}
}

void Draggable::HandleDragged(const engine::PointerEvent& inEvent)
{
	engine::Vector3 point;
	if (!m_DraggingPlane || !engine::Canvas::Find(m_DraggingPlane->Holder())->ScreenToWorld(inEvent.Position, point))
	{
		return;
	}
	Holder().SetPosition(LimitMovement(point));
	Holder().SetRotation(m_DraggingPlane->Holder().Rotation());
}

engine::Vector3 Draggable::LimitMovement(const engine::Vector3& inPoint)
{
	engine::UiRect* limiter = m_LimiterRect.Get();
	if (limiter == nullptr && m_LimitInParentRect && Holder().Parent() != nullptr)
	{
		limiter = engine::UiRect::Find(*Holder().Parent());
	}
	if (limiter == nullptr)
	{
		return inPoint;
	}
	engine::Vector3 local = limiter->Holder().InverseTransformPoint(inPoint);
	const engine::Rect area = limiter->Local();
	const engine::Vector2 half = engine::UiRect::Get(Holder()).SizeDelta() * 0.5f;
	local.X = Limit(local.X, area.X + half.X, area.Right() - half.X);
	local.Y = Limit(local.Y, area.Y + half.Y, area.Top() - half.Y);
	return limiter->Holder().TransformPoint(local);
}

void Draggable::SetLimiterRect(engine::UiRect& inRect)
{
	m_LimiterRect = inRect;
}

void Draggable::SetScaledPosition()
{
	Holder().SetPosition(LimitMovement(Holder().Position()));
}

void Draggable::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LimitInParentRect", &Draggable::m_LimitInParentRect);
	outType.Field("m_LimiterRect", &Draggable::m_LimiterRect);
}

} // namespace Ui::Common
