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

// What a finger or the mouse does to a screen element.
struct PointerEvent
{
	static constexpr int MOUSE = -1;

	int PointerId = MOUSE; // or the finger's
	PointerButton Button = PointerButton::Left;
	Vector2 Position; // pixels from the lower left
	Vector2 Delta;    // since the last frame
	Vector2 PressPosition;
	Vector2 Scroll;       // notches; up is positive
	Ref<SceneObject> Hit; // under the pointer now
	Ref<SceneObject> PressHit;
	Ref<Camera> PressCamera; // through which it was pressed; none on an overlay
	bool IsDragging = false;
};

// Components take part by deriving from these as well. A pointer looks for the nearest component that takes its event,
// from the element that it meets up through the parents; without an element under it, from the collider that a camera
// shows there.
class PressTarget
{
public:
	virtual void HandlePointerDown(const PointerEvent&) {}
	// Tells the object that was pressed, wherever the pointer is by then.
	virtual void HandlePointerUp(const PointerEvent&) {}

protected:
	~PressTarget() = default;
};

// Pressed and let go over the same target without a drag.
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
