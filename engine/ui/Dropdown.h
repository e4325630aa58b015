#pragma once

#include "engine/core/Template.h"
#include "engine/ui/Selectable.h"

#include <string>

namespace engine
{

class Label;

// Drop-down menu (combo box): one of several texts, chosen from a list.
class Dropdown : public Selectable, public ClickTarget
{
public:
	void HandleCreated() override;
	void HandleDisabled() override;

	// Raised only if the value has changed.
	Event<int> OnValueChanged;

	const std::vector<std::string>& Options() const { return m_Options; }
	void SetOptions(std::vector<std::string> inOptions);
	void RemoveOption(int inIndex);
	int Value() const { return m_Value; }
	void SetValue(int inIndex);
	void SetValueSilently(int inIndex);

	void Open();
	// Closes the open list. Returns false if there is none. The back key calls it first, because the list lies over
	// everything else.
	static bool CloseAny();
	void Close();
	bool IsOpen() const { return m_Blocker.Get() != nullptr; }

	void HandlePointerClick(const PointerEvent& inEvent) override;
	void HandleSubmit() override;

	static void Describe(TypeDescription& outType);

private:
	void Change(int inIndex, bool inNotifies);
	void AddRow(int inIndex);
	void ShowCaption();

	std::vector<std::string> m_Options;
	int m_Value = 0;
	Ref<Label> m_Caption;
	Ref<SceneObject> m_List;      // visible while it is open
	Ref<SceneObject> m_RowParent; // parent of the rows; m_List if not set
	Template m_Row;               // template: button or toggle with a label
	Ref<SceneObject> m_Blocker;
	std::vector<Ref<SceneObject>> m_Rows;
	std::vector<UiAction> m_Changed;
};

} // namespace engine
