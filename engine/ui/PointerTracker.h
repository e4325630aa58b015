#pragma once

#include "engine/ui/Pointer.h"

namespace engine
{

// Tracks a finger or a mouse button, and sends pointer events to the elements under it.
class PointerTracker
{
public:
	PointerTracker(int inPointerId, PointerButton inButton);

	int PointerId() const { return m_Event.PointerId; }
	// Whether it is over an element that blocks pointers.
	bool IsOverElement() const { return m_IsOverElement; }
	SceneObject* Hit() const { return m_Event.Hit.Get(); }

	// `inHit` is the element at that position, or nullptr.
	void MoveTo(Vector2 inPosition, SceneObject* inHit);
	void Press();
	// A cancelled press causes no click.
	void Release(bool inIsCanceled = false);
	// Updates the hovered element. `inIsThere` is false for an absent mouse and for lifted fingers.
	void Hover(bool inIsThere);
	void Scroll(Vector2 inNotches);

private:
	void Drag();

	PointerEvent m_Event;
	bool m_IsOverElement = false;
	bool m_IsDown = false;
	Ref<SceneObject> m_Pressed; // received the press
	Ref<SceneObject> m_Clicked; // clicked if the pointer is released over it
	Ref<SceneObject> m_Dragged;
	Ref<SceneObject> m_Hovered;
};

} // namespace engine
