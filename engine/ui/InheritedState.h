#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/maths/Shapes.h"

namespace engine
{

class Canvas;
class SceneObject;
class UiRect;

// 2D transform of an element in the drawing of its canvas: its position and its unit vectors.
struct ElementTransform
{
	Vector2 Origin;
	Vector2 Right{1.0f, 0.0f};
	Vector2 Up{0.0f, 1.0f};

	Vector2 ToDrawing(Vector2 inLocal) const { return Origin + Right * inLocal.X + Up * inLocal.Y; }
	Vector2 ToLocal(Vector2 inPoint) const;
	// Returns the axis-aligned bounding box.
	Rect ToDrawing(const Rect& inLocal) const;
};

// Coordinates of a canvas's drawing: pixels on an overlay, canvas units otherwise.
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

// What an element inherits from all objects above it: opacity, pointer blocking and clipping.
struct InheritedState
{
	float Alpha = 1.0f;
	bool BlocksPointers = true;
	Rect Clip{-1e6f, -1e6f, 2e6f, 2e6f};

	// For a canvas that is drawn separately: the groups above count, but masks do not.
	static InheritedState Above(const SceneObject& inObject);
	// Whether the groups on it and above it let it react.
	static bool IsInteractable(const SceneObject& inObject);
	// Whether it or an object above it is closing.
	static bool IsClosing(const SceneObject& inObject);
	void AddGroup(const UiRect& inRect);
	void AddMask(UiRect& inRect, const CanvasPlane& inPlane);
};

} // namespace engine
