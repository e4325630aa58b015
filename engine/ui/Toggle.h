#pragma once

#include "engine/ui/Selectable.h"

namespace engine
{

class Toggle;

// Radio group: at most one of its toggles is on.
class ToggleGroup final : public Component
{
public:
	// Whether all toggles may be off.
	bool AllowsNone() const { return m_AllowsNone; }
	Toggle* ActiveToggle() const;
	std::vector<Toggle*> Toggles() const;

	static void Describe(TypeDescription& outType);

private:
	friend class Toggle;

	bool m_AllowsNone = false;
	std::vector<Ref<Toggle>> m_Toggles;
};

// A switch or checkbox that is on or off. Setting its current state does nothing.
class Toggle : public Selectable, public ClickTarget
{
public:
	void HandleEnabled() override;
	void HandleDisabled() override;

	Event<bool> OnValueChanged;

	bool IsOn() const { return m_IsOn; }
	void SetOn(bool inIsOn);
	ToggleGroup* Group() const { return m_Group.Get(); }
	void SetGroup(ToggleGroup* inGroup);

	void HandlePointerClick(const PointerEvent& inEvent) override;
	void HandleSubmit() override;

	static void Describe(TypeDescription& outType);

private:
	friend class ToggleGroup;

	void Change(bool inIsOn, bool inNotifies);
	void ShowMark(bool inIsAtOnce);

	bool m_IsOn = false;
	Ref<Graphic> m_Mark; // visible while the toggle is on
	Ref<ToggleGroup> m_Group;
	std::vector<UiAction> m_Changed;
};

} // namespace engine
