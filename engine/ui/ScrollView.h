#pragma once

#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"
#include "engine/ui/Pointer.h"

namespace engine
{

class Slider;
class UiRect;

// Clipping: hides everything below it that is outside of its rectangle.
class RectMask final : public Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;
};

// Scroll view: shows a part of a larger content, which can be dragged or scrolled, with inertia.
class ScrollView : public Component, public DragTarget, public ScrollTarget, public PressTarget
{
public:
	void HandleLateUpdate() override;
	void HandleDisabled() override;

	Event<Vector2> OnScrolled;

	UiRect* Content() const { return m_Content.Get(); }
	// 0 is left or bottom, 1 is right or top.
	Vector2 NormalizedPosition() const;
	void SetNormalizedPosition(Vector2 inPosition);
	// Whether it can be scrolled up and down.
	bool IsVertical() const { return m_IsVertical; }
	void SetVertical(bool inIsVertical) { m_IsVertical = inIsVertical; }
	float VerticalPosition() const { return NormalizedPosition().Y; }
	void SetVerticalPosition(float inPosition);
	float HorizontalPosition() const { return NormalizedPosition().X; }

	// In notches of a mouse wheel; up is positive.
	void Scroll(float inNotches);
	// Whether the content is larger than the view.
	bool CanScroll() const;
	// Whether an element of the content is scrolled out of view.
	bool Hides(UiRect& inElement) const;
	// Scrolls until an element of the content is visible, together with the beginning of its neighbours.
	void Reveal(UiRect& inElement);

	Vector2 Velocity() const { return m_Velocity; }
	void StopMovement();

	void HandlePointerDown(const PointerEvent& inEvent) override;
	void HandleDragBegan(const PointerEvent& inEvent) override;
	void HandleDragged(const PointerEvent& inEvent) override;
	void HandleDragEnded(const PointerEvent& inEvent) override;
	void HandleScrolled(const PointerEvent& inEvent) override;

	static void Describe(TypeDescription& outType);

protected:
	UiRect& ViewArea() const;

private:
	// The rectangles of the content and of an element in it, in the view's coordinates.
	Rect ContentArea() const;
	Rect AreaOf(UiRect& inElement) const;
	void MoveContent(Vector2 inWay);
	// Returns the overscroll after such a move: how far the content's edge would be inside the view's.
	Vector2 OverscrollAfter(Vector2 inWay) const;
	void ApplyInertia(float inSeconds);
	void ShowBars();

	Ref<UiRect> m_Content;
	Ref<UiRect> m_Viewport; // its own rectangle if not set
	bool m_IsHorizontal = false;
	bool m_IsVertical = true;
	bool m_IsElastic = true;
	float m_WheelStep = 120.0f;
	bool m_IsDragged = false;
	Vector2 m_Velocity; // in units per second
	Vector2 m_LastPosition{-1.0f, -1.0f};
	Ref<UiRect> m_VerticalBar; // handle that shows which part is visible
	Ref<UiRect> m_HorizontalBar;
};

} // namespace engine
