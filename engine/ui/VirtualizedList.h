#pragma once

#include "engine/core/Event.h"
#include "engine/core/Template.h"
#include "engine/ui/ScrollView.h"

#include <vector>

namespace engine
{

// List virtualization (view recycling): a scroll view for any number of rows that creates objects only for visible
// rows, and reuses them for other items.
class VirtualizedList : public ScrollView
{
public:
	void HandleLateUpdate() override;

	// Raised when a row's object was created. It is active.
	Event<SceneObject&> OnRowMade;
	// Raised when a row has to show the item of this index. Set all of its content, because rows are reused.
	Event<SceneObject&, int> OnRowBound;

	int Count() const { return static_cast<int>(m_Heights.size()); }
	// Replaces all items and scrolls to the top.
	void Reset(int inCount);
	void Insert(int inIndex, int inCount);
	void Remove(int inIndex, int inCount);
	// Updates the visible rows.
	void Refresh();

	// Height of a single row, for rows that expand and collapse.
	float RowHeight(int inIndex) const { return m_Heights[static_cast<std::size_t>(inIndex)]; }
	void SetRowHeight(int inIndex, float inHeight);
	float DefaultRowHeight() const { return m_RowHeight; }
	// Returns -1 if the object shows no item.
	int ItemOf(const SceneObject& inRow) const;
	void ScrollTo(int inIndex);

	static void Describe(TypeDescription& outType);

private:
	struct Row
	{
		Ref<SceneObject> Object;
		int Item = -1; // -1: free for another item
	};

	void ShowRows();
	void ShowItem(int inItem, float inTop);
	void FitContent();
	float TopOf(int inIndex) const;
	float ViewHeight() const;

	Template m_RowTemplate;
	float m_RowHeight = 110.0f;
	float m_RowSpacing = 0.0f;
	std::vector<float> m_Heights;
	std::vector<Row> m_Rows;
};

} // namespace engine
