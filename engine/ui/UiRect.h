#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <array>

namespace engine
{

class ValueSource;

// Where a rectangle hangs on its parent's, as parts of the parent's size. In files: the name of a place, or the four
// numbers of Min and Max. The names are TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom and
// BottomRight for a single point; LeftEdge, RightEdge, TopEdge, BottomEdge, Row and Column for a line that is as long
// as the parent; Fill for all of it.
struct UiAnchors
{
	Vector2 Min{0.5f, 0.5f};
	Vector2 Max{0.5f, 0.5f};
};
void ReadValue(const ValueSource& inSource, UiAnchors& outValue);

// Distances from the parent's edges; in files "left bottom right top".
struct UiMargins
{
	float Left = 0.0f;
	float Bottom = 0.0f;
	float Right = 0.0f;
	float Top = 0.0f;
};
void ReadValue(const ValueSource& inSource, UiMargins& outValue);

// The rectangle of a screen element, which hangs on its parent's rectangle. Every object below a canvas has one. It
// sets the object's local position; whoever moves the object moves the rectangle. Lengths are canvas units, y up.
//
//     <UiRect Anchors="TopLeft" Position="40 -30" Size="300 80"/>      the pivot goes with a named anchor
//     <UiRect Anchors="Fill" Margins="10 10 10 10"/>
class UiRect final : public Component
{
public:
	void HandleCreated() override;

	const UiAnchors& Anchors() const;
	void SetAnchors(Vector2 inMin, Vector2 inMax);
	// The point of the rectangle that is its object's position, 0..1; it turns and grows around it.
	Vector2 Pivot() const;
	void SetPivot(Vector2 inPivot);
	// The pivot's place, counted from the anchors.
	Vector2 AnchoredPosition() const;
	void SetAnchoredPosition(Vector2 inPosition);
	// How much larger it is than the span of its anchors; just its size when they are a point.
	Vector2 SizeDelta() const;
	void SetSizeDelta(Vector2 inSize);
	// Its lower left corner counted from the lower anchors, and its upper right one from the upper anchors.
	Vector2 OffsetMin() const;
	void SetOffsetMin(Vector2 inOffset);
	Vector2 OffsetMax() const;
	void SetOffsetMax(Vector2 inOffset);

	Vector2 Size() const;
	// Whatever the anchors are.
	void SetSize(Vector2 inSize);
	// In its own space, where the pivot is at 0.
	Rect Local() const;
	// Lower left, upper left, upper right, lower right.
	std::array<Vector3, 4> WorldCorners() const;

	static void Describe(TypeDescription& outType);
};

} // namespace engine
