#pragma once

#include "engine/core/Event.h"
#include "engine/maths/Shapes.h"
#include "engine/ui/Pointer.h"

namespace engine
{

class Slider;
class UiRect;

// Cuts off what stands over the edges of its rectangle.
class RectMask final : public Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;
};

// Shows a part of a larger content, which is dragged or scrolled.
class ScrollView : public Component, public DragTarget, public ScrollTarget, public PressTarget
{
public:
	void HandleLateUpdate() override;
	void HandleDisabled() override;

	Event<Vector2> OnScrolled;

	UiRect* Content() const { return m_Content.Get(); }
	// 0 is left and bottom, 1 is right and top.
	Vector2 NormalizedPosition() const;
	void SetNormalizedPosition(Vector2 inPosition);
	// Whether it can be scrolled up and down.
	bool IsVertical() const { return m_IsVertical; }
	void SetVertical(bool inIsVertical) { m_IsVertical = inIsVertical; }
	float VerticalPosition() const { return NormalizedPosition().Y; }
	void SetVerticalPosition(float inPosition);
	float HorizontalPosition() const { return NormalizedPosition().X; }

	// As many notches of a wheel, up if they are positive.
	void Scroll(float inNotches);
	// Whether there is more of the content than fits.
	bool HidesSome() const;
	// Whether an element of the content is out of sight.
	bool Hides(UiRect& inElement) const;
	// Scrolls until an element of the content is seen, and where what follows it begins.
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
	// The content's rectangle in the space of the view, and that of a part of it.
	Rect ContentArea() const;
	Rect AreaOf(UiRect& inElement) const;
	void MoveContent(Vector2 inWay);
	// How far the content would stand inside the view's edges, where nothing is to be seen, after such a move.
	Vector2 OverscrollAfter(Vector2 inWay) const;
	void ApplyInertia(float inSeconds);
	void ShowBars();

	Ref<UiRect> m_Content;
	Ref<UiRect> m_Viewport; // its own rectangle unless it is set
	bool m_IsHorizontal = false;
	bool m_IsVertical = true;
	bool m_IsElastic = true;
	float m_WheelStep = 120.0f;
	bool m_IsDragged = false;
	Vector2 m_Velocity; // units a second
	Vector2 m_LastPosition{-1.0f, -1.0f};
	Ref<UiRect> m_VerticalBar; // a handle that shows which part is seen
	Ref<UiRect> m_HorizontalBar;
};

} // namespace engine
