#pragma once

#include "engine/ui/Pointer.h"

namespace engine
{

// Follows one finger, or one button of the mouse, and tells the elements under it.
class PointerTracker
{
public:
	PointerTracker(int inPointerId, PointerButton inButton);

	int PointerId() const { return m_Event.PointerId; }
	// Over an element that stops pointers.
	bool IsOverElement() const { return m_IsOverElement; }
	SceneObject* Hit() const { return m_Event.Hit.Get(); }

	// With the element that is there.
	void MoveTo(Vector2 inPosition, SceneObject* inHit);
	void Press();
	// Cancelled means that the player did not mean it: nothing is clicked.
	void Release(bool inIsCanceled = false);
	// For the mouse, and for fingers while they touch.
	void Hover(bool inIsThere);
	void Scroll(Vector2 inNotches);

private:
	void Drag();

	PointerEvent m_Event;
	bool m_IsOverElement = false;
	bool m_IsDown = false;
	Ref<SceneObject> m_Pressed; // who heard of the press
	Ref<SceneObject> m_Clicked; // who will be clicked when the pointer is let go over it
	Ref<SceneObject> m_Dragged;
	Ref<SceneObject> m_Hovered;
};

} // namespace engine
