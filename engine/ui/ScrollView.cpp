#include "engine/ui/ScrollView.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/maths/Scalar.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine
{

namespace
{

const Registration<ScrollView> SCROLL_VIEW("ScrollView");
const Registration<RectMask> RECT_MASK("RectMask");

// Fraction of the speed that is left after a second.
constexpr float SPEED_DECAY = 0.1f;
// Movements below this speed stop, in units per second.
constexpr float MIN_SPEED = 5.0f;
// Fraction of the speed of a drag that is left after a frame.
constexpr float DRAG_MEMORY = 0.4f;
// How quickly the content returns from beyond its end, per second.
constexpr float RETURN_SPEED = 14.0f;

} // namespace

void RectMask::HandleEnabled()
{
	UiRect::Get(Holder()).m_Parts.Mask = this;
}

void RectMask::HandleDisabled()
{
	UiRect::Get(Holder()).m_Parts.Mask = nullptr;
}

void ScrollView::HandleDisabled()
{
	m_IsDragged = false;
	StopMovement();
	// A view with too little to scroll is disabled, and needs no bars.
	for (const Ref<UiRect>& bar : {m_VerticalBar, m_HorizontalBar})
	{
		if (bar)
		{
			bar->Holder().SetActive(false);
		}
	}
}

UiRect& ScrollView::ViewArea() const
{
	return m_Viewport ? *m_Viewport : UiRect::Get(Holder());
}

Rect ScrollView::ContentArea() const
{
	const Rect local = m_Content->Local();
	const Vector3& position = m_Content->Holder().LocalPosition();
	const Vector3& scale = m_Content->Holder().LocalScale();
	return {position.X + local.X * scale.X, position.Y + local.Y * scale.Y, local.Width * scale.X,
	        local.Height * scale.Y};
}

void ScrollView::MoveContent(Vector2 inWay)
{
	const Vector2 way{m_IsHorizontal ? inWay.X : 0.0f, m_IsVertical ? inWay.Y : 0.0f};
	if (m_Content && way.SquaredLength() > 0.0f)
	{
		m_Content->SetAnchoredPosition(m_Content->AnchoredPosition() + way);
	}
}

Vector2 ScrollView::OverscrollAfter(Vector2 inWay) const
{
	const Rect view = ViewArea().Local();
	const Rect content = ContentArea();
	const auto excess = [](float inMin, float inMax, float inViewMin, float inViewMax) {
		return inMin > inViewMin ? inMin - inViewMin : std::min(inMax - inViewMax, 0.0f);
	};
	// Content that is smaller than the view is aligned to the left and top.
	return {content.Width <= view.Width ? content.X + inWay.X - view.X
	                                    : excess(content.X + inWay.X, content.Right() + inWay.X, view.X, view.Right()),
	        content.Height <= view.Height ? content.Top() + inWay.Y - view.Top()
	                                      : excess(content.Y + inWay.Y, content.Top() + inWay.Y, view.Y, view.Top())};
}

Vector2 ScrollView::NormalizedPosition() const
{
	if (!m_Content)
	{
		return {0.0f, 1.0f};
	}
	const Rect view = ViewArea().Local();
	const Rect content = ContentArea();
	const Vector2 hidden{content.Width - view.Width, content.Height - view.Height};
	return {hidden.X > 0.0f ? (view.X - content.X) / hidden.X : 0.0f,
	        hidden.Y > 0.0f ? (view.Y - content.Y) / hidden.Y : 1.0f};
}

void ScrollView::SetNormalizedPosition(Vector2 inPosition)
{
	if (m_Content)
	{
		const Rect view = ViewArea().Local();
		const Rect content = ContentArea();
		const Vector2 hidden{std::max(content.Width - view.Width, 0.0f), std::max(content.Height - view.Height, 0.0f)};
		const Vector2 way{view.X - hidden.X * inPosition.X - content.X, view.Y - hidden.Y * inPosition.Y - content.Y};
		MoveContent(content.Height > view.Height ? way : Vector2{way.X, way.Y + view.Height - content.Height});
		StopMovement();
	}
}

void ScrollView::SetVerticalPosition(float inPosition)
{
	SetNormalizedPosition({HorizontalPosition(), inPosition});
}

void ScrollView::StopMovement()
{
	m_Velocity = {};
}

void ScrollView::HandlePointerDown(const PointerEvent&)
{
	StopMovement();
}

void ScrollView::HandleDragBegan(const PointerEvent& inEvent)
{
	m_IsDragged = inEvent.Button == PointerButton::Left;
	StopMovement();
}

void ScrollView::HandleDragged(const PointerEvent& inEvent)
{
	const Canvas* canvas = Canvas::Find(Holder());
	Vector3 from;
	Vector3 to;
	if (!m_IsDragged || !m_Content || canvas == nullptr ||
	    !canvas->ScreenToWorld(inEvent.Position - inEvent.Delta, from) || !canvas->ScreenToWorld(inEvent.Position, to))
	{
		return;
	}
	const SceneObject& view = ViewArea().Holder();
	const Vector3 way = view.InverseTransformPoint(to) - view.InverseTransformPoint(from);
	Vector2 move{way.X, way.Y};
	const Vector2 excess = OverscrollAfter(move);
	const Rect area = ViewArea().Local();
	// Rubber band effect: beyond its end, elastic content follows the pointer less and less.
	const auto resist = [this](float inMove, float inExcess, float inView) {
		const bool isBeyond = inMove * inExcess > 0.0f;
		return !isBeyond     ? inMove
		       : m_IsElastic ? inMove * 0.55f / (1.0f + std::abs(inExcess) * 4.0f / inView)
		                     : inMove - inExcess;
	};
	move = {resist(move.X, excess.X, area.Width), resist(move.Y, excess.Y, area.Height)};
	MoveContent(move);
	const float seconds = std::max(Time::UnscaledDelta(), 1e-3f);
	m_Velocity = m_Velocity * DRAG_MEMORY + move * ((1.0f - DRAG_MEMORY) / seconds);
}

void ScrollView::HandleDragEnded(const PointerEvent&)
{
	m_IsDragged = false;
}

void ScrollView::HandleScrolled(const PointerEvent& inEvent)
{
	Scroll(inEvent.Scroll.Y);
}

void ScrollView::Scroll(float inNotches)
{
	if (!m_Content)
	{
		return;
	}
	const float step = inNotches * m_WheelStep;
	const Vector2 way = m_IsVertical ? Vector2{0.0f, -step} : Vector2{step, 0.0f};
	MoveContent(way - OverscrollAfter(way));
	StopMovement();
}

bool ScrollView::CanScroll() const
{
	if (!m_Content)
	{
		return false;
	}
	const Rect view = ViewArea().Local();
	const Rect content = ContentArea();
	return (m_IsVertical && content.Height > view.Height) || (m_IsHorizontal && content.Width > view.Width);
}

Rect ScrollView::AreaOf(UiRect& inElement) const
{
	const std::array<Vector3, 4> corners = inElement.WorldCorners();
	const SceneObject& view = ViewArea().Holder();
	const Vector3 low = view.InverseTransformPoint(corners[0]);
	const Vector3 high = view.InverseTransformPoint(corners[2]);
	return {low.X, low.Y, high.X - low.X, high.Y - low.Y};
}

bool ScrollView::Hides(UiRect& inElement) const
{
	return m_Content && inElement.Holder().IsInSubtreeOf(m_Content->Holder()) &&
	       !ViewArea().Local().Contains(AreaOf(inElement).Center());
}

void ScrollView::Reveal(UiRect& inElement)
{
	constexpr float SEEN_OF_NEXT = 0.4f;
	if (!m_Content || !inElement.Holder().IsInSubtreeOf(m_Content->Holder()))
	{
		return;
	}
	const auto findWay = [](float inMin, float inSize, float inViewMin, float inViewSize) {
		const float margin = std::clamp((inViewSize - inSize) * 0.5f, 0.0f, inSize * SEEN_OF_NEXT);
		const float below = inViewMin + margin - inMin;
		const float above = inViewMin + inViewSize - margin - inMin - inSize;
		return below > 0.0f ? below : std::min(above, 0.0f);
	};
	const Rect view = ViewArea().Local();
	const Rect area = AreaOf(inElement);
	const Vector2 way{findWay(area.X, area.Width, view.X, view.Width),
	                  findWay(area.Y, area.Height, view.Y, view.Height)};
	MoveContent(way - OverscrollAfter(way));
	StopMovement();
}

void ScrollView::ApplyInertia(float inSeconds)
{
	Vector2 way = m_Velocity * inSeconds;
	m_Velocity *= std::pow(SPEED_DECAY, inSeconds);
	const Vector2 excess = OverscrollAfter(way);
	const auto settle = [&](float& ioWay, float& ioVelocity, float inExcess) {
		if (std::abs(inExcess) > 0.01f)
		{
			// Elastic content returns smoothly; other content stops at its end.
			ioWay -= m_IsElastic && std::abs(inExcess) > 0.5f ? inExcess * std::min(RETURN_SPEED * inSeconds, 1.0f)
			                                                  : inExcess;
			ioVelocity = 0.0f;
		}
		ioVelocity = std::abs(ioVelocity) < MIN_SPEED ? 0.0f : ioVelocity;
	};
	settle(way.X, m_Velocity.X, excess.X);
	settle(way.Y, m_Velocity.Y, excess.Y);
	MoveContent(way);
}

void ScrollView::HandleLateUpdate()
{
	if (!m_Content)
	{
		return;
	}
	if (!m_IsDragged)
	{
		ApplyInertia(Time::UnscaledDelta());
	}
	const Vector2 position = NormalizedPosition();
	if (!(position == m_LastPosition))
	{
		m_LastPosition = position;
		OnScrolled(position);
	}
	else if (m_IsDragged)
	{
		// Content that is held still must not slide away when it is released.
		m_Velocity *= DRAG_MEMORY;
	}
	ShowBars();
}

void ScrollView::ShowBars()
{
	const Rect view = ViewArea().Local();
	const Rect content = ContentArea();
	const auto show = [](UiRect& outBar, float inSeen, float inPosition, bool inIsVertical) {
		const float length = Clamp01(inSeen);
		const float begin = Clamp01(inPosition) * (1.0f - length);
		outBar.Holder().SetActive(length < 0.999f);
		outBar.SetAnchors(inIsVertical ? Vector2{0.0f, begin} : Vector2{begin, 0.0f},
		                  inIsVertical ? Vector2{1.0f, begin + length} : Vector2{begin + length, 1.0f});
	};
	// An empty list is completely visible.
	const auto seen = [](float inView, float inContent) { return inContent > 0.0f ? inView / inContent : 1.0f; };
	if (m_VerticalBar)
	{
		show(*m_VerticalBar, seen(view.Height, content.Height), NormalizedPosition().Y, true);
	}
	if (m_HorizontalBar)
	{
		show(*m_HorizontalBar, seen(view.Width, content.Width), NormalizedPosition().X, false);
	}
}

void ScrollView::Describe(TypeDescription& outType)
{
	outType.Field("Content", &ScrollView::m_Content);
	outType.Field("Viewport", &ScrollView::m_Viewport);
	outType.Field("IsHorizontal", &ScrollView::m_IsHorizontal);
	outType.Field("IsVertical", &ScrollView::m_IsVertical);
	outType.Field("IsElastic", &ScrollView::m_IsElastic);
	outType.Field("WheelStep", &ScrollView::m_WheelStep);
	outType.Field("VerticalBar", &ScrollView::m_VerticalBar);
	outType.Field("HorizontalBar", &ScrollView::m_HorizontalBar);
}

} // namespace engine
