#pragma once

#include "engine/core/Event.h"
#include "engine/core/Template.h"
#include "engine/ui/ScrollView.h"

#include <vector>

namespace engine
{

// A scroll view for any number of rows, with objects only for those in sight. A row's object is made once and then
// shows one item after another.
class VirtualizedList : public ScrollView
{
public:
	void HandleLateUpdate() override;

	// A row has been made; it is active.
	Event<SceneObject&> OnRowMade;
	// The row is to show the item of this index. Everything of it must be set anew.
	Event<SceneObject&, int> OnRowBound;

	int Count() const { return static_cast<int>(m_Heights.size()); }
	// All items are new ones; begins at the top.
	void Reset(int inCount);
	void Insert(int inIndex, int inCount);
	void Remove(int inIndex, int inCount);
	// Shows the items in sight anew.
	void Refresh();

	// Rows can be opened and closed, one by one.
	float RowHeight(int inIndex) const { return m_Heights[static_cast<std::size_t>(inIndex)]; }
	void SetRowHeight(int inIndex, float inHeight);
	float DefaultRowHeight() const { return m_RowHeight; }
	// -1 for an object that shows no item.
	int ItemOf(const SceneObject& inRow) const;
	void ScrollTo(int inIndex);

	static void Describe(TypeDescription& outType);

private:
	struct Row
	{
		Ref<SceneObject> Object;
		int Item = -1; // -1 is free for another one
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
