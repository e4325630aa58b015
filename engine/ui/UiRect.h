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

// Distances from the edges; in files "left bottom right top".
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
//     <UiRect Anchors="TopLeft" Position="40 -30" Size="300 80"/>
//     <UiRect Anchors="BottomEdge" Margins="10 0 10 0" Size="0 80"/>
//
// In a file, sides that stretch with the parent are told by Margins and the others by Position and Size; the pivot is
// in the middle of the anchors unless it is given.
class UiRect final : public Component
{
public:
	UiRect();

	void HandleCreated() override { Prepare(); }

	// The rectangle of an object; Get gives it one when it has none.
	static UiRect* Find(const SceneObject& inObject);
	static UiRect& Get(SceneObject& inObject);

	const UiAnchors& Anchors() const { return m_Anchors; }
	void SetAnchors(Vector2 inMin, Vector2 inMax);
	// The point of the rectangle that is its object's position, 0..1; it turns and grows around it.
	Vector2 Pivot();
	void SetPivot(Vector2 inPivot);
	// The pivot's place, counted from the anchors.
	Vector2 AnchoredPosition();
	void SetAnchoredPosition(Vector2 inPosition);
	// How much larger it is than the span of its anchors; just its size when they are a point.
	Vector2 SizeDelta();
	void SetSizeDelta(Vector2 inSize);
	// Its lower left corner counted from the lower anchors, and its upper right one from the upper anchors.
	Vector2 OffsetMin();
	void SetOffsetMin(Vector2 inOffset);
	Vector2 OffsetMax();
	void SetOffsetMax(Vector2 inOffset);

	Vector2 Size();
	// Whatever the anchors are.
	void SetSize(Vector2 inSize);
	// In its own space, where the pivot is at 0.
	Rect Local();
	// Lower left, upper left, upper right, lower right.
	std::array<Vector3, 4> WorldCorners();

	// What the object shows and does while that is switched on, so that nobody has to search for it in each frame.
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
	// They enter themselves among the parts.
	friend class Canvas;
	friend class CanvasGroup;
	friend class Graphic;
	friend class LayoutGroup;
	friend class RectFitter;
	friend class RectMask;

	// Everything that reads or changes the rectangle begins here: it takes over what was done to the object meanwhile.
	void Prepare();
	void TakeMove();
	// Puts the object where the rectangle says, and what hangs on it after it.
	void Place();
	void PlaceChildren();
	Vector2 ParentSize() const;
	// Seen from the parent.
	Vector2 AnchorPoint() const;

	UiAnchors m_Anchors;
	Vector2 m_Pivot; // not a number follows the anchors
	Vector2 m_Position;
	Vector2 m_SizeDelta{100.0f, 100.0f};
	UiMargins m_Margins;

	bool m_IsPrepared = false;
	Vector2 m_Size;
	Vector2 m_Placed;                            // where the object was put last
	const SceneObject* m_PlacedParent = nullptr; // only compared
	UiParts m_Parts;
};

} // namespace engine
