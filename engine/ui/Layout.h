#pragma once

#include "engine/core/Component.h"
#include "engine/ui/UiRect.h"

namespace engine
{

// What a layout group is to know of an element. Less than 0 leaves it to the graphic.
class LayoutElement final : public Component
{
public:
	Vector2 MinSize() const { return m_MinSize; }
	Vector2 PreferredSize() const { return m_PreferredSize; }
	void SetPreferredWidth(float inWidth) { m_PreferredSize.X = inWidth; }
	// Its share of the room that is left.
	Vector2 Flexible() const { return m_Flexible; }
	bool IsIgnored() const { return m_IsIgnored; }

	static void Describe(TypeDescription& outType);

private:
	Vector2 m_MinSize{-1.0f, -1.0f};
	Vector2 m_PreferredSize{-1.0f, -1.0f};
	Vector2 m_Flexible;
	bool m_IsIgnored = false;
};

enum class LayoutCorner
{
	TopLeft,
	TopRight,
	BottomLeft,
	BottomRight
};

// Puts the active children of its object in order, once a frame before the drawing.
class LayoutGroup : public Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	const UiMargins& Padding() const { return m_Padding; }
	void SetPadding(const UiMargins& inPadding) { m_Padding = inPadding; }
	Vector2 Spacing() const { return m_Spacing; }
	void SetSpacing(Vector2 inSpacing) { m_Spacing = inSpacing; }

	// The size that all children need.
	virtual Vector2 PreferredSize() = 0;
	virtual void Arrange() = 0;

	static void Describe(TypeDescription& outType);

protected:
	// In their order; those that are to be left alone are passed over.
	template <class Visit>
	void ForEachElement(Visit inVisit) const
	{
		for (const SceneObject* child : Holder().Children())
		{
			if (UiRect* element = FindElement(*child))
			{
				inVisit(*element);
			}
		}
	}
	static UiRect* FindElement(const SceneObject& inChild);
	int CountElements() const;
	// Puts the element's lower left corner at a place in the group's own rectangle.
	void PutAt(UiRect& outElement, Vector2 inCorner) const;
	// Without the padding.
	Rect InnerArea() const;

	UiMargins m_Padding;
	Vector2 m_Spacing;
	Vector2 m_Align{0.0f, 1.0f}; // where the children stand when there is room left: 0 left and bottom, 1 right and top
};

// One beside or below the other.
class LineLayout : public LayoutGroup
{
public:
	Vector2 PreferredSize() override;
	void Arrange() override;

	static void Describe(TypeDescription& outType);

protected:
	explicit LineLayout(bool inIsVertical) : m_IsVertical(inIsVertical) {}

private:
	// Along and across the line: what an element takes, and its share of the rest.
	float& Along(Vector2& inSize) const { return m_IsVertical ? inSize.Y : inSize.X; }
	float& Across(Vector2& inSize) const { return m_IsVertical ? inSize.X : inSize.Y; }
	Vector2 SizeOf(UiRect& inElement) const;

	bool m_IsVertical;
	bool m_IsReversed = false;
	// Whether the group sets the children's sizes, along and across; otherwise they keep their own.
	bool m_SetsWidth = false;
	bool m_SetsHeight = false;
	bool m_Expands = false; // all children share the room that is left
};

class HorizontalLayout final : public LineLayout
{
public:
	HorizontalLayout() : LineLayout(false) {}
};

class VerticalLayout final : public LineLayout
{
public:
	VerticalLayout() : LineLayout(true) {}
};

// In rows of equal cells.
class GridLayout final : public LayoutGroup
{
public:
	Vector2 CellSize() const { return m_CellSize; }
	void SetCellSize(Vector2 inSize) { m_CellSize = inSize; }
	LayoutCorner StartCorner() const { return m_StartCorner; }
	// 0 is as many as fit.
	int Columns() const { return m_Columns; }
	void SetColumns(int inColumns) { m_Columns = inColumns; }

	Vector2 PreferredSize() override;
	void Arrange() override;

	static void Describe(TypeDescription& outType);

private:
	int CountColumns() const;
	Vector2 ArrangedCellSize() const;

	Vector2 m_CellSize{100.0f, 100.0f};
	bool m_FillsWidth = false; // cells get wider until nothing is left of a row
	LayoutCorner m_StartCorner = LayoutCorner::TopLeft;
	int m_Columns = 0;
};

// Changes the size of its own rectangle, before its children are put in order.
class RectFitter : public Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	virtual void Fit() = 0;
};

// Gives its rectangle the size that its content prefers.
class SizeFitter final : public RectFitter
{
public:
	void Fit() override;
	static void Describe(TypeDescription& outType);

private:
	bool m_FitsWidth = false;
	bool m_FitsHeight = true;
};

// Keeps the proportions of its rectangle within its parent's.
class AspectFitter final : public RectFitter
{
public:
	// Width to height.
	float Aspect() const { return m_Aspect; }
	void SetAspect(float inAspect) { m_Aspect = inAspect; }
	void Fit() override;
	static void Describe(TypeDescription& outType);

private:
	float m_Aspect = 1.0f;
	bool m_Covers = false; // the whole parent, standing over its edges, instead of staying inside
};

class Layout
{
public:
	// Puts everything below the object in order now, for those who read sizes before the frame ends.
	static void Rebuild(SceneObject& inObject);
	// What an element would like to have: as its layout element, its group or its graphic says.
	static Vector2 PreferredSize(UiRect& inElement);

	// For the frame alone: all canvases.
	static void ArrangeAll();
};

} // namespace engine
