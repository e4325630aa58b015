#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <array>

namespace engine
{

class Canvas;
class CanvasGroup;
class Graphic;
class LayoutGroup;
class RectFitter;
class RectMask;
class ValueSource;

// Anchors of a rectangle on its parent's, as fractions of the parent's size. In files: a name, or the four numbers of
// Min and Max. The names are TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom and BottomRight for a
// single point; LeftEdge, RightEdge, TopEdge, BottomEdge, Row and Column for a line as long as the parent; Fill for all
// of it.
struct UiAnchors
{
	Vector2 Min{0.5f, 0.5f};
	Vector2 Max{0.5f, 0.5f};
};
void ReadValue(const ValueSource& inSource, UiAnchors& outValue);

// Distances from the edges; in files "left bottom right top".
struct UiMargins
{
	float Left = 0.0f;
	float Bottom = 0.0f;
	float Right = 0.0f;
	float Top = 0.0f;
};
void ReadValue(const ValueSource& inSource, UiMargins& outValue);

// The rectangle of a UI element, anchored to its parent's. Every element on a canvas has one. It sets the object's
// local position; moving the object moves the rectangle. Lengths are in canvas units, y up.
//
//     <UiRect Anchors="TopLeft" Position="40 -30" Size="300 80"/>
//     <UiRect Anchors="BottomEdge" Margins="10 0 10 0" Size="0 80"/>
//
// In a file, Margins set the sides that stretch with the parent, Position and Size the others. The pivot is in the
// middle of the anchors unless it is given.
class UiRect final : public Component
{
public:
	UiRect();

	void HandleCreated() override { Prepare(); }

	// Find returns nullptr if the object has no rectangle; Get adds one.
	static UiRect* Find(const SceneObject& inObject);
	static UiRect& Get(SceneObject& inObject);

	const UiAnchors& Anchors() const { return m_Anchors; }
	void SetAnchors(Vector2 inMin, Vector2 inMax);
	// Point of the rectangle that is at its object's position, 0 to 1. Rotation and scale are relative to it.
	Vector2 Pivot();
	void SetPivot(Vector2 inPivot);
	// Position of the pivot relative to the anchors.
	Vector2 AnchoredPosition();
	void SetAnchoredPosition(Vector2 inPosition);
	// Size of the rectangle minus the span of its anchors; simply the size if the anchors are a point.
	Vector2 SizeDelta();
	void SetSizeDelta(Vector2 inSize);
	// The lower left corner relative to the lower anchors, and the upper right corner relative to the upper ones.
	Vector2 OffsetMin();
	void SetOffsetMin(Vector2 inOffset);
	Vector2 OffsetMax();
	void SetOffsetMax(Vector2 inOffset);

	Vector2 Size();
	// Sets the size, whatever the anchors are.
	void SetSize(Vector2 inSize);
	// In its own coordinates, with the pivot at 0.
	Rect Local();
	// Lower left, upper left, upper right, lower right.
	std::array<Vector3, 4> WorldCorners();

	// The object's enabled UI components, cached to avoid lookups in each frame.
	struct UiParts
	{
		engine::Canvas* Canvas = nullptr;
		CanvasGroup* Group = nullptr;
		engine::Graphic* Graphic = nullptr;
		LayoutGroup* Layout = nullptr;
		RectFitter* Fitter = nullptr;
		RectMask* Mask = nullptr;
	};
	const UiParts& Parts() const { return m_Parts; }

	static void Describe(TypeDescription& outType);

private:
	// They register themselves in m_Parts.
	friend class Canvas;
	friend class CanvasGroup;
	friend class Graphic;
	friend class LayoutGroup;
	friend class RectFitter;
	friend class RectMask;

	// Everything that reads or changes the rectangle calls this first, to take over changes of the object's position or
	// parent.
	void Prepare();
	void ApplyObjectMove();
	// Moves the object to the rectangle's position, and updates its children.
	void Place();
	void PlaceChildren();
	Vector2 ParentSize() const;
	// In the parent's coordinates.
	Vector2 AnchorPoint() const;

	UiAnchors m_Anchors;
	Vector2 m_Pivot; // NaN: the middle of the anchors
	Vector2 m_Position;
	Vector2 m_SizeDelta{100.0f, 100.0f};
	UiMargins m_Margins;

	bool m_IsPrepared = false;
	Vector2 m_Size;
	Vector2 m_Placed;                            // the object's position as last set here
	const SceneObject* m_PlacedParent = nullptr; // only compared, never dereferenced
	UiParts m_Parts;
};

} // namespace engine
