#pragma once

#include "engine/ui/VirtualizedList.h"
#include "game/menus/social/ExpandOnClick.h"

#include <algorithm>
#include <utility>
#include <vector>

// Virtualized list of records: only visible records have a row object. Its component gets the record through `SetData`.
template <class Record, class RowComponent>
class VirtualizedRows : public engine::VirtualizedList
{
public:
	void HandleCreated() override { OnRowBound.Add(this, &VirtualizedRows::BindRow); }

	const std::vector<Record>& Items() const { return m_Items; }
	void SetItems(std::vector<Record> inItems)
	{
		m_Items = std::move(inItems);
		Reset(static_cast<int>(m_Items.size()));
	}
	void ClearItems() { SetItems({}); }

	// --- Not called yet ---
	void AddItemsAt(int inIndex, const std::vector<Record>& inItems)
	{
		const int index = std::clamp(inIndex, 0, Count());
		m_Items.insert(m_Items.begin() + index, inItems.begin(), inItems.end());
		Insert(index, static_cast<int>(inItems.size()));
	}
	void RemoveItemFrom(int inIndex, int inCount)
	{
		const int begin = std::clamp(inIndex, 0, Count());
		const int end = std::clamp(begin + inCount, begin, Count());
		m_Items.erase(m_Items.begin() + begin, m_Items.begin() + end);
		Remove(begin, end - begin);
	}

private:
	void BindRow(engine::SceneObject& outRow, int inItem)
	{
		outRow.GetComponent<RowComponent>()->SetData(m_Items[static_cast<std::size_t>(inItem)]);
		if (auto* expander = outRow.GetComponent<ExpandOnClick>())
		{
			expander->SetExpanded(RowHeight(inItem) > DefaultRowHeight());
		}
	}

	std::vector<Record> m_Items;
};
