#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/maths/Shapes.h"

namespace engine
{

class Canvas;
class SceneObject;
class UiRect;

// Where an element stands in the drawing of its canvas: its middle and what one unit right and up is there.
struct ElementTransform
{
	Vector2 Origin;
	Vector2 Right{1.0f, 0.0f};
	Vector2 Up{0.0f, 1.0f};

	Vector2 ToDrawing(Vector2 inLocal) const { return Origin + Right * inLocal.X + Up * inLocal.Y; }
	Vector2 ToLocal(Vector2 inPoint) const;
	// An upright rectangle around it.
	Rect ToDrawing(const Rect& inLocal) const;
};

// The plane of a canvas's drawing: pixels on an overlay, the canvas's own units elsewhere.
class CanvasPlane
{
public:
	explicit CanvasPlane(const Canvas& inRoot);

	bool IsInWorld() const { return m_IsInWorld; }
	ElementTransform PlaceOf(const SceneObject& inObject) const;
	Vector2 ToDrawing(const Vector3& inWorld) const;

private:
	bool m_IsInWorld;
	Vector3 m_Origin;
	Quaternion m_Rotation;
	float m_Scale = 1.0f;
};

// What an element takes over from everything above it.
struct InheritedState
{
	float Alpha = 1.0f;
	bool BlocksPointers = true;
	Rect Clip{-1e6f, -1e6f, 2e6f, 2e6f};

	// For a canvas that is drawn by itself: only groups reach into it, masks do not.
	static InheritedState Above(const SceneObject& inObject);
	// Whether the groups above it and on it let it be used.
	static bool IsInteractable(const SceneObject& inObject);
	// Whether it or something above it is on its way out.
	static bool IsClosing(const SceneObject& inObject);
	void AddGroup(const UiRect& inRect);
	void AddMask(UiRect& inRect, const CanvasPlane& inPlane);
};

} // namespace engine
