/*
 * Places the children of a group in a row, a column or a grid. The layout pass calls Arrange,
 * while fitters and outer groups ask for PreferredSize; both go through the same filtered list of
 * children, so they agree on what counts. Positions are worked out in the group's own rectangle,
 * where Y points up, as lower left corners, and PutAt turns them into object positions. Measuring
 * a line can resize its children, since it runs their fitters.
 */
#include "engine/core/Fields.h"
#include "engine/ui/Layout.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

const Registration<HorizontalLayout> HORIZONTAL_LAYOUT("HorizontalLayout");
const Registration<VerticalLayout> VERTICAL_LAYOUT("VerticalLayout");
const Registration<GridLayout> GRID_LAYOUT("GridLayout");

Vector2 Flexible(const UiRect& inElement)
{
	const auto* element = inElement.GetComponent<LayoutElement>();
	// A child without a LayoutElement takes no share of the free space.
	return element != nullptr ? element->Flexible() : Vector2();
}

} // namespace

void LayoutGroup::HandleEnabled()
{
	UiRect::Get(Holder()).m_Parts.Layout = this;
}

void LayoutGroup::HandleDisabled()
{
	UiRect::Get(Holder()).m_Parts.Layout = nullptr;
}

UiRect* LayoutGroup::FindElement(const SceneObject& inChild)
{
	// Tests the child's own active flag, not that of its parents. Destroyed objects can still be
	// in the list of children and must not take up room.
	UiRect* rect = inChild.IsActiveSelf() && !inChild.IsDestroyed() ? UiRect::Find(inChild) : nullptr;
	const auto* element = rect != nullptr ? rect->GetComponent<LayoutElement>() : nullptr;
	// Children without a LayoutElement take part; the component is needed only to opt out or to
	// set sizes.
	return element == nullptr || !element->IsIgnored() ? rect : nullptr;
}

int LayoutGroup::CountElements() const
{
	int count = 0;
	ForEachElement([&count](UiRect&) { ++count; });
	return count;
}

Rect LayoutGroup::InnerArea() const
{
	const Rect area = UiRect::Get(Holder()).Local();
	// Can come out negative when the padding exceeds the rectangle, which is why GridLayout clamps
	// its cell width and column count.
	return {area.X + m_Padding.Left, area.Y + m_Padding.Bottom, area.Width - m_Padding.Left - m_Padding.Right,
	        area.Height - m_Padding.Bottom - m_Padding.Top};
}

void LayoutGroup::PutAt(UiRect& outElement, Vector2 inCorner) const
{
	// Sets the object's position, so that the anchors do not matter.
	const Rect local = outElement.Local();
	SceneObject& object = outElement.Holder();
	const Vector3 position = object.LocalPosition();
	// The local rectangle starts at an offset from the object's origin. An element whose left edge
	// is at -50 needs X = 70 to bring that edge to 20.
	const Vector2 place = inCorner - Vector2{local.X, local.Y};
	// An element that is already in place is not written to again; the Z position is kept in any
	// case.
	if (!(Vector2{position.X, position.Y} == place))
	{
		object.SetLocalPosition({place.X, place.Y, position.Z});
	}
}

void LayoutGroup::Describe(TypeDescription& outType)
{
	outType.Field("Padding", &LayoutGroup::m_Padding);
	outType.Field("Spacing", &LayoutGroup::m_Spacing);
	outType.Field("Align", &LayoutGroup::m_Align);
}

Vector2 LineLayout::SizeOf(UiRect& inElement) const
{
	if (inElement.Parts().Fitter != nullptr)
	{
		// The layout pass reaches the child's fitter only after this group is arranged, so it runs
		// here to give a size that is already right.
		inElement.Parts().Fitter->Fit();
	}
	Vector2 size = inElement.Size();
	if (m_SetsWidth || m_SetsHeight)
	{
		const Vector2 preferred = Layout::PreferredSize(inElement);
		// A dimension that the group does not set stays at the element's own size, even if its
		// content prefers another.
		size = {m_SetsWidth ? preferred.X : size.X, m_SetsHeight ? preferred.Y : size.Y};
	}
	return size;
}

Vector2 LineLayout::PreferredSize()
{
	Vector2 total;
	int count = 0;
	ForEachElement([&](UiRect& inElement) {
		Vector2 size = SizeOf(inElement);
		Along(total) += Along(size);
		Across(total) = std::max(Across(total), Across(size));
		++count;
	});
	// There is one gap fewer than children: three of 40 with a spacing of 10 need 140. The lower
	// bound of 0 keeps an empty group from getting a negative gap, leaving just its padding.
	Along(total) += Along(m_Spacing) * static_cast<float>(std::max(count - 1, 0));
	return total + Vector2{m_Padding.Left + m_Padding.Right, m_Padding.Bottom + m_Padding.Top};
}

void LineLayout::Arrange()
{
	const Rect inner = InnerArea();
	Vector2 room{inner.Width, inner.Height};
	const bool setsAcross = m_IsVertical ? m_SetsWidth : m_SetsHeight;
	const bool setsAlong = m_IsVertical ? m_SetsHeight : m_SetsWidth;
	if (setsAcross)
	{
		// Across the line, every child gets the whole extent. This comes first, because the height of texts depends on
		// their width.
		ForEachElement([&](UiRect& inElement) {
			Vector2 size = inElement.Size();
			Across(size) = Across(room);
			inElement.SetSize(size);
		});
	}
	float needed = 0.0f;
	float shares = 0.0f;
	int count = 0;
	// This pass only adds up; the free space must be known before the first child can be placed.
	ForEachElement([&](UiRect& inElement) {
		Vector2 size = SizeOf(inElement);
		Vector2 flexible = Flexible(inElement);
		needed += Along(size) + (count > 0 ? Along(m_Spacing) : 0.0f);
		shares += m_Expands ? 1.0f : Along(flexible);
		++count;
	});
	const float rest = Along(room) - needed;
	// Space is shared only if the group may set sizes along the line. Children are never shrunk
	// when they need more than there is.
	const bool isShared = setsAlong && shares > 0.0f && rest > 0.0f;
	// Y points up, but columns begin at the top.
	const float align = m_IsVertical ? 1.0f - m_Align.Y : m_Align.X;
	// If the space is not shared, the whole line moves by the alignment. This holds for overflow
	// too: with a rest of -40 and an alignment of 0.5, the line begins at -20 and sticks out by 20
	// at both ends.
	float place = isShared ? 0.0f : rest * align;
	const auto put = [&](UiRect& inElement) {
		Vector2 size = SizeOf(inElement);
		Vector2 flexible = Flexible(inElement);
		Across(size) = setsAcross ? Across(room) : Across(size);
		// With a rest of 100 and shares of 1 and 3, the children grow by 25 and 75. When
		// expanding, each counts as 1, whatever its LayoutElement says.
		Along(size) += isShared ? rest * (m_Expands ? 1.0f : Along(flexible)) / shares : 0.0f;
		// If the group sets neither dimension, children are only moved.
		if (setsAlong || setsAcross)
		{
			inElement.SetSize(size);
		}
		// The place counts from the start of the line. Columns start at the top, so theirs is
		// mirrored: in a room of 100, a first child of 30 begins at 70. Reversing swaps this, so a
		// reversed column runs upwards and a reversed row is mirrored.
		const float begin = m_IsReversed != m_IsVertical ? Along(room) - place - Along(size) : place;
		// Needs no flip for rows, because an alignment of 1 means the top and Y points up.
		const float across = (Across(room) - Across(size)) * (m_IsVertical ? m_Align.X : m_Align.Y);
		PutAt(inElement,
		      m_IsVertical ? Vector2{inner.X + across, inner.Y + begin} : Vector2{inner.X + begin, inner.Y + across});
		place += Along(size) + Along(m_Spacing);
	};
	ForEachElement(put);
}

void LineLayout::Describe(TypeDescription& outType)
{
	// Hides the static Describe of the base class, so the shared fields have to be added by this
	// call.
	LayoutGroup::Describe(outType);
	outType.Field("IsReversed", &LineLayout::m_IsReversed);
	outType.Field("SetsWidth", &LineLayout::m_SetsWidth);
	outType.Field("SetsHeight", &LineLayout::m_SetsHeight);
	outType.Field("Expands", &LineLayout::m_Expands);
}

int GridLayout::CountColumns() const
{
	if (m_Columns > 0)
	{
		return m_Columns;
	}
	// n cells need n - 1 gaps, so one spacing is added to the width before dividing. A width of
	// 320 with cells of 100 and a spacing of 10 gives 330 / 110 = 3 columns. The small addend
	// keeps a rounding error from losing the last column.
	const float fitting = (InnerArea().Width + m_Spacing.X + 0.01f) / (m_CellSize.X + m_Spacing.X);
	// At least one column, because callers divide by the result.
	return std::max(static_cast<int>(fitting), 1);
}

Vector2 GridLayout::ArrangedCellSize() const
{
	const auto columns = static_cast<float>(CountColumns());
	// What the gaps leave, in equal parts: a width of 430 with a spacing of 10 and 4 columns gives
	// 440 / 4 - 10 = 100.
	const float share = (InnerArea().Width + m_Spacing.X) / columns - m_Spacing.X;
	return {m_FillsWidth ? std::max(share, 0.0f) : m_CellSize.X, m_CellSize.Y};
}

Vector2 GridLayout::PreferredSize()
{
	// With an automatic column count this depends on the current width, so the width has to be
	// final before the height is asked for.
	const int columns = CountColumns();
	const Vector2 cell = ArrangedCellSize();
	const int count = CountElements();
	const auto length = [](int inCells, float inCell, float inSpacing) {
		return static_cast<float>(inCells) * (inCell + inSpacing) - (inCells > 0 ? inSpacing : 0.0f);
	};
	// Fewer children than columns make the grid narrower. The rows are rounded up: 7 children in 3
	// columns give (7 + 2) / 3 = 3 rows.
	return {length(std::min(columns, count), cell.X, m_Spacing.X) + m_Padding.Left + m_Padding.Right,
	        length((count + columns - 1) / columns, m_CellSize.Y, m_Spacing.Y) + m_Padding.Bottom + m_Padding.Top};
}

void GridLayout::Arrange()
{
	const Rect inner = InnerArea();
	const int columns = CountColumns();
	const Vector2 cell = ArrangedCellSize();
	const Vector2 size = PreferredSize() - Vector2{m_Padding.Left + m_Padding.Right, m_Padding.Bottom + m_Padding.Top};
	// The block of cells is aligned as a whole, so an incomplete last row stays at the side of the
	// start corner.
	const Vector2 corner{inner.X + (inner.Width - size.X) * m_Align.X, inner.Y + (inner.Height - size.Y) * m_Align.Y};
	const bool fromRight = m_StartCorner == LayoutCorner::TopRight || m_StartCorner == LayoutCorner::BottomRight;
	const bool fromTop = m_StartCorner == LayoutCorner::TopLeft || m_StartCorner == LayoutCorner::TopRight;
	int index = 0;
	ForEachElement([&](UiRect& inElement) {
		const float x = static_cast<float>(index % columns) * (cell.X + m_Spacing.X);
		const float y = static_cast<float>(index / columns) * (cell.Y + m_Spacing.Y);
		if (!(inElement.Size() == cell))
		{
			inElement.SetSize(cell);
		}
		// Rows are counted from the start corner, but corners from the lower left. With two rows
		// of 100 and a spacing of 10, the first row from the top lies at 210 - 0 - 100 = 110 and
		// the second at 0.
		PutAt(inElement, corner + Vector2{fromRight ? size.X - x - cell.X : x, fromTop ? size.Y - y - cell.Y : y});
		++index;
	});
}

void GridLayout::Describe(TypeDescription& outType)
{
	LayoutGroup::Describe(outType);
	outType.Field("CellSize", &GridLayout::m_CellSize);
	outType.Field("StartCorner", &GridLayout::m_StartCorner);
	outType.Field("Columns", &GridLayout::m_Columns);
	outType.Field("FillsWidth", &GridLayout::m_FillsWidth);
}

} // namespace engine
