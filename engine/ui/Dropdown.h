#pragma once

#include "engine/core/Template.h"
#include "engine/ui/Selectable.h"

#include <string>

namespace engine
{

class Label;

// One of several texts, chosen from a list that opens.
class Dropdown : public Selectable, public ClickTarget
{
public:
	void HandleCreated() override;
	void HandleDisabled() override;

	// Only when it has changed.
	Event<int> OnValueChanged;

	const std::vector<std::string>& Options() const { return m_Options; }
	void SetOptions(std::vector<std::string> inOptions);
	void RemoveOption(int inIndex);
	int Value() const { return m_Value; }
	void SetValue(int inIndex);
	void SetValueSilently(int inIndex);

	void Open();
	// Whether one was open. The back key belongs to it, as it lies over everything else.
	static bool CloseAny();
	void Close();
	bool IsOpen() const { return m_Blocker.Get() != nullptr; }

	void HandlePointerClick(const PointerEvent& inEvent) override;
	void HandleSubmit() override;

	static void Describe(TypeDescription& outType);

private:
	void Change(int inIndex, bool inTells);
	void AddRow(int inIndex);
	void ShowCaption();

	std::vector<std::string> m_Options;
	int m_Value = 0;
	Ref<Label> m_Caption;
	Ref<SceneObject> m_List;      // seen while it is open
	Ref<SceneObject> m_RowParent; // in the list; the list itself unless it is set
	Template m_Row;               // a button or toggle with a label; the toggle of the present value is on
	Ref<SceneObject> m_Blocker;
	std::vector<Ref<SceneObject>> m_Rows;
	std::vector<UiAction> m_Changed;
};

} // namespace engine
