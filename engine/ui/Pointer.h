#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"

namespace engine
{

class Camera;

enum class PointerButton
{
	Left,
	Right,
	Middle
};

// What a finger or the mouse does to a UI element.
struct PointerEvent
{
	static constexpr int MOUSE = -1;

	int PointerId = MOUSE; // or the finger's ID
	PointerButton Button = PointerButton::Left;
	Vector2 Position; // pixels from the lower left
	Vector2 Delta;    // since the last frame
	Vector2 PressPosition;
	Vector2 Scroll;       // wheel notches; up is positive
	Ref<SceneObject> Hit; // under the pointer now
	Ref<SceneObject> PressHit;
	Ref<Camera> PressCamera; // camera of the pressed canvas; nullptr for overlays
	bool IsDragging = false;
};

// Interfaces for components that handle pointer events. An event goes to the nearest component with the interface, from
// the element under the pointer up through its parents. Without a UI element there, presses and clicks go to the
// collider that a camera shows there.
class PressTarget
{
public:
	virtual void HandlePointerDown(const PointerEvent&) {}
	// Sent to the object that was pressed, wherever the pointer is by then.
	virtual void HandlePointerUp(const PointerEvent&) {}

protected:
	~PressTarget() = default;
};

// Pressed and released over the same target, unless the press became a drag of another object.
class ClickTarget
{
public:
	virtual void HandlePointerClick(const PointerEvent&) = 0;

protected:
	~ClickTarget() = default;
};

class HoverTarget
{
public:
	virtual void HandlePointerEntered(const PointerEvent&) {}
	virtual void HandlePointerLeft(const PointerEvent&) {}

protected:
	~HoverTarget() = default;
};

class DragTarget
{
public:
	virtual void HandleDragBegan(const PointerEvent&) {}
	virtual void HandleDragged(const PointerEvent&) = 0;
	virtual void HandleDragEnded(const PointerEvent&) {}

protected:
	~DragTarget() = default;
};

class ScrollTarget
{
public:
	virtual void HandleScrolled(const PointerEvent&) = 0;

protected:
	~ScrollTarget() = default;
};

} // namespace engine
