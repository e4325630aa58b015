#pragma once

#include "engine/ui/Selectable.h"

#include <string>
#include <vector>

class UiToggleGroup;

// Tab of the menus: a toggle with an ID, a name, a sound, and an indicator coloured by its state. A screen numbers its
// tabs, listens to `onSelectedTab`, and shows the page that the selected tab names.
class UiToggle final : public engine::Selectable, public engine::ClickTarget
{
public:
	enum class ToggleTransition
	{
		None = 0, // the indicator changes its colour immediately
		Fade = 1
	};

	using ToggleEvent = engine::Event<bool>;
	using SelectedTabEvent = engine::Event<int>;

	int TabId = -1; // from 0; -1: doesn't raise onSelectedTab
	std::string TabName;

	ToggleEvent onValueChanged;
	SelectedTabEvent onSelectedTab; // only raised when it is switched on

	bool isOn() const { return m_IsOn; }
	void SetIsOn(bool inIsOn) { Set(inIsOn, true); }
	UiToggleGroup* group() const { return m_Group.Get(); }
	void SetGroup(UiToggleGroup* inGroup);

	void Set(bool inValue, bool inSendCallback);
	void SetToggleGroup(UiToggleGroup* inNewGroup, bool inSetMemberValue);
	void PlayEffect(bool inIsInstant);
	void PlaySound();
	void InternalToggle();

	void HandleEnabled() override;
	void HandleStarted() override { PlayEffect(true); }
	void HandleDisabled() override;
	void HandlePointerClick(const engine::PointerEvent& inEvent) override;
	void HandleSubmit() override { InternalToggle(); }

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	// Call it after an animation has changed m_IsOn: updates the indicator and raises the events.
	void HandleAnimatedProperties();

private:
	ToggleTransition toggleTransition = ToggleTransition::Fade;
	engine::Ref<engine::Graphic> graphic;
	engine::UiColor toggledColor = engine::Color{0.0f, 0.0f, 0.0f, 0.0f};
	engine::UiColor nonToggledColor = engine::Color{0.0f, 0.0f, 0.0f, 0.0f};
	engine::Ref<engine::SceneObject> toggledObject; // active while it is on
	bool playSound = true;
	bool _isFirstLoad = true;
	bool DisableSoundOnFirstLoad = false; // no sound for the tab selected at first
	engine::Ref<UiToggleGroup> m_Group;
	bool m_IsOn = false;
};

// Toggle group: at most one of its toggles is on.
class UiToggleGroup final : public engine::Component
{
public:
	// Whether all toggles may be off.
	bool allowSwitchOff() const { return m_AllowSwitchOff; }

	void RegisterToggle(UiToggle& inToggle);
	void UnregisterToggle(UiToggle& inToggle);
	// Switches the other toggles off. Throws std::invalid_argument if the toggle isn't in the group.
	void NotifyToggleOn(UiToggle& inToggle);
	void ValidateToggleIsInGroup(UiToggle& inToggle) const;
	bool AnyTogglesOn() const { return !ActiveToggles().empty(); }
	std::vector<UiToggle*> ActiveToggles() const;

	// Returns the tabs of a screen, which are the children, in their order.
	std::vector<UiToggle*> Tabs() const;
	// Numbers the tabs, and calls the handler with the ID of the selected one until the screen is disabled.
	template <class Screen>
	void FollowTabs(Screen& outScreen, void (Screen::*inHandler)(int))
	{
		int id = 0;
		for (UiToggle* tab : Tabs())
		{
			tab->TabId = id++;
			outScreen.Listen(tab->onSelectedTab, inHandler);
		}
	}

	static void Describe(engine::TypeDescription& outType);

	// --- Not called yet ---
	void SetAllowSwitchOff(bool inAllows) { m_AllowSwitchOff = inAllows; }
	void SetAllTogglesOff();

private:
	std::vector<UiToggle*> Toggles() const;

	bool m_AllowSwitchOff = false;
	std::vector<engine::Ref<UiToggle>> m_Toggles;
};
