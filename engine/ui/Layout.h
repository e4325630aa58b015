#pragma once

#include "engine/core/Component.h"
#include "engine/ui/UiRect.h"

namespace engine
{

// Sizes of an element for layout groups. A value below 0 leaves it to the element's content.
class LayoutElement final : public Component
{
public:
	Vector2 MinSize() const { return m_MinSize; }
	Vector2 PreferredSize() const { return m_PreferredSize; }
	void SetPreferredWidth(float inWidth) { m_PreferredSize.X = inWidth; }
	// The element's share of the free space, relative to its neighbours'.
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

// Arranges the active children of its object, once a frame before rendering.
class LayoutGroup : public Component
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	const UiMargins& Padding() const { return m_Padding; }
	void SetPadding(const UiMargins& inPadding) { m_Padding = inPadding; }
	Vector2 Spacing() const { return m_Spacing; }
	void SetSpacing(Vector2 inSpacing) { m_Spacing = inSpacing; }

	// The size needed for all children.
	virtual Vector2 PreferredSize() = 0;
	virtual void Arrange() = 0;

	static void Describe(TypeDescription& outType);

protected:
	// In hierarchy order, without ignored elements.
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
	// Moves the element's lower left corner to a position in the group's rectangle.
	void PutAt(UiRect& outElement, Vector2 inCorner) const;
	// Without the padding.
	Rect InnerArea() const;

	UiMargins m_Padding;
	Vector2 m_Spacing;
	Vector2 m_Align{0.0f, 1.0f}; // 0: left or bottom, 1: right or top
};

// Arranges the children in a row or a column.
class LineLayout : public LayoutGroup
{
public:
	Vector2 PreferredSize() override;
	void Arrange() override;

	static void Describe(TypeDescription& outType);

protected:
	explicit LineLayout(bool inIsVertical) : m_IsVertical(inIsVertical) {}

private:
	// The component of a size along the line, and across it.
	float& Along(Vector2& inSize) const { return m_IsVertical ? inSize.Y : inSize.X; }
	float& Across(Vector2& inSize) const { return m_IsVertical ? inSize.X : inSize.Y; }
	Vector2 SizeOf(UiRect& inElement) const;

	bool m_IsVertical;
	bool m_IsReversed = false;
	// Whether the group sets the children's widths and heights; otherwise they keep their own.
	bool m_SetsWidth = false;
	bool m_SetsHeight = false;
	bool m_Expands = false; // all children share the free space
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

// Arranges the children in a grid of equal cells.
class GridLayout final : public LayoutGroup
{
public:
	Vector2 CellSize() const { return m_CellSize; }
	void SetCellSize(Vector2 inSize) { m_CellSize = inSize; }
	LayoutCorner StartCorner() const { return m_StartCorner; }
	// 0: as many as fit.
	int Columns() const { return m_Columns; }
	void SetColumns(int inColumns) { m_Columns = inColumns; }

	Vector2 PreferredSize() override;
	void Arrange() override;

	static void Describe(TypeDescription& outType);

private:
	int CountColumns() const;
	Vector2 ArrangedCellSize() const;

	Vector2 m_CellSize{100.0f, 100.0f};
	bool m_FillsWidth = false; // widens the cells to fill the row
	LayoutCorner m_StartCorner = LayoutCorner::TopLeft;
	int m_Columns = 0;
};

// Changes the size of its own rectangle, before the children are arranged.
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

// Keeps the aspect ratio of its rectangle, as large as its parent allows.
class AspectFitter final : public RectFitter
{
public:
	// Width divided by height.
	float Aspect() const { return m_Aspect; }
	void SetAspect(float inAspect) { m_Aspect = inAspect; }
	void Fit() override;
	static void Describe(TypeDescription& outType);

private:
	float m_Aspect = 1.0f;
	bool m_Covers = false; // covers the parent instead of fitting inside
};

class Layout
{
public:
	// Arranges everything below the object immediately, for code that reads sizes in the same frame.
	static void Rebuild(SceneObject& inObject);
	// Returns an element's preferred size: from its LayoutElement, its group or its graphic.
	static Vector2 PreferredSize(UiRect& inElement);

	// Called once a frame, for all canvases.
	static void ArrangeAll();
};

} // namespace engine
