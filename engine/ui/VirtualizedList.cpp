#include "engine/ui/VirtualizedList.h"

#include "engine/core/Fields.h"
#include "engine/ui/UiRect.h"

#include <algorithm>
#include <numeric>

namespace engine
{

namespace
{
const Registration<VirtualizedList> VIRTUALIZED_LIST_REGISTRATION("VirtualizedList");
} // namespace

void VirtualizedList::HandleLateUpdate()
{
	ScrollView::HandleLateUpdate();
	ShowRows();
}

void VirtualizedList::Reset(int inCount)
{
	m_Heights.assign(static_cast<std::size_t>(std::max(inCount, 0)), m_RowHeight);
	Refresh();
	SetVerticalPosition(1.0f);
	ShowRows();
}

void VirtualizedList::Insert(int inIndex, int inCount)
{
	m_Heights.insert(m_Heights.begin() + std::clamp(inIndex, 0, Count()),
	                 static_cast<std::size_t>(std::max(inCount, 0)), m_RowHeight);
	Refresh();
	ShowRows();
}

void VirtualizedList::Remove(int inIndex, int inCount)
{
	const int begin = std::clamp(inIndex, 0, Count());
	const int end = std::clamp(begin + inCount, begin, Count());
	m_Heights.erase(m_Heights.begin() + begin, m_Heights.begin() + end);
	Refresh();
	ShowRows();
}

void VirtualizedList::Refresh()
{
	for (Row& row : m_Rows)
	{
		row.Item = -1;
	}
	FitContent();
}

void VirtualizedList::FitContent()
{
	if (UiRect* content = Content())
	{
		const float rows = std::accumulate(m_Heights.begin(), m_Heights.end(), 0.0f);
		const float top = content->Holder().LocalPosition().Y + content->Local().Top();
		content->SetSize({content->Size().X, rows + m_RowSpacing * static_cast<float>(std::max(Count() - 1, 0))});
		// Keeps the content's top edge in place.
		const float grown = content->Holder().LocalPosition().Y + content->Local().Top() - top;
		content->SetAnchoredPosition(content->AnchoredPosition() - Vector2{0.0f, grown});
	}
}

void VirtualizedList::SetRowHeight(int inIndex, float inHeight)
{
	if (inIndex >= 0 && inIndex < Count())
	{
		m_Heights[static_cast<std::size_t>(inIndex)] = inHeight;
		FitContent();
		ShowRows();
	}
}

int VirtualizedList::ItemOf(const SceneObject& inRow) const
{
	const auto found = std::find_if(m_Rows.begin(), m_Rows.end(), [&](const Row& row) { return row.Object == &inRow; });
	return found != m_Rows.end() ? found->Item : -1;
}

void VirtualizedList::ScrollTo(int inIndex)
{
	if (UiRect* content = Content())
	{
		const float place = TopOf(std::clamp(inIndex, 0, std::max(Count() - 1, 0)));
		const float hidden = content->Size().Y - ViewHeight();
		SetVerticalPosition(hidden > 0.0f ? std::clamp(1.0f - place / hidden, 0.0f, 1.0f) : 1.0f);
		ShowRows();
	}
}

float VirtualizedList::TopOf(int inIndex) const
{
	return std::accumulate(m_Heights.begin(), m_Heights.begin() + inIndex, 0.0f) +
	       m_RowSpacing * static_cast<float>(inIndex);
}

float VirtualizedList::ViewHeight() const
{
	return ViewArea().Size().Y;
}

void VirtualizedList::ShowRows()
{
	UiRect* content = Content();
	if (content == nullptr || !m_RowTemplate)
	{
		return;
	}
	// Distance from the content's top edge down to the view's.
	const float above = content->Holder().LocalPosition().Y + content->Local().Top() - ViewArea().Local().Top();
	// A row that only touches the edge is not visible.
	constexpr float TOUCH = 0.05f;
	const float begin = above + TOUCH;
	const float end = above + ViewHeight() - TOUCH;
	int first = 0;
	float top = 0.0f;
	while (first < Count() && top + RowHeight(first) < begin)
	{
		top += RowHeight(first) + m_RowSpacing;
		++first;
	}
	int last = first;
	for (float bottom = top; last < Count() && bottom < end; ++last)
	{
		bottom += RowHeight(last) + m_RowSpacing;
	}
	for (Row& row : m_Rows)
	{
		row.Item = row.Item >= first && row.Item < last ? row.Item : -1;
	}
	for (int item = first; item < last; ++item)
	{
		ShowItem(item, top);
		top += RowHeight(item) + m_RowSpacing;
	}
	for (const Row& row : m_Rows)
	{
		if (row.Item < 0 && row.Object)
		{
			row.Object->SetActive(false);
		}
	}
}

void VirtualizedList::ShowItem(int inItem, float inTop)
{
	auto row = std::find_if(m_Rows.begin(), m_Rows.end(), [inItem](const Row& r) { return r.Item == inItem; });
	const bool isNew = row == m_Rows.end();
	if (isNew)
	{
		row = std::find_if(m_Rows.begin(), m_Rows.end(), [](const Row& r) { return r.Item < 0; });
		if (row == m_Rows.end())
		{
			row = m_Rows.insert(row, {m_RowTemplate.Instantiate(&Content()->Holder()), -1});
			OnRowMade(*row->Object);
		}
		row->Item = inItem;
		row->Object->SetActive(true);
	}
	SceneObject& object = *row->Object;
	UiRect& area = UiRect::Get(object);
	area.SetAnchors({0.0f, 1.0f}, {1.0f, 1.0f});
	area.SetPivot({0.5f, 1.0f});
	area.SetAnchoredPosition({0.0f, -inTop});
	area.SetSizeDelta({0.0f, RowHeight(inItem)});
	if (isNew)
	{
		OnRowBound(object, inItem);
	}
}

void VirtualizedList::Describe(TypeDescription& outType)
{
	ScrollView::Describe(outType);
	outType.Field("Row", &VirtualizedList::m_RowTemplate);
	outType.Field("RowHeight", &VirtualizedList::m_RowHeight);
	outType.Field("RowSpacing", &VirtualizedList::m_RowSpacing);
}

} // namespace engine
